/*
 * Gives each living object a slot and a generation; retiring raises the slot's generation, which
 * turns the old Refs false, and frees the slot for a later object.
 */
#include "base/ref.hpp"

#include "base/type_name.hpp"

namespace base {
namespace {

std::vector<uint32_t>& FreeSlots() {
  static std::vector<uint32_t>& slots = *new std::vector<uint32_t>;
  return slots;
}

}  // namespace

NullReference::NullReference(const std::type_info& type)
    : std::runtime_error("there is no " + TypeName(type) + " here (any more)") {}

Referable::Referable() {
  auto& generations = Generations();
  auto& freeSlots = FreeSlots();
  if (freeSlots.empty()) {
    _slot = static_cast<uint32_t>(generations.size());
    generations.push_back(1);
  } else {
    _slot = freeSlots.back();
    freeSlots.pop_back();
  }
  _generation = generations[_slot];
}

void Referable::Retire() {
  if (IsRetired()) return;
  // This also makes IsRetired true, so the destructor doesn't free the slot again after an early
  // Retire.
  ++Generations()[_slot];
  FreeSlots().push_back(_slot);
}

}  // namespace base
