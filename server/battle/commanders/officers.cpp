// The staff that a commander has in use in a battle, and the notices of what his role has gained in the lobby.

#include "server/battle/commanders/officers.hpp"

#include "base/text.hpp"
#include "config/kinds.hpp"
#include "config/officer_rules.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/role.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::role;
using kx::ls::protocol::login::LogicSyncReq;
using kx::path::OfficerPropertyNew;

/// Of a commander. It is asked for with every shot.
struct KnownStaffBonus {
  // Empty until StaffBonus needs it, and again after RecountStaff.
  std::optional<OfficerPropertyNew> sum;
};

void AddProperty(OfficerPropertyNew& sum, const OfficerPropertyNew& more) {
  using P = OfficerPropertyNew;
  // The fields are listed by hand, in two loops because the pointers in one list must share a
  // type. A property that isn't named here never reaches the sum.
  for (const auto field :
       {&P::infantryFactor, &P::vehicleFactor, &P::armorFactor, &P::buildFactor, &P::airFactor, &P::shipFactor,
        &P::hpFactor, &P::defenceVal, &P::moveSpeed, &P::viewRadius, &P::attackRange, &P::steel, &P::oil, &P::rubber}) {
    sum.*field += more.*field;
  }
  for (const auto field : {&P::maxFood, &P::maxBullet, &P::maxFuel}) sum.*field += more.*field;
}

// Goes through the officers that the role owns and picks those in use, so an id in Staff that the
// role doesn't own adds nothing. An officer's propertyType can list several properties, like
// "3,7", and each is looked up at his present level.
OfficerPropertyNew SumUpStaff(const Commander& commander) {
  const auto& tables = commander.battle.world.tables;
  OfficerPropertyNew sum;
  for (const auto& [id, officer] : commander.role.State<OwnedOfficers>().byId) {
    const auto* row = tables.GetConfig<kx::path::TOfficerInfoNew>().Get(id);
    if (!row || !commander.State<Staff>().officers.Contains(id)) continue;
    for (const int32_t property : base::ParseNumbers(row->propertyType.Stored(), ",")) {
      if (const auto* more = tables.GetConfig<kx::path::TOfficerPropertyNew>().Get(property, officer.level))
        AddProperty(sum, *more);
    }
  }
  return sum;
}

void RecountStaff(Commander& commander) {
  // The sum has to go before the units are refreshed: CountStaff asks StaffBonus for it, and would
  // otherwise count the old one into their figures again.
  commander.State<KnownStaffBonus>().sum.reset();
  for (Unit* unit : commander.battle.UnitsOf(commander.id)) unit->Refresh();
  commander.NoteChange();
}

/// A troop's strength is its men, so what would raise it makes them last longer.
void CountStaff(const Unit& unit, Figures& figures) {
  const OfficerPropertyNew& bonus = StaffBonus(unit);
  if (unit.IsBuilding()) {
    const int32_t goods = ProductOf(unit);
    // Only the bonus for what the building makes counts: 15 for steel gives a steel works 1.15
    // times its yield, and other products keep theirs.
    figures.yield *= 1 + (goods == Good::STEEL    ? bonus.steel
                          : goods == Good::OIL    ? bonus.oil
                          : goods == Good::RUBBER ? bonus.rubber
                                                  : 0) /
                             100;
    return;
  }
  // The two percentages are added before they are applied, so 10 and 5 give 1.15. The attack
  // factors aren't used here; OfficersEdge is there for a troop's attack.
  figures.defence *= 1 + (bonus.defenceVal + bonus.hpFactor) / 100;
  figures.speed *= 1 + bonus.moveSpeed / 100;
  figures.view *= 1 + bonus.viewRadius / 100;
  figures.range *= 1 + bonus.attackRange / 100;
}

void ChooseStaff(Commander& commander, const LogicOfficerModifyReq::Data& ask) {
  constexpr size_t PLACES = 5;
  // A set, so an officer named twice takes one place. Both refusals come before the staff is
  // replaced, so a refused request leaves the former one in use, while an empty list clears it.
  kxio::Set<int32_t> chosen;
  for (const int32_t id : ask.officerList) {
    if (!commander.role.State<OwnedOfficers>().byId.Contains(id)) throw Refusal(NoSuchOfficer);
    chosen.Add(id);
  }
  if (chosen.Size() > PLACES) throw Refusal(TooManyOfficers);
  commander.State<Staff>().officers = chosen;
  RecountStaff(commander);
}

LogicOfficerRep::Data ListStaff(Commander& commander, const LogicOfficerReq::Data&) {
  LogicOfficerRep::Data reply;
  for (const auto& [id, officer] : commander.role.State<OwnedOfficers>().byId) {
    // Whether an officer is in use differs from battle to battle, so it is filled in from this
    // battle's Staff.
    reply.officerList.Add(officer).use = commander.State<Staff>().officers.Contains(id);
  }
  return reply;
}

void GainExperience(const World& world, kx::protocol::common::OfficerInfo& officer, int32_t exp) {
  const auto& levels = world.tables.GetConfig<kx::path::TOfficerLevelNew>();
  const auto* row = world.tables.GetConfig<kx::path::TOfficerInfoNew>().Get(officer.id);
  // At the highest level he learns nothing more, and his experience stays as it is.
  if (!row || !levels.Get(row->expType, officer.level + 1)) return;
  officer.exp += exp;
  // Experience counts within the level, and the rest is carried over: 95 and 10 more, where 100
  // are needed, make 5 at the next level. One call raises him by one level at most.
  if (const auto* level = levels.Get(row->expType, officer.level); level && officer.exp >= level->exp) {
    officer.exp -= level->exp;
    ++officer.level;
  }
}

/// Those in use learn, minute by minute.
void SeasonStaffs(Battle& battle) {
  constexpr int32_t EXP_PER_MINUTE = 10;
  for (auto& [role, commander] : battle.commanders) {
    const Staff* staff = commander.FindState<Staff>();
    if (!staff || staff->officers.IsEmpty()) continue;
    for (const int32_t id : staff->officers) {
      // The experience goes to the role's own officer, so one who is in use in two battles learns
      // in both. An id that the role doesn't own is passed over.
      if (auto* officer = commander.role.State<OwnedOfficers>().byId.Find(id))
        GainExperience(battle.world, *officer, EXP_PER_MINUTE);
    }
    // A level may have risen, and the known sum was made with the former one.
    RecountStaff(commander);
  }
}

/// Battles read the role itself, so there is nothing to copy: his client only gets its flag lit.
template <class Request, class Reply = void>
Addition OnLobbyNews() {
  // Without a Reply the lambda has no return statement left and so returns void, which lets one
  // template serve both kinds of request.
  return On<Request, Reply>([](Commander& commander, const typename Request::Data&) {
    commander.NoteChange();
    commander.Send<kx::ls::protocol::gang::LCNewBattleUpdateInfo>({});
    if constexpr (!std::is_void_v<Reply>) return typename Reply::Data();
  });
}

std::string GiveOfficer(Commander& commander, Arguments& words) {
  const int32_t id = words.Number();
  Hire(commander.battle.world, commander.role, id);
  // Judged by what the role owns afterwards, so an officer that it had before also counts as
  // given.
  return commander.role.State<OwnedOfficers>().byId.Contains(id) ? "he is yours" : "there is no such officer";
}

const Feature officers = {
    Saved<Staff>("staff"),
    When(FiguresCounted, CountStaff),
    Every(60, SeasonStaffs),
    On<LogicOfficerReq, LogicOfficerRep>(ListStaff),
    On<LogicOfficerModifyReq>(ChooseStaff),
    OnLobbyNews<LogicSycOfficerReq, LogicSycOfficerRep>(),
    OnLobbyNews<NoticeTechChangeReq, NoticeTechChangeRep>(),
    OnLobbyNews<LogicSyncReq>(),
    Command("officer", "OFFICER", GiveOfficer),
};

}  // namespace

// Sums up the staff at the first call and then returns the known sum until RecountStaff drops it,
// so whatever changes the staff or an officer's level must call that. The reference points into
// the commander's state and must not be kept beyond the next recount. Units without an owner or a
// staff share one row of zeros.
const OfficerPropertyNew& StaffBonus(const Unit& unit) {
  static const OfficerPropertyNew NONE;
  Commander* owner = unit.Owner();
  const Staff* staff = owner ? owner->FindState<Staff>() : nullptr;
  if (!staff || staff->officers.IsEmpty()) return NONE;
  auto& sum = owner->State<KnownStaffBonus>().sum;
  if (!sum) sum = SumUpStaff(*owner);
  return *sum;
}

}  // namespace server
