#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

namespace kxio {

/// A growable byte buffer. Its capacity is always 16 × 2^k.
class Octets {
 public:
  static constexpr size_t DEFAULT_SIZE = 128;

  Octets() = default;
  explicit Octets(std::span<const uint8_t> bytes) : _capacity(0) { Replace(bytes); }
  Octets(const Octets& other) : Octets(other.Used()) {}
  Octets(const Octets& other, size_t pos, size_t size) : Octets(other.Used(pos, size)) {}
  Octets(Octets&& other) noexcept { *this = std::move(other); }
  Octets& operator=(const Octets& other) { return this == &other ? *this : Replace(other.Used()); }
  Octets& operator=(Octets&& other) noexcept;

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
    _count += size;
    return _buffer.get() + _count - size;
  }

  size_t Size() const { return _count; }
  std::vector<uint8_t> GetBytes() const { return {_buffer.get(), _buffer.get() + _count}; }
  /// The whole storage, with whatever lies behind the used bytes.
  std::span<uint8_t> Buffer();
  uint8_t GetByte(size_t pos) const;
  std::span<const uint8_t> Used() const { return {_buffer.get(), _count}; }
  std::span<const uint8_t> Used(size_t pos, size_t size) const;

  /// A shorter buffer comes first whatever its bytes; then the first differing byte decides.
  int32_t CompareTo(const Octets& other) const;
  friend bool operator==(const Octets& a, const Octets& b) { return a.CompareTo(b) == 0; }
  int32_t GetHashCode() const;
  std::string ToString() const { return "octets.size=" + std::to_string(_count); }

 private:
  std::unique_ptr<uint8_t[]> _buffer;  // made at first need
  size_t _count = 0;
  size_t _capacity = DEFAULT_SIZE;
};

}  // namespace kxio
