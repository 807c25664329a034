/*
 * Remembers the latest removal from each queue of a building, and refuses requests that were
 * probably meant for an entry that has moved since.
 */
#include "server/battle/work/places.hpp"

#include <map>

#include "server/battle/battle.hpp"
#include "server/clock.hpp"

namespace server {
namespace {

constexpr int64_t UNHEARD = 2 * SECOND;  ///< how long an order may be under way that was given without knowing

struct Move {
  int64_t time = 0;
  size_t place = 0;
  int32_t subject = 0;
  const Commander* by = nullptr;
};

/// The latest of each of a building's queues.
struct Moves {
  std::map<int32_t, Move> byQueue;
};

}  // namespace

void NoteMove(Unit& building, int32_t queue, size_t place, int32_t subject, const Commander* by) {
  // A newer removal overwrites the older one.
  building.State<Moves>().byQueue[queue] = {building.battle.Elapsed(), place, subject, by};
}

void CheckPlace(const Commander& commander, const Unit& building, int32_t queue, const std::vector<int32_t>& subjects,
                int32_t place, int32_t subject) {
  if (place < 0 || place >= std::ssize(subjects) || subjects[place] != subject) throw Refusal(QueueHasMoved);
  const auto& moves = building.State<Moves>().byQueue;
  const auto latest = moves.find(queue);
  if (latest == moves.end() || latest->second.by == &commander) return;
  const Move& move = latest->second;
  const auto at = static_cast<size_t>(place);
  if (at < move.place || building.battle.Elapsed() - move.time >= UNHEARD) return;
  // What stood at this place before the removal. If the first of A, A, B is taken, a request for A
  // at 0 is refused, as it may mean the one taken; B at 1 passes, as A stood there.
  const int32_t former = at == move.place ? move.subject : subjects[at - 1];
  if (former == subject) throw Refusal(QueueHasMoved);
}

}  // namespace server
