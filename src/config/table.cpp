#include "config/table.hpp"

namespace kx {

void RowIndex::Add(uint32_t hash) {
  _rows.push_back({hash, NONE});
  if (_rows.size() <= _buckets.size()) return Link(static_cast<uint32_t>(_rows.size() - 1));
  _buckets.assign(std::max(_rows.size() * 2, size_t(16)), NONE);
  for (uint32_t row = 0; row < _rows.size(); ++row) Link(row);
}

void RowIndex::Link(uint32_t row) {
  uint32_t& bucket = _buckets[_rows[row].hash % _buckets.size()];
  _rows[row].next = bucket;
  bucket = row;
}

}  // namespace kx
