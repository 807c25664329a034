#pragma once

#include <condition_variable>
#include <deque>
#include <list>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

#include "battlefield/map/ground/GroundPatch.hpp"

namespace kx {

/// Makes patches of ground on threads of its own, so that no frame waits for one.
class PatchWorkshop {
 public:
  using Made = std::pair<PatchKey, GroundPatch>;

  /// The landscape has to outlive it.
  PatchWorkshop(const Landscape& land, bool hasTrees);
  ~PatchWorkshop() { Order({}); }

  bool HasTrees() const { return _hasTrees; }
  /// What to make next, in this order, in place of all earlier orders that nobody has begun.
  void Order(const std::vector<PatchKey>& keys);
  /// Hands over what is finished, in the order in which it was begun, but no more than `most`.
  std::vector<Made> Collect(size_t most);

 private:
  struct Job {
    PatchKey key;
    std::optional<GroundPatch> patch = {};  ///< once it is finished
  };

  void Work(const std::stop_token& stop);

  const Landscape& _land;
  const bool _hasTrees;
  std::mutex _mutex;
  std::condition_variable_any _ordered;
  std::deque<PatchKey> _orders;
  std::list<Job> _begun;               ///< and not collected yet
  std::vector<std::jthread> _workers;  ///< last, so that they end first
};

}  // namespace kx
