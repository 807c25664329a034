// The numbers that rise over a fight.
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/overhead/PanelDrop.hpp"
#include "battlefield/overhead/PanelDropText.hpp"
#include "battlefield/overhead/PanelHudText.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "city/CommonInfoManager.hpp"
#include "config/goods.hpp"
#include "config/production.hpp"
#include "config/rewards.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

const resouce::tech::DropBean* FindDrop(int32_t id) { return ResourceLoader::ConfigSets()._configDrops.drops.Find(id); }

/// What the player gets for a hit on a building, if its table says anything.
void ShowBuildingDrop(const Actor& building) {
  const path::BuildingCost* cost = ResourceLoader::ConfigSets()._configBuildingCost.Get(
      GameLobbyManager::EnterBattleData.battleId, building.WeaponType(), building.InstLevel());
  const auto* drop = cost ? FindDrop(cost->dropId) : nullptr;
  if (!drop) return;
  const Vec3 ground = TerrainCamera::LogicPosToWorldPos(Flat(building.TransformPosLogic()));
  const auto panel = UIManager::AddSceneUI("Panels", "panelDrop")->Get<PanelDrop>();
  panel->Init(GameUtils::GetDropMap(drop->dropContent.Stored()), ground);
}

/// The experience, and the goods that are certain, for `killed` units.
void AddKillRewards(PanelDropText::Lines& lines, int32_t weaponId, int64_t killed) {
  constexpr int32_t CERTAIN = 10000, MONEY = 1;
  const path::KillRewards* reward = ResourceLoader::ConfigSets().GetConfig<path::TKillRewards>().Get(weaponId);
  if (!reward) return Log::Error("can't find the kill reward:{}", weaponId);
  lines.Set(Format("[c35dea]+{0} {1}[-] \n", "Exp", reward->exp * killed), false);

  const auto* drop = FindDrop(reward->dropId);
  if (!drop && reward->dropId != 0) Log::Error("can't find this dropId:{}", reward->dropId);
  if (!drop || !CommonInfoManager::ShowDrop()) return;
  for (const auto& [id, info] : GameUtils::GetDropMapWithPercent(drop->dropContent.Stored())) {
    const path::Goods* goods = info._percent == CERTAIN ? GoodsManager::GetGoods(id) : nullptr;
    const char* pattern = id == MONEY ? "[ffff67]+{0} {1}[-] \n" : "[86f649]+{0} {1}[-] \n";
    if (goods) lines.Set(Format(pattern, goods->name, info._num * killed), false);
  }
}

}  // namespace

void Presenter::ShowHurt(const std::optional<MapObjId>& attackerId, const Actor& defender, int32_t hurt, bool) {
  if (!defender.IsVisible() || hurt < 1 || Actor::IsTroopBuilding(defender.WeaponType())) return;
  const bool isPlayersHit = attackerId && Actor::IsMyId(attackerId->owner) && !defender.IsMy();
  if (isPlayersHit && defender.IsBuilding() && hurt == 1) return ShowBuildingDrop(defender);

  if (!PanelDropText::HasRoomAt(defender.TransformPos())) return;
  PanelDropText::Lines lines{{Format("-{0}", hurt), true}};
  if (isPlayersHit && defender.IsTroop()) AddKillRewards(lines, defender.WeaponType(), hurt);
  PanelDropText::Take()->Init(lines, defender.TransformPos());
}

void Presenter::ShowTreat(const Actor& actor, int32_t curNum) {
  const int64_t gain = int64_t{curNum} - actor.Hp();
  if (curNum < 1 || gain < 1) return;
  if (!actor.IsVisible() || actor.IsBuilding() || Actor::IsTroopBuilding(actor.WeaponType())) return;
  const auto panel = UIManager::AddSceneUI("Panels", "panelHUDText")->Get<PanelHudText>();
  panel->Add(Format("[00ff00]+{0}", gain), actor.ActorTransform(), "", 0);
}

}  // namespace kx
