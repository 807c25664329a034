#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/area.hpp"
#include "protocol/ls/battlefield.hpp"

namespace kx {

class AreaPicture;

/// The areas of the battlefield with their free places. A player without a city chooses here where he begins anew.
class PanelSelectArea : public Component {
  COMPONENT_CLASS(PanelSelectArea);

 private:
  using AreaCheckRep = ls::protocol::area::AreaCheckRep;
  using AreaJoinRep = ls::protocol::area::AreaJoinRep;
  using SynCityList = client::protocol::SynCityList;
  using QuitBattlefieldRes = ls::protocol::battlefield::QuitBattlefieldRes;

  void Start() override;
  void OnSynCityList(const SynCityList::Data&) { FollowCities(); }
  void FollowCities();
  void RequestAreas();
  void OnAreaCheckRep(const AreaCheckRep::Data& areas);
  void ShowAreas();
  void FillLine(const Ref<Object>& line, int32_t index, bool isRecommended);

  bool IsAllowed(int32_t index) const;
  bool IsOpen(int32_t index) const;
  /// The open area with most room, the first of equals; 0 for none.
  int32_t FindRecommended() const;
  void Choose(int32_t index);
  void SetSubAreaActive(int32_t index);
  void ShowSelectArea(int32_t index);

  void OnClick(Ref<Object> line);
  void OnAddClick();
  void OnAreaJoinRep(const AreaJoinRep::Data& place);
  void OnLeaveBattle();
  void OnQuitBattlefieldRes(const QuitBattlefieldRes::Data& reply);
  void OnClose();

  Ref<AreaPicture> _selectArea;
  Ref<Grid> _gridAreaInfos;
  Ref<Object> _protoAreaInfos, _btnSubmit, _btnClose, _objDistribute;
  Ref<Label> _lbDistribute, _lbUnlockTime, _lbHint;

  Map<int32_t, ls::protocol::area::AreaInfo> _mapAreas;
  std::vector<int32_t> _listed;       ///< the areas that both the map and the server know, in the map's order
  std::vector<Ref<Object>> _selects;  ///< the marks of their lines
  int32_t _limitArea = -1;
  int32_t _selectIndex = 0;
  int32_t _ownChoice = 0;  ///< what the player has tapped, or wanted to begin in; 0 for nothing
  bool _haveCity = false;
};

}  // namespace kx
