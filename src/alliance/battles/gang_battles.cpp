#include "alliance/battles/gang_battles.hpp"

#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "lobby/battle/PanelEnterBattleSummary.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "lobby/room/PanelLobbyRoom.hpp"
#include "pushes/push_kinds.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

const path::BattlefieldLegacy* ShowBattlefieldIn(const Ref<Object>& row, int32_t battlefieldId) {
  const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(battlefieldId);
  if (!battlefield) Log::Error("can't find battlefile by id {}", battlefieldId);
  WriteIn(row, "lbName", battlefield ? battlefield->name.Get() : "");
  row->FindDeep("icon")->Get<TextureWidget>()->SetTexture(
      battlefield ? IconBundleManager::Get(IconBundleType::icon_campaign, battlefield->icon.Stored()) : nullptr);
  return battlefield;
}

bool TellOfGangBattle(const lobby::protocol::push::LobbyNewPushInfoRep::Data& news) {
  using enum PushMsgType;
  return TellOf(news.lobbyPushInfoList, {GangBattleOpened, JoinChallengedBattle, ReinforceApply});
}

bool IsInRoomOf(const GangBattleBean& battle) {
  const auto copy = GameLobbyManager::GetBattleState(PanelGameLobbyReturnBtn::GangBattle);
  return copy && copy->battleId == battle.battlefieldPrototypeId && copy->roomId > 0 && copy->roomId == battle.roomId;
}

void GoToRoomOf(const GangBattleBean& battle) {
  if (IsInRoomOf(battle)) {
    PanelLobbyRoom::Open(PanelGameLobbyReturnBtn::GangBattle, battle.battlefieldPrototypeId, battle.roomId);
  } else {
    GameLobbyManager::ApplyJoinRoom(battle.battlefieldPrototypeId);
  }
}

void ConfirmGangBattle(int32_t battlefieldId, Callback<> onYes) {
  constexpr int32_t COST = 1000;
  const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(battlefieldId);
  if (!battlefield) return;
  UIManager::Confirm(Format(Localization::Get("OPEN_BATTLE_MESSAGE"), battlefield->name.Get(), COST), std::move(onYes),
                     Localization::Get("GANG_TIPS"));
}

void EnterGangBattle(const GangBattleBean& battle, Callback<> onClose) {
  Monitor::RoleBattleGangRoomEnter();
  auto copy = battle.battleInstanceBean;
  if (copy.state == copy.Matched) {
    if (const auto summary = OpenPopup<PanelEnterBattleSummary>({.isDimming = false}))
      summary->SetData(copy, onClose, 0);
    return;
  }
  Monitor::BackToBattleFromGangBattleUI();
  Monitor::EnterGangBattle(battle.battlefieldPrototypeId);
  copy.id = battle.battleInstanceId;
  GameLobbyManager::RequestEnterBattle(copy);
}

}  // namespace kx
