/*
 * Keeps the hash chains behind table lookups, growing the buckets as rows come in.
 */
#include "config/table.hpp"

#include <bit>

namespace kx {

void RowIndex::Reserve(size_t rows) {
  if (rows <= _buckets.size()) return;
  _rows.reserve(rows);
  const int bits = std::bit_width(std::max(rows, size_t(8)) - 1);
  // Nine rows get 16 buckets; changing the shift moves rows to other buckets, so all are linked
  // afresh.
  _buckets.assign(size_t(1) << bits, NONE);
  _shift = 32 - bits;
  for (uint32_t row = 0; row < _rows.size(); ++row) Link(row);
}

void RowIndex::Add(uint32_t hash) {
  Reserve(_rows.size() + 1);
  _rows.push_back({hash, NONE});
  Link(static_cast<uint32_t>(_rows.size() - 1));
}

void RowIndex::Link(uint32_t row) {
  uint32_t& bucket = _buckets[Bucket(_rows[row].hash)];
  // The new row goes in front, keeping the older chain behind it.
  _rows[row].next = bucket;
  bucket = row;
}

}  // namespace kx
