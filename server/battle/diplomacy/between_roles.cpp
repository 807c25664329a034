// Diplomacy between two commanders. They hear of each other by push messages, and answer those, also from the lobby.

#include "protocol/ls/relation.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/diplomacy/treaties.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/handlers.hpp"
#include "server/words.hpp"

namespace server {
namespace {

using kx::ls::protocol::relation::AddRelationRes;
using kx::ls::protocol::relation::ReqAddRelation;
using kx::ls::protocol::relation::ResponseRelation;

/// Only the receiver of an offer learns it, so it tells who answers on a connection that has entered no battle.
int64_t MakeOfferToken() {
  constexpr size_t HEX_DIGITS = 15;
  // Fifteen hex digits are 60 bits, which always fit into a signed 64-bit number. With sixteen,
  // `stoll` could throw for a value out of range. The token must begin with at least that many hex
  // digits.
  return std::stoll(MakeToken().substr(0, HEX_DIGITS), nullptr, 16);
}

// `sender` is the one the text speaks of, and not always the one who made the overture: for an
// answer, the callers swap the two. Only a request carries a token, other pushes have 0.
void PushAboutRelation(const Commander& sender, Commander& receiver, const Overture& overture, PushMsgType type,
                       std::string_view words) {
  const Battle& battle = sender.battle;
  const int64_t minutesLeft = (overture.due - battle.Elapsed()) / MINUTE;
  SendPush(battle.world, receiver.role,
           {.type = type,
            .content = WordsFor(receiver, Words(words, sender.role.name, minutesLeft)),
            .params = {.fromRoleId = sender.id,
                       .toRoleId = receiver.id,
                       .fromRoleName = sender.role.name,
                       .toRoleName = receiver.role.name,
                       .battlePrototypeId = battle.prototype,
                       .battleInstanceId = battle.id,
                       .personalRelationType = overture.wanted,
                       .relationReqToken = type == PushMsgType::PersonalDiplomaticRequest ? MakeOfferToken() : 0}});
}

void TellRoles(Battle& battle, const Overture& overture, DiplomaticNews news) {
  using enum PushMsgType;
  Commander *from = battle.FindCommander(overture.from), *to = battle.FindCommander(overture.to);
  // This also drops overtures with an alliance on either side, since its id finds no commander.
  // Nobody is told once either of the two has given up.
  if (!from || !to || from->hasGivenUp || to->hasGivenUp) return;
  switch (news) {
    case DiplomaticNews::WarDeclared:
      return PushAboutRelation(*from, *to, overture, PersonalRelationWar, "PUSH_WAR_DECLARED");
    case DiplomaticNews::LeftAlliance:
      return PushAboutRelation(*from, *to, overture, PersonalRelationWar, "PUSH_ALLY_LEFT");
    case DiplomaticNews::WarBegun:
      // `PartyOf` gives the id that `from` acts under towards `to`. If that is no longer his own,
      // one of them has come under an alliance since the war was declared.
      if (PartyOf(*from, *to) != from->id) return;  // by now their alliances decide
      PushAboutRelation(*from, *to, overture, PersonalRelationWar, "PUSH_WAR_BEGUN");
      return PushAboutRelation(*to, *from, overture, PersonalRelationWar, "PUSH_WAR_BEGUN");
    case DiplomaticNews::PactEnded:
      return PushAboutRelation(*from, *to, overture, PersonalRelationMiddle, "PUSH_PACT_ENDED");
    case DiplomaticNews::Offered:
      return PushAboutRelation(*from, *to, overture, PersonalDiplomaticRequest,
                               overture.wanted == Relation::Friend ? "PUSH_PACT_OFFERED" : "PUSH_PEACE_OFFERED");
    case DiplomaticNews::Accepted:
      // The overture still runs from the one who offered to the one who answered, so they are
      // swapped here: the news goes back to the former.
      return PushAboutRelation(*to, *from, overture, AgreePersonalRelation, "PUSH_OFFER_ACCEPTED");
    case DiplomaticNews::Refused:
      return PushAboutRelation(*to, *from, overture, RefusePersonalRelation, "PUSH_OFFER_REFUSED");
    case DiplomaticNews::Lapsed:
      // Nobody is told when an offer runs out.
      return;
  }
}

/// Of his former allies he hears at once, and not of each.
void TellWhoLeft(Battle& battle, const Overture& overture, DiplomaticNews news) {
  // Leaving shows up with two kinds of receiver. This takes the one addressed to the alliance as a
  // whole, while `TellRoles` handles those addressed to single members.
  if (news != DiplomaticNews::LeftAlliance || !MapObjId::isPlayerGang(overture.to)) return;
  // Dereferenced at once, so whoever leaves must still be a commander in this battle when the news
  // arrives.
  const Commander& commander = *battle.FindCommander(overture.from);
  const int64_t minutesLeft = (overture.due - battle.Elapsed()) / MINUTE;
  SendPush(battle.world, commander.role,
           {.type = PushMsgType::PersonalRelationWar,
            .content = WordsFor(commander, Words("PUSH_ALLIES_LEFT", NameOfParty(battle, overture.to), minutesLeft)),
            .params = {.fromRoleId = overture.from,
                       .toGangId = overture.to,
                       .battlePrototypeId = battle.prototype,
                       .battleInstanceId = battle.id,
                       .personalRelationType = overture.wanted}});
}

AddRelationRes::Data SeekWithRole(Commander& commander, const ReqAddRelation::Data& ask) {
  Battle& battle = commander.battle;
  const Role* role = battle.world.FindRole(ask.addname.Stored());
  // The name may belong to nobody, or to a role that isn't in this battle. Both end in the same
  // refusal.
  const Commander* other = role ? battle.FindCommander(role->id) : nullptr;
  if (battle.IsOver() || commander.hasGivenUp) throw Refusal(NoBattle);
  if (!other) throw Refusal(DiplomacyCode::NoSuchParty);
  // If either is bound by an alliance in this matter, the two can't settle it between themselves.
  if (PartyOf(commander, *other) != commander.id) throw Refusal(DiplomacyCode::AlliancesDecide);
  // Read before `SeekRelation`, which may change the relation, as the reply has to state the
  // former one.
  const Relation::Kind former = RelationOf(battle, commander.id, other->id);
  SeekRelation(battle, commander.id, other->id, ask.typeId);
  return {Success, ask.typeId, ask.addname, former};
}

/// What is answered is read from the push as the server has kept it.
void AnswerRole(Link& link, const ResponseRelation::Data& answer) {
  // On a connection without a commander, the role is the one that the message names, and the token
  // below has to confirm it.
  Role& role = link.commander ? link.commander->role : link.world.GetRole(answer.roleId);
  // Id and token must both belong to the same kept push. This comes before `TakePush`, so a wrong
  // answer doesn't use up the offer.
  const bool knowsToken = std::ranges::any_of(role.State<Pushes>().kept, [&](const KeptPush& push) {
    return push.id == answer.pushId && push.params.relationReqToken == answer.relationReqToken;
  });
  if (!knowsToken) throw Refusal(DiplomacyCode::OfferLapsed);
  const PushParams offer = TakePush(role, answer.pushId, PushMsgType::PersonalDiplomaticRequest);
  Battle* battle = link.world.FindBattle(static_cast<int32_t>(offer.battleInstanceId));
  // A push can outlast its battle, so the battle is looked up again at the time of the answer.
  if (!battle || battle->IsOver()) throw Refusal(DiplomacyCode::OfferLapsed);
  // The one who made the offer comes first, the one who answers second, as `AnswerOffer` expects.
  AnswerOffer(*battle, offer.fromRoleId, role.id, offer.personalRelationType,
              answer.select == ResponseRelation::Accept);
}

// Both functions hear of every move, but no overture makes both send: `TellRoles` needs a
// commander as the receiver, `TellWhoLeft` an alliance.
const Feature betweenRoles = {
    When(DiplomacyMoves, TellRoles),
    When(DiplomacyMoves, TellWhoLeft),
    On<ReqAddRelation, AddRelationRes>(SeekWithRole),
    On<ResponseRelation>(AnswerRole),
};

}  // namespace
}  // namespace server
