// What testers tell a battle to do. Places are always what the camera looks at.

#include <fmt/format.h>

#include "protocol/ls/gametest.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/handlers.hpp"
#include "server/testers.hpp"

namespace server {
namespace {

using kx::ls::protocol::gametest::TestCommand;
using kx::ls::protocol::gametest::TestCommandRes;

// A word that isn't in the table is treated as a misfit of the arguments, not as some default
// side.
Side ParseSide(const std::string& word) {
  static const std::map<std::string, Side> SIDES = {{"own", Side::Own},
                                                    {"friend", Side::Friend},
                                                    {"neutral", Side::Neutral},
                                                    {"rival", Side::Rival},
                                                    {"enemy", Side::Enemy}};
  const auto side = SIDES.find(word);
  if (side == SIDES.end()) throw Arguments::Misfit();
  return side->second;
}

std::string PlaceTroops(Commander& commander, Arguments& words) {
  constexpr int32_t MOST_TROOPS = 10'000, LARGEST_TROOP = 20'000;
  // The words are taken in their order, so an optional one can be left out only together with
  // those after it. "101 20 enemy" stands for 20 enemy troops of kind 101, in the size that
  // `Staging` starts with.
  Staging staging{.kind = words.Number(), .spawns = true};
  // The caps keep a slip of the keyboard from flooding the battle. They bound the numbers only
  // from above.
  if (!words.IsEmpty()) staging.troops = std::min(words.Number(), MOST_TROOPS);
  if (!words.IsEmpty()) staging.side = ParseSide(words.Word());
  if (!words.IsEmpty()) staging.size = std::min(words.Number(), LARGEST_TROOP);
  // Checked when all words have been read, so a misfit among them is reported before an unknown
  // kind.
  if (!commander.battle.FindKind(staging.kind)) return "there is no such weapon";
  return fmt::format("{} placed", Stage(commander, staging).size());
}

std::string ClearTroops(Commander& commander, Arguments&) {
  // Takes the battle as a whole; the place that the camera looks at plays no part.
  ClearStage(commander.battle);
  return "all troops are gone";
}

/// The centre nearest to what he looks at; null when there is none near.
Unit* FindCentreInFocus(const Commander& commander) {
  constexpr float RADIUS = 300;
  const Vector2D& focus = commander.view.target;
  Unit* nearest = nullptr;
  commander.battle.ForEachNear(focus, RADIUS, [&](Unit& unit) {
    // Of two centres at the same distance, the one met first stays.
    if (unit.IsCentre() && (!nearest || Distance(focus, unit.Place()) < Distance(focus, nearest->Place())))
      nearest = &unit;
  });
  return nearest;
}

constexpr const char* NO_CENTRE = "look at a city or another centre first";

std::string RuinCentre(Commander& commander, Arguments&) {
  Unit* centre = FindCentreInFocus(commander);
  if (!centre) return NO_CENTRE;
  // The annexes are found and beaten while the centre still stands; it falls last.
  for (Unit* annex : AnnexesOf(*centre)) Beat(*annex, nullptr);
  Beat(*centre, nullptr);
  return "it lies in ruins";
}

std::string TakeCentre(Commander& commander, Arguments&) {
  Unit* centre = FindCentreInFocus(commander);
  if (!centre) return NO_CENTRE;
  HandOver(*centre, commander.id);
  return "it is yours";
}

// Durations come in milliseconds, and buffs want seconds: "90s" arrives as 90000 and becomes 90.
// Parts of a second are dropped. The limit is applied before the cast, as a very long time
// wouldn't fit into 32 bits.
int32_t SecondsOf(Arguments& words) {
  return static_cast<int32_t>(std::min<int64_t>(words.Duration() / 1000, INT32_MAX));
}

std::string ProtectCentre(Commander& commander, Arguments& words) {
  Unit* centre = FindCentreInFocus(commander);
  if (!centre) return NO_CENTRE;
  // Goes to the centre in view, whoever owns it.
  AddBuff(*centre, PROTECTION, SecondsOf(words));
  return "it is protected";
}

std::string GiveBuff(Commander& commander, Arguments& words) {
  const int32_t buffId = words.Number();
  // Goes to the commander himself and not to a unit, so it needs no centre in view. The id is
  // passed on as typed.
  AddBuff(commander, buffId, SecondsOf(words));
  return "it is in force";
}

std::string GiveStock(Commander& commander, Arguments& words) {
  // The goods are read before the count, since declarators are initialized from left to right.
  const int32_t goods = words.Number(), count = words.Number();
  Unit* capital = commander.Capital();
  if (!capital) return "you have no city";
  Receive(*capital, {{goods, count}});
  // Tells what the capital holds after the gift rather than repeating the count that was typed.
  return fmt::format("your capital has {} now", AmountHeld(*capital, goods));
}

std::string GiveExperience(Commander& commander, Arguments& words) {
  GainExperience(commander, words.Number());
  return "given";
}

std::string SkipTime(Commander& commander, Arguments& words) {
  // Asked of the world that the battle belongs to, not of this battle alone.
  commander.battle.world.Skip(words.Duration());
  return "it has passed";
}

TestCommandRes::Data ObeyTester(Commander& commander, const TestCommand::Data& ask) {
  // The text that a command returns goes back to the tester as the reply, including those that
  // explain why nothing was done.
  return {Obey(commander, ask.command.Stored())};
}

// The second text of each command shows its arguments, with brackets around those that may be
// missing. It must be kept in step with what the function reads from its words.
const Feature commands = {
    On<TestCommand, TestCommandRes>(ObeyTester),
    Command("troops", "WEAPON (TROOPS) (own|friend|neutral|rival|enemy) (SIZE)", PlaceTroops),
    Command("clear", "", ClearTroops),
    Command("ruin", "", RuinCentre),
    Command("take", "", TakeCentre),
    Command("protect", "TIME", ProtectCentre),
    Command("buff", "BUFF TIME", GiveBuff),
    Command("give", "GOODS COUNT", GiveStock),
    Command("exp", "COUNT", GiveExperience),
    Command("wait", "90s|15m|8h", SkipTime),
};

}  // namespace
}  // namespace server
