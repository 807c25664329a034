#pragma once

#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "officer/staff/officer_offers.hpp"
#include "protocol/lobby/officer.hpp"
#include "protocol/ls/role.hpp"

namespace kx {

class OfficerPurse;
class PanelOfficerDetail;

/// The officers for hire, and those that the role has hired. The hired ones come from the battle's server in a battle,
/// and from the lobby otherwise.
class PanelOfficer : public Component {
  COMPONENT_CLASS(PanelOfficer);

 public:
  void UpdateView();

 private:
  using LobbyOfficerRep = lobby::protocol::officer::LobbyOfficerRep;
  using LogicOfficerRep = ls::protocol::role::LogicOfficerRep;
  using LogicSycOfficerRep = ls::protocol::role::LogicSycOfficerRep;

  void Wake() override;
  void Shown() override;
  void Start() override;
  void Hidden() override;

  void RequestLobbyOffice();
  void OnLobbyOfficerRep(const LobbyOfficerRep::Data& reply);
  void OnLogicOfficerRep(const LogicOfficerRep::Data& reply);
  void OnLogicSycOfficerRep(const LogicSycOfficerRep::Data& reply);
  void OnPayFinished(const PayFinishedEventArgs& ea);

  std::optional<OfficerInfo> GetOfficerInfoById(int32_t id) const;
  void FillDetail();
  void OnItemClick(Ref<Object> card);
  static bool GetShowAdd();
  void OnBtnAd();

  Ref<Grid> _grid;
  Ref<Object> _item, _tex_ad, _empty;
  Ref<OfficerPurse> _purse;

  std::optional<List<OfficerInfo>> _owned;  ///< the list stays empty until this is known
  Map<int32_t, int32_t> _goods;
  std::vector<const path::OfficerInfoNew*> _listed;
  Ref<PanelOfficerDetail> _officerDetail;
  const path::OfficerInfoNew* _detailed = nullptr;
};

/// An officer in that list, with his price and the time for which it holds, or with the mark of a hired one.
class PanelOfficerItem : public Component {
  COMPONENT_CLASS(PanelOfficerItem);

 public:
  /// `onChange` is called when his discount or his sale ends.
  void Show(const path::OfficerInfoNew& row, bool isOwned, const Callback<>& onChange);

 private:
  void ShowPrice(const path::OfficerInfoNew& row);
  void BeginCountDown(const path::OfficerInfoNew& row, const Callback<>& onChange);

  Ref<TextureWidget> _img, _goodsIcon;
  Ref<Label> _name, _title, _usdPrice, _origPrice, _diamondPrice, _goldPrice, _goodsPrice, _timeLeft, _timeCaption;
  Ref<Object> _price, _purchased, _or, _former, _time;
};

}  // namespace kx
