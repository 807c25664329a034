#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/battle.hpp"

namespace kx {

/// How a past battle ended for the player, and its reward. So far it tells only his place, kills and losses.
class PanelNewBattlefieldResult : public Component {
  COMPONENT_CLASS(PanelNewBattlefieldResult);

 public:
  static Ref<PanelNewBattlefieldResult> Open();
  /// Asks the lobby for the result of this copy of the battlefield `battleID`.
  void Init(int32_t instanceId, int32_t battleID);

  Callback<int32_t> onCollectReward;  ///< brings the copy's id

 private:
  void OnDetailRes(const lobby::protocol::battle::LobbyBattlefieldHistoryDetailRes::Data& result);
  void OnCollect();
  void OnClose();

  Ref<Label> _rank, _kill, _lost;
  Ref<Grid> _rewards;
  Ref<Object> _reward, _collect, _collected;
  int32_t _instanceId = 0, _battleID = 0;
};

}  // namespace kx
