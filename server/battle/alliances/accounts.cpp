/*
 * Keeps a list for each alliance of what its centres have spent, sent and received. Both Note
 * functions pick the centres concerned, build the texts and hand them to AddToAccounts, then write
 * the same event to the alliance's log. The lists are kept by the owner's id, which for an
 * alliance's centre is the alliance's, and GangAccountsOf looks them up by it. They are saved with
 * the battle and emptied at its end.
 */
#include "server/battle/alliances/accounts.hpp"

#include <fmt/format.h>

#include "base/text.hpp"
#include "config/goods.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/occasions.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

using kx::ls::protocol::globallist::GangLogInfo;

/// Of a battle.
struct GangAccounts {
  kxio::Map<int64_t, kxio::List<GangLogInfo>> byGang;  ///< the newest first
};

namespace {

/// Clients read the lists of goods of what was spent in pairs, and all others in fours.
enum EntryType : int32_t { Gift = 5, Convoy = 6, Spent = 7 };
// Entries of type Spent take their text from GangExpense instead.
enum EntryText : int32_t { Donation = 501, Delivery = 601 };

/// Each lot begins with the name of the goods and ends with their count.
kxio::Text ListLots(const Battle& battle, const Amounts& goods, EntryType type) {
  const auto& table = battle.world.tables.GetConfig<kx::path::TGoods>();
  std::string list;
  for (const auto& [id, count] : goods) {
    const auto* row = table.Get(id);
    if (!row || count < 1) continue;
    // Goods 3 of type 2 named Oil, 50 of them, give "Oil|50|" when spent and "Oil|3|2|50|"
    // otherwise.
    const std::string between = type == Spent ? "" : fmt::format("{}|{}|", id, int32_t{row->goodsType});
    list += fmt::format("{}|{}{}|", row->name.Stored(), between, count);
  }
  return list;
}

void AddToAccounts(const Unit& centre, EntryType type, int32_t text, std::initializer_list<LogValue> values) {
  constexpr size_t MOST_ENTRIES = 100;
  Battle& battle = centre.battle;
  auto& entries = battle.State<GangAccounts>().byGang.GetOrAdd(centre.OwnerId());
  // The newest stand first, so the last is the oldest. Removing one is enough, as each call adds
  // one.
  if (entries.Size() == MOST_ENTRIES) entries.RemoveAt(MOST_ENTRIES - 1);
  GangLogInfo entry{battle.world.clock.Now(), type, text};
  for (const LogValue& each : values) entry.paramMap.Add({fmt::format("{{{}}}", each.name), each.value});
  entries.Insert(0, entry);
}

const Feature gangAccounts = {
    Saved<GangAccounts>("gangAccounts"),
    When(BattleEnds, [](Battle& battle) { battle.State<GangAccounts>() = {}; }),
};

}  // namespace

void NoteGangExpense(const Commander& spender, const Unit& building, GangExpense expense, const Amounts& price) {
  const Unit* city = CityOf(building);
  if (!city || !IsGangCentre(*city)) return;
  AddToAccounts(*city, Spent, static_cast<int32_t>(expense),
                {{"0", spender.role.name}, {"1", NameInAccounts(*city)}, {"2", ListLots(city->battle, price, Spent)}});
  WriteGangLog(*city, LogKind::GangSpent,
               {{"spender", spender.role.name}, {"city", city->seen.name}, {"goods", price}});
}

void NoteGangConvoy(const Commander* sender, const Unit& from, const Unit& to, const Amounts& goods) {
  // Goods that a commander sends from a centre of his own are a gift and bear his name. All else
  // is a convoy and bears the name of the centre it left.
  const bool isGift = sender && !IsGangCentre(from);
  const EntryType type = isGift ? Gift : Convoy;
  const Unit* former = nullptr;
  for (const Unit* city : {&from, &to}) {
    // One entry serves both cities of an alliance.
    if (!IsGangCentre(*city) || (former && former->OwnerId() == city->OwnerId())) continue;
    former = city;
    AddToAccounts(*city, type, isGift ? Donation : Delivery,
                  {{"0", isGift ? sender->role.name : NameInAccounts(from)},
                   {"1", NameInAccounts(to)},
                   {"2", ListLots(from.battle, goods, type)}});
    WriteGangLog(*city, LogKind::GangConvoy, {{"from", from.seen.name}, {"to", to.seen.name}, {"goods", goods}});
  }
}

kxio::List<GangLogInfo> GangAccountsOf(const Commander& commander) {
  const Alliance* alliance = GangOf(commander);
  const auto* entries = alliance ? commander.battle.State<GangAccounts>().byGang.Find(alliance->id) : nullptr;
  return entries ? *entries : kxio::List<GangLogInfo>();
}

kxio::Text NameInAccounts(const Unit& centre) {
  const std::string name = base::Replace(centre.seen.name.Stored(), "|", "¦");  // which separates goods there
  return IsGangCentre(centre) ? Words("GANG_CITY_NAME", "##ARMYTYPE_GANG_CITY", name) : kxio::Text(name);
}

// Call it once the centre has its new name, from which the new text is made. The former name must
// be as NameInAccounts gave it, since whole values are compared.
void RenameInAccounts(const Unit& centre, const kxio::Text& formerName) {
  auto* entries = centre.battle.State<GangAccounts>().byGang.Find(centre.OwnerId());
  if (!entries) return;
  const kxio::Text name = NameInAccounts(centre);
  for (GangLogInfo& entry : *entries) {
    for (auto& word : entry.paramMap) {
      if (word.value == formerName) word.value = name;
    }
  }
}

}  // namespace server
