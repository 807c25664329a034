// What the operators announce. The goods of an announcement go to each role once.

#include "config/kinds.hpp"
#include "server/handlers.hpp"
#include "server/lobby/events/events.hpp"
#include "server/lobby/goods.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

// Ids must not be used again: a role that has collected an announcement would find a later one of
// the same id without its goods.
struct CollectedAnnouncements {
  kxio::Set<int64_t> ids;
};

namespace {

using namespace kx::lobby::protocol::battle;

/// They apply from the day on which the role was made.
std::vector<VersionNotice> AllAnnouncements(const World& world, const Role& role) {
  // Made anew at each call, so callers may change what they get. The second has no goods, and an
  // attempt to collect it is refused as collected already.
  return {{.id = 1,
           .title = Words("NOTICE_WELCOME"),
           .content = Words("NOTICE_WELCOME_TEXT"),
           .effectiveTime = role.registerTime,
           .appendix = {{Good::DIAMONDS, 20}, {Good::GOLD, 500}, {Good::HORN, 2}},
           .order = 110},
          {.id = 2,
           .title = Words("NOTICE_PRACTICE"),
           .content = Words("NOTICE_PRACTICE_TEXT", world.addresses.pages + "/news.html"),
           .effectiveTime = role.registerTime - 1,
           .order = 111}};
}

LobbyCollectVersionNoticeRes::Data CollectAnnounced(Session& session, const LobbyCollectVersionNoticeReq::Data& ask) {
  auto& [world, role] = session;
  // This list has already lost the goods that the role collected, so the empty appendix below
  // covers both a second attempt and an announcement that never had any.
  const auto notices = AnnouncementsOf(world, role).versionNotices;
  const VersionNotice* notice = notices.Find(ask.id);
  if (!notice) throw Refusal(OfferIsOver);
  if (notice->appendix.IsEmpty()) throw Refusal(CollectedAlready);
  Grant(world, role, notice->appendix);
  // From now on AnnouncementsOf empties this appendix; without it the goods could be had again.
  role.State<CollectedAnnouncements>().ids.Add(ask.id);
  return {.id = ask.id};
}

const Feature announcements = {
    Saved<CollectedAnnouncements>("announcements"),
    On<LobbyVersionNoticeReq, LobbyVersionNoticeRes>([](Session& session, const LobbyVersionNoticeReq::Data&) {
      return AnnouncementsOf(session.world, session.role);
    }),
    On<LobbyCollectVersionNoticeReq, LobbyCollectVersionNoticeRes>(CollectAnnounced),
};

}  // namespace

LobbyVersionNoticeRes::Data AnnouncementsOf(const World& world, const Role& role) {
  LobbyVersionNoticeRes::Data reply;
  for (VersionNotice& notice : AllAnnouncements(world, role)) {
    // The announcement itself stays, so that it can still be read; only its goods go.
    if (role.State<CollectedAnnouncements>().ids.Contains(notice.id)) notice.appendix = {};
    reply.versionNotices.Add(notice.id, notice);
  }
  return reply;
}

}  // namespace server
