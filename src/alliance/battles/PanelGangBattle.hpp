#pragma once

#include <optional>
#include <string>

#include "alliance/battles/gang_battles.hpp"
#include "protocol/lobby/battle.hpp"
#include "ui/AnswerOrder.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The page of the alliance's battles: the open ones, the newest first, and those that ended within a day.
class PanelGangBattle : public Component {
  COMPONENT_CLASS(PanelGangBattle);

 private:
  using Page = lobby::protocol::gang::LobbyGangBattleInfoRep::Data;

  void Wake() override;
  /// Begins anew with the first page.
  void RequestInfo() { RequestPage(0); }
  void RequestPage(int32_t page);
  void OnLobbyGangBattleInfoRep(int32_t page, const Page& reply);
  bool TakePage(const List<GangBattleBean>& page);
  void OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news);
  void OnDragFinished();
  void OnMinute();
  void ShowBattles();
  void FillCard(const Ref<Object>& card, const GangBattleBean& battle) const;

  void OnItemBtn1Click(Ref<Object> button);
  void OnItemBtn2Click(Ref<Object> button);
  void OnItemBtn3Click(Ref<Object> button);
  void OnLobbyJoinRoomRep(const lobby::protocol::battle::LobbyJoinRoomRep::Data& room);
  void OnItemBtn4Click(Ref<Object> button);
  void OnOpenBattleClick();
  void OnChallengeClick(Ref<Object> button);
  void OnSeasonClick();
  void OnBtnEnterBattle();

  static inline auto& _enterBattleId = PerWorld<std::string>();  ///< what a game master has typed last

  Ref<PanelScrollView> _view;
  Ref<Object> _none, _lobbyButtons;
  Ref<Label> _lbNum;
  Ref<TextInput> _inputBattleInstanceId;

  List<GangBattleBean> _battles;
  AnswerOrder _order;
  std::optional<List<GangBattleBean>> _history;
  ShownList<GangBattleBean> _nodes;
  int32_t _currentPage = 0, _totalPage = 0;
};

}  // namespace kx
