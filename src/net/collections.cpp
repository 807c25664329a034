/*
 * Manages the raw memory behind a `List`, which itself constructs, moves and destroys the
 * elements. Growing takes two calls: `Grow` gets the new room, and once the elements have been
 * moved there, `Replace` frees the old one.
 */
#include "net/collections.hpp"

#include <new>

namespace kxio {

ListBody* ListBody::New(size_t capacity, size_t itemSize) {
  void* place = ::operator new(sizeof(ListBody) + capacity * itemSize);
  auto* body = new (place) ListBody{1, 0, static_cast<uint32_t>(capacity), nullptr};
  body->items = body->Inside();
  return body;
}

void ListBody::Delete(ListBody* body) {
  if (body->items != body->Inside()) ::operator delete(body->items);
  ::operator delete(body);
}

void* ListBody::Grow(size_t& capacity, size_t size, size_t itemSize) {
  // A full list of 4 that needs a fifth place gets 8; an empty one starts with 4.
  capacity = std::max({size, capacity * 2, size_t(4)});
  if (capacity > UINT32_MAX) throw std::length_error("a list of more than four thousand million");
  return ::operator new(capacity* itemSize);
}

void ListBody::Replace(void* newItems, size_t newCapacity) {
  if (items != Inside()) ::operator delete(items);
  items = newItems;
  capacity = static_cast<uint32_t>(newCapacity);
}

}  // namespace kxio
