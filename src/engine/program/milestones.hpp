#pragma once

#include <set>
#include <string>

#include "base/log.hpp"

namespace engine {

class World;

/// How far the program has come, by names such as "lobby": for tests, and for people who want to see a screen.
class Milestones {
 public:
  explicit Milestones(World&) {}

  void Reach(const std::string& name) {
    if (_reached.insert(name).second) base::Log::Info("reached {}", name);
    last = name;
  }
  bool HasReached(const std::string& name) const { return _reached.contains(name); }

  std::string last = "nothing";

 private:
  std::set<std::string> _reached;
};

}  // namespace engine
