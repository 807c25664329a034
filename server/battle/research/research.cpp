/*
 * Lets commanders study technologies level by level, one study at a time, and turns what they know
 * into factors for their units and arsenals. An order is checked against the tech table and the
 * year of the war, paid by the capital and noted with its end. A check that runs every second
 * moves finished studies into the map of known levels. Effects are worked out from that map
 * whenever figures are counted, so the commander's state holds no factors. The replies to the
 * client are derived from the same state and table.
 */
#include "server/battle/research/research.hpp"

#include "base/numbers.hpp"
#include "base/text.hpp"
#include "config/kinds.hpp"
#include "config/tech.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/tech_state.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"

namespace server {

/// Of a commander.
struct Research {
  // Lower levels needn't be kept: BeginStudy accepts no level but the next, so whoever has the row
  // of level 3 has been through 1 and 2.
  kxio::Map<int32_t, int32_t> known;  ///< by technology, the row of its highest level
  int32_t project = 0;                ///< the row that is being studied; 0 for none
  // In milliseconds. It isn't cleared when a study ends or is stopped, so it means something only
  // while `project` isn't 0.
  int64_t end = 0;                    ///< of that, on the battle's clock
};

namespace {

using namespace kx::ls::protocol::army;
using kx::TechState;
using kx::protocol::common::TechStudyState;
using kx::resouce::tech::TechInfo;

constexpr int32_t FIRST_YEAR = 1939, LAST_YEAR = 1945;

const kx::resouce::tech::Tech& TechTable(const Commander& commander) {
  return commander.battle.world.tables._configTech;
}

const TechInfo* FindStudy(const Commander& commander, int32_t id) { return TechTable(commander).techInfos.Find(id); }

int32_t KnownLevel(const Commander& commander, int32_t node) {
  const int32_t* id = commander.State<Research>().known.Find(node);
  const TechInfo* row = id ? FindStudy(commander, *id) : nullptr;
  // 0 stands for a technology that he hasn't begun, and also for a known row that the table no
  // longer has.
  return row ? row->level : 0;
}

/// The level that comes next, or the last one when he knows them all.
const TechInfo& CurrentLevel(const Commander& commander, int32_t node) {
  // With 2 of 3 levels known, this looks for level 3. With all 3 known it is 4, which no row has,
  // so the search ends at level 3.
  const int32_t next = KnownLevel(commander, node) + 1;
  const TechInfo* found = nullptr;
  for (const auto& [id, row] : TechTable(commander).techInfos) {
    // The table is keyed by row, not by technology, so all rows are searched for the highest level
    // up to `next`.
    if (row.secondType == node && row.level <= next && (!found || row.level > found->level)) found = &row;
  }
  if (!found) throw Refusal(NoSuchStudy);
  return *found;
}

/// The years of the war share out the battle's time; without a time limit each takes an hour.
int64_t YearLength(const Battle& battle) {
  const int64_t left = battle.LeftTime();
  // A battle of seven hours in all gives each of the seven years one hour. The lower bound of 1
  // keeps the divisions by this length from dividing by zero.
  return left > 0 ? std::max<int64_t>(1, (battle.Elapsed() + left) / (LAST_YEAR - FIRST_YEAR + 1)) : HOUR;
}

int32_t YearOf(const Battle& battle) {
  // With years of one hour, two and a half hours into the battle it is 1941. Battles that run on
  // stay in the last year.
  return static_cast<int32_t>(std::min<int64_t>(LAST_YEAR, FIRST_YEAR + battle.Elapsed() / YearLength(battle)));
}

/// The capital pays it.
Amounts PriceOfStudy(const TechInfo& row) {
  Amounts price = {{Good::MONEY, row.costMoney}, {Good::PEOPLE, row.costPeople}};
  // Money and people are part of every price; the third goods are optional, and a key of 0 means
  // that there are none.
  if (row.resId_key1 != 0) price.Set(row.resId_key1, row.num_value1);
  return price;
}

bool KnowsWhatItNeeds(const Commander& commander, const TechInfo& row) {
  // The ids are separated by "|", and all of them must be known: "12|15" asks for both. A row that
  // names none passes.
  return std::ranges::all_of(base::ParseNumbers(row.preRequisites.Stored(), "|"),
                             [&](int32_t id) { return HasStudied(commander, id); });
}

TechState StateOfStudy(const Commander& commander, const TechInfo& row) {
  // The order decides which state wins. What is known or running is told before needs are looked
  // at, and missing needs hide a missing price. Red thus means that the needs are met, but the
  // capital can't pay or the year hasn't come.
  if (HasStudied(commander, row.id)) return TechState::eOrangeAll;
  if (commander.State<Research>().project == row.id) return TechState::eBlue;
  if (!KnowsWhatItNeeds(commander, row)) return TechState::eGray;
  const bool canPay = commander.Capital() && CanPay(*commander.Capital(), PriceOfStudy(row));
  return canPay && YearOf(commander.battle) >= row.historicalYear ? TechState::eGreen : TechState::eRed;
}

TechStudyState DescribeStudy(const Commander& commander, const TechInfo& row) {
  const Research& research = commander.State<Research>();
  // The running study tells its time left; any other row names the study that is running instead,
  // or 0. The time is kept from going below 0, as the end may have passed before the next check
  // comes.
  const bool isRunning = research.project == row.id;
  return {.id = row.id,
          .state = static_cast<int32_t>(StateOfStudy(commander, row)),
          .timeLeft = isRunning ? SecondsUp(std::max<int64_t>(0, research.end - commander.battle.Elapsed())) : 0,
          .studyingId = isRunning ? 0 : research.project,
          .timeCost = row.costTime};
}

TechOverViewRes::Data DescribeResearch(Commander& commander, const TechOverViewReq::Data&) {
  const Battle& battle = commander.battle;
  // With years of one hour, after two and a half hours half of the year is gone and 30 minutes are
  // left.
  const int64_t year = YearLength(battle), gone = battle.Elapsed() % year;
  TechOverViewRes::Data reply{.techStudyBean = {.curYear = YearOf(battle),
                                                .nextYear = YearOf(battle) + 1,
                                                .curProgress = static_cast<float>(gone) / static_cast<float>(year),
                                                .timeLeft = SecondsUp(year - gone),
                                                .efficiency = 1}};
  for (const auto& [id, row] : TechTable(commander).techInfos) {
    // Adding 0 for unknown rows isn't idle: it creates the entry, so types without points are
    // listed as well.
    reply.techPoints.GetOrAdd(row.firstType) += HasStudied(commander, id) ? row.techScore : 0;
  }
  if (const TechInfo* project = FindStudy(commander, commander.State<Research>().project)) {
    reply.curTechStudyState = DescribeStudy(commander, *project);
    // The price is paid in full at the start, so what is used equals what is needed.
    reply.techStudyBean.peopleUsed = reply.techStudyBean.peopleNeed = project->costPeople;
    reply.techStudyBean.consumeMoney = project->costMoney;
  }
  return reply;
}

TechTreeRes::Data DescribeTree(Commander& commander, const TechTreeReq::Data& ask) {
  TechTreeRes::Data reply;
  for (const auto& [id, node] : TechTable(commander).secondTechTypes) {
    if (node.firstType != ask.firstId) continue;
    TechStudyState& state = reply.owedTechTree.GetOrAdd(id);
    state = DescribeStudy(commander, CurrentLevel(commander, id));
    // The tree marks what he has; whether he can study the next level is told when he looks at it.
    const auto next = TechState(state.state);
    // With level 1 of 3 known, the state of level 2 might be green, red or gray, and becomes
    // eOrangeOne here. A running study stays blue, and a complete technology stays eOrangeAll.
    const bool isBetweenLevels =
        KnownLevel(commander, id) > 0 && next != TechState::eOrangeAll && next != TechState::eBlue;
    if (isBetweenLevels) state.state = static_cast<int32_t>(TechState::eOrangeOne);
  }
  return reply;
}

CheckStudyTechRes::Data CheckStudy(Commander& commander, const CheckStudyTechReq::Data& ask) {
  const TechInfo& row = CurrentLevel(commander, ask.secondId);
  // Goods lie in the capital, so without one he holds 0 of them; the money below is read from the
  // commander himself.
  const auto held = [&](int32_t goods) { return commander.Capital() ? AmountHeld(*commander.Capital(), goods) : 0; };
  return {.curTechStudyState = DescribeStudy(commander, row),
          .currMoney = Whole(commander.money),
          .currPeople = held(Good::PEOPLE),
          .currReses = {{row.resId_key1, held(row.resId_key1)}},
          .curYear = YearOf(commander.battle)};
}

void BeginStudy(Commander& commander, int32_t id) {
  Research& research = commander.State<Research>();
  const TechInfo* row = FindStudy(commander, id);
  // Refuses rows that he knows already as well as those that skip a level.
  if (!row || row->level != KnownLevel(commander, row->secondType) + 1) throw Refusal(NoSuchStudy);
  if (research.project != 0) throw Refusal(StudyRunsAlready);
  if (!KnowsWhatItNeeds(commander, *row)) throw Refusal(StudyNeedsOthers);
  if (YearOf(commander.battle) < row->historicalYear) throw Refusal(StudyAheadOfItsTime);
  if (!commander.Capital()) throw Refusal(NoCity);
  // Payment comes before the study is noted, so if it is refused, no study has begun.
  Pay(*commander.Capital(), PriceOfStudy(*row));
  research.project = id;
  // The table counts in seconds, the battle's clock in milliseconds: 600 becomes 600000.
  // Multiplying in 64 bits keeps long studies from overflowing.
  research.end = commander.battle.Elapsed() + row->costTime * int64_t(1000);
}

void StopStudy(Commander& commander, int32_t id) {
  const TechInfo* row = FindStudy(commander, id);
  // The id must be that of the running study, so a late request can't stop one that was begun
  // since.
  if (!row || commander.State<Research>().project != id) throw Refusal(NoSuchStudy);
  // This has to stand before the project is cleared, or a refusal would lose both the study and
  // its price.
  if (!commander.Capital()) throw Refusal(NoCity);  // nobody could take the price back
  commander.State<Research>().project = 0;
  // The whole price comes back however far the study had got, and goes to the present capital,
  // even if another one paid.
  Receive(*commander.Capital(), PriceOfStudy(*row));
}

void FinishStudies(Battle& battle) {
  for (auto& [role, commander] : battle.commanders) {
    Research& research = commander.State<Research>();
    if (research.project == 0 || research.end > battle.Elapsed()) continue;
    // The project is cleared even if its row is gone from the table, so that the commander can
    // begin another.
    const TechInfo* row = FindStudy(commander, std::exchange(research.project, 0));
    if (row) research.known.Set(row->secondType, row->id);
    // Comes after the new level is noted, so that whatever the units recount already includes it.
    for (Unit* unit : battle.UnitsOf(role)) unit->Refresh();
    commander.NoteChange();
  }
}

/// Calls `visit(what, factor, whom)` for each technology that he knows; the table tells what these are.
template <class Visit>
void ForEachEffect(const Commander& commander, Visit visit) {
  for (const auto& [node, id] : commander.State<Research>().known) {
    // Just the row of the highest level counts, so the effect of a level replaces that of the one
    // before and isn't added to it.
    const TechInfo* row = FindStudy(commander, id);
    if (!row) continue;
    const auto words = base::Split(row->effects.Stored(), ",");
    // An effect has three words: "attack,10,3" becomes "attack", 1.1 and 3. Rows with another
    // number of words have no effect here.
    if (words.size() != 3) continue;
    // A word that isn't a number counts as 0, which as a percentage gives a factor of 1 and
    // changes nothing.
    const auto number = [&](size_t index) { return base::TryParse<int32_t>(words[index]).value_or(0); };
    visit(words[0], 1 + static_cast<float>(number(1)) / 100, number(2));
  }
}

void CountResearch(const Unit& unit, Figures& figures) {
  // Ties the words of the table to the figures they change. "yield" is treated apart, because its
  // last number names goods and not a type of defence.
  static constexpr std::pair<std::string_view, float Figures::*> FIGURES[] = {{"attack", &Figures::attack},
                                                                              {"defence", &Figures::defence},
                                                                              {"range", &Figures::range},
                                                                              {"speed", &Figures::speed},
                                                                              {"view", &Figures::view}};
  if (!unit.Owner()) return;
  ForEachEffect(*unit.Owner(), [&](std::string_view what, float factor, int32_t whom) {
    if (what == "yield" && ProductOf(unit) == whom) figures.yield *= factor;
    for (const auto& [name, figure] : FIGURES) {
      // Factors of several technologies multiply: 1.1 and 1.2 make 1.32.
      if (what == name && unit.type.defenceType == whom) figures.*figure *= factor;
    }
  });
}

// Starting and stopping differ only in the order they carry out. ResultOf supplies the code for
// the reply, which repeats the id that was asked for.
template <class Request, class Reply>
Addition OnStudyOrder(void (*order)(Commander&, int32_t)) {
  return On<Request, Reply>([order](Commander& commander, const typename Request::Data& ask) {
    return typename Reply::Data{ResultOf([&] { order(commander, ask.id); }), ask.id};
  });
}

const Feature battleResearch = {
    Saved<Research>("research"),
    When(SecondPasses, FinishStudies),
    When(FiguresCounted, CountResearch),
    On<TechOverViewReq, TechOverViewRes>(DescribeResearch),
    On<TechTreeReq, TechTreeRes>(DescribeTree),
    On<CheckStudyTechReq, CheckStudyTechRes>(CheckStudy),
    OnStudyOrder<StudyTechReq, StudyTechRes>(BeginStudy),
    OnStudyOrder<CancelCurTechReq, CancelCurTechRes>(StopStudy),
};

}  // namespace

// Compares levels, so with level 3 known it holds for levels 1 and 2 of that technology too. An id
// without a row is never studied.
bool HasStudied(const Commander& commander, int32_t techId) {
  const TechInfo* row = FindStudy(commander, techId);
  return row && KnownLevel(commander, row->secondType) >= row->level;
}

float ArsenalTimeFactor(const Commander& commander) {
  float time = 1;
  ForEachEffect(commander, [&](std::string_view what, float factor, int32_t) {
    // The factor is one of speed, so the time is divided by it: effects of 25 and 60 percent give
    // 1 / 1.25 / 1.6 = 0.5. The third word of the effect plays no part.
    if (what == "arsenal") time /= factor;
  });
  return time;
}

}  // namespace server
