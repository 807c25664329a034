#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <typeinfo>

#include "base/ordered.hpp"

namespace kxio {

struct Plan;

/// How the codec makes and finds the entries of one kind of Map or Set.
struct EntryType {
  using Node = base::OrderedLinks::Node;
  struct Parts {
    const void* key;
    const void* value;  ///< null in a Set
  };

  Node* (*make)();
  void (*drop)(Node* node);
  Parts (*parts)(const Node* node);
  bool (*link)(void* collection, Node* node);                  ///< false: the key is there already
  const base::OrderedLinks& (*links)(const void* collection);  ///< made if the collection was never used
};

/// What the codec must know of a type to write, read, compare and show its values. The compiler makes these
/// descriptions from the declarations of the records (net/reflection.hpp); net/codec.cpp walks them.
struct Type {
  /// Numbers come first.
  enum Kind : uint8_t { Bool, Byte, Int16, Int32, Int64, Float, Double, Text, Octets, Record, List, Set, Map, Table };

  Kind kind;
  uint32_t size;
  uint32_t align;
  const std::type_info* id;
  void (*create)(void* place, size_t count);
  void (*destroy)(void* place, size_t count);

  uint32_t partCount = 0;
  const Type* const* parts = nullptr;  ///< a record's fields, a collection's elements, a map's keys and values
  const char* names = nullptr;         ///< the fields' names, each followed by a comma
  const EntryType* entry = nullptr;
  void (*append)(void* table, void* rows) = nullptr;  ///< moves a list of rows into a table
  std::atomic<const Plan*>* plan = nullptr;           ///< made at a record's first use
  const Type& (*self)() = nullptr;                    ///< the type's TypeOf, which other source files call
};

/// The description of a type. Whoever uses records needs only this line; net/reflection.hpp makes the body, in the
/// one source file that registers the record.
template <class T>
const Type& TypeOf();

}  // namespace kxio
