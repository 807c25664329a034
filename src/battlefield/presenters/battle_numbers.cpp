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
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

const resouce::tech::DropBean* FindDrop(int32_t id) { return ResourceLoader::ConfigSets()._configDrops.drops.Find(id); }

/// What the player gets for a hit on a building, if its table says anything.
void ShowBuildingDrop(const Actor& building) {
  const path::BuildingCost* cost = ResourceLoader::ConfigSets()._configBuildingCost.Get(
      GameLobbyManager::CurrentBattlefield(), building.WeaponType(), building.InstLevel());
  const auto* drop = cost ? FindDrop(cost->dropId) : nullptr;
  if (!drop) return;
  const Vec3 ground = TerrainCamera::LogicPosToWorldPos(Flat(building.TransformPosLogic()));
  const auto panel = UIManager::AddSceneUI("Panels", "panelDrop")->Get<PanelDrop>();
  panel->Init(GameUtils::GetDropMap(drop->dropContent.Stored()), ground);
}

/// What the player's hits on troops bring. In a fight many hits come at once, so they are told together: once in a
/// while, and when a troop is beaten. What is left when a fight is broken off is told with the next hit.
struct KillGains {
  int64_t exp = 0;
  OrderedMap<int32_t, int64_t> goods;
  double lastTold = -100;
};

KillGains& Gains() {
  static auto& gains = PerWorld<KillGains>();
  return gains;
}

/// The experience, and the goods that are certain, for `killed` units.
void CountKillRewards(int32_t weaponId, int64_t killed) {
  constexpr int32_t CERTAIN = 10000;
  const path::KillRewards* reward = ResourceLoader::ConfigSets().GetConfig<path::TKillRewards>().Get(weaponId);
  if (!reward) return Log::Error("can't find the kill reward:{}", weaponId);
  Gains().exp += reward->exp * killed;

  const auto* drop = FindDrop(reward->dropId);
  if (!drop && reward->dropId != 0) Log::Error("can't find this dropId:{}", reward->dropId);
  if (!drop || !CommonInfoManager::ShowDrop()) return;
  for (const auto& [id, info] : GameUtils::GetDropMapWithPercent(drop->dropContent.Stored())) {
    if (info._percent == CERTAIN) Gains().goods.GetOrAdd(id) += info._num * killed;
  }
}

void AddKillRewards(PanelDropText::Lines& lines, bool isBeaten) {
  constexpr double PAUSE = 1.5;  // seconds
  constexpr int32_t MONEY = 1;
  KillGains& gains = Gains();
  const double now = World::Current().GameTime();
  if (now < gains.lastTold + PAUSE && !isBeaten) return;
  lines.Set(Format("[c35dea]+{0} {1}[-] \n", Localization::Get("KILL_EXPERIENCE"), gains.exp), false);
  for (const auto& [id, count] : gains.goods) {
    const path::Goods* goods = GoodsManager::GetGoods(id);
    const char* pattern = id == MONEY ? "[ffff67]+{0} {1}[-] \n" : "[86f649]+{0} {1}[-] \n";
    if (goods) lines.Set(Format(pattern, goods->name, count), false);
  }
  gains = {.lastTold = now};
}

}  // namespace

void Presenter::ShowHurt(const std::optional<MapObjId>& attackerId, const Actor& defender, int32_t hurt, bool) {
  if (!defender.IsVisible() || hurt < 1 || Actor::IsTroopBuilding(defender.WeaponType())) return;
  const bool isPlayersHit = attackerId && Actor::IsMyId(attackerId->owner) && !defender.IsMy();
  if (isPlayersHit && defender.IsBuilding() && hurt == 1) return ShowBuildingDrop(defender);

  const bool hasGains = isPlayersHit && defender.IsTroop();
  if (hasGains) CountKillRewards(defender.WeaponType(), hurt);
  if (!PanelDropText::HasRoomAt(defender.TransformPos())) return;
  PanelDropText::Lines lines{{Format("-{0}", hurt), true}};
  if (hasGains) AddKillRewards(lines, hurt >= defender.Hp());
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
