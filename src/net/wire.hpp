#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "net/octets.hpp"

namespace kxio {

/// Thrown by a read that finds too few bytes or a count that can't be. Its text names the read.
class MarshalException : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

/// Reads the wire's values from bytes that somebody else holds. A failed read stays where it is.
class Reader {
 public:
  Reader() = default;
  explicit Reader(std::span<const uint8_t> bytes) : _at(bytes.data()), _end(bytes.data() + bytes.size()) {}

  size_t Left() const { return _end - _at; }

  uint8_t Byte() { return Number<uint8_t>("Unmarshal_byte"); }
  bool Bool() { return Byte() == 1; }
  int16_t Short() { return Number<uint16_t>("Unmarshal_short"); }
  int32_t Int() { return Number<uint32_t>("Unmarshal_int"); }
  int64_t Long() { return Number<uint64_t>("Unmarshal_long"); }
  float Float() { return std::bit_cast<float>(Int()); }
  double Double() { return std::bit_cast<double>(Long()); }

  /// Lengths and counts, in one, two, four or five bytes.
  int32_t Compact() {
    if (_at == _end) Fail("Uncompact_uint32");
    const uint8_t first = *_at;
    if (first < 0x80) return ++_at, first;
    if (first < 0xC0) return Short() & 0x3FFF;
    if (first < 0xE0) return Int() & 0x1FFFFFFF;
    ++_at;
    return Int();
  }

  /// A compact length and that many bytes. `read` names it in errors.
  std::span<const uint8_t> Bytes(const char* read) {
    const int32_t length = Compact();
    if (length < 0 || static_cast<size_t>(length) > Left()) Fail(read);
    _at += length;
    return {_at - length, static_cast<size_t>(length)};
  }

  [[noreturn]] static void Fail(const char* read);

 private:
  template <class N>
  N Number(const char* read) {
    if (Left() < sizeof(N)) Fail(read);
    N number;
    std::memcpy(&number, _at, sizeof(N));
    _at += sizeof(N);
    return FromBigEndian(number);
  }
  static uint8_t FromBigEndian(uint8_t number) { return number; }
  static uint16_t FromBigEndian(uint16_t number) { return __builtin_bswap16(number); }
  static uint32_t FromBigEndian(uint32_t number) { return __builtin_bswap32(number); }
  static uint64_t FromBigEndian(uint64_t number) { return __builtin_bswap64(number); }

  const uint8_t* _at = nullptr;
  const uint8_t* _end = nullptr;
};

/// Puts numbers behind a buffer's used bytes.
template <class N>
void AppendBigEndian(Octets& out, N number) {
  uint8_t* place = out.Extend(sizeof(N));
  for (size_t i = sizeof(N); i-- > 0; number >>= 8 * (sizeof(N) > 1)) place[i] = static_cast<uint8_t>(number);
}
void AppendCompact(Octets& out, int32_t number);
/// A compact length and the bytes.
void AppendBytes(Octets& out, std::span<const uint8_t> bytes);

/// UTF-8 to and from the wire's UTF-16 little-endian; halves of surrogate pairs survive.
void AppendUtf16(Octets& out, std::string_view text);
std::string ParseUtf16(std::span<const uint8_t> bytes);

}  // namespace kxio
