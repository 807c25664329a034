#pragma once

#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/push.hpp"
#include "ui/AnswerOrder.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The chests that members of its alliance have brought the role, to be opened while there is time.
class PanelGangRewardChests : public Component {
  COMPONENT_CLASS(PanelGangRewardChests);

 private:
  static constexpr int64_t ALL = -1;

  void Wake() override;
  void Start() override { RefreshPanel(); }
  void RefreshPanel();
  void OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news);
  void OnLobbyGangRewardChestsRes(const lobby::protocol::gang::LobbyGangRewardChestsRes::Data& reply);
  void RequestOpenRewardChest(int64_t chestId);
  void RequestRemoveRewardChest(int64_t chestId);
  void OnOperateItem(Ref<Object> button);
  void OnOpenAllRewardChest() { RequestOpenRewardChest(ALL); }
  void OnRemoveAllRewardChest() { RequestRemoveRewardChest(ALL); }
  void OnInfo();
  void OnClose();

  Ref<PanelScrollView> _scrollview;
  Ref<Label> _count;
  Ref<Button> _openAll, _removeAll;
  Ref<Object> _none;
  ShownList<lobby::protocol::gang::RewardChestBean> _chests;
  AnswerOrder _order;
};

/// The chests that members can bring each other, and how.
class PanelGangRewardChestsInfoShow : public Component {
  COMPONENT_CLASS(PanelGangRewardChestsInfoShow);

 private:
  void Start() override;
  void OnClose();

  Ref<PanelScrollView> _scrollview;
};

}  // namespace kx
