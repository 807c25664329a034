/*
 * Manages the memory of a byte buffer and the operations that may move it. Growth goes through
 * Reserve, which rounds up with Roundup; Replace calls it directly, Insert and Push_back by way of
 * Extend. Any growth may move the buffer, so pointers and spans taken before it are void.
 */
#include "net/octets.hpp"

#include <algorithm>
#include <cstring>
#include <new>

namespace kxio {

namespace {

[[noreturn]] void ThrowRange(const char* what) { throw std::out_of_range(what); }

}  // namespace

void Octets::Swap(Octets& other) noexcept {
  std::swap(_buffer, other._buffer);
  std::swap(_count, other._count);
  std::swap(_capacity, other._capacity);
}

size_t Octets::Roundup(size_t size) {
  // 0 and 16 give 16, 17 gives 32, 100 gives 128.
  size_t capacity = 16;
  while (capacity < size) capacity *= 2;
  return capacity;
}

void Octets::Reserve(size_t size) {
  // A new object states a capacity before it has memory, hence the look at the buffer.
  if (_buffer && size <= _capacity) return;
  const size_t capacity = Roundup(std::max(size, _capacity));
  // Kept apart until checked, so a failure loses nothing of the old buffer.
  void* buffer = std::realloc(_buffer, capacity);
  if (!buffer) throw std::bad_alloc();
  _buffer = static_cast<uint8_t*>(buffer);
  _capacity = capacity;
}

Octets& Octets::Replace(std::span<const uint8_t> bytes) {
  Reserve(bytes.size());
  // The bytes may be part of this buffer; they fit its capacity then, so it hasn't moved.
  if (!bytes.empty()) std::memmove(_buffer, bytes.data(), bytes.size());
  _count = bytes.size();
  return *this;
}

Octets& Octets::Insert(size_t from, std::span<const uint8_t> bytes) {
  if (from > _count) ThrowRange("Octets.Insert behind the end");
  const std::vector<uint8_t> copy(bytes.begin(), bytes.end());  // they may be our own
  Extend(copy.size());
  uint8_t* place = _buffer + from;
  // The count has already grown. Inserting 4 at 3 into 10 bytes moves 14 - 4 - 3 = 7.
  std::memmove(place + copy.size(), place, _count - copy.size() - from);
  std::copy(copy.begin(), copy.end(), place);
  return *this;
}

Octets& Octets::Push_back(uint8_t data) {
  if (_count >= _capacity) ThrowRange("Octets.Push_back on a full buffer");
  *Extend(1) = data;
  return *this;
}

std::span<const uint8_t> Octets::Used(size_t pos, size_t size) const {
  // Subtracting after the first check can't wrap, as pos + size could.
  if (pos > _count || size > _count - pos) ThrowRange("Octets behind the end");
  return Used().subspan(pos, size);
}

int32_t Octets::CompareTo(const Octets& other) const {
  if (_count != other._count) return static_cast<int32_t>(_count) - static_cast<int32_t>(other._count);
  for (size_t i = 0; i < _count; ++i) {
    if (_buffer[i] != other._buffer[i]) return _buffer[i] - other._buffer[i];
  }
  return 0;
}

int32_t Octets::GetHashCode() const {
  // Unsigned, so overflow wraps. The bytes 1, 2 give 32, then 994; an empty buffer gives 1.
  uint32_t hash = 1;
  for (uint8_t byte : Used()) hash = hash * 31 + byte;
  return static_cast<int32_t>(hash);
}

}  // namespace kxio
