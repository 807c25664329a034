/*
 * Keeps one timed entry for an owner and measures it against `GameTime`. `Frame` first collects
 * the callbacks that are due and then runs them, so that they may change `_processes` without
 * upsetting the loop.
 */
#include "ui/time/UIQueueProcesses.hpp"

#include <algorithm>

namespace kx {

COMPONENT(UIQueueProcesses) {}

float UIQueueProcesses::UIProcess::PassTime() const {
  return std::min(static_cast<float>(World::Current().GameTime() - startTime), totalTime);
}

void UIQueueProcesses::AddProcess(Ref<Component> id, float leftTime, std::function<void()> callback) {
  RemoveProcess(id);
  // An empty callback marks an entry as finished, so a process without one gets a callback that
  // does nothing.
  if (!callback) callback = [] {};
  _processes.push_back({id, World::Current().GameTime(), leftTime, std::move(callback)});
}

void UIQueueProcesses::RemoveProcess(Ref<Component> id) {
  std::erase_if(_processes, [&](const UIProcess& process) { return !process.id || process.id == id; });
}

float UIQueueProcesses::GetProcessPassTime(Ref<Component> id) const {
  const auto found =
      std::find_if(_processes.begin(), _processes.end(), [&](auto& process) { return process.id == id; });
  return found == _processes.end() ? 0 : found->PassTime();
}

void UIQueueProcesses::Frame() {
  // The callbacks may add and remove processes.
  std::vector<std::pair<Ref<Component>, std::function<void()>>> over;
  for (UIProcess& process : _processes) {
    if (process.callback && process.PassTime() >= process.totalTime) {
      // The callback is taken out but the entry stays, so `GetProcessPassTime` goes on giving the
      // full time until the entry is removed.
      over.emplace_back(process.id, std::exchange(process.callback, nullptr));
    }
  }
  for (auto& [id, callback] : over) {
    if (id) Guard("process", callback);
  }
}

}  // namespace kx
