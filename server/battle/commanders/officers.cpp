// The officers that a commander takes into a battle, and the notices of what his role has gained in the lobby.

#include "server/battle/commanders/officers.hpp"

#include "config/battlefield.hpp"
#include "config/officer.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/role.hpp"
#include "server/battle/battle.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::role;
using kx::ls::protocol::login::LogicSyncReq;

int32_t StaffLimit(const Battle& battle) {
  constexpr int32_t USUAL_LIMIT = 5;
  return battle.rules.officerNum > 0 ? battle.rules.officerNum : USUAL_LIMIT;
}

void ChooseStaff(Commander& commander, const kxio::List<int32_t>& ids) {
  kxio::Set<int32_t> chosen;
  for (const int32_t id : ids) {
    if (!commander.role.State<OwnedOfficers>().byId.Contains(id)) throw Refusal(NoSuchThing);
    chosen.Add(id);
  }
  if (std::ssize(chosen) > StaffLimit(commander.battle)) throw Refusal(TooManyOfficers);
  commander.State<Staff>().officers = chosen;
}

LogicOfficerRep::Data ListOfficers(Commander& commander, const LogicOfficerReq::Data&) {
  LogicOfficerRep::Data reply;
  for (const auto& [id, officer] : commander.role.State<OwnedOfficers>().byId) {
    reply.officerList.Add(officer).use = commander.State<Staff>().officers.Contains(id);
  }
  return reply;
}

AdjustBattleInfoRep::Data DescribeStaff(Commander& commander, const AdjustBattleInfoReq::Data&) {
  const Battle& battle = commander.battle;
  const Staff& staff = commander.State<Staff>();
  return {battle.id, StaffLimit(battle), int32_t(staff.officers.Size()),
          std::max<int64_t>(0, staff.nextAdjustment - battle.Elapsed())};
}

AdjustBattleRep::Data OfferOfficers(Commander& commander, const AdjustBattleReq::Data&) {
  const Battle& battle = commander.battle;
  AdjustBattleRep::Data reply{
      .sceneId = battle.id, .maxEnterCnt = StaffLimit(battle), .adjust = commander.State<Staff>().officers};
  for (const auto& [id, officer] : commander.role.State<OwnedOfficers>().byId) {
    const auto* row = battle.world.tables.GetConfig<kx::path::TOfficer>().officerMap.Find(id);
    if (!row) continue;
    const int32_t power = officer.level * (row->army_addition_land + row->army_addition_sea + row->army_addition_air);
    reply.result.Add({.officerId = id, .prototypeId = id, .rank = row->born_rank, .power = power});
  }
  return reply;
}

SaveAdjustBattleRep::Data AdjustStaff(Commander& commander, const SaveAdjustBattleReq::Data& ask) {
  constexpr int64_t PAUSE = 10 * 60'000;  // milliseconds between two adjustments
  const int64_t now = commander.battle.Elapsed();
  if (now < commander.State<Staff>().nextAdjustment) throw Refusal(TooSoon);
  ChooseStaff(commander, ask.ids);
  commander.State<Staff>().nextAdjustment = now + PAUSE;
  return {commander.battle.id, Success};
}

/// Battles read the role itself, so there is nothing to copy: his client only gets its flag lit.
template <class Request, class Reply = void>
Addition OnLobbyNews() {
  return On<Request, Reply>([](Commander& commander, const typename Request::Data&) {
    commander.NoteChange();
    commander.Send<kx::ls::protocol::gang::LCNewBattleUpdateInfo>({});
    if constexpr (!std::is_void_v<Reply>) return typename Reply::Data();
  });
}

std::string GiveOfficer(Commander& commander, Arguments& words) {
  const int32_t id = words.Number();
  if (!commander.battle.world.tables.GetConfig<kx::path::TOfficer>().officerMap.Contains(id))
    return "there is no such officer";
  auto& owned = commander.role.State<OwnedOfficers>().byId;
  if (!owned.Contains(id)) owned.Add(id, {.id = id, .level = 1, .use = false});
  return "he is yours";
}

const Feature officers = {
    Saved<OwnedOfficers>("ownedOfficers"),
    Saved<Staff>("staff"),
    On<LogicOfficerReq, LogicOfficerRep>(ListOfficers),
    On<LogicOfficerModifyReq>(
        [](Commander& commander, const LogicOfficerModifyReq::Data& ask) { ChooseStaff(commander, ask.officerList); }),
    On<AdjustBattleInfoReq, AdjustBattleInfoRep>(DescribeStaff),
    On<AdjustBattleReq, AdjustBattleRep>(OfferOfficers),
    On<SaveAdjustBattleReq, SaveAdjustBattleRep>(AdjustStaff),
    OnLobbyNews<LogicSycOfficerReq, LogicSycOfficerRep>(),
    OnLobbyNews<NoticeTechChangeReq, NoticeTechChangeRep>(),
    OnLobbyNews<LogicSyncReq>(),
    Command("officer", "OFFICER", GiveOfficer),
};

}  // namespace
}  // namespace server
