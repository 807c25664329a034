#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <type_traits>

#include "net/collections.hpp"
#include "net/octets.hpp"
#include "net/text.hpp"
#include "net/type.hpp"

/// Records are plain structs: fields in wire order, defaults at the fields, nothing else. Everything that can be done
/// with any record stands here; the codec itself is made once, where the record is registered (net/reflection.hpp).
namespace kxio {

/// A message's id: the service that handles it and its number there.
constexpr int32_t Id(int32_t service, int32_t number) { return service << 16 | number; }

/// Takes a domain's messages into the registry (net/registry.hpp).
class ProtocolRows;

template <class R>
concept Record = std::is_aggregate_v<R> && std::is_class_v<R>;

/// Writes, reads, compares and shows values of any described type.
void Write(const Type& type, const void* value, Octets& out);
size_t Read(const Type& type, void* value, std::span<const uint8_t> bytes);
bool Equal(const Type& type, const void* a, const void* b);
int32_t Hash(const Type& type, const void* value);
/// For the keys of collections: `Hash` is known to everybody, and easily made to collide.
void AddToHash(const Type& type, const void* value, base::Hasher& hasher);
std::string Show(const Type& type, const void* value);
/// The type's name without namespaces: "AuthReq::Data".
std::string NameOf(const Type& type);
/// Names and types of all fields, down to the last: "id:int32,pos:(x:float32,y:float32,),".
std::string Layout(const Type& type);

/// The record's wire form.
template <Record R>
Octets Encode(const R& record) {
  Octets out;
  Write(TypeOf<R>(), &record, out);
  return out;
}

/// Reads a record; bytes behind it are not looked at. Throws MarshalException when they end early.
template <Record R>
R Decode(std::span<const uint8_t> bytes) {
  R record;
  Read(TypeOf<R>(), &record, bytes);
  return record;
}

/// Numbers and texts by value, nested records field by field, collections by identity.
template <Record R>
bool Equals(const R& a, const R& b) {
  return &a == &b || Equal(TypeOf<R>(), &a, &b);
}
template <Record R>
int32_t GetHashCode(const R& record) {
  return Hash(TypeOf<R>(), &record);
}
/// "(5,2,ab)": the fields in order, for logs.
template <Record R>
std::string ToString(const R& record) {
  return Show(TypeOf<R>(), &record);
}

}  // namespace kxio

/// Any record can be a key.
template <kxio::Record R>
struct base::KeyOf<R> {
  using View = const R&;

  static uint32_t Hash(const R& key) {
    Hasher hasher;
    kxio::AddToHash(kxio::TypeOf<R>(), &key, hasher);
    return hasher.Get();
  }
  static bool Equal(const R& a, const R& b) { return kxio::Equals(a, b); }
};

/// The game's own code writes records without a prefix.
namespace kx {
using namespace kxio;
}
