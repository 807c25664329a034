/*
 * Gathers what the player has and needs for one card, and words its descriptions from the tables.
 * `Of` takes a snapshot of level, goods, money and offers, so a changed tree calls for a new one.
 * `IsFree` and `GetIsSale`, however, compare with the server's time when asked, and so the level
 * shown, and the texts that depend on it, can change on the same snapshot.
 */
#include "tech/CardState.hpp"

#include <algorithm>

#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

/// The first building that makes a weapon, at the level from which it does: on the battlefield where the player is, or
/// else on any. Null where none does.
const path::BuildingCost* MakerOf(int32_t weaponId) {
  const int32_t here = GameLobbyManager::CurrentBattlefield();
  const path::BuildingCost* elsewhere = nullptr;
  for (const path::BuildingCost& stage : ResourceLoader::ConfigSets().GetConfig<path::TBuildingCost>()) {
    const bool isHere = stage.battlefieldId == here;
    // After a find elsewhere, the rows of other battlefields are skipped without being parsed. The
    // search still goes on, since a later row of this battlefield takes precedence.
    if (stage.unLock.IsEmpty() || (elsewhere && !isHere)) continue;
    if (std::ranges::count(ParseNumbers(stage.unLock.Stored(), ","), weaponId) == 0) continue;
    if (isHere) return &stage;
    elsewhere = &stage;
  }
  return elsewhere;
}

/// Trials and owned cards don't spare the player what an arsenal asks for the first time.
bool NeedsTools(int32_t weaponId) {
  const auto* lock = ResourceLoader::ConfigSets().GetConfig<path::TWeaponLockCost>().Get(weaponId);
  // A weapon without a row asks for nothing.
  return lock && !lock->defaultUnLock;
}

}  // namespace

CardState CardState::Of(const Card& card, const CardTree& tree, int32_t heldMoney) {
  constexpr int64_t LONGEST_WAY = 3000;  // to the lobby, which takes the full price when the sale is over there
  const int32_t level = tree.LevelOf(card.id);
  // For a locked card, at level 0, this is the cost of level 1. No cost means that the top is
  // reached, but just from level 1 on: a locked card without one isn't taken for finished.
  const auto next = CostOfLevel(ResourceLoader::ConfigSets(), card, level + 1);
  return {.card = card,
          .level = level,
          .curNum = tree.CountOf(card.itemId),
          .money = heldMoney,
          .isMaxLevel = level >= 1 && !next,
          .cost = next.value_or(CardCost()),
          .free = TechAndPolicyManager::GetFreeTimeAndLevelById(card.id),
          .saleTime = TechAndPolicyManager::GetSaleTimeById(card.id) - LONGEST_WAY,
          .salePercent = TechAndPolicyManager::GetSalePercentById(card.id)};
}

// Once the card is unlocked its free period no longer counts, even if time is left.
bool CardState::IsFree() const { return IsLock() && GameLobbyManager::ServerTime() < free.freeTime; }

bool CardState::GetIsSale() const {
  return IsLock() && salePercent < FULL_PRICE && GameLobbyManager::ServerTime() < saleTime;
}

Shortfall CardState::Missing() const { return {ResourceLoader::ConfigSets(), card, cost, curNum, money}; }

const path::Goods& CardState::Goods() const {
  // Static, as the caller gets a reference to it.
  static const path::Goods NOTHING;
  const path::Goods* goods = GoodsManager::GetTGoods().Get(card.itemId);
  return goods ? *goods : NOTHING;
}

std::string CardState::GetTypeDesc() const { return Localization::Get("PanelTechAndPolicy_Type") + GetTypeName(card); }

std::string CardState::GetDesc() const {
  if (card.kind == CardKind::Tech) return Goods().explain;
  // A locked policy outside its free period has level 0 and is described as at level 1.
  const auto* policy = ResourceLoader::ConfigSets()._configPolicy.Get(card.id, std::max(1, GetShowLevel()));
  return policy ? policy->describe.Get() : "";
}

// Names the maker first, then the buildings that it presupposes.
std::string CardState::GetBuildingNeeds() const {
  const path::BuildingCost* maker = card.kind == CardKind::Tech ? MakerOf(card.id) : nullptr;
  if (!maker) return {};
  std::vector<std::string> needs;
  const auto add = [&](int32_t building, int32_t level) {
    const WeaponInfoBean* kind = ActorKinds::FindWeapon(building);
    // A building that isn't known is left out of the list.
    if (kind) needs.push_back(Format(Localization::Get("UNITINFO_NEED_BUILD"), kind->name.Get(), level));
  };
  add(maker->buildingId, maker->level);
  const auto buildings = ParseNumbers(maker->premissBuildingIds.Stored(), ",");
  const auto levels = ParseNumbers(maker->premissBuildingLevels.Stored(), ",");
  // Ids and levels belong together by position, and the shorter list sets the end: three ids with
  // two levels give two needs.
  for (size_t i = 0; i < std::min(buildings.size(), levels.size()); ++i) add(buildings[i], levels[i]);
  const char* text = IsFree() ? "CARDS_MADE_ON_TRIAL" : "CARDS_MADE_IN";
  return Format(Localization::Get(text), Localization::List(needs)) +
         (NeedsTools(card.id) ? "\n" + Localization::Get("CARDS_TOOLS") : "");
}

std::string GetTypeName(const Card& card) {
  return Localization::Get(Format(card.kind == CardKind::Tech ? "DEFENCE_TYPE_{0}" : "POLICY_TYPE_{0}", card.type));
}

std::string GetQualityName(int32_t quality) {
  return quality < 1 ? "" : Localization::Get(Format("PanelTechAndPolicy_Quality_{0}", quality));
}

// 3 of 5 gives "[ff0000]3[-]/5": the `[-]` ends the colour before the slash. An equal number is
// white.
std::string GetNumStr(int32_t curNum, int32_t needNum) {
  return Format("{0}{1}[-]/{2}", curNum < needNum ? "[ff0000]" : "[ffffff]", curNum, needNum);
}

}  // namespace kx
