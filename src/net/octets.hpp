#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace kxio {

// Files and downloads come as text; the codec reads bytes. Both are views of the same memory.
inline std::span<const uint8_t> AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}
inline std::string_view AsText(std::span<const uint8_t> bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

/// A growable byte buffer. Its capacity is always 16 × 2^k.
class Octets {
 public:
  static constexpr size_t DEFAULT_SIZE = 128;

  Octets() = default;
  explicit Octets(std::span<const uint8_t> bytes) : _capacity(0) { Replace(bytes); }
  Octets(const Octets& other) : Octets(other.Used()) {}
  Octets(const Octets& other, size_t pos, size_t size) : Octets(other.Used(pos, size)) {}
  Octets(Octets&& other) noexcept { Swap(other); }
  Octets& operator=(const Octets& other) { return this == &other ? *this : Replace(other.Used()); }
  Octets& operator=(Octets&& other) noexcept {
    Swap(other);
    return *this;
  }
  ~Octets() { std::free(_buffer); }

  /// The capacity for `size` bytes.
  static size_t Roundup(size_t size);
  void Reserve(size_t size);

  Octets& Replace(std::span<const uint8_t> bytes);
  Octets& Insert(size_t from, std::span<const uint8_t> bytes);
  Octets& Clear() {
    _count = 0;
    return *this;
  }
  /// Doesn't grow the buffer: reserve first.
  Octets& Push_back(uint8_t data);
  /// Room for `size` more bytes, which the caller fills.
  uint8_t* Extend(size_t size) {
    if (size > _capacity - _count || !_buffer) Reserve(_count + size);
    uint8_t* place = _buffer + _count;
    _count += size;
    return place;
  }
  /// Takes bytes off the end.
  void Truncate(size_t size) { _count = std::min(_count, size); }

  size_t Size() const { return _count; }
  size_t Capacity() const { return _capacity; }
  uint8_t GetByte(size_t pos) const { return Used(pos, 1)[0]; }
  std::vector<uint8_t> GetBytes() const { return {_buffer, _buffer + _count}; }
  /// The bytes themselves, until the buffer changes.
  std::span<const uint8_t> Used() const { return {_buffer, _count}; }
  std::span<const uint8_t> Used(size_t pos, size_t size) const;

  /// A shorter buffer comes first whatever its bytes; then the first differing byte decides.
  int32_t CompareTo(const Octets& other) const;
  friend bool operator==(const Octets& a, const Octets& b) { return a.CompareTo(b) == 0; }
  int32_t GetHashCode() const;
  std::string ToString() const { return "octets.size=" + std::to_string(_count); }

 private:
  void Swap(Octets& other) noexcept;

  uint8_t* _buffer = nullptr;  // made at first need
  size_t _count = 0;
  size_t _capacity = DEFAULT_SIZE;
};

}  // namespace kxio
