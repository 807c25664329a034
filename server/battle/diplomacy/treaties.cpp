/*
 * Keeps the wars and offers that are pending in a battle, and carries each one to its end.
 * SeekRelation and PartFromAlly put entries on the list; AnswerOffer takes an offer off at the
 * other side's word, and FollowOvertures, run each second, takes off what is due or moot. Enact is
 * where a wanted relation takes effect. Outcomes go out through DiplomacyMoves, which WithdrawNews
 * also hears, to clear kept pushes. An entry leaves the list before its end is announced, so
 * listeners never find it still open.
 */
#include "server/battle/diplomacy/treaties.hpp"

#include "base/text.hpp"
#include "config/client.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/lobby/pushes.hpp"
#include "server/saved.hpp"
#include "server/world.hpp"

namespace server {

/// Of a battle.
struct Overtures {
  // Between two parties there is either one pending war or at most one offer from each side.
  // SeekRelation refuses what would break this, and a new war clears the offers first.
  kxio::List<Overture> open;
};

namespace {

constexpr int64_t OFFER_TIME = 60 * MINUTE;

// The kind is part of the id itself, so no lookup is needed to tell a role from an alliance.
bool IsRole(int64_t party) { return MapObjId::Kind(party) == MapObjId::ROLE; }

/// Clients name the same delay, from the same setting.
int64_t WarDelay(const Battle& battle, int64_t party) {
  constexpr double USUAL_MINUTES = 60;
  const auto* setting = battle.world.tables.GetConfig<kx::path::TClientConfig>().Get(
      kxio::Text(IsRole(party) ? "eHostileDelay_Personal" : "eHostileDelay_Gang"));
  // Multiplied as a double and cut to a whole number only afterwards, so a setting of 1.5 gives
  // one and a half MINUTE. Without the setting, 60 minutes apply.
  return static_cast<int64_t>(MINUTE *
                              (setting ? base::ParseOr(setting->value.Stored(), USUAL_MINUTES) : USUAL_MINUTES));
}

bool AreOfSameParties(const Overture& one, const Overture& other) {
  // Direction doesn't count: an entry from 3 to 7 matches one from 7 to 3.
  return std::minmax(one.from, one.to) == std::minmax(other.from, other.to);
}

/// Takes those that pass the test off the list.
kxio::List<Overture> TakeOvertures(Battle& battle, const auto& test) {
  // Callers walk this separate list, so they may announce news or add new entries while the open
  // list changes.
  kxio::List<Overture> taken;
  battle.State<Overtures>().open.RemoveIf([&](const Overture& overture) {
    // The test runs twice on each entry, so it must have no side effects and give the same answer
    // both times.
    if (test(overture)) taken.Add(overture);
    return test(overture);
  });
  return taken;
}

// Compares the parties only, in either direction. Callers have taken off or ruled out a pending
// war between them by now, so what is found here are offers.
void DropOffersBetween(Battle& battle, const Overture& parties) {
  for (const Overture& offer :
       TakeOvertures(battle, [&](const Overture& each) { return AreOfSameParties(each, parties); })) {
    DiplomacyMoves(battle, offer, DiplomaticNews::Lapsed);
  }
}

void Enact(Battle& battle, const Overture& overture, DiplomaticNews news) {
  DropOffersBetween(battle, overture);
  // The sender's kind alone decides which function writes the relation. It is written before the
  // news goes out, so that listeners see the new state.
  const auto set = IsRole(overture.from) ? SetRelation : SetGangRelation;
  set(battle, overture.from, overture.to, Relation::Kind(overture.wanted));
  DiplomacyMoves(battle, overture, news);
}

// An alliance is judged by its leader: without one, or once he has given up, it no longer fights.
bool StillFights(Battle& battle, int64_t party) {
  const Commander* speaker = IsRole(party) ? battle.FindCommander(party) : LeaderIn(battle, party);
  return speaker && !speaker->hasGivenUp;
}

/// Nothing can come of it any more: a side has left the battle, or their alliances decide by now. Wars between roles
/// begin all the same, since those alliances may end.
bool IsMoot(Battle& battle, const Overture& overture) {
  if (!overture.IsOffer() && IsRole(overture.from)) return false;
  // Has to stay ahead of the last test, which dereferences the commanders it looks up.
  if (!StillFights(battle, overture.from) || !StillFights(battle, overture.to)) return true;
  // Once both roles are in alliances, PartyOf gives the alliance's id instead of the sender's own,
  // and the offer between the roles is void.
  return IsRole(overture.from) &&
         PartyOf(*battle.FindCommander(overture.from), *battle.FindCommander(overture.to)) != overture.from;
}

/// Whether their alliances have made two roles allies: a member was taken back, most often. Nobody sees their war
/// begin, and who parts from his allies again has the whole warning once more.
bool AreAlliesAgain(const Battle& battle, const Overture& war) {
  const int64_t own = GangIdOf(battle, war.from), other = GangIdOf(battle, war.to);
  return IsRole(war.from) && own != NO_ALLIANCE && other != NO_ALLIANCE &&
         RelationOfGangs(battle, own, other) == Relation::Friend;
}

// Moot entries go first, so that nothing is enacted for a side that has left, even if it falls due
// in the same second.
void FollowOvertures(Battle& battle) {
  for (const Overture& overture : TakeOvertures(battle, [&](const Overture& each) { return IsMoot(battle, each); }))
    DiplomacyMoves(battle, overture, DiplomaticNews::Lapsed);
  // A war between roles who are allies again counts as due at once, however much of its delay is
  // left.
  const auto isDue = [&](const Overture& each) { return each.due <= battle.Elapsed() || AreAlliesAgain(battle, each); };
  for (const Overture& overture : TakeOvertures(battle, isDue)) {
    if (overture.IsOffer()) {
      DiplomacyMoves(battle, overture, DiplomaticNews::Lapsed);
    } else {
      // The relation becomes Enemy in both cases and only the news differs. PartFromAlly can thus
      // find them enemies when they part again, and start a full delay.
      Enact(battle, overture, AreAlliesAgain(battle, overture) ? DiplomaticNews::Lapsed : DiplomaticNews::WarBegun);
    }
  }
}

/// Nobody is to find a question that he can't answer any more, or a warning of a war that doesn't come.
void WithdrawNews(Battle& battle, const Overture& overture, DiplomaticNews news) {
  if (news != DiplomaticNews::Lapsed) return;
  const auto type = overture.IsOffer() ? PushMsgType::PersonalDiplomaticRequest : PushMsgType::PersonalRelationWar;
  const auto isAboutIt = [&](const KeptPush& push) {
    const PushParams& params = push.params;  // a party is a role or an alliance, and 0 stands for the other
    return push.Type() == type && params.battleInstanceId == battle.id &&
           std::max(params.fromRoleId, params.fromGangId) == overture.from &&
           std::max(params.toRoleId, params.toGangId) == overture.to;
  };
  // All commanders are searched, because a party may be an alliance, whose id leads to no single
  // commander.
  for (auto& [id, commander] : battle.commanders) commander.role.State<Pushes>().kept.RemoveIf(isAboutIt);
}

// Pending wars stay on the list; only offers are ended with the battle.
void DropAllOffers(Battle& battle) {
  for (const Overture& offer : TakeOvertures(battle, std::mem_fn(&Overture::IsOffer)))
    DiplomacyMoves(battle, offer, DiplomaticNews::Lapsed);
}

const Feature treaties = {
    Saved<Overtures>("overtures"),
    When(SecondPasses, FollowOvertures),
    When(BattleEnds, DropAllOffers),
    When(DiplomacyMoves, WithdrawNews),
};

}  // namespace

int64_t PartyOf(const Commander& commander, const Commander& other) {
  return GangOf(commander) && GangOf(other) ? GangOf(commander)->id : commander.id;
}

void SeekRelation(Battle& battle, int64_t from, int64_t to, int32_t wanted) {
  if (wanted < Relation::Enemy || wanted > Relation::Neutral || from == to) throw Refusal(NotPossible);
  // The due time stays 0 until the checks are passed. The time is taken from the server's clock,
  // while due runs on the battle's.
  Overture overture{from, to, RelationOf(battle, from, to), wanted, battle.world.clock.Now()};
  if (overture.former == Relation::Surrendered) throw Refusal(DiplomacyCode::NoSuchParty);
  for (const Overture& open : OverturesIn(battle)) {
    if (!AreOfSameParties(open, overture)) continue;
    if (!open.IsOffer()) throw Refusal(DiplomacyCode::WarIsComing);
    // An offer from the other side doesn't stand in the way, nor does one's own when war is
    // declared.
    if (open.from == from && overture.IsOffer()) throw Refusal(DiplomacyCode::OfferWaits);
  }
  if (overture.former == wanted) throw Refusal(DiplomacyCode::StandsSoAlready);
  // Leaving a pact needs neither consent nor delay, so this never gets onto the list.
  if (overture.former == Relation::Friend && wanted == Relation::Neutral) {
    return Enact(battle, overture, DiplomaticNews::PactEnded);
  }
  // Must come before the new war is added, since the test goes by parties alone and would take
  // that off as well.
  if (!overture.IsOffer()) DropOffersBetween(battle, overture);
  overture.due = battle.Elapsed() + (overture.IsOffer() ? OFFER_TIME : WarDelay(battle, from));
  battle.State<Overtures>().open.Add(overture);
  DiplomacyMoves(battle, overture, overture.IsOffer() ? DiplomaticNews::Offered : DiplomaticNews::WarDeclared);
}

void PartFromAlly(Battle& battle, int64_t role, int64_t ally) {
  const Overture war{role,
                     ally,
                     Relation::Friend,
                     Relation::Enemy,
                     battle.world.clock.Now(),
                     battle.Elapsed() + WarDelay(battle, role)};
  // One that was to come already is put off: he has left before, and was taken back.
  const auto former =
      TakeOvertures(battle, [&](const Overture& each) { return !each.IsOffer() && AreOfSameParties(each, war); });
  // Goes on only if a war was already pending or the two would be enemies now. Otherwise losing
  // the alliance changes nothing between them.
  if (former.IsEmpty() && RelationOf(battle, role, ally) != Relation::Enemy) return;
  DropOffersBetween(battle, war);
  // They stay friends while the warning runs; FollowOvertures makes them enemies when it is over.
  SetRelation(battle, role, ally, Relation::Friend);
  battle.State<Overtures>().open.Add(war);
  DiplomacyMoves(battle, war, DiplomaticNews::LeftAlliance);
}

void AnswerOffer(Battle& battle, int64_t from, int64_t to, int32_t wanted, bool isAccepted) {
  // The wanted relation must match too, so a late answer can't accept a different offer from the
  // same sender. Taking the offer off first means that it can be answered only once.
  const kxio::List<Overture> offers = TakeOvertures(battle, [&](const Overture& each) {
    return each.IsOffer() && each.from == from && each.to == to && each.wanted == wanted;
  });
  if (offers.IsEmpty()) throw Refusal(DiplomacyCode::OfferLapsed);
  if (isAccepted) return Enact(battle, offers.First(), DiplomaticNews::Accepted);
  DiplomacyMoves(battle, offers.First(), DiplomaticNews::Refused);
}

// This is the live list, not a copy: don't add or take off entries while walking it.
const kxio::List<Overture>& OverturesIn(const Battle& battle) { return battle.State<Overtures>().open; }

}  // namespace server
