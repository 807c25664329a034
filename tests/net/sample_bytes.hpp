/*
 * Walks the description of a type and writes bytes that fit it, so that any type can be read
 * without a sample made by hand. Append chooses the form by kind and calls itself for the parts of
 * records and collections. The values come from a number that keeps counting through all calls on
 * the same object.
 */
#pragma once

#include <string>

#include "net/record.hpp"
#include "net/wire.hpp"

/// Makes up the wire form of values of any type: each number and text another one, `elements` in each collection, and
/// two in those inside of collections.
class SampleBytes {
 public:
  explicit SampleBytes(int32_t elements = 2) : _elements(elements) {}

  void Append(const kxio::Type& type, kxio::Octets& out) {
    using kxio::Type;
    // Records and collections use up a number too, so their first value is not the one they were
    // called with.
    const uint32_t number = ++_number;
    switch (type.kind) {
      case Type::Bool: return kxio::AppendBigEndian<uint8_t>(out, number % 2);
      case Type::Byte: return kxio::AppendBigEndian<uint8_t>(out, number);
      case Type::Int16: return kxio::AppendBigEndian<uint16_t>(out, -number);
      // An odd factor keeps the products distinct modulo 2^32, so int32 keys in a map don't
      // repeat.
      case Type::Int32: return kxio::AppendBigEndian<uint32_t>(out, number * 1000003u);
      case Type::Int64: return kxio::AppendBigEndian<uint64_t>(out, number * uint64_t(-1000000000000001));
      case Type::Float: return kxio::AppendBigEndian(out, std::bit_cast<uint32_t>(number / 3.0f));
      case Type::Double: return kxio::AppendBigEndian(out, std::bit_cast<uint64_t>(number / 3.0));
      case Type::Text: return kxio::AppendUtf16(out, number % 8 ? std::to_string(number) : "\"战\" " + std::to_string(number));
      case Type::Octets: return AppendElements(type, 0, out);
      case Type::Table: return AppendTable(*type.parts[0], out);
      case Type::Record: return AppendParts(type, out);
      default: return AppendElements(type, _elements, out);
    }
  }

 private:
  void AppendParts(const kxio::Type& type, kxio::Octets& out) {
    for (uint32_t i = 0; i < type.partCount; ++i) Append(*type.parts[i], out);
  }
  void AppendElements(const kxio::Type& type, int32_t count, kxio::Octets& out) {
    kxio::AppendCompact(out, count);
    AppendEach(type, count, out);
  }
  void AppendTable(const kxio::Type& rows, kxio::Octets& out) {
    // Four bytes always, unlike the compact count of the other collections.
    kxio::AppendBigEndian<uint32_t>(out, _elements);
    AppendEach(rows, _elements, out);
  }
  void AppendEach(const kxio::Type& type, int32_t count, kxio::Octets& out) {
    // count is a copy, so the 2 holds for collections inside of these elements and not for this
    // one. The old number is back before the next field.
    const int32_t outside = std::exchange(_elements, 2);
    while (count-- > 0) AppendParts(type, out);
    _elements = outside;
  }

  int32_t _elements;
  uint32_t _number = 0;
};
