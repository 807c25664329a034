#include "alliance/GangEntryManager.hpp"

#include "app/GameUtils.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/ls/gang.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

/// Neither window is drawn yet, so nothing takes the alliance's id.
void GangEntryManager::LookOverGangInfo(int64_t, bool isForceUseLobbyPanel) {
  OpenPopup(isForceUseLobbyPanel || !GameUtils::IsInBattle() ? "panelLobbyGangDetail" : "panelGangDetail");
}

void GangEntryManager::ApplyToGang(int64_t gangId) {
  using namespace lobby::protocol::gang;
  if (GameUtils::IsInBattle()) return Tell<ls::protocol::gang::BattlefieldJoinGangApplyReq>({.gangId = gangId});
  Request<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>(UIManager::Instance().Get(), {.gangId = gangId},
                                                        {.isMasked = false})
      .Then([](const LobbyApplyJoinGangRep::Data& reply) {
        GameLobbyManager::EnterBattleData.gangId = reply.gangId;
        OpenPopup("panelLobbyManageGang");
      });
}

}  // namespace kx
