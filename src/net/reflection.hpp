/*
 * Builds a constant Type for each C++ type that a record can hold, without any help from the
 * record's author. For a plain struct it counts the fields by trial initialisation, binds them
 * with a structured binding of that size, and cuts their names out of the compiler's spelling of a
 * template argument list. Description<T> picks the form for numbers, texts, collections, tables or
 * records, and refers to the `type` of its parts, so describing one record describes what it
 * holds. Offsets are not computed here; MakePlan derives them later and stores its result in
 * `plan<R>`.
 */
#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "net/record.hpp"

/// Looks into the declarations of records. Only the source files that describe records include this. Registering a
/// message describes it and all that it holds; for others a line at the end of the source file does:
///
///   template struct kxio::Describe<kx::path::TGoods, kx::path::TMission>;
namespace kxio {

namespace reflection {

/// Converts to anything: stands for a field while the fields are counted.
struct Anything {
  // Declared without a body, which is enough because the conversion is used solely inside a
  // requires expression.
  template <class T>
  operator T() const;
};
template <size_t>
using AnythingAt = Anything;

template <class R, size_t... I>
constexpr bool TakesFields(std::index_sequence<I...>) {
  // An aggregate accepts fewer values than it has fields but not more, so the largest accepted
  // number is the field count.
  return requires { R{AnythingAt<I>()...}; };
}
template <class R, size_t count>
constexpr bool Takes = TakesFields<R>(std::make_index_sequence<count>());

/// The number of fields, known to be at least `low` and below `high`.
template <class R, size_t low, size_t high>
constexpr size_t CountBetween() {
  // Halves the range while keeping that `low` values are accepted and `high` are not. With 20
  // fields, 16 to 32 narrows to 16 to 24, 20 to 24, 20 to 22 and 20 to 21, which returns 20.
  constexpr size_t middle = (low + high) / 2;
  if constexpr (high - low == 1) {
    return low;
  } else if constexpr (Takes<R, middle>) {
    return CountBetween<R, middle, high>();
  } else {
    return CountBetween<R, low, middle>();
  }
}
template <class R, size_t high = 8>
constexpr size_t CountFields() {
  if constexpr (std::is_empty_v<R>) {
    return 0;
  } else if constexpr (Takes<R, high>) {
    return CountFields<R, high * 2>();
  } else {
    // Doubling has just failed at `high`, so the half before it was accepted. At the initial 8
    // nothing was tried yet, but a struct that is not empty has at least 1 field.
    return CountBetween < R, high == 8 ? 1 : high / 2, high > ();
  }
}

/// A record that is never made: its fields only lend their types and names.
template <class R>
struct Specimen {
  R record;
};
// Has no definition: its members serve as template arguments and in decltype, where an address and
// a type suffice and no value is read.
template <class R>
extern const Specimen<R> specimen;

template <const auto&... field>
struct Fields {
  // The fields are template arguments of the class, so the compiler writes their names into this
  // string.
  static constexpr const char* Spelling() { return __PRETTY_FUNCTION__; }

  /// Calls `write` with each name, without the underscore that keeps some from being a keyword. The compiler spells
  /// the fields as "= {kxio::reflection::specimen<X>....X::first, kxio::reflection::specimen<X>....X::second}]".
  template <class Write>
  static constexpr void Names(Write write) {
    const std::string_view text = Spelling();
    // The length of what precedes a name, measured on the last field: from the start of its
    // "kxio::reflection::specimen<" to behind its "::". It holds for the other fields too, since
    // they belong to the same record.
    const size_t beforeName = text.rfind("::") + 2 - text.rfind("kxio::reflection::specimen<");
    size_t at = text.find("= {") + 3;
    for (size_t i = 0; i < sizeof...(field); ++i) {
      at += beforeName;
      const size_t end = text.find_first_of(",}", at);
      // The comparison counts as 1 or 0, so "int_" is cut to "int" and "id" stays whole.
      write(text.substr(at, end - at - (text[end - 1] == '_')));
      // Steps over the comma and the space to the next field's prefix.
      at = end + 2;
    }
  }

  static constexpr size_t NamesLength() {
    // Starts at 1 for the closing null. Fields `id` and `pos` need 1 + 3 + 4 = 8 characters, for
    // "id,pos," and the null.
    size_t length = 1;
    Names([&](std::string_view name) { length += name.size() + 1; });
    return length;
  }
  static constexpr auto JoinedNames() {
    // Zero-filled, so the last character stays null; MakePlan reads the names as a C string and
    // splits them at the commas.
    std::array<char, NamesLength()> joined{};
    size_t at = 0;
    Names([&](std::string_view name) {
      for (char letter : name) joined[at++] = letter;
      joined[at++] = ',';
    });
    return joined;
  }
};

/// Names the fields of a record with `count` of them.
template <size_t count>
struct Tie;

// A structured binding must name exactly as many variables as there are fields, hence one
// specialisation per count. In is used for its return type, which carries the fields to
// RecordFields.
#define KXIO_TIE(count, ...)                          \
  template <>                                         \
  struct Tie<count> {                                 \
    template <class R>                                \
    static auto In() {                                \
      const auto& [__VA_ARGS__] = specimen<R>.record; \
      return Fields<__VA_ARGS__>();                   \
    }                                                 \
  };
// Makes the ties for `count` + 1 to `count` + 10. `before` holds the names of the earlier tens.
#define KXIO_TIE_TEN(count, before, x)                                             \
  KXIO_TIE(count + 1, before x##0)                                                 \
  KXIO_TIE(count + 2, before x##0, x##1)                                           \
  KXIO_TIE(count + 3, before x##0, x##1, x##2)                                     \
  KXIO_TIE(count + 4, before x##0, x##1, x##2, x##3)                               \
  KXIO_TIE(count + 5, before x##0, x##1, x##2, x##3, x##4)                         \
  KXIO_TIE(count + 6, before x##0, x##1, x##2, x##3, x##4, x##5)                   \
  KXIO_TIE(count + 7, before x##0, x##1, x##2, x##3, x##4, x##5, x##6)             \
  KXIO_TIE(count + 8, before x##0, x##1, x##2, x##3, x##4, x##5, x##6, x##7)       \
  KXIO_TIE(count + 9, before x##0, x##1, x##2, x##3, x##4, x##5, x##6, x##7, x##8) \
  KXIO_TIE(count + 10, before x##0, x##1, x##2, x##3, x##4, x##5, x##6, x##7, x##8, x##9)
// Ends with a comma so that it can be put straight before further names.
#define KXIO_TEN(x) x##0, x##1, x##2, x##3, x##4, x##5, x##6, x##7, x##8, x##9,
// The lines together cover 1 to 90 fields. A record with more finds no Tie and does not compile;
// another line with a new letter extends the range.
KXIO_TIE_TEN(0, , a)
KXIO_TIE_TEN(10, KXIO_TEN(a), b)
KXIO_TIE_TEN(20, KXIO_TEN(a) KXIO_TEN(b), c)
KXIO_TIE_TEN(30, KXIO_TEN(a) KXIO_TEN(b) KXIO_TEN(c), d)
KXIO_TIE_TEN(40, KXIO_TEN(a) KXIO_TEN(b) KXIO_TEN(c) KXIO_TEN(d), e)
KXIO_TIE_TEN(50, KXIO_TEN(a) KXIO_TEN(b) KXIO_TEN(c) KXIO_TEN(d) KXIO_TEN(e), f)
KXIO_TIE_TEN(60, KXIO_TEN(a) KXIO_TEN(b) KXIO_TEN(c) KXIO_TEN(d) KXIO_TEN(e) KXIO_TEN(f), g)
KXIO_TIE_TEN(70, KXIO_TEN(a) KXIO_TEN(b) KXIO_TEN(c) KXIO_TEN(d) KXIO_TEN(e) KXIO_TEN(f) KXIO_TEN(g), h)
KXIO_TIE_TEN(80, KXIO_TEN(a) KXIO_TEN(b) KXIO_TEN(c) KXIO_TEN(d) KXIO_TEN(e) KXIO_TEN(f) KXIO_TEN(g) KXIO_TEN(h), i)
#undef KXIO_TEN
#undef KXIO_TIE_TEN
#undef KXIO_TIE

template <class T>
void Create(void* place, size_t count) {
  // The parentheses matter: `T()` sets numbers, and fields without a default in a plain struct, to
  // zero, where a bare `T` would leave them undefined.
  for (T* at = static_cast<T*>(place); count > 0; --count, ++at) new (at) T();
}
template <class T>
void Destroy(void* place, size_t count) {
  for (T* at = static_cast<T*>(place); count > 0; --count, ++at) at->~T();
}

template <class T>
struct Description;
// One object per type in the whole program, so descriptions can be compared by address, as
// SharedRecord::Check does.
template <class T>
inline constexpr Type type = Description<T>::Make();

template <class T>
constexpr Type Start(Type::Kind kind) {
  Type type = {kind, sizeof(T), alignof(T), &typeid(T), &Create<T>, &Destroy<T>};
  type.self = &TypeOf<T>;  // or the compiler would drop it
  return type;
}
template <class... T>
inline constexpr const Type* parts[] = {&type<T>...};

template <class T, Type::Kind kind>
struct Simple {
  static constexpr Type Make() { return Start<T>(kind); }
};
template <>
struct Description<bool> : Simple<bool, Type::Bool> {};
template <>
struct Description<uint8_t> : Simple<uint8_t, Type::Byte> {};
template <>
struct Description<int16_t> : Simple<int16_t, Type::Int16> {};
template <>
struct Description<int32_t> : Simple<int32_t, Type::Int32> {};
template <>
struct Description<int64_t> : Simple<int64_t, Type::Int64> {};
template <>
struct Description<float> : Simple<float, Type::Float> {};
template <>
struct Description<double> : Simple<double, Type::Double> {};
template <>
struct Description<Text> : Simple<Text, Type::Text> {};
template <>
struct Description<Octets> : Simple<Octets, Type::Octets> {};

template <class T>
struct Description<List<T>> {
  static constexpr Type Make() {
    Type list = Start<List<T>>(Type::List);
    list.partCount = 1;
    list.parts = parts<T>;
    return list;
  }
};

template <class Collection>
struct EntryOf {
  using Node = typename Collection::Entries::EntryNode;

  static EntryType::Node* MakeNode() { return new Node{{}, {}}; }
  static void Drop(EntryType::Node* node) { delete static_cast<Node*>(node); }
  static EntryType::Parts PartsOf(const EntryType::Node* node) {
    const auto& entry = static_cast<const Node*>(node)->entry;
    // Entries with a `second` give key and value; otherwise the entry itself is the key and the
    // value is null.
    if constexpr (requires { entry.second; }) {
      return {&entry.first, &entry.second};
    } else {
      return {&entry, nullptr};
    }
  }
  // On false the node still belongs to the caller: AddEntry then lets its unique_ptr drop it.
  static bool Link(void* collection, EntryType::Node* node) {
    return static_cast<Collection*>(collection)->Use().TryLink(static_cast<Node*>(node));
  }
  static const base::OrderedLinks& Links(const void* collection) {
    return static_cast<const Collection*>(collection)->Use();
  }
};
template <class Collection>
inline constexpr EntryType entry = {&EntryOf<Collection>::MakeNode, &EntryOf<Collection>::Drop,
                                    &EntryOf<Collection>::PartsOf, &EntryOf<Collection>::Link,
                                    &EntryOf<Collection>::Links};

template <class K, class V>
struct Description<Map<K, V>> {
  static constexpr Type Make() {
    Type map = Start<Map<K, V>>(Type::Map);
    map.partCount = 2;
    // Key first, then value; Layout prints them in this order.
    map.parts = parts<K, V>;
    map.entry = &entry<Map<K, V>>;
    return map;
  }
};
template <class K>
struct Description<Set<K>> {
  static constexpr Type Make() {
    Type set = Start<Set<K>>(Type::Set);
    set.partCount = 1;
    set.parts = parts<K>;
    set.entry = &entry<Set<K>>;
    return set;
  }
};

/// Tables begin with a List of their rows and take more with `Append`.
template <class T>
concept Table = requires(T& table) {
  table.Append(List<typename T::value_type>());
};

// The constraint makes this win over the general Description, which would treat the type as a
// record.
template <Table T>
struct Description<T> {
  using Rows = List<typename T::value_type>;

  // Moves from `rows`, so the caller must not count on its contents afterwards.
  static void Append(void* table, void* rows) { static_cast<T*>(table)->Append(std::move(*static_cast<Rows*>(rows))); }
  static constexpr Type Make() {
    Type table = Start<T>(Type::Table);
    table.partCount = 1;
    // The part is the list of rows, not the row type, which is one level further down.
    table.parts = parts<Rows>;
    table.append = &Append;
    return table;
  }
};

// Stands apart from the constant Type because it changes at run time. It is null until PlanOf
// first asks for the record, and constinit makes it ready before any dynamic initialisation.
template <class R>
inline constinit std::atomic<const Plan*> plan = nullptr;

template <class R, class F>
struct RecordFields;
template <class R, const auto&... field>
struct RecordFields<R, Fields<field...>> {
  // `field` is a const reference, so both are stripped to reach the Description of the plain type.
  static constexpr const Type* types[] = {&type<std::remove_cvref_t<decltype(field)>>...};
  static constexpr auto names = Fields<field...>::JoinedNames();
};

template <class R>
struct Description {
  static_assert(std::is_aggregate_v<R>, "not a type that a record can hold");

  static constexpr Type Make() {
    Type record = Start<R>(Type::Record);
    record.plan = &plan<R>;
    // Tie has no form for 0, so a record without fields skips this and keeps no names, which
    // MakePlan takes as an empty string.
    if constexpr (constexpr size_t count = CountFields<R>()) {
      using All = RecordFields<R, decltype(Tie<count>::template In<R>())>;
      record.partCount = count;
      record.parts = All::types;
      record.names = All::names.data();
    }
    return record;
  }
};

}  // namespace reflection

template <class T>
const Type& TypeOf() {
  return reflection::type<T>;
}

/// Makes the descriptions of these types.
template <class... T>
struct Describe {
  // Instantiating Describe explicitly also instantiates this function, and with it the
  // descriptions it points to.
  static const Type* const* All() { return reflection::parts<T...>; }
};

}  // namespace kxio
