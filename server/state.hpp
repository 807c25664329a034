#pragma once

#include <cstddef>
#include <memory>
#include <vector>

namespace server {

/// What features hang their state on: a role, the world, a battle, a commander. A feature declares a plain struct and
/// asks for it; nobody else has to know of it.
///
///   struct GiftCodes {
///     kxio::Set<int64_t> used;
///   };
///   role.State<GiftCodes>().used.Add(giver);
///
/// The state of roles and of the world outlasts the program when it is listed as `Saved` (server/saved.hpp).
class Stateful {
 public:
  Stateful() = default;
  Stateful(Stateful&&) = default;
  Stateful& operator=(Stateful&&) = default;

  /// Made with its defaults at the first use. It keeps its place in memory for as long as its owner lives.
  template <class S>
  S& State() {
    const size_t slot = SlotOf<S>();
    if (slot >= _states.size()) _states.resize(slot + 1);
    if (!_states[slot]) _states[slot] = std::make_shared<S>();
    return *static_cast<S*>(_states[slot].get());
  }
  template <class S>
  const S& State() const {
    return const_cast<Stateful*>(this)->State<S>();
  }

  /// Null when nobody has used it yet.
  template <class S>
  const S* FindState() const {
    const size_t slot = SlotOf<S>();
    return slot < _states.size() ? static_cast<const S*>(_states[slot].get()) : nullptr;
  }

 private:
  static size_t NewSlot();
  template <class S>
  static size_t SlotOf() {
    static const size_t slot = NewSlot();
    return slot;
  }

  mutable std::vector<std::shared_ptr<void>> _states;  ///< by slot
};

}  // namespace server
