// Diplomacy between the alliances of a battle. Each has a list of what is under way, and of the notices that it has
// not yet read.

#include "protocol/ls/battlearrange.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/diplomacy/treaties.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

using kx::ls::protocol::battlearrange::ForeignApplyBean;

/// Of a battle.
struct DiplomaticNotices {
  // Keyed by the alliance that reads them. `AddNotice` keeps each list to 30 entries.
  kxio::Map<int64_t, kxio::List<ForeignApplyBean>> byAlliance;  ///< the oldest first
  // Counts for the whole battle, so no two notices share an id, whichever alliance they belong to.
  // The first gets 1.
  int32_t lastId = 0;
};

namespace {

using namespace kx::ls::protocol::battlearrange;

constexpr int32_t FROM_OTHERS = 1, NOTICE = 2;  ///< types of entries
constexpr Right DIPLOMACY_RIGHT = Right::OpenBattle;

kxio::Text NameOfAlliance(Battle& battle, int64_t id) {
  const Alliance* alliance = FindAlliance(battle.world, id);
  // An alliance that can't be found gets an empty name, so that an entry about it can still be
  // built.
  return alliance ? alliance->name : kxio::Text();
}

/// As the alliance `reader` has it in its list.
ForeignApplyBean DescribeOverture(Battle& battle, const Overture& overture, int64_t reader, int32_t type) {
  const int64_t other = reader == overture.from ? overture.to : overture.from;
  // `due` is in battle time and `time` is a clock time, so the start of the battle is added before
  // subtracting. With a start at 1000, `due` 500 and `time` 1200, the delay is 300. An offer shows
  // 0.
  return {.gangId = other,
          .name = NameOfAlliance(battle, other),
          .relationType = overture.wanted,
          .originalType = overture.former,
          .type = type,
          .time = overture.time,
          .delay = overture.IsOffer() ? 0 : battle.StartTime() + overture.due - overture.time};
}

// Puts what is under way before the stored notices. The sender of an offer doesn't see it here: he
// gets a notice once it is accepted or refused.
kxio::List<ForeignApplyBean> ListEntries(Battle& battle, int64_t alliance) {
  kxio::List<ForeignApplyBean> entries;
  for (const Overture& overture : OverturesIn(battle)) {
    if (!MapObjId::isPlayerGang(overture.from)) continue;  // a former member
    if (overture.to == alliance) entries.Add(DescribeOverture(battle, overture, alliance, FROM_OTHERS));
    if (overture.from == alliance && !overture.IsOffer())
      entries.Add(DescribeOverture(battle, overture, alliance, NOTICE));
  }
  // `Find` returns null for an alliance without notices, so that merely looking at the list
  // creates no entry in the saved state.
  if (const auto* notices = battle.State<DiplomaticNotices>().byAlliance.Find(alliance)) {
    entries.Append(notices->begin(), notices->end());
  }
  return entries;
}

// Also sent when the list is empty, so that clients learn that nothing is left to look at.
void TellOfEntries(Battle& battle, int64_t alliance) {
  const bool hasAny = !ListEntries(battle, alliance).IsEmpty();
  for (const Commander* member : MembersIn(battle, alliance)) member->Send<LogicDipHaveNew>({hasAny});
}

void AddNotice(Battle& battle, const Overture& overture, int64_t reader, bool isAccepted) {
  constexpr size_t MOST_NOTICES = 30;
  DiplomaticNotices& all = battle.State<DiplomaticNotices>();
  kxio::List<ForeignApplyBean>& notices = all.byAlliance.GetOrAdd(reader);
  // Makes room by dropping the oldest. Testing for equality is enough, as notices are added here
  // alone and one at a time.
  if (notices.Size() == MOST_NOTICES) notices.RemoveAt(0);
  ForeignApplyBean& notice = notices.Add(DescribeOverture(battle, overture, reader, NOTICE));
  notice.id = ++all.lastId;
  // Replaces the time of the overture with that of the news. The delay was worked out from the
  // former time just above and stays as it is.
  notice.time = battle.world.clock.Now();
  notice.result = isAccepted;
}

void PushToMembers(Battle& battle, const Overture& overture, int64_t reader, PushMsgType type, std::string_view words) {
  const int64_t other = reader == overture.from ? overture.to : overture.from;
  const kxio::Text name = NameOfAlliance(battle, other);
  // Whole minutes, rounded down: with two and a half left, the text says 2.
  const int64_t minutesLeft = (overture.due - battle.Elapsed()) / MINUTE;
  for (const Commander* member : MembersIn(battle, reader)) {
    // The text is made anew for each member, since `WordsFor` depends on who reads it.
    SendPush(battle.world, member->role,
             {.type = type,
              .content = WordsFor(*member, Words(words, name, minutesLeft)),
              .params = {.fromGangId = other,
                         .toGangId = reader,
                         .fromGangName = name,
                         .battlePrototypeId = battle.prototype,
                         .battleInstanceId = battle.id}});
  }
}

/// Most members don't look at the list.
void PushToAlliances(Battle& battle, const Overture& overture, DiplomaticNews news) {
  using enum PushMsgType;
  // An overture can also come from a single role, and those are announced elsewhere.
  if (!MapObjId::isPlayerGang(overture.from)) return;
  if (news == DiplomaticNews::Offered) {
    // Whatever is wanted other than friendship is worded as an offer of peace.
    overture.wanted == Relation::Friend
        ? PushToMembers(battle, overture, overture.to, BattleDipAllianceReq, "PUSH_PACT_OFFERED")
        : PushToMembers(battle, overture, overture.to, BattleDipNeutralityReq, "PUSH_PEACE_OFFERED");
  } else if (news == DiplomaticNews::WarDeclared) {
    PushToMembers(battle, overture, overture.to, PersonalRelationWar, "PUSH_WAR_DECLARED");
  } else if (news == DiplomaticNews::WarBegun) {
    // Both sides hear that war has begun, whereas its declaration went only to the side it was
    // aimed at.
    PushToMembers(battle, overture, overture.from, PersonalRelationWar, "PUSH_WAR_BEGUN");
    PushToMembers(battle, overture, overture.to, PersonalRelationWar, "PUSH_WAR_BEGUN");
  }
}

void TellAlliances(Battle& battle, const Overture& overture, DiplomaticNews news) {
  using enum DiplomaticNews;
  if (!MapObjId::isPlayerGang(overture.from)) return;
  // The answer goes to the alliance that made the offer, the end of a pact to the one that didn't
  // end it. Both notices must be stored before `TellOfEntries` below, which counts them.
  if (news == Accepted || news == Refused) AddNotice(battle, overture, overture.from, news == Accepted);
  if (news == PactEnded) AddNotice(battle, overture, overture.to, true);
  TellOfEntries(battle, overture.from);
  TellOfEntries(battle, overture.to);
}

void TellOfEntriesAtEntry(Commander& commander) {
  const Alliance* own = GangOf(commander);
  // Unlike `TellOfEntries`, this stays silent when there is nothing to look at.
  if (own && !ListEntries(commander.battle, own->id).IsEmpty()) commander.Send<LogicDipHaveNew>({true});
}

/// The alliance that he speaks for, whichever his request names. Refuses who may not.
int64_t AllianceSpokenFor(const Commander& commander) {
  CheckCommand(commander, DIPLOMACY_RIGHT);
  return OwnGang(commander).id;
}

bool MaySpeak(const Commander& commander) {
  try {
    // Makes the same check as the requests themselves, so that the right shown agrees with what
    // they would allow. The id turns into true, as it is not 0.
    return AllianceSpokenFor(commander);
  } catch (const Refusal&) {
    return false;
  }
}

LogicDipSituationRep::Data DescribeDiplomacy(Commander& commander, const LogicDipSituationReq::Data&) {
  Battle& battle = commander.battle;
  LogicDipSituationRep::Data reply{.right = MaySpeak(commander)};
  const Alliance* own = GangOf(commander);
  // Without an alliance there is nothing to compare with, so the reply carries only the right.
  if (!own) return reply;
  int32_t rank = 0;
  for (const Alliance* other : GangsIn(battle)) {
    // Counted before his own alliance is skipped, so that the others keep their true places: if
    // his is second of three, they show 1 and 3.
    ++rank;
    if (other == own) continue;
    // The leader is dereferenced without a test, so each alliance from `GangsIn` must have one in
    // this battle.
    reply.dipSituationList.Add({other->id, rank, RelationOfGangs(battle, own->id, other->id), other->badge, other->name,
                                LeaderIn(battle, other->id)->role.name, MemberLimit(*other),
                                static_cast<int32_t>(MembersIn(battle, other->id).size())});
  }
  reply.foreignApplyList = ListEntries(battle, own->id);
  return reply;
}

LogicDipRelationChangeRes::Data SeekWithAlliance(Commander& commander, const LogicDipRelationChangeReq::Data& ask) {
  const int64_t own = AllianceSpokenFor(commander);
  // An alliance counts as a party only if it has a leader in this battle. Ids of single roles are
  // refused as well.
  if (!MapObjId::isPlayerGang(ask.gangId) || !LeaderIn(commander.battle, ask.gangId)) {
    throw Refusal(DiplomacyCode::NoSuchParty);
  }
  SeekRelation(commander.battle, own, ask.gangId, ask.relationType);
  return {};
}

void AnswerAlliance(Commander& commander, const LogicDipRelationChangeConfirmReq::Data& answer) {
  // The first id is that of the alliance that made the offer, the second that of the one
  // answering. If he may not speak for his alliance, the refusal comes before the offer is
  // touched.
  AnswerOffer(commander.battle, answer.gangId, AllianceSpokenFor(commander), answer.relationType, answer.result);
}

/// An offer has left the list with its answer.
void DeleteNotices(Commander& commander, const LogicDipRelationDel::Data& ask) {
  const int64_t own = AllianceSpokenFor(commander);
  // Works on stored notices only, so whatever is still under way can't be deleted from the list.
  // Ids that match nothing are ignored.
  commander.battle.State<DiplomaticNotices>().byAlliance.GetOrAdd(own).RemoveIf([&](const ForeignApplyBean& notice) {
    return std::ranges::count(ask.delList, notice.id, &LogicDipRelationDelReadBean::id) > 0;
  });
  // Told after the removal, so that members learn it when the last entry has gone.
  TellOfEntries(commander.battle, own);
}

const Feature betweenAlliances = {
    Saved<DiplomaticNotices>("diplomaticNotices"),
    When(DiplomacyMoves, PushToAlliances),
    When(DiplomacyMoves, TellAlliances),
    When(MapShown, TellOfEntriesAtEntry),
    On<LogicDipSituationReq, LogicDipSituationRep>(DescribeDiplomacy),
    On<LogicDipRelationChangeReq, LogicDipRelationChangeRes>(SeekWithAlliance),
    On<LogicDipRelationChangeConfirmReq>(AnswerAlliance),
    On<LogicDipRelationDel>(DeleteNotices),
};

}  // namespace
}  // namespace server
