/*
 * Worker threads take keys from the front of _orders, make the patches without holding the lock
 * and leave them in _begun until Collect hands them over. _mutex guards both lists, and UnderWay
 * counts the orders that are waiting or being worked on.
 */
#include "battlefield/map/ground/PatchWorkshop.hpp"

#include <algorithm>

#include "base/under_way.hpp"

namespace kx {

PatchWorkshop::PatchWorkshop(const Landscape& land, bool hasTrees) : _land(land), _hasTrees(hasTrees) {
  // An unknown number of cores is reported as 0 and still gives one worker.
  const unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 1u, 3u);
  for (unsigned i = 0; i < count; ++i) _workers.emplace_back([this](const std::stop_token& stop) { Work(stop); });
}

void PatchWorkshop::Order(const std::vector<PatchKey>& keys) {
  const std::lock_guard lock(_mutex);
  UnderWay::Add(static_cast<int>(std::ssize(keys) - std::ssize(_orders)));
  _orders.assign(keys.begin(), keys.end());
  if (!_orders.empty()) _ordered.notify_all();
}

std::vector<PatchWorkshop::Made> PatchWorkshop::Collect(size_t most) {
  const std::lock_guard lock(_mutex);
  std::vector<Made> made;
  made.reserve(std::min(most, _begun.size()));  // growing would copy the patches, not move them
  for (auto job = _begun.begin(); job != _begun.end() && made.size() < most;) {
    if (!job->patch) {
      ++job;
      continue;
    }
    // The same key may have been ordered again since it was begun; this patch serves that order
    // too.
    UnderWay::Add(-static_cast<int>(std::erase(_orders, job->key)));
    made.emplace_back(job->key, std::move(*job->patch));
    job = _begun.erase(job);
  }
  return made;
}

void PatchWorkshop::Work(const std::stop_token& stop) {
  std::unique_lock lock(_mutex);
  // With orders left, the wait returns true even after a stop, hence the second test.
  while (_ordered.wait(lock, stop, [this] { return !_orders.empty(); }) && !stop.stop_requested()) {
    const PatchKey key = _orders.front();
    _orders.pop_front();
    if (std::ranges::find(_begun, key, &Job::key) == _begun.end()) {
      // The reference outlives the unlocking: a list doesn't move its elements, and Collect leaves
      // unfinished jobs alone.
      Job& job = _begun.emplace_back(key);
      lock.unlock();
      GroundPatch patch = GroundPatch::Make(_land, key, _hasTrees);
      lock.lock();
      job.patch = std::move(patch);
    }
    UnderWay::Add(-1);
  }
}

}  // namespace kx
