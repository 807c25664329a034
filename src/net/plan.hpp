#pragma once

#include <string_view>
#include <vector>

#include "net/collections.hpp"
#include "net/type.hpp"

// What the functions that walk any record share: the codec and the JSON form.
namespace kxio {

/// Where the fields of a record stand, made from its description at first use.
struct Plan {
  struct Field {
    const Type* type;
    size_t offset;
    std::string_view name;
  };
  /// Numbers of one kind, side by side in memory.
  struct Run {
    Type::Kind kind;
    uint32_t count;
    size_t offset;
  };
  /// Numbers that stand together on the wire, those of nested records included, and the value of varying size behind
  /// them. Most fields are numbers, so a record takes few of these.
  struct Stretch {
    std::vector<Run> runs;
    size_t size = 0;             ///< of the runs on the wire
    const Type* then = nullptr;  ///< null where the record ends with the runs
    size_t thenOffset = 0;
  };

  std::vector<Field> fields;
  std::vector<Stretch> stretches;
  size_t leastSize = 0;  ///< of the whole record on the wire
};

const Plan& MakePlan(const Type& record);
inline const Plan& PlanOf(const Type& record) {
  const Plan* plan = record.plan->load(std::memory_order_acquire);
  return plan ? *plan : MakePlan(record);
}

/// The wire size of a number; 0 for everything else.
constexpr size_t WidthOf(Type::Kind kind) {
  constexpr uint8_t WIDTHS[] = {1, 1, 2, 4, 8, 4, 8};
  return kind <= Type::Double ? WIDTHS[kind] : 0;
}
/// The smallest number of bytes that a value takes on the wire.
size_t LeastSize(const Type& type);

template <class T>
const T& As(const void* value) {
  return *static_cast<const T*>(value);
}
template <class T>
T& As(void* value) {
  return *static_cast<T*>(value);
}
inline const void* At(const void* place, size_t offset) { return static_cast<const char*>(place) + offset; }
inline void* At(void* place, size_t offset) { return static_cast<char*>(place) + offset; }

/// How many elements a List, Set, Map or Table has.
size_t SizeOf(const Type& type, const void* collection);
/// The element of a List or Table.
inline const void* ItemAt(const Type& item, const void* list, size_t index) {
  return At(As<ListBody*>(list)->items, index * item.size);
}
/// Gives a list `count` fresh elements in place of its old ones. Returns the first.
void* Refill(const Type& list, void* value, size_t count);

/// Calls `use(key, value)` for the entries of a Map or Set, in order; a Set has no values.
template <class Use>
void ForEachEntry(const Type& type, const void* collection, Use use) {
  if (!As<void*>(collection)) return;
  for (auto* node = type.entry->links(collection).FirstNode(); node; node = node->next) {
    const EntryType::Parts parts = type.entry->parts(node);
    use(parts.key, parts.value);
  }
}

/// Adds an entry to a Map or Set, which `fill(key, value)` reads first. Tells whether its key is new; it is dropped if
/// not.
template <class Fill>
bool AddEntry(const Type& type, void* collection, Fill fill) {
  std::unique_ptr<EntryType::Node, void (*)(EntryType::Node*)> node(type.entry->make(), type.entry->drop);
  const EntryType::Parts parts = type.entry->parts(node.get());
  fill(const_cast<void*>(parts.key), const_cast<void*>(parts.value));
  if (!type.entry->link(collection, node.get())) return false;
  node.release();
  return true;
}

}  // namespace kxio
