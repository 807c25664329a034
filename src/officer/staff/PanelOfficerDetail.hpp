#pragma once

#include <optional>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "officer/staff/officer_offers.hpp"

namespace kx {

namespace ls::protocol::officer {
struct OfficerDetail;
}
namespace path {
enum class OfficerBuyType : int32_t;
}
class CommanderSheet;
struct OfficerData;
class OfficerPurse;

/// The window of one officer. For a staff officer it shows his bonuses at this level and the next, and sells him; for a
/// commander it shows the `CommanderSheet`.
class PanelOfficerDetail : public Component {
  COMPONENT_CLASS(PanelOfficerDetail);

 public:
  /// `gem` is the product that sells him for money. `info` is given when the role has hired him. `callback` is called
  /// when the role's officers and goods may have changed.
  void InitData(const Map<int32_t, int32_t>& haveGoodMap, const std::optional<GemItemBean>& gem,
                const path::OfficerInfoNew& officerInfo, const std::optional<OfficerInfo>& info, Callback<> callback);
  void ShowCommander(const OfficerData& officer);
  /// A commander who leads a troop in this battle.
  void ShowCommander(const ls::protocol::officer::OfficerDetail& detail);

  static int32_t GetMaxLevel(int32_t expType);

 private:
  void Wake() override;
  void AskAnew() { _callback(); }
  void UpdateView();
  void ShowExperience();
  void ShowProperties(int32_t level, int32_t nextLevel, int32_t maxLevel);
  void ShowBuyButtons();

  void OnDiamondBuyClick();
  void OnGoldClick();
  void OnGoodsClick();
  void OnBuyClick(path::OfficerBuyType type);
  void OnUSDClick();
  static void OnPayFinished(const Ref<PanelOfficerDetail>& panel, const PayFinishedEventArgs& ea);
  void ResetOfficerInfo();
  void OnCloseBuySucess();
  void OnClose();
  void Gone() override;

  Ref<Label> _title2, _name, _title, _des, _level, _exp, _curLevel, _nextLevel, _finishName;
  Ref<TextureWidget> _icon, _finishImg, _goodsIcon;
  Ref<Slider> _process;
  Ref<Object> _body, _staff, _experience, _levelArrow, _officerRoot, _officerItem, _foot, _tip, _buyButtons, _payNote,
      _finish;
  Ref<Object> _btBuy1, _btBuy2, _btBuy3, _btBuy4;
  Ref<OfficerPurse> _purse;
  Ref<CommanderSheet> _sheet;

  const path::OfficerInfoNew* _officerInfo = nullptr;
  std::optional<OfficerInfo> _info;
  std::optional<GemItemBean> _gemBean;
  Map<int32_t, int32_t> _haveGoodsMap;  ///< shared with the panel that opened this one
  Callback<> _callback;
  bool _isBought = false;  ///< in this window; the servers may not have confirmed it yet
  bool _isUntold = false;  ///< the battle's server hasn't been told of that yet
};

/// One of an officer's strengths, with a line for each figure that it raises.
class PanelOfficerDetailItem : public Component {
  COMPONENT_CLASS(PanelOfficerDetailItem);

 public:
  void InitData(const std::string& name, int32_t id, int32_t level, int32_t nextLevel, int32_t maxLevel);

 private:
  Ref<Label> _title;
  Ref<Object> _grid, _item;
};

}  // namespace kx
