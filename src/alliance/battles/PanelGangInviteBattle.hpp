#pragma once

#include <string>

#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/push.hpp"
#include "ui/AnswerOrder.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The alliances that the own one can challenge: first those that it has challenged, last the busy ones.
class PanelGangInviteBattle : public Component {
  COMPONENT_CLASS(PanelGangInviteBattle);

 public:
  /// The battlefield to fight on.
  void Init(int32_t battleId);

 private:
  using Rival = lobby::protocol::gang::ChallengableGangBean;

  void Wake() override;
  void RequestRivals();
  void FollowRivals();
  void OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news);
  void OnLobbyMeetbattleChallengeListRep(const lobby::protocol::gang::LobbyMeetbattleChallengeListRep::Data& reply);
  List<Rival> Found() const;
  static void FillRow(const Ref<Object>& row, const Rival& rival);
  void OnItemBtn1Click(Ref<Object> button);
  void Challenge(int64_t gangId);
  void OnChallenged(int64_t gangId);
  void OnSearchBtnClick();
  void OnCloseBtnClick();

  Ref<PanelScrollView> _view;
  Ref<Object> _none;
  Ref<TextInput> _input;
  Ref<Label> _battleName;

  int32_t _battleId = 0;
  List<Rival> _all;
  AnswerOrder _order;
  std::string _search;  ///< a part of the numbers of those that are shown
  ShownList<Rival> _shown;
};

}  // namespace kx
