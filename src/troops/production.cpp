/*
 * Answers what several windows ask alike: what is selected, what a building is and stands beside,
 * what the configuration allows it, and how amounts and times are written. Buildings are looked up
 * among the actors on the map first and on the home affairs page second. A failed lookup gives
 * null, an empty value, 0 or -1, which callers have to expect. Nothing is stored here between
 * calls.
 */
#include "troops/production.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "config/battlefield.hpp"
#include "config/client.hpp"
#include "config/combat.hpp"
#include "config/goods.hpp"
#include "config/production.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/vip/VipBonus.hpp"

namespace kx {
namespace {

std::string ShortNumber(int64_t number) {
  // Capped before narrowing, because 3000000000 would turn negative as a 32-bit number.
  return UIManager::ChangeNumToFormatText(static_cast<int32_t>(std::min<int64_t>(number, INT32_MAX)));
}

}  // namespace

const PickInfo* SelectedObject() {
  const auto selector = Selector::Instance();
  const PickInfo* pick = selector ? selector->ActiveSelection() : nullptr;
  // A pick without an id counts as no selection, so callers may dereference _id once they have
  // checked for null.
  return pick && pick->_id ? pick : nullptr;
}

std::optional<BuildingKind> KindOfBuilding(const MapObjId& id) {
  if (const auto actor = PickInfo{._id = id}.FindActor()) return BuildingKind{actor->WeaponType(), actor->InstLevel()};
  const auto page = PanelInternalAffarisBuild::Instance();
  const auto* entry = page ? page->GetCurRightSelectId() : nullptr;
  // The page may have something else selected, so the entry must be a map object with this very
  // id.
  if (!entry || !entry->_isMapObj || !entry->_mapInfo || entry->_mapInfo->mapObjId != id) return {};
  return BuildingKind{entry->_mapInfo->weapType, entry->_mapInfo->level};
}

std::vector<BuildingKind> BuildingsBeside(const MapObjId& id) {
  std::vector<BuildingKind> buildings;
  const auto actor = ActorManager::Instance()->TryGetActor(id);
  for (const auto& [centreId, centre] : ActorManager::Instance()->Actors()) {
    if (!Actor::IsOnesSubBuilding(actor, centre)) continue;
    for (const Ref<Actor>& annex : Actor::GetSubBuildings(centre))
      buildings.push_back({annex->WeaponType(), annex->InstLevel()});
  }
  const auto page = PanelInternalAffarisBuild::Instance();
  // The page serves only for a building that isn't in view. Reading both sources could list the
  // same annex twice.
  if (actor || !page || !page->GetRightData()) return buildings;
  for (const auto& [annexId, annex] : page->GetRightData()->currBuildInfoMap)
    buildings.push_back({annex.weapType, annex.level});
  return buildings;
}

const path::ArmyBuildingProduct* FindBaseProduct(int32_t weaponType, int32_t level) {
  // The battlefield is part of the key, so the same building and level may have other limits
  // elsewhere.
  return ResourceLoader::ConfigSets().GetConfig<path::TArmyBuildingProduct>().Get(
      GameLobbyManager::CurrentBattlefield(), weaponType, level);
}

int32_t FindOpenLevel(int32_t weaponType, int32_t path::ArmyBuildingProduct::*queue) {
  // Ends at the first level without a row, so it relies on levels that run from 1 without gaps.
  // Queue sizes of 0, 0 and 2 give level 3.
  for (int32_t level = 1; const auto* product = FindBaseProduct(weaponType, level); ++level) {
    if (product->*queue > 0) return level;
  }
  return -1;
}

int32_t GetFormingLimit(int32_t baseType, int32_t level, int32_t weaponId) {
  const path::ArmyBuildingProduct* product = FindBaseProduct(baseType, level);
  const auto* cost = ResourceLoader::ConfigSets().GetConfig<path::TArmyProductCost>().Get(weaponId);
  // A limit of 100 at a rate of 3 gives 33 units. The lower bound of 1 guards against a rate of
  // zero.
  return product && cost ? product->limit / std::max(1, cost->productRate) : 0;
}

// A negative entry counts as 0, so the bonus can't shorten a queue.
int32_t VipQueueBonus() { return std::max(0, VipPrivileges().procQueuePlusNum); }

int32_t SupplyOpenLevel() {
  const auto& limits = ResourceLoader::ConfigSets().GetConfig<path::TFunctionOpenLimit>();
  return limits.LevelFor(limits.SUPPLYING);
}

std::string NameOfGoods(int32_t goodsId) {
  const path::Goods* goods = GoodsManager::GetGoods(goodsId);
  return goods ? goods->name.Get() : "";
}

std::string IconNameOfGoods(int32_t goodsId) {
  const path::Goods* goods = GoodsManager::GetGoods(goodsId);
  return goods ? goods->icon.Get() + "_b" : "";
}

std::string SignOfGoods(int32_t goodsId) {
  const path::Goods* goods = GoodsManager::GetGoods(goodsId);
  return goods ? goods->icon.Get() + "_s" : "";
}

std::string IconNameOfTroop(int32_t weaponType) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponType);
  return weapon ? weapon->artPrefix.Get() + "_b" : "";
}

int32_t AmountOf(const Map<int32_t, int32_t>& stock, int32_t goods) {
  const int32_t* amount = stock.Find(goods);
  return amount ? *amount : 0;
}

std::string NeedText(int64_t need, int32_t held) {
  // Compares the full numbers, not the shortened texts, which may look alike. Need 5 and held 5
  // stays plain here but turns red in SpendingText, where nothing would be left.
  return InRed(ShortNumber(need), need > held) + "/" + ShortNumber(held);
}

std::string SpendingText(int64_t need, int32_t held) {
  return InRed(ShortNumber(need) + "/" + ShortNumber(held), need >= held);
}

std::string CompactDuration(int64_t seconds) {
  std::string text;
  for (const auto& [length, letter] : {std::pair{86400, 'd'}, {3600, 'h'}, {60, 'm'}, {1, 's'}}) {
    // Each unit takes its whole part and passes on the rest: 3605 gives "1h", skips the minutes
    // and ends with "5s".
    if (seconds >= length) text += std::to_string(seconds / length) + letter;
    seconds %= length;
  }
  // Zero and negative durations match no unit and end up here.
  return text.empty() ? "0s" : text;
}

// Closes the colour right after the text, which lets NeedText append the held amount uncoloured.
std::string InRed(const std::string& text, bool isRed) { return isRed ? "[FF0000]" + text + "[-]" : text; }

}  // namespace kx
