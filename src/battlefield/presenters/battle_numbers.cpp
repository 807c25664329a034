// The numbers that rise over a fight.
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/overhead/PanelDrop.hpp"
#include "battlefield/overhead/PanelDropText.hpp"
#include "battlefield/overhead/PanelHudText.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "city/CommonInfoManager.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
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
  // The row depends on the battlefield as well as on the building's type and level; without a row,
  // or without its drop, nothing is shown.
  const path::BuildingCost* cost = ResourceLoader::ConfigSets()._configBuildingCost.Get(
      GameLobbyManager::CurrentBattlefield(), building.WeaponType(), building.InstLevel());
  const auto* drop = cost ? FindDrop(cost->dropId) : nullptr;
  if (!drop) return;
  const Vec3 ground = TerrainCamera::LogicPosToWorldPos(Flat(building.TransformPosLogic()));
  const auto panel = UIManager::AddSceneUI("Panels", "panelDrop")->Get<PanelDrop>();
  panel->Init(GameUtils::GetDropMap(drop->dropContent.Stored()), ground);
}

constexpr float PAUSE_OF_GAINS = 1.5f;  // seconds

/// What the player's hits on troops bring. In a fight many hits come at once, so they are told together: once in a
/// while, when a troop is beaten, and when no more hits follow.
class KillGains : public Component {
  COMPONENT_CLASS(KillGains);

 public:
  void AwaitNextHit(const Vec3& placeOfLast);

  // `exp` and `goods` hold what has been won since the last telling; `AddKillRewards` empties
  // them.
  int64_t exp = 0;
  OrderedMap<int32_t, int64_t> goods;
  // Far enough in the past that the first hit is told at once, even at game time 0.
  double lastTold = -100;

 private:
  void TellRest();

  Vec3 _place;
};
COMPONENT(KillGains) {}

// The totals live on the actor manager's object and are added at first use, so all hits share one
// set.
KillGains& Gains() { return *ActorManager::Instance()->GetObject().GetOrAdd<KillGains>(); }

/// The experience, and the goods that are certain, for `killed` units.
void CountKillRewards(int32_t weaponId, int64_t killed) {
  constexpr int32_t CERTAIN = 10000;
  const path::KillRewards* reward = ResourceLoader::ConfigSets().GetConfig<path::TKillRewards>().Get(weaponId);
  if (!reward) return Log::Error("can't find the kill reward:{}", weaponId);
  // A reward of 5 for 3 killed units adds 15.
  Gains().exp += reward->exp * killed;

  const auto* drop = FindDrop(reward->dropId);
  // A `dropId` of 0 means that there is no drop, and isn't logged as an error.
  if (!drop && reward->dropId != 0) Log::Error("can't find this dropId:{}", reward->dropId);
  // The experience above counts even when drops aren't to be shown.
  if (!drop || !CommonInfoManager::ShowDrop()) return;
  for (const auto& [id, info] : GameUtils::GetDropMapWithPercent(drop->dropContent.Stored())) {
    // Goods with a smaller `_percent` are left out, since the player may not get them. The same
    // goods from several hits add up under one id.
    if (info._percent == CERTAIN) Gains().goods.GetOrAdd(id) += info._num * killed;
  }
}

// Moves the gathered gains into `lines`, or leaves both alone during the pause. After a telling at
// 10.0, a hit at 11.0 is held back and one at 11.5 tells everything since; `isLast` ignores the
// pause.
void AddKillRewards(PanelDropText::Lines& lines, bool isLast) {
  KillGains& gains = Gains();
  const double now = World::Current().GameTime();
  if (now < gains.lastTold + PAUSE_OF_GAINS && !isLast) return;
  lines.Set(Format("[c35dea]+{0} {1}[-] \n", Localization::Get("KILL_EXPERIENCE"), gains.exp), false);
  for (const auto& [id, count] : gains.goods) {
    const path::Goods* goods = GoodsManager::GetGoods(id);
    const char* pattern = id == Good::MONEY ? "[ffff67]+{0} {1}[-] \n" : "[86f649]+{0} {1}[-] \n";
    // Goods without a table entry get no line, but are cleared with the rest.
    if (goods) lines.Set(Format(pattern, goods->name, count), false);
  }
  gains.exp = 0;
  gains.goods.Clear();
  gains.lastTold = now;
}

// Each hit cancels the call that the one before it planned, so `TellRest` runs 1.5 seconds after
// the last hit of a series, at that hit's place.
void KillGains::AwaitNextHit(const Vec3& placeOfLast) {
  _place = placeOfLast;
  CancelCalls(&KillGains::TellRest);
  CallLater(&KillGains::TellRest, PAUSE_OF_GAINS);
}

void KillGains::TellRest() {
  // The last hit may have told everything itself, and then no empty panel appears.
  if (exp == 0 && goods.IsEmpty()) return;
  PanelDropText::Lines lines;
  AddKillRewards(lines, true);
  if (PanelDropText::HasRoomAt(_place)) PanelDropText::Take()->Init(lines, _place);
}

}  // namespace

// Shows the loss of a visible defender as a number, and with it what the player gains. The
// player's own hits on buildings with a `hurt` of exactly 1 show the drop instead; larger ones
// show the plain number.
void Presenter::ShowHurt(const std::optional<MapObjId>& attackerId, const Actor& defender, int32_t hurt, bool) {
  if (!defender.IsVisible() || hurt < 1 || Actor::IsTroopBuilding(defender.WeaponType())) return;
  const bool isPlayersHit = attackerId && Actor::IsMyId(attackerId->owner) && !defender.IsMy();
  if (isPlayersHit && defender.IsBuilding() && hurt == 1) return ShowBuildingDrop(defender);

  const bool hasGains = isPlayersHit && defender.IsTroop();
  // Gains are counted before the check for room, so a hit whose number finds no place still adds
  // to the next telling.
  if (hasGains) {
    CountKillRewards(defender.WeaponType(), hurt);
    Gains().AwaitNextHit(defender.TransformPos());
  }
  if (!PanelDropText::HasRoomAt(defender.TransformPos())) return;
  PanelDropText::Lines lines{{Format("-{0}", hurt), true}};
  // A `hurt` of 5 against an `Hp` of 5 beats the troop, and its gains are told without waiting for
  // the pause.
  if (hasGains) AddKillRewards(lines, hurt >= defender.Hp());
  PanelDropText::Take()->Init(lines, defender.TransformPos());
}

// Must run before the actor takes over `curNum`, because the gain is the difference to its present
// `Hp`: 120 after 100 shows +20. Losses and unchanged numbers show nothing.
void Presenter::ShowTreat(const Actor& actor, int32_t curNum) {
  const int64_t gain = int64_t{curNum} - actor.Hp();
  if (curNum < 1 || gain < 1) return;
  if (!actor.IsVisible() || actor.IsBuilding() || Actor::IsTroopBuilding(actor.WeaponType())) return;
  const auto panel = UIManager::AddSceneUI("Panels", "panelHUDText")->Get<PanelHudText>();
  panel->Add(Format("[00ff00]+{0}", gain), actor.ActorTransform(), "", 0);
}

}  // namespace kx
