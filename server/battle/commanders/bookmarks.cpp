// The places that a commander has marked on the map.

#include "protocol/ls/globallist.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

// Each list numbers its own marks, so a commander's mark 1 and his alliance's mark 1 can exist
// side by side. That is why requests name the list besides the id. `lastId` only grows, so the id
// of a deleted mark isn't given out again.
struct Bookmarks {
  kxio::Map<int32_t, kx::ls::protocol::globallist::PointMark> marks;  ///< by id
  int32_t lastId = 0;
};

// Kept with the battle under the alliance's id, not with a member, so the marks stay when the one
// who set them leaves.
struct GangBookmarks {
  kxio::Map<int64_t, Bookmarks> byGang;
};

namespace {

using namespace kx::ls::protocol::globallist;

/// The list of this kind. All members of an alliance share one.
Bookmarks& BookmarksOf(Commander& commander, bool isGangMark) {
  if (!isGangMark) return commander.State<Bookmarks>();
  const Alliance* alliance = GangOf(commander);
  if (!alliance) throw Refusal(NoAlliance);
  return commander.battle.State<GangBookmarks>().byGang.GetOrAdd(alliance->id);
}

// Sizes are counted in stored bytes, not in letters: a name of 64 bytes passes, one of 65 doesn't.
// A description may be empty, a name may not.
void CheckMark(const kxio::Text& name, const kxio::Text& description) {
  constexpr size_t LONGEST_NAME = 64, LONGEST_DESCRIPTION = 320;  // bytes, more than clients let one type
  if (name.IsEmpty() || name.Stored().size() > LONGEST_NAME || description.Stored().size() > LONGEST_DESCRIPTION) {
    throw Refusal(BadName);
  }
}

/// Tells the other members of what one of them has done with a mark of the alliance.
void TellOfMark(const Commander& commander, bool isGangMark, PushMsgType type, const char* words,
                const PointMark& mark) {
  // For a mark of the alliance, BookmarksOf must have been called before, as it refuses commanders
  // without an alliance. The alliance is used below without another check.
  if (!isGangMark) return;
  for (Commander* member : MembersIn(commander.battle, GangOf(commander)->id)) {
    // The one who did it is left out, since he gets the reply to his request.
    if (member != &commander) Notify(member, type, Words(words, commander.role.name, mark.name), mark.pos);
  }
}

PointMarkRes::Data ListMarks(Commander& commander, const PointMarkReq::Data&) {
  PointMarkRes::Data reply;
  for (const auto& [id, mark] : commander.State<Bookmarks>().marks) reply.marks.Add(mark);
  // Has to return here, because BookmarksOf would throw without an alliance and his own marks
  // would be lost with the reply.
  if (!GangOf(commander)) return reply;
  for (const auto& [id, mark] : BookmarksOf(commander, true).marks) reply.marks.Add(mark);
  return reply;
}

PointMarkAddRes::Data AddMark(Commander& commander, const PointMarkAddReq::Data& ask) {
  constexpr size_t MOST_MARKS = 20;
  Bookmarks& bookmarks = BookmarksOf(commander, ask.isGangMark);
  CheckMark(ask.name, ask.description);
  // Counts for each list by itself: 20 of his own, and 20 that all members share. With 19 in the
  // list one more fits.
  if (bookmarks.marks.Size() >= MOST_MARKS) throw Refusal(TooManyMarks);
  // Taken after the checks, so a refused mark uses up no id.
  const int32_t id = ++bookmarks.lastId;
  const PointMark& mark = bookmarks.marks.Add(id, {id, ask.name, ask.label, ask.pos, ask.description, ask.isGangMark});
  TellOfMark(commander, ask.isGangMark, PushMsgType::GangAddPoint, "PUSH_MARK_ADDED", mark);
  return {Success, id, ask.isGangMark, ask.name, ask.label, ask.pos, ask.description};
}

PointMarkReviseRes::Data ReviseMark(Commander& commander, const PointMarkReviseReq::Data& ask) {
  // The mark is looked up before the texts are checked, so an unknown id is reported as such even
  // when the name is bad too.
  PointMark* mark = BookmarksOf(commander, ask.isGangMark).marks.Find(ask.id);
  if (!mark) throw Refusal(NoSuchThing);
  CheckMark(ask.name, ask.description);
  *mark = {ask.id, ask.name, ask.label, mark->pos, ask.description, ask.isGangMark};
  // The mark has kept its place, as a revision changes only its texts and label. Members are told
  // its new name.
  TellOfMark(commander, ask.isGangMark, PushMsgType::GangUpdatePoint, "PUSH_MARK_CHANGED", *mark);
  return {Success, ask.id, ask.isGangMark, ask.name, ask.label, ask.description};
}

PointMarkDeleteRes::Data DeleteMark(Commander& commander, const PointMarkDeleteReq::Data& ask) {
  auto& marks = BookmarksOf(commander, ask.isGangMark).marks;
  const PointMark* mark = marks.Find(ask.id);
  if (!mark) throw Refusal(NoSuchThing);
  // Must come before the removal: `mark` points into the list, and the message needs its name and
  // place.
  TellOfMark(commander, ask.isGangMark, PushMsgType::GangDeletePoint, "PUSH_MARK_REMOVED", *mark);
  marks.Remove(ask.id);
  return {Success, ask.id, ask.isGangMark};
}

const Feature bookmarks = {
    Saved<Bookmarks>("bookmarks"),
    Saved<GangBookmarks>("gangBookmarks"),
    On<PointMarkReq, PointMarkRes>(ListMarks),
    On<PointMarkAddReq, PointMarkAddRes>(AddMark),
    On<PointMarkReviseReq, PointMarkReviseRes>(ReviseMark),
    On<PointMarkDeleteReq, PointMarkDeleteRes>(DeleteMark),
};

}  // namespace
}  // namespace server
