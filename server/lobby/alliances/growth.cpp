// An alliance's level and technology. Members get materials every day; what they give becomes experience, gold and
// technology points. The buildings of the base have the alliance's level.

#include <algorithm>

#include "base/text.hpp"
#include "config/alliance.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/log.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/rules.hpp"
#include "server/testers.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::gang;
using kx::lobby::protocol::log::LobbyLogType;
using kx::path::LobbyGangTechinfo;

constexpr int32_t DAILY_MATERIALS = 300, MOST_MATERIALS = 3000;
constexpr int32_t GOLD_PER_MATERIAL = 5, MATERIALS_PER_POINT = 5;

// The level.

bool IsAtTopLevel(const World& world, const Alliance& alliance) {
  // The top is known by the next level having no experience set. GainExp asks this before each
  // step, which also keeps it from climbing through levels that cost nothing.
  return ExpOfAllianceLevel(world, alliance.level + 1) == 0;
}

GangLevelUpInfoRes::Data TellAllianceLevel(Session& session, const GangLevelUpInfoReq::Data&) {
  const Alliance& alliance = OwnAlliance(session.world, session.role);
  return {alliance.level, alliance.exp, session.role.State<Membership>().materials};
}

/// At the top level materials still bring gold and points.
LobbyGangLevelUpRes::Data GiveMaterials(Session& session, const LobbyGangLevelUpReq::Data& ask) {
  auto& [world, role] = session;
  Alliance& alliance = OwnAlliance(world, role);
  // Comes before any change, so a refused gift leaves both the member and the alliance as they
  // were.
  CheckMaterials(role, ask.materials);
  TakeMaterials(world, alliance, role, ask.materials);
  // Read after TakeMaterials, so `given` already includes this gift and `before` is worked back
  // from it.
  const int64_t given = alliance.FindMember(role.id)->contribution, before = given - ask.materials;
  // Points follow the member's total rather than the single gift, so small gifts add up. With 3
  // given before and 4 now, 7 / 5 - 3 / 5 brings 1 point, though 4 alone would bring none.
  alliance.research.points += static_cast<int32_t>(given / MATERIALS_PER_POINT - before / MATERIALS_PER_POINT);
  alliance.gold += ask.materials * GOLD_PER_MATERIAL;
  GainExp(world, alliance, ask.materials, role.id);
  return {};
}

void HandOutMaterials(World& world, Role& role) {
  if (!AllianceOf(world, role)) return;
  int32_t& materials = role.State<Membership>().materials;
  // Fills up to the limit but never takes away: 2900 becomes 3000, while a member who already has
  // more than 3000 keeps it. The tester command can put him there.
  materials = std::max(materials, std::min(materials + DAILY_MATERIALS, MOST_MATERIALS));
}

// Studies.

const LobbyGangTechinfo* FindAllianceTech(const World& world, int32_t id) {
  return world.tables.GetConfig<kx::path::TLobbyGangTechinfo>().Get(id);
}

// Gives 0 when nothing is being studied or the technology isn't in the tables. FinishStudy relies
// on the latter to clear such a study.
int64_t StudyTimeLeft(const World& world, const AllianceResearch& research) {
  const auto* tech = FindAllianceTech(world, research.studying);
  const int64_t time = tech ? tech->costTime * SECOND : 0;
  return world.clock.TimeLeft(research.studyStart + time, time);
}

// Called as time passes and again before the tree is shown, so that a client isn't told of a study
// that is already over. Calling it once more does no harm, because `studying` is then 0.
void FinishStudy(World& world, Alliance& alliance) {
  AllianceResearch& research = alliance.research;
  if (!research.studying || StudyTimeLeft(world, research) > 0) return;
  // Clears the study while fetching its row. If the row is missing, the alliance is free for
  // another study, and nothing is added or logged.
  const auto* tech = FindAllianceTech(world, std::exchange(research.studying, 0));
  if (!tech) return;
  research.studied.Add(tech->id);
  WriteLog(world, alliance, LobbyLogType::GangInfo, "GANG_LOG_STUDIED", {tech->name.Stored()});
}

LobbyGangTechInfoTreeRep::Data TellAllianceTechs(Session& session, const LobbyGangTechInfoTreeReq::Data&) {
  Alliance& alliance = OwnAlliance(session.world, session.role);
  FinishStudy(session.world, alliance);
  const AllianceResearch& research = alliance.research;
  LobbyGangTechInfoTreeRep::Data reply{
      .studiedTechs = research.studied, .techPoints = research.points, .gangGold = static_cast<float>(alliance.gold)};
  reply.studyingTech.valid = research.studying != 0;
  reply.studyingTech.id = research.studying;
  reply.studyingTech.leftTime = SecondsUp(StudyTimeLeft(session.world, research));
  return reply;
}

// One study at a time. The checks all come before the first change, so a refusal costs neither
// gold nor points.
void BeginStudy(Session& session, Alliance& alliance, const LobbyGangTechinfo& tech) {
  AllianceResearch& research = alliance.research;
  if (research.studying) throw Refusal(AllianceCode::StudyUnderWay);
  const auto isStudied = [&](int32_t id) { return research.studied.Contains(id); };
  // Studied already, too low a level, too few points and a missing prerequisite share one answer;
  // only the lack of gold has its own.
  if (isStudied(tech.id) || alliance.level < tech.needBuildingLevel || research.points < tech.costTechPoints ||
      !std::ranges::all_of(tech.Prerequisites(), isStudied)) {
    throw Refusal(AllianceCode::CannotStudy);
  }
  if (alliance.gold < tech.costGold) throw Refusal(AllianceCode::NotEnoughGold);
  alliance.gold -= tech.costGold;
  research.points -= tech.costTechPoints;
  research.studying = tech.id;
  // Just the start is kept. The end is worked out from the table each time, so a changed
  // `costTime` also applies to a study under way.
  research.studyStart = session.world.clock.Now();
  WriteLog(session.world, alliance, LobbyLogType::GangWarehouseOut, "GANG_LOG_STUDY",
           {session.role.name.Stored(), std::to_string(tech.costGold), tech.name.Stored()});
}

/// Gives back what it has cost.
void StopStudy(Alliance& alliance, const LobbyGangTechinfo& tech) {
  // The client has to name the study that is running. A second stop finds `studying` at 0 and is
  // refused, so the cost comes back once. The time already spent makes no difference to the sum.
  if (alliance.research.studying != tech.id) throw Refusal(AllianceCode::CannotStudy);
  alliance.research.studying = 0;
  alliance.research.points += tech.costTechPoints;
  alliance.gold += tech.costGold;
}

LobbyGangTechInfoOpRep::Data ChangeStudy(Session& session, const LobbyGangTechInfoOpReq::Data& ask) {
  constexpr int32_t STUDY = 1, STOP = 2;
  Alliance& alliance = AllianceWith(session.world, session.role, Right::Spend);
  const auto* tech = FindAllianceTech(session.world, ask.techId);
  // With other operations refused here, the choice below can take whatever isn't STUDY as STOP.
  if (!tech || (ask.opType != STUDY && ask.opType != STOP)) throw Refusal(AllianceCode::CannotStudy);
  ask.opType == STUDY ? BeginStudy(session, alliance, *tech) : StopStudy(alliance, *tech);
  // Points and gold are read after the change, so the client gets the new totals.
  return {ask.opType, ask.techId, alliance.research.points, static_cast<float>(alliance.gold)};
}

// Effects.

const LobbyGangTechinfo* FindStudiedEffect(const World& world, const Alliance& alliance, int32_t id) {
  const auto* tech = FindAllianceTech(world, id);
  // Null for an unknown id, for a technology that isn't an effect, and for one that this alliance
  // hasn't studied. ChooseEffects refuses on null, and TellEffects just leaves the id out.
  return tech && tech->IsEffect() && alliance.research.studied.Contains(id) ? tech : nullptr;
}

LobbyGangTechInfoEffectRep::Data TellEffects(Session& session, const LobbyGangTechInfoEffectReq::Data&) {
  const Alliance& alliance = OwnAlliance(session.world, session.role);
  LobbyGangTechInfoEffectRep::Data reply{.activeEffects = alliance.research.effects,
                                         .checkTime = "00:00",
                                         .gangGold = static_cast<float>(alliance.gold),
                                         .valid = alliance.research.isUpkeepPaid};
  for (const int32_t id : alliance.research.studied) {
    if (FindStudiedEffect(session.world, alliance, id)) reply.studiedEffects.Add(id);
  }
  return reply;
}

// The request holds the whole new choice, not a change to the old one. An effect that is missing
// from it is dropped without a refund, and choosing it again later costs its price again.
LobbyGangChangeTechInfoEffectRep::Data ChooseEffects(Session& session,
                                                     const LobbyGangChangeTechInfoEffectReq::Data& ask) {
  constexpr size_t MOST_EFFECTS = 5;
  auto& [world, role] = session;
  Alliance& alliance = AllianceWith(world, role, Right::Spend);
  if (ask.activeEffects.Size() > MOST_EFFECTS) throw Refusal(AllianceCode::BadSetting);
  int32_t price = 0;
  for (const int32_t id : ask.activeEffects) {
    const auto* tech = FindStudiedEffect(world, alliance, id);
    if (!tech) throw Refusal(AllianceCode::BadSetting);
    // Effects that are already active stay for nothing. Going from A and B to B and C costs the
    // price of C alone.
    if (!alliance.research.effects.Contains(id)) price += tech->chooseGold;
  }
  // Gold is checked against the sum after the loop, so either the whole choice is paid for or
  // nothing changes.
  if (alliance.gold < price) throw Refusal(AllianceCode::NotEnoughGold);
  alliance.gold -= price;
  alliance.research.effects = ask.activeEffects;
  alliance.research.isUpkeepPaid = true;
  WriteLog(world, alliance, LobbyLogType::GangWarehouseOut, "GANG_LOG_EFFECTS",
           {role.name.Stored(), std::to_string(price)});
  return {static_cast<float>(alliance.gold)};
}

// All or nothing: with 500 gold and an upkeep of 600 the alliance keeps its 500 and is marked as
// unpaid. The choice of effects stays, so the next day tries again with the same ones. Without
// effects the upkeep is 0.
void PayUpkeep(World& world) {
  for (Alliance* alliance : FoundedAlliances(world)) {
    int32_t upkeep = 0;
    for (const int32_t id : alliance->research.effects) {
      if (const auto* tech = FindAllianceTech(world, id)) upkeep += tech->maintenanceGold;
    }
    alliance->research.isUpkeepPaid = alliance->gold >= upkeep;
    if (alliance->research.isUpkeepPaid) alliance->gold -= upkeep;
  }
}

std::string GiveTesterMaterials(Session& session, Arguments& words) {
  constexpr int32_t MOST = 1'000'000;
  // Sets the amount instead of adding to it, and may go far above what the daily handout fills up
  // to.
  session.role.State<Membership>().materials = std::min(words.Number(), MOST);
  return "they are yours to give";
}

const Feature allianceGrowth = {
    On<GangLevelUpInfoReq, GangLevelUpInfoRes>(TellAllianceLevel),
    On<LobbyGangLevelUpReq, LobbyGangLevelUpRes>(GiveMaterials),
    On<LobbyGangTechInfoTreeReq, LobbyGangTechInfoTreeRep>(TellAllianceTechs),
    On<LobbyGangTechInfoOpReq, LobbyGangTechInfoOpRep>(ChangeStudy),
    On<LobbyGangTechInfoEffectReq, LobbyGangTechInfoEffectRep>(TellEffects),
    On<LobbyGangChangeTechInfoEffectReq, LobbyGangChangeTechInfoEffectRep>(ChooseEffects),
    When(DayBegins, HandOutMaterials),
    When(WorldDayBegins, PayUpkeep),
    When(TimePasses,
         [](World& world) {
           // Ends studies on time even if nobody in the alliance looks at the tree.
           for (Alliance* alliance : FoundedAlliances(world)) FinishStudy(world, *alliance);
         }),
    Command("materials", "COUNT", GiveTesterMaterials),
};

}  // namespace

// Used for gifts of materials, and open to other sources of experience. `bringerId` is whoever
// brought it: he is named as the giver of the chests that a new level brings.
void GainExp(World& world, Alliance& alliance, int32_t exp, int64_t bringerId) {
  alliance.exp += exp;
  // One gain can bring several levels, and what is left over is kept. If two levels took 1000 and
  // 1500, then 2700 would pass both, leave 200 and bring two chests. At the top the experience is
  // still added, but nothing is taken off.
  while (!IsAtTopLevel(world, alliance) && alliance.exp >= ExpOfAllianceLevel(world, alliance.level)) {
    // The level goes up after its old value has been used, so the price is that of the level being
    // left, while the log below already has the new one.
    alliance.exp -= ExpOfAllianceLevel(world, alliance.level++);
    WriteLog(world, alliance, LobbyLogType::GangInfo, "GANG_LOG_LEVEL", {std::to_string(alliance.level)});
    ShareChest(world, alliance, bringerId, Good::CHEST_LARGE);
  }
}

}  // namespace server
