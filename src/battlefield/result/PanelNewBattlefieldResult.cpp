#include "battlefield/result/PanelNewBattlefieldResult.hpp"

#include "app/GameUtils.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

using namespace lobby::protocol::battle;

COMPONENT(PanelNewBattlefieldResult) {
  Bind<&Self::_rank, &Self::_kill, &Self::_lost, &Self::_rewards, &Self::_reward, &Self::_collect, &Self::_collected,
       &Self::OnCollect, &Self::OnClose>(type);
}

Ref<PanelNewBattlefieldResult> PanelNewBattlefieldResult::Open() {
  return OpenPopup<PanelNewBattlefieldResult>({.panel = "panelNewBattlefieldResult"});
}

void PanelNewBattlefieldResult::Init(int32_t instanceId, int32_t battleID) {
  _instanceId = instanceId;
  _battleID = battleID;
  Request<LobbyBattlefieldHistoryDetailReq, LobbyBattlefieldHistoryDetailRes>(this, {.id = instanceId})
      .Then(&Self::OnDetailRes);
}

void PanelNewBattlefieldResult::OnDetailRes(const LobbyBattlefieldHistoryDetailRes::Data& result) {
  _rank->SetText(result.personalRank > 0 ? std::to_string(result.personalRank) : "--");
  _kill->SetText(std::to_string(result.kill));
  _lost->SetText(std::to_string(result.lost));
  PanelPart_Good::Fill(_rewards, _reward, result.reward.goods);
  _collect->SetActive(!result.reward.state);
  _collected->SetActive(result.reward.state);
}

void PanelNewBattlefieldResult::OnCollect() {
  Request<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(
      this, {.instanceId = _instanceId, .battlefieldPrototypeId = _battleID})
      .Then([this](const auto&) {
        _collect->SetActive(false);
        _collected->SetActive(true);
        onCollectReward(_instanceId);
        GameUtils::SynPlayerGem();
      });
}

void PanelNewBattlefieldResult::OnClose() { ClosePopup(this); }

}  // namespace kx
