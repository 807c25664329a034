/*
 * Turns a price that cannot be paid into a text that names the goods that are short and offers up
 * to two ways to get the first of them. ExplainShortage describes that first lack in one record,
 * and the helpers each make one sentence of it, or an empty string where their way is not open.
 * They look up cities, actors and packs through the singletons, and rely on the record having a
 * city. ExplainHindrance puts a centre in ruins before any shortage.
 */
#include "city/construction/shortage.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/kinds.hpp"
#include "events/rewards.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "store/battle/PanelDailyRewardEntry.hpp"

namespace kx {
namespace {

/// One of the goods of which there is too little.
struct Lack {
  const CityInfo* city = nullptr;  ///< that has to pay; null in the tutorial
  MapObjId building;
  int32_t goods = 0, needed = 0;

  // A city without a record of the goods counts as one that makes none.
  int32_t RateAt(const CityInfo& at) const {
    const auto* stock = at.resMap.Find(goods);
    return stock ? stock->rate : 0;
  }
};

/// The kind of works that makes it; 0 for what comes by itself.
int32_t WorksFor(int32_t goods) {
  constexpr std::pair<int32_t, int32_t> WORKS[] = {{Good::STEEL, Kind::STEELWORKS},
                                                   {Good::RARE_METAL, Kind::RARE_MINE},
                                                   {Good::RUBBER, Kind::RUBBER_WORKS},
                                                   {Good::OIL, Kind::OIL_WELL}};
  // The projection compares only the goods' ids. Goods outside the table end at `std::end` and
  // give 0, which the callers use as "no works".
  const auto* row = std::ranges::find(WORKS, goods, &std::pair<int32_t, int32_t>::first);
  return row == std::end(WORKS) ? 0 : row->second;
}

/// A battlefield's pack that has some for a player of this level. Its prizes go to the capital.
std::string InPacks(const Lack& lack, bool isBought) {
  const PlayerManager& player = *PlayerManager::Instance();
  if (lack.goods != Good::MONEY && !player.IsCapital(lack.city->id)) return "";
  for (const auto& pack : PanelDailyRewardEntry::GetBattleGiftList(GameLobbyManager::CurrentBattlefield())) {
    const auto* state = GiftPackStates::OfScene().Find(pack.id);
    // `isBought` separates packs that are owned from those still to be bought. The latter count
    // only without a price in dollars, as the text is given the one in diamonds.
    if (!state || state->bought != isBought || (!isBought && pack.dollar > 0)) continue;
    for (const auto& prize : PanelDailyRewardEntry::GetBattlefieldGiftpackageInfoList(pack.id)) {
      // At level 12, with the prize of level 5 received, one of level 10 is open, but those of 5
      // and 15 are not.
      const bool isOpen = prize.level <= player.MainPlayer()._level && !state->recieveList.Contains(prize.level);
      const auto goods = ParseRewards(prize.prize);
      if (!isOpen || std::ranges::find(goods, lack.goods, &ShowInfo::id) == goods.end()) continue;
      return Format(Localization::Get(isBought ? "SHORTAGE_IN_PACK" : "SHORTAGE_BUY_PACK"), pack.name.Get(),
                    pack.diamond);
    }
  }
  return "";
}

// Needs a rate above 0, where ByBuilding needs none, so one lack never gets both sentences.
std::string AtWorks(const Lack& lack) {
  const int32_t works = WorksFor(lack.goods);
  return works && lack.RateAt(*lack.city) > 0
             ? Format(Localization::Get("SHORTAGE_COLLECT"), ActorKinds::GetArmyTypeString(works))
             : "";
}

/// Money is common to all cities. A district can be given to another one, a city has to be sent what it lacks.
std::string InOtherCity(const Lack& lack) {
  if (lack.goods == Good::MONEY) return "";
  // A building that is neither the city itself nor among its affiliated ones is taken to stand in
  // a district.
  const bool isInDistrict =
      lack.building != lack.city->id && !lack.city->affiliatedBuilds.Contains(lack.building.instance);
  for (const CityInfo& other : PlayerManager::Instance()->MainPlayer()._cityinfos) {
    const auto* stock = other.resMap.Find(lack.goods);
    // `needed` is the whole price, not the difference: with 300 held of 500, a city that has 400
    // is passed over. The first city that has enough is named.
    if (other.id == lack.city->id || other.id.owner != lack.city->id.owner || !stock || stock->num < lack.needed)
      continue;
    return Format(Localization::Get(isInDistrict ? "SHORTAGE_CHANGE_CITY" : "SHORTAGE_TRANSPORT"),
                  NameToShow(other.name));
  }
  return "";
}

// Goods that have works are left to AtWorks and ByBuilding. Money grows by the player's rate, the
// others by the city's.
std::string ByItself(const Lack& lack) {
  const int32_t rate =
      lack.goods == Good::MONEY ? PlayerManager::Instance()->MainPlayer()._moneyRate : lack.RateAt(*lack.city);
  return WorksFor(lack.goods) || rate < 1 ? "" : Format(Localization::Get("SHORTAGE_GROWS"), rate);
}

/// Names the centre at which works of this kind only wait to be rebuilt; empty where there are none.
std::string PlaceOfRuin(const Lack& lack, int32_t works) {
  const auto& actors = ActorManager::Instance()->Actors();
  for (const auto& [id, ruin] : actors) {
    // Cities are compared by address, so `lack.city` has to come from GetOwnerCityInfo as well.
    if (ruin->WeaponType() != works || !ruin->HasState(MapObjState::RUIN) || ruin->HasState(MapObjState::Pacifying) ||
        PlayerManager::Instance()->GetOwnerCityInfo(ruin->Id()) != lack.city)
      continue;
    // A ruin whose centre is not among the actors doesn't end the search; the next ruin is tried.
    for (const auto& [centreId, centre] : actors) {
      if (Actor::IsOnesSubBuilding(ruin, centre)) return centre->InstName();
    }
  }
  return "";
}

std::string ByBuilding(const Lack& lack) {
  const int32_t works = WorksFor(lack.goods);
  if (!works || lack.RateAt(*lack.city) > 0) return "";
  const std::string name = ActorKinds::GetArmyTypeString(works), place = PlaceOfRuin(lack, works);
  return place.empty() ? Format(Localization::Get("SHORTAGE_BUILD"), name)
                       : Format(Localization::Get("SHORTAGE_REBUILD"), name, place);
}

/// `building` may be the centre itself.
bool IsCentreInRuins(const MapObjId& building) {
  const auto site = ActorManager::Instance()->TryGetActor(building);
  return std::ranges::any_of(ActorManager::Instance()->Actors(), [&](const auto& entry) {
    const auto& [id, centre] = entry;
    return centre->IsCenterBuilding() && centre->HasState(MapObjState::RUIN) &&
           (id == building || Actor::IsOnesSubBuilding(site, centre));
  });
}

}  // namespace

std::string ExplainShortage(const MapObjId& building, const Stocks& price, const Stocks& held) {
  constexpr int MOST_WAYS = 2;
  std::vector<std::string> names;
  Lack first{.city = PlayerManager::Instance()->GetOwnerCityInfo(building), .building = building};
  for (const auto& [goods, amount] : price) {
    const int32_t* stock = held.Find(goods);
    if ((stock ? *stock : 0) >= amount) continue;
    // All that is short gets named, but only the first of it sets the record that the ways are
    // about.
    if (names.empty()) first.goods = goods, first.needed = amount;
    const path::Goods* row = GoodsManager::GetGoods(goods);
    // Goods without a row add an empty name, so `names` stays empty only when the price can be
    // paid.
    names.push_back(row ? row->name.Get() : "");
  }
  if (names.empty()) return "";
  std::string text =
      Format(Localization::Get("SHORTAGE"), Localization::Get("MESSAGEBOX_NEED_RECOURCES"), Localization::List(names));
  if (!first.city || building.isGang()) return text;
  const auto add = [&](const std::string& sentence) {
    text = Format(Localization::Get("SHORTAGE_WAY"), text, sentence);
  };
  int count = 0;
  // The order is the priority: a pack already bought comes first, one still to buy last. All six
  // are worked out before the loop starts.
  for (const std::string& way : {InPacks(first, true), AtWorks(first), InOtherCity(first), ByItself(first),
                                 ByBuilding(first), InPacks(first, false)}) {
    // Empty ways are skipped before the count goes up. Of "", A, B, "", C, "" the text gets A and
    // B, and C is dropped as the third.
    if (way.empty() || ++count > MOST_WAYS) continue;
    // With several goods named, the first way is preceded by a sentence that tells which of them
    // is meant.
    if (count == 1 && names.size() > 1) add(Format(Localization::Get("SHORTAGE_OF"), names[0]));
    add(way);
  }
  return text;
}

std::string ExplainHindrance(const MapObjId& building, const Stocks& price, const Stocks& held) {
  constexpr int32_t CENTRE_IN_RUINS = 1206;
  return IsCentreInRuins(building) ? Localization::GetErrMsg(CENTRE_IN_RUINS) : ExplainShortage(building, price, held);
}

}  // namespace kx
