/*
 * Mixes strings into hashes and keeps nodes in a list in order of arrival, with a bucket table
 * over the same nodes once there are more than a few. The derived collections allocate and delete
 * the nodes; here only pointers change. Adding, removing, swapping and forgetting raise a counter,
 * by which iterators notice the change.
 */
#include "base/ordered.hpp"

#include <algorithm>
#include <bit>
#include <cstring>
#include <random>

namespace base {

uint64_t Hasher::MakeSecret() {
  std::random_device chance;
  return uint64_t(chance()) << 32 | chance();
}

Hasher& Hasher::Add(std::string_view bytes) {
  // The length goes in first, since "a" and "a\0" fill the same zero-padded word.
  Add(bytes.size());
  for (size_t at = 0; at < bytes.size(); at += sizeof(uint64_t)) {
    uint64_t word = 0;
    std::memcpy(&word, bytes.data() + at, std::min(sizeof word, bytes.size() - at));
    Add(word);
  }
  return *this;
}

void OrderedLinks::Swap(OrderedLinks& other) noexcept {
  std::swap(_first, other._first);
  std::swap(_last, other._last);
  std::swap(_buckets, other._buckets);
  std::swap(_size, other._size);
  std::swap(_shift, other._shift);
  ++_changes;
  ++other._changes;
}

void OrderedLinks::Link(Node* node) {
  // At 8 entries the table gets 5 bits, so 32 buckets; at 32 entries it gets 128. This must come
  // before the node joins the list, or Rehash would chain it too.
  if (_size >= SMALL && (!_buckets || _size >= 1u << (32 - _shift))) Rehash(std::bit_width(_size) + 1);
  node->previous = _last;
  node->next = nullptr;
  (_last ? _last->next : _first) = node;
  _last = node;
  if (_buckets) {
    Node*& bucket = _buckets[Bucket(node->hash)];
    node->chain = bucket;
    bucket = node;
  }
  ++_size;
  ++_changes;
}

void OrderedLinks::Unlink(Node* node) {
  (node->previous ? node->previous->next : _first) = node->next;
  (node->next ? node->next->previous : _last) = node->previous;
  if (_buckets) {
    Node** link = &_buckets[Bucket(node->hash)];
    while (*link != node) link = &(*link)->chain;
    *link = node->chain;
  }
  --_size;
  ++_changes;
}

void OrderedLinks::Forget() {
  delete[] std::exchange(_buckets, nullptr);
  _first = _last = nullptr;
  _size = 0;
  ++_changes;
}

void OrderedLinks::Rehash(int bits) {
  // Allocated before anything changes, so that a failure leaves the old table in use.
  Node** buckets = new Node*[size_t(1) << bits]();
  delete[] std::exchange(_buckets, buckets);
  _shift = 32 - bits;
  for (Node* node = _first; node; node = node->next) {
    Node*& bucket = _buckets[Bucket(node->hash)];
    node->chain = bucket;
    bucket = node;
  }
}

}  // namespace base
