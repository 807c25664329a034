#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "net/octets.hpp"
#include "net/text.hpp"

namespace kxio {

/// Thrown by a read that finds too few bytes or a count that can't be. Its text names the read.
class MarshalException : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

static_assert(std::endian::native == std::endian::little);
inline uint8_t SwapBytes(uint8_t number) { return number; }
inline uint16_t SwapBytes(uint16_t number) { return __builtin_bswap16(number); }
inline uint32_t SwapBytes(uint32_t number) { return __builtin_bswap32(number); }
inline uint64_t SwapBytes(uint64_t number) { return __builtin_bswap64(number); }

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
    const uint8_t* start = _at;
    const int32_t length = Compact();
    if (length < 0 || static_cast<size_t>(length) > Left()) {
      _at = start;
      Fail(read);
    }
    _at += length;
    return {_at - length, static_cast<size_t>(length)};
  }

  /// Moves on over bytes that are known to be there.
  const uint8_t* Take(size_t size) {
    _at += size;
    return _at - size;
  }

  [[noreturn]] static void Fail(const char* read);

 private:
  template <class N>
  N Number(const char* read) {
    if (Left() < sizeof(N)) Fail(read);
    N number;
    std::memcpy(&number, _at, sizeof(N));
    _at += sizeof(N);
    return SwapBytes(number);
  }
  const uint8_t* _at = nullptr;
  const uint8_t* _end = nullptr;
};

/// Puts numbers behind a buffer's used bytes.
template <class N>
void AppendBigEndian(Octets& out, N number) {
  number = SwapBytes(number);
  std::memcpy(out.Extend(sizeof(N)), &number, sizeof(N));
}
void AppendCompact(Octets& out, int32_t number);
/// A compact length and the bytes.
void AppendBytes(Octets& out, std::span<const uint8_t> bytes);

/// UTF-8 to and from the wire's UTF-16 little-endian; halves of surrogate pairs survive.
void AppendUtf16(Octets& out, std::string_view text);
std::string ParseUtf16(std::span<const uint8_t> bytes);
void ParseUtf16(std::span<const uint8_t> bytes, Text& text);

}  // namespace kxio
