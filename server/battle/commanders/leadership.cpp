/*
 * Turns money and a city's steel, rubber and oil into experience, and experience into levels that
 * bring leadership points. OfferStudy tells a client the rates and what the commander's cities
 * hold. StudyLeadership checks a request, has the city pay and hands the gain to GainStudy, which
 * moves the saved LeadershipStudy on. The top level is known by the lack of a row after it, so
 * both of them look for level + 1 in the table.
 */
#include "server/battle/commanders/leadership.hpp"

#include "config/battlefield.hpp"
#include "config/client.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/login.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/world.hpp"

namespace server {

/// Of a commander.
struct LeadershipStudy {
  int32_t level = 0;
  int32_t experience = 0;  ///< within that level
};

namespace {

using namespace kx::ls::protocol::login;

/// The texts of these stand in assets/texts/affairs.txt.
enum StudyCode : int32_t { StudyNotOpen = 1350, StudyComplete = 1351, NothingToStudyWith = 1352 };

// The experience that a unit of each gives.
constexpr float MONEY_SCALE = 0.125f, STEEL_SCALE = 0.25f, RUBBER_SCALE = 0.5f, OIL_SCALE = 0.5f;

const kx::path::LeaderShipPointLevel* FindStudyLevel(const Commander& commander, int32_t level) {
  return commander.battle.world.tables.GetConfig<kx::path::TLeaderShipPointLevel>().Get(level);
}

// Asked only when somebody studies: OfferStudy answers before that level is reached, too.
bool IsStudyOpen(const Commander& commander) {
  const auto& limits = commander.battle.world.tables.GetConfig<kx::path::TFunctionOpenLimit>();
  return LevelReached(commander) >= limits.LevelFor(limits.STUDYING_LEADERSHIP, 1);
}

StudyCityInfo DescribeStudyCity(const Unit& city) {
  const auto held = [&](int32_t goods) { return static_cast<float>(AmountHeld(city, goods)); };
  // The storage counts once for each of the three goods, so a storage of 1000 gives a total of
  // 3000. Money belongs to the commander and isn't part of either sum.
  StudyCityInfo info{.id = city.Id(),
                     .name = city.seen.name,
                     .isCapital = city.Owner()->Capital() == &city,
                     .level = city.seen.level,
                     .steel = held(Good::STEEL),
                     .rubber = held(Good::RUBBER),
                     .oil = held(Good::OIL),
                     .totalResource = 3.0f * static_cast<float>(StorageOf(city))};
  info.currentResource = info.steel + info.rubber + info.oil;
  return info;
}

/// What both replies tell. Clients add the VIP level's points to the total themselves.
template <class Reply>
Reply DescribeStudy(const Commander& commander) {
  const LeadershipStudy& study = commander.State<LeadershipStudy>();
  return {.totalLeader = LeadershipOfLevel(commander) + LeadershipStudied(commander),
          .battleLeader = LeadershipOfLevel(commander),
          .studyLeader = study.level,
          .exp = study.experience,
          .battleLevel = LevelReached(commander),
          .fortune = commander.money};
}

LeaderMaxLimitRep::Data OfferStudy(Commander& commander, const LeaderMaxLimitReq::Data&) {
  auto reply = DescribeStudy<LeaderMaxLimitRep::Data>(commander);
  // The same constants that StudyLeadership reckons with, so that a client's forecast can agree
  // with the gain.
  reply.fortuneScale = MONEY_SCALE;
  reply.steelScale = STEEL_SCALE;
  reply.rubberScale = RUBBER_SCALE;
  reply.oilScale = OIL_SCALE;
  for (const Unit* city : CitiesOf(commander)) reply.studyCityList.Add(DescribeStudyCity(*city));
  return reply;
}

// One gain can bring several levels. If level 0 needs 100 and level 1 needs 200, 50 held and 270
// gained make 320: 100 and then 200 are taken off, which leaves 20 at level 2.
void GainStudy(Commander& commander, int64_t gain) {
  LeadershipStudy& study = commander.State<LeadershipStudy>();
  int64_t experience = study.experience + gain;
  for (; FindStudyLevel(commander, study.level + 1); ++study.level) {
    const int32_t needed = FindStudyLevel(commander, study.level)->exp;
    if (experience < needed) break;
    experience -= needed;
  }
  // At the top level there is nothing left to fill, so the surplus is dropped.
  study.experience = FindStudyLevel(commander, study.level + 1) ? static_cast<int32_t>(experience) : 0;
  commander.NoteChange();
}

StudyLeaderRep::Data StudyLeadership(Commander& commander, const StudyLeaderReq::Data& ask) {
  Unit& city = commander.Own(ask.id);
  if (!city.IsCity()) throw Refusal(NotPossible);
  if (!IsStudyOpen(commander)) throw Refusal(StudyNotOpen);
  if (!FindStudyLevel(commander, commander.State<LeadershipStudy>().level + 1)) throw Refusal(StudyComplete);

  Amounts price;
  int64_t gain = 0;
  const auto give = [&](int32_t goods, float amount, float scale) {
    // Written as a negation so that NaN, which fails every comparison, is refused along with
    // negative amounts.
    if (!(amount >= 0)) throw Refusal(BadGoods);
    price.Set(goods, Whole(amount));
    // Only the whole amount that is paid earns experience, and each of the goods is made whole by
    // itself before it is added: 80 money and 40 steel give 10 + 10.
    gain += Whole(static_cast<float>(Whole(amount)) * scale);
  };
  give(Good::MONEY, ask.fortune, MONEY_SCALE);
  give(Good::STEEL, ask.steel, STEEL_SCALE);
  give(Good::RUBBER, ask.rubber, RUBBER_SCALE);
  give(Good::OIL, ask.oil, OIL_SCALE);
  // Refused ahead of Pay, so that nobody pays for no gain, as when all four amounts are 0.
  if (gain == 0) throw Refusal(NothingToStudyWith);
  Pay(city, price);
  GainStudy(commander, gain);

  auto reply = DescribeStudy<StudyLeaderRep::Data>(commander);
  reply.studyCity = DescribeStudyCity(city);
  return reply;
}

const Feature leadership = {
    Saved<LeadershipStudy>("leadershipStudy"),
    On<LeaderMaxLimitReq, LeaderMaxLimitRep>(OfferStudy),
    On<StudyLeaderReq, StudyLeaderRep>(StudyLeadership),
};

}  // namespace

int32_t LeadershipStudied(const Commander& commander) {
  // The row tells the points for the level as a whole, so those of lower levels aren't added up.
  const auto* level = FindStudyLevel(commander, commander.State<LeadershipStudy>().level);
  return level ? level->lSP : 0;
}

}  // namespace server
