/*
 * Lets notices share one line by giving each a looping scale and position tween whose keys leave
 * it visible for part of a common period. Each change of the list restarts the tweens of all that
 * remain, which keeps their turns in step.
 */
#include "battlefield/hud/NoticeStrip.hpp"

#include <algorithm>

#include "engine/motion/tween.hpp"

namespace kx {
namespace {

/// When a notice is seen: 0 is gone, 1 is there.
struct NoticeTurn {
  float seconds;
  Loop loop;
  std::vector<Vec2> keys;
};

// A lone notice opens within 0.4 of its 4 seconds and stays. Otherwise the period is 8 seconds:
// the first holds until second 4, and a later one opens from 4 to 4.4 and is gone by 7.68.
NoticeTurn TurnOf(size_t index, size_t count) {
  if (count == 1) return {4, Loop::Once, {{0, 0}, {0.1f, 1}, {1, 1}}};
  if (index == 0) return {8, Loop::Repeat, {{0, 0}, {0.1f, 1}, {0.5f, 1}, {0.501f, 0}, {1, 0}}};
  return {8, Loop::Repeat, {{0, 0}, {0.5f, 0}, {0.55f, 1}, {0.95f, 1}, {0.96f, 0}, {1, 0}}};
}

template <class Kind>
void Play(Object& notice, const NoticeTurn& turn, const Vec3& gone, const Vec3& there) {
  const auto tween = notice.GetOrAdd<Kind>();
  tween->from = gone;
  tween->to = there;
  tween->duration = turn.seconds;
  tween->loop = turn.loop;
  tween->keys = turn.keys;
  tween->Restart();
}

}  // namespace

COMPONENT(NoticeStrip) {}

bool NoticeStrip::Add(const Ref<Object>& notice) {
  if (std::ranges::find(_noticeObjs, notice) != _noticeObjs.end()) return false;
  notice->SetActive(true);
  _noticeObjs.push_back(notice);
  LateUpateNotice();
  return true;
}

void NoticeStrip::Remove(const Ref<Object>& notice) {
  notice->SetActive(false);
  if (std::erase(_noticeObjs, notice) > 0) LateUpateNotice();
}

void NoticeStrip::LateUpateNotice() {
  for (size_t i = 0; i < _noticeObjs.size(); ++i) {
    const NoticeTurn turn = TurnOf(i, _noticeObjs.size());
    Play<TweenScale>(*_noticeObjs[i], turn, {1, 0.001f, 1}, {1, 1, 1});
    Play<TweenPosition>(*_noticeObjs[i], turn, {0, 20, 0}, {});
  }
}

}  // namespace kx
