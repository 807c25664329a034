#pragma once

#include <functional>
#include <vector>

#include "app/kx.hpp"

namespace kx {

/// Counts the time of things that take a while, such as what a factory makes, and tells their owners when it is over.
class UIQueueProcesses : public LatestInstance<UIQueueProcesses> {
  COMPONENT_CLASS(UIQueueProcesses);

 public:
  /// An owner has one at a time, and it goes with him. `callback` is called once, after `leftTime` seconds.
  void AddProcess(Ref<Component> id, float leftTime, std::function<void()> callback);
  void RemoveProcess(Ref<Component> id);
  /// The seconds since it was added, up to all of its time; 0 when there is none.
  float GetProcessPassTime(Ref<Component> id) const;

 private:
  struct UIProcess {
    Ref<Component> id;
    double startTime = 0;
    float totalTime = 0;
    std::function<void()> callback;  ///< none once it was called

    float PassTime() const;
  };

  void Frame() override;

  std::vector<UIProcess> _processes;
};

}  // namespace kx
