/*
 * Matches incoming answers to the questions that wait for them, in the order asked. A question
 * holds a place with its asker, a number and a deadline. An asker of 0 means nobody waits any
 * more, but the place stays to absorb its late answer, which would otherwise go to a newer
 * question. `InVain` must be called regularly, as it reports missed deadlines and removes old
 * places.
 */
#include "ui/AwaitedAnswers.hpp"

#include <algorithm>

namespace kx {
namespace {

constexpr double AT_ONCE = 5, LONGEST = 60;  // seconds

using Question = AwaitedAnswers::Question;

bool AreAlike(const Question& one, const Question& other) {
  // Two questions without a reply type aren't alike for that; they need the same request.
  return one.request == other.request || (one.reply && one.reply == other.reply);
}

}  // namespace

void AwaitedAnswers::Ask(int asker, const Question& question, uint32_t number, double now) {
  // A doubtful place that nobody waits for is dropped, so it can't take the answer to this new
  // question.
  std::erase_if(_places, [&](const Place& place) {
    return place.asker == 0 && place.isInDoubt && AreAlike(place.question, question);
  });
  for (Place& place : _places) {
    const bool isSame = !question.text.empty() && place.question.text == question.text && place.number == number;
    // The same text under the same number was asked before and given up. Its answer serves the new
    // asker just as well, so whichever comes first counts.
    if (isSame && place.asker == 0) place.asker = asker;
  }
  _places.push_back({asker, question, number, now, now + _patience});
}

void AwaitedAnswers::GiveUp(int asker) {
  for (Place& place : _places) {
    if (place.asker == asker) place.asker = 0;
  }
}

void AwaitedAnswers::ForgetSocket() {
  std::erase_if(_places, [](const Place& place) { return place.number == 0; });
}

int AwaitedAnswers::TakeReply(const kxio::Type& reply, uint32_t number, double now) {
  return Take(number, now, [&](const Question& question) { return question.reply == &reply; });
}

int AwaitedAnswers::TakeResult(int32_t request, bool isLast, uint32_t number, double now) {
  // A result that isn't the last doesn't settle a question that still expects a reply.
  return Take(number, now,
              [&](const Question& question) { return question.request == request && (isLast || !question.reply); });
}

int AwaitedAnswers::TakeOther(uint32_t number, double now) {
  return Take(number, now, [](const Question&) { return true; });
}

/// The first place that fits is answered.
template <class Test>
int AwaitedAnswers::Take(uint32_t number, double now, Test fits) {
  const auto isNext = [&](const Place& place) { return place.number == number && fits(place.question); };
  const auto first = std::ranges::find_if(_places, isNext);
  if (first == _places.end()) return 0;
  const Place answered = *first;
  for (auto next = _places.erase(first); next != _places.end(); ++next) {
    // An answer to an overdue place may really belong to a later one that fits. That one is now in
    // doubt and gets at most 5 more seconds: at 100, an end of 130 becomes 105.
    if (!answered.isInVain || !isNext(*next)) continue;
    next->isInDoubt = true;
    next->end = std::min(next->end, now + AT_ONCE);
  }
  // The asker's other places stay behind without an asker, to take the answers still to come.
  GiveUp(answered.asker);
  return answered.asker;
}

void AwaitedAnswers::Lose(uint32_t number) {
  for (Place& place : _places) {
    // The deadline now counts from when the question was asked, so it may already have passed.
    if (place.number == number) place.end = place.time + place.question.pause;
  }
}

std::vector<int> AwaitedAnswers::InVain(double now) {
  std::vector<int> askers;
  for (Place& place : _places) {
    if (place.asker == 0 || place.isInVain || now < place.end) continue;
    place.isInVain = true;
    askers.push_back(place.asker);
    // A repeated question keeps its asker, so a late answer still reaches it.
    if (!place.question.isRepeated) GiveUp(place.asker);
  }
  std::erase_if(_places, [&](const Place& place) { return now - place.time >= LONGEST; });
  return askers;
}

}  // namespace kx
