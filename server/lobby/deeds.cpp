/*
 * Keeps a tally for each role, deed and subject: a total, and a count for the day of the last
 * deed. Counting adds the amount under subject 0 and, if a subject is named, under that one too,
 * and tells the listeners of DeedDone afterwards, so that they find the new numbers when they ask.
 * Nothing is cleared at midnight: a count from an earlier day is recognised by its day when it is
 * next written or read.
 */
#include "server/lobby/deeds.hpp"

#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"

namespace server {

struct DeedCounts {
  struct Tally {
    int64_t total = 0;
    int32_t day = 0;  ///< of the last deed
    int64_t onThatDay = 0;
  };
  kxio::Map<int32_t, kxio::Map<int32_t, Tally>> tallies;  ///< by deed and subject
};

namespace {

DeedCounts::Tally TallyOf(const Role& role, Deed deed, int32_t subject) {
  const auto* bySubject = role.State<DeedCounts>().tallies.Find(static_cast<int32_t>(deed));
  const DeedCounts::Tally* tally = bySubject ? bySubject->Find(subject) : nullptr;
  return tally ? *tally : DeedCounts::Tally();
}

void AddToTally(DeedCounts::Tally& tally, int32_t day, int64_t amount) {
  // The exchange stores the new day and hands back the old one. After 3 deeds on day 7, one on day
  // 8 makes the total 4 and the day's count 1.
  if (std::exchange(tally.day, day) != day) tally.onThatDay = 0;
  tally.total += amount;
  tally.onThatDay += amount;
}

std::string PretendDeed(Session& session, Arguments& words) {
  const auto deed = static_cast<Deed>(words.Number());
  const DeedDetails details{.amount = words.Number(), .subject = words.IsEmpty() ? 0 : words.Number()};
  Count(session.world, session.role, deed, details);
  return fmt::format("that makes {}", CountOf(session.role, deed, details.subject));
}

const Feature deedCounting = {
    Saved<DeedCounts>("deeds"),
    Command("deed", "KIND AMOUNT (SUBJECT)", PretendDeed),
};

}  // namespace

void Count(World& world, Role& role, Deed deed, const DeedDetails& details) {
  if (details.amount < 1) return;
  auto& bySubject = role.State<DeedCounts>().tallies.GetOrAdd(static_cast<int32_t>(deed));
  AddToTally(bySubject.GetOrAdd(0), role.day, details.amount);
  if (details.subject != 0) AddToTally(bySubject.GetOrAdd(details.subject), role.day, details.amount);
  DeedDone(world, role, deed, details);
}

void CountForToday(World& world, Role& role, Deed deed) {
  // A deed that Count has already noted today is enough: then neither the tally changes nor do the
  // listeners hear of it again.
  if (CountOfToday(role, deed) > 0) return;
  auto& tally = role.State<DeedCounts>().tallies.GetOrAdd(static_cast<int32_t>(deed)).GetOrAdd(0);
  tally.day = role.day;
  tally.onThatDay = 1;
  DeedDone(world, role, deed, {});
}

int64_t CountOf(const Role& role, Deed deed, int32_t subject) { return TallyOf(role, deed, subject).total; }

int64_t CountOfToday(const Role& role, Deed deed, int32_t subject) {
  const DeedCounts::Tally tally = TallyOf(role, deed, subject);
  return tally.day == role.day ? tally.onThatDay : 0;
}

}  // namespace server
