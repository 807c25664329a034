#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace base {

/// Thrown when a key is added twice, or read that isn't there.
class KeyError : public std::out_of_range {
 public:
  using out_of_range::out_of_range;
};

/// Thrown by a loop over a collection that its own body changes.
class ChangedInLoop : public std::logic_error {
 public:
  ChangedInLoop() : logic_error("the collection was changed while a loop walked it") {}
};

/// Hashes keys part by part. It begins with a secret of this process, so that whoever sends us keys can't choose them
/// to collide. Never store a hash.
class Hasher {
 public:
  Hasher& Add(uint64_t word) {
    _state = (_state ^ word) * 0xBF58476D1CE4E5B9u;
    _state = (_state ^ _state >> 29) * 0x94D049BB133111EBu;
    _state ^= _state >> 32;
    return *this;
  }
  Hasher& Add(std::string_view bytes);

  uint32_t Get() const { return static_cast<uint32_t>(_state); }

 private:
  static uint64_t MakeSecret();
  static uint64_t Secret() {
    static const uint64_t secret = MakeSecret();
    return secret;
  }

  uint64_t _state = Secret();
};

/// How a type serves as a key. `View` is what a look-up takes.
template <class K>
struct KeyOf {
  using View = const K&;

  static uint32_t Hash(const K& key) {
    if constexpr (std::integral<K> || std::is_enum_v<K>) {
      return Hasher().Add(static_cast<uint64_t>(key)).Get();
    } else {
      return Hasher().Add(std::hash<K>()(key)).Get();
    }
  }
  static bool Equal(const K& a, const K& b) { return a == b; }
};

template <>
struct KeyOf<std::string> {
  using View = std::string_view;

  static uint32_t Hash(View key) { return Hasher().Add(key).Get(); }
  static bool Equal(View a, View b) { return a == b; }
};

/// The part of the ordered collections that needs no types: entries in order of arrival, found by hash.
/// Up to `SMALL` entries are simply walked.
class OrderedLinks {
 public:
  struct Node {
    Node* previous;
    Node* next;
    Node* chain;  ///< the next one in the same bucket
    uint32_t hash;
  };

  size_t Size() const { return _size; }
  bool IsEmpty() const { return _size == 0; }
  size_t size() const { return _size; }
  bool empty() const { return _size == 0; }

  Node* FirstNode() const { return _first; }
  uint32_t Changes() const { return _changes; }

 protected:
  static constexpr uint32_t SMALL = 8;

  OrderedLinks() = default;
  ~OrderedLinks() { delete[] _buckets; }
  void Swap(OrderedLinks& other) noexcept;

  void Link(Node* node);
  void Unlink(Node* node);
  void Forget();

  template <class Same>
  Node* Search(uint32_t hash, Same same) const {
    if (_buckets) {
      for (Node* node = _buckets[Bucket(hash)]; node; node = node->chain) {
        if (node->hash == hash && same(node)) return node;
      }
    } else {
      for (Node* node = _first; node; node = node->next) {
        if (node->hash == hash && same(node)) return node;
      }
    }
    return nullptr;
  }

  Node* _last = nullptr;

 private:
  uint32_t Bucket(uint32_t hash) const { return hash * 0x9E3779B1u >> _shift; }
  void Rehash(int bits);

  Node* _first = nullptr;
  Node** _buckets = nullptr;
  uint32_t _size = 0;
  uint32_t _changes = 0;
  int _shift = 32;
};

/// What OrderedMap and OrderedSet share. Entries keep their place in memory until they are removed.
template <class Entry, class K>
class OrderedEntries : public OrderedLinks {
 public:
  using View = typename KeyOf<K>::View;
  using value_type = Entry;
  using key_type = K;

  struct EntryNode : Node {
    Entry entry;
  };

  template <class E>
  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = std::remove_const_t<E>;
    using difference_type = std::ptrdiff_t;
    using pointer = E*;
    using reference = E&;

    Iterator() = default;
    explicit Iterator(const OrderedLinks* owner)
        : _node(owner->FirstNode()), _owner(owner), _changes(owner->Changes()) {}
    operator Iterator<const E>() const { return Iterator<const E>(_node, _owner, _changes); }

    E& operator*() const { return static_cast<EntryNode*>(_node)->entry; }
    E* operator->() const { return &**this; }
    Iterator& operator++() {
      if (_owner->Changes() != _changes) throw ChangedInLoop();
      _node = _node->next;
      return *this;
    }
    Iterator operator++(int) {
      Iterator old = *this;
      ++*this;
      return old;
    }
    bool operator==(const Iterator& other) const { return _node == other._node; }

   private:
    template <class>
    friend class Iterator;
    Iterator(Node* node, const OrderedLinks* owner, uint32_t changes) : _node(node), _owner(owner), _changes(changes) {}

    Node* _node = nullptr;
    const OrderedLinks* _owner = nullptr;
    uint32_t _changes = 0;
  };
  using iterator = Iterator<Entry>;
  using const_iterator = Iterator<const Entry>;

  OrderedEntries() = default;
  OrderedEntries(const OrderedEntries& other) {
    for (Node* node = other.FirstNode(); node; node = node->next) Link(Copy(node));
  }
  OrderedEntries(OrderedEntries&& other) noexcept { Swap(other); }
  OrderedEntries& operator=(OrderedEntries other) noexcept {
    Swap(other);
    return *this;
  }
  ~OrderedEntries() { DeleteAll(); }

  iterator begin() { return iterator(this); }
  iterator end() { return {}; }
  const_iterator begin() const { return const_iterator(this); }
  const_iterator end() const { return {}; }

  bool Contains(View key) const { return FindNode(key); }

  /// Tells whether there was something to remove.
  bool Remove(View key) {
    EntryNode* node = FindNode(key);
    if (!node) return false;
    Unlink(node);
    delete node;
    return true;
  }

  /// Removes every entry for which `test(entry)` holds; tells how many went.
  template <class Test>
  size_t RemoveIf(Test test) {
    const size_t before = Size();
    for (Node* node = FirstNode(); node;) {
      auto* each = static_cast<EntryNode*>(node);
      node = node->next;
      if (!test(std::as_const(each->entry))) continue;
      Unlink(each);
      delete each;
    }
    return before - Size();
  }

  void Clear() {
    DeleteAll();
    Forget();
  }

  /// Puts an entry made apart at the end, unless its key is there. The node is then still the caller's.
  bool TryLink(EntryNode* node) {
    node->hash = KeyOf<K>::Hash(KeyIn(node->entry));
    if (FindNode(KeyIn(node->entry), node->hash)) return false;
    Link(node);
    return true;
  }

 protected:
  static const K& KeyIn(const Entry& entry) {
    if constexpr (std::same_as<std::remove_const_t<Entry>, K>) {
      return entry;
    } else {
      return entry.first;
    }
  }

  EntryNode* FindNode(View key) const { return FindNode(key, KeyOf<K>::Hash(key)); }
  EntryNode* FindNode(View key, uint32_t hash) const {
    return static_cast<EntryNode*>(Search(hash, [&](const Node* node) {
      return KeyOf<K>::Equal(KeyIn(static_cast<const EntryNode*>(node)->entry), key);
    }));
  }

  template <class... Args>
  EntryNode* Append(uint32_t hash, Args&&... args) {
    auto* node = new EntryNode{{nullptr, nullptr, nullptr, hash}, Entry(std::forward<Args>(args)...)};
    Link(node);
    return node;
  }

  [[noreturn]] static void Throw(View key, const char* trouble) {
    std::string name = "key";
    if constexpr (std::integral<K>) {
      name += " " + std::to_string(key);
    } else if constexpr (std::convertible_to<View, std::string_view>) {
      name += " \"" + std::string(std::string_view(key)) + "\"";
    }
    throw KeyError(name + trouble);
  }

 private:
  static EntryNode* Copy(const Node* node) {
    return new EntryNode{{nullptr, nullptr, nullptr, node->hash}, static_cast<const EntryNode*>(node)->entry};
  }
  void DeleteAll() {
    for (Node* node = FirstNode(); node;) {
      auto* each = static_cast<EntryNode*>(node);
      node = node->next;
      delete each;
    }
  }
};

/// A map that is walked in the order in which its keys arrived: `for (auto& [key, value] : map)`.
template <class K, class V>
class OrderedMap : public OrderedEntries<std::pair<const K, V>, K> {
  using Base = OrderedEntries<std::pair<const K, V>, K>;

 public:
  using typename Base::View;
  using mapped_type = V;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<std::pair<const K, V>> entries) {
    for (const auto& [key, value] : entries) Add(key, value);
  }

  /// Adds a new key; one that is there throws.
  V& Add(K key, V value = V()) {
    const uint32_t hash = KeyOf<K>::Hash(key);
    if (Base::FindNode(key, hash)) Base::Throw(key, " is there already");
    return Base::Append(hash, std::move(key), std::move(value))->entry.second;
  }

  /// Adds the key or replaces its value; a key that is there keeps its place.
  V& Set(K key, V value) {
    const uint32_t hash = KeyOf<K>::Hash(key);
    if (auto* node = Base::FindNode(key, hash)) return node->entry.second = std::move(value);
    return Base::Append(hash, std::move(key), std::move(value))->entry.second;
  }

  /// The value of the key; a new key gets a fresh one.
  V& GetOrAdd(K key) {
    const uint32_t hash = KeyOf<K>::Hash(key);
    if (auto* node = Base::FindNode(key, hash)) return node->entry.second;
    return Base::Append(hash, std::move(key), V())->entry.second;
  }

  /// The value of a key that must be there.
  const V& At(View key) const {
    auto* node = Base::FindNode(key);
    if (!node) Base::Throw(key, " is missing");
    return node->entry.second;
  }
  V& At(View key) { return const_cast<V&>(std::as_const(*this).At(key)); }

  /// The value of the key, or null.
  const V* Find(View key) const {
    auto* node = Base::FindNode(key);
    return node ? &node->entry.second : nullptr;
  }
  V* Find(View key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
};

/// A set that is walked in the order in which its elements arrived.
template <class K>
class OrderedSet : public OrderedEntries<const K, K> {
  using Base = OrderedEntries<const K, K>;

 public:
  OrderedSet() = default;
  OrderedSet(std::initializer_list<K> elements) {
    for (const K& element : elements) Add(element);
  }

  /// Tells whether the element is new.
  bool Add(K element) {
    const uint32_t hash = KeyOf<K>::Hash(element);
    if (Base::FindNode(element, hash)) return false;
    Base::Append(hash, std::move(element));
    return true;
  }
};

}  // namespace base
