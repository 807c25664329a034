#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <stdexcept>
#include <utility>

#include "base/ordered.hpp"

namespace kxio {

/// The part of a List that its holders share.
struct ListBody {
  uint32_t holders;
  uint32_t size;
  uint32_t capacity;
  void* items;  ///< right behind the body, or apart once the list has outgrown that place

  void* Inside() { return this + 1; }

  static ListBody* New(size_t capacity, size_t itemSize);
  static void Delete(ListBody* body);
  /// The next capacity for at least `size` items, and room for them.
  static void* Grow(size_t& capacity, size_t size, size_t itemSize);
  void Replace(void* newItems, size_t newCapacity);
};

/// A list with an identity: copies share their elements, also those added later. `SameAs` tells whether two are one
/// list; `Copy` makes another one with the same elements. Reaching past the end throws.
template <class T>
class List {
 public:
  using value_type = T;
  using iterator = T*;
  using const_iterator = const T*;

  List() = default;
  List(std::initializer_list<T> items) { Append(items.begin(), items.end()); }
  template <std::input_iterator Iterator>
  List(Iterator first, Iterator last) {
    Append(first, last);
  }
  List(const List& other) : _body(other.Body()) { ++_body->holders; }
  List(List&& other) noexcept : _body(std::exchange(other._body, nullptr)) {}
  List& operator=(List other) noexcept {
    std::swap(_body, other._body);
    return *this;
  }
  ~List() {
    if (_body && --_body->holders == 0) {
      std::destroy_n(begin(), size());
      ListBody::Delete(_body);
    }
  }

  bool SameAs(const List& other) const { return this == &other || (_body && _body == other._body); }
  List Copy() const { return List(begin(), end()); }

  size_t Size() const { return _body ? _body->size : 0; }
  bool IsEmpty() const { return Size() == 0; }
  size_t size() const { return Size(); }
  bool empty() const { return IsEmpty(); }

  T* begin() { return _body ? static_cast<T*>(_body->items) : nullptr; }
  T* end() { return begin() + Size(); }
  const T* begin() const { return const_cast<List*>(this)->begin(); }
  const T* end() const { return begin() + Size(); }

  const T& operator[](size_t index) const {
    if (index >= Size())
      throw std::out_of_range("index " + std::to_string(index) + " in a list of " + std::to_string(Size()));
    return begin()[index];
  }
  T& operator[](size_t index) { return const_cast<T&>(std::as_const(*this)[index]); }
  const T& First() const { return (*this)[0]; }
  T& First() { return (*this)[0]; }
  const T& Last() const { return (*this)[Size() - 1]; }
  T& Last() { return (*this)[Size() - 1]; }

  T& Add(T item = T()) {
    Reserve(Size() + 1);
    T* place = std::construct_at(end(), std::move(item));
    ++_body->size;
    return *place;
  }
  template <std::input_iterator Iterator>
  void Append(Iterator first, Iterator last) {
    for (; first != last; ++first) Add(*first);
  }
  void Insert(size_t index, T item) {
    if (index > Size())
      throw std::out_of_range("insert at " + std::to_string(index) + " in a list of " + std::to_string(Size()));
    Add(std::move(item));
    std::rotate(begin() + index, end() - 1, end());
  }
  void RemoveAt(size_t index) {
    std::move(&(*this)[index] + 1, end(), begin() + index);
    std::destroy_at(begin() + --_body->size);
  }
  /// Removes the first element equal to `item`; tells whether there was one.
  bool Remove(const T& item) {
    const int index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  template <class Test>
  size_t RemoveIf(Test test) {
    T* kept = std::remove_if(begin(), end(), test);
    const size_t removed = end() - kept;
    std::destroy(kept, end());
    if (_body) _body->size -= removed;
    return removed;
  }
  void Clear() {
    std::destroy_n(begin(), Size());
    if (_body) _body->size = 0;
  }

  /// Where the first element equal to `item` stands, or -1.
  int IndexOf(const T& item) const {
    const T* found = std::find(begin(), end(), item);
    return found == end() ? -1 : static_cast<int>(found - begin());
  }
  bool Contains(const T& item) const { return IndexOf(item) >= 0; }

  void Reserve(size_t size) {
    Body();
    if (size <= _body->capacity) return;
    size_t capacity = _body->capacity;
    T* items = static_cast<T*>(ListBody::Grow(capacity, size, sizeof(T)));
    std::uninitialized_move_n(begin(), _body->size, items);
    std::destroy_n(begin(), _body->size);
    _body->Replace(items, capacity);
  }

 private:
  /// A list that was never used takes no memory; it gets its identity when somebody asks for it.
  ListBody* Body() const {
    static_assert(alignof(T) <= alignof(std::max_align_t));
    if (!_body) _body = ListBody::New(0, sizeof(T));
    return _body;
  }

  mutable ListBody* _body = nullptr;
};

/// What Map and Set share.
template <class Entries>
class SharedEntries {
 public:
  using View = typename Entries::View;
  using value_type = typename Entries::value_type;
  using iterator = typename Entries::iterator;
  using const_iterator = typename Entries::const_iterator;

  SharedEntries() = default;
  SharedEntries(const SharedEntries& other) : _body(&other.Shared()) { ++_body->holders; }
  SharedEntries(SharedEntries&& other) noexcept : _body(std::exchange(other._body, nullptr)) {}
  SharedEntries& operator=(SharedEntries other) noexcept {
    std::swap(_body, other._body);
    return *this;
  }
  ~SharedEntries() {
    if (_body && --_body->holders == 0) delete _body;
  }

  bool SameAs(const SharedEntries& other) const { return this == &other || (_body && _body == other._body); }

  size_t Size() const { return _body ? _body->Size() : 0; }
  bool IsEmpty() const { return Size() == 0; }
  size_t size() const { return Size(); }
  bool empty() const { return IsEmpty(); }

  iterator begin() { return _body ? _body->begin() : iterator(); }
  iterator end() { return {}; }
  const_iterator begin() const { return _body ? std::as_const(*_body).begin() : const_iterator(); }
  const_iterator end() const { return {}; }

  bool Contains(View key) const { return _body && _body->Contains(key); }
  bool Remove(View key) { return _body && _body->Remove(key); }
  template <class Test>
  size_t RemoveIf(Test test) {
    return _body ? _body->RemoveIf(test) : 0;
  }
  void Clear() {
    if (_body) _body->Clear();
  }

  /// The entries that all holders share, made if need be.
  Entries& Use() const { return Shared(); }
  /// The same, or null while there are none.
  const Entries* Peek() const { return _body; }

 private:
  struct Body : Entries {
    uint32_t holders = 1;
  };

  Body& Shared() const {
    if (!_body) _body = new Body;
    return *_body;
  }

  mutable Body* _body = nullptr;
};

/// A map with an identity, in order of arrival: see List for sharing, base::OrderedMap for the operations.
template <class K, class V>
class Map : public SharedEntries<base::OrderedMap<K, V>> {
 public:
  using Entries = base::OrderedMap<K, V>;
  using typename SharedEntries<Entries>::View;

  Map() = default;
  Map(std::initializer_list<std::pair<const K, V>> entries) {
    for (const auto& [key, value] : entries) Add(key, value);
  }

  Map Copy() const {
    Map copy;
    for (const auto& [key, value] : *this) copy.Add(key, value);
    return copy;
  }

  V& Add(K key, V value = V()) { return this->Use().Add(std::move(key), std::move(value)); }
  V& Set(K key, V value) { return this->Use().Set(std::move(key), std::move(value)); }
  V& GetOrAdd(K key) { return this->Use().GetOrAdd(std::move(key)); }
  const V& At(View key) const { return std::as_const(this->Use()).At(key); }
  V& At(View key) { return this->Use().At(key); }
  const V* Find(View key) const { return this->Peek() ? this->Peek()->Find(key) : nullptr; }
  V* Find(View key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
};

/// A set with an identity, in order of arrival: see List for sharing.
template <class K>
class Set : public SharedEntries<base::OrderedSet<K>> {
 public:
  using Entries = base::OrderedSet<K>;

  Set() = default;
  Set(std::initializer_list<K> elements) {
    for (const K& element : elements) Add(element);
  }

  Set Copy() const {
    Set copy;
    for (const K& element : *this) copy.Add(element);
    return copy;
  }

  /// Tells whether the element is new.
  bool Add(K element) { return this->Use().Add(std::move(element)); }
};

/// Raw bytes as a field: a byte array with an identity.
using Bytes = List<uint8_t>;

}  // namespace kxio
