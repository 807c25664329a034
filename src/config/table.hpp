#pragma once

#include <string>
#include <type_traits>
#include <vector>

#include "net/record.hpp"

/// How the rows of the game's tables become tables.
///
/// A row is a plain record. Its key is its field `id`, unless it says otherwise with `key()`. Its header:
///
///   struct BuildingCostKey {
///     int32_t type = 0;
///     int32_t level = 0;
///   };
///   struct BuildingCost {
///     int32_t type = 0;
///     int32_t level = 0;
///     Text name;
///     BuildingCostKey key() const { return {type, level}; }
///   };
///   struct TBuildingCost : Table<BuildingCost> {};   // const BuildingCost* cost = table.Get(type, level);
///
/// A table of the other form, with maps that are read directly, is a plain record itself:
///
///   struct TOfficer {
///     Map<int32_t, Officer> officerMap;
///   };
///
/// The source file beside the header describes its tables, outside of any namespace; ConfigSets knows them by name:
///
///   #include "net/reflection.hpp"
///   template struct kxio::Describe<kx::path::TBuildingCost, kx::path::TOfficer>;
namespace kx {

/// Finds rows by the hash of their keys; the part of a table that needs no types.
class RowIndex {
 public:
  static constexpr uint32_t NONE = UINT32_MAX;

  /// Makes room for this many rows in all.
  void Reserve(size_t rows);
  /// Rows are added in order, from 0 on.
  void Add(uint32_t hash);

  template <class Same>
  uint32_t Find(uint32_t hash, Same same) const {
    uint32_t row = _buckets.empty() ? NONE : _buckets[Bucket(hash)];
    while (row != NONE && !(_rows[row].hash == hash && same(row))) row = _rows[row].next;
    return row;
  }

 private:
  struct Row {
    uint32_t hash;
    uint32_t next;
  };
  uint32_t Bucket(uint32_t hash) const { return hash * 0x9E3779B1u >> _shift; }
  void Link(uint32_t row);

  std::vector<Row> _rows;
  std::vector<uint32_t> _buckets;  ///< the latest row of each
  int _shift = 0;
};

template <class Row>
auto KeyOfRow(const Row& row) {
  if constexpr (requires { row.key(); }) {
    return row.key();
  } else {
    return row.id;
  }
}

/// A table with rows in the order of the data, found by key.
template <class Row>
class Table {
 public:
  using value_type = Row;
  using Key = decltype(KeyOfRow(std::declval<const Row&>()));

  Table() = default;
  Table(Table&&) = default;
  Table& operator=(Table&&) = default;

  size_t size() const { return _rows.Size(); }
  bool empty() const { return _rows.IsEmpty(); }
  const Row* begin() const { return _rows.begin(); }
  const Row* end() const { return _rows.end(); }
  const Row& operator[](size_t index) const { return _rows[index]; }

  /// The row of this key, given whole or field by field; null when there is none.
  template <class... Part>
  const Row* Get(const Part&... key) const {
    const Key wanted{key...};
    return Find(wanted, base::KeyOf<Key>::Hash(wanted));
  }
  /// For the rare reader that edits a shared row.
  template <class... Part>
  Row* GetToEdit(const Part&... key) {
    return const_cast<Row*>(Get(key...));
  }

  /// Takes rows over. A key that is there already throws; the rows before it stay.
  void Append(List<Row>&& rows) {
    size_t row = size();
    if (row == 0) {
      _rows = std::move(rows);
    } else {
      for (Row& each : rows) _rows.Add(std::move(each));
    }
    for (_index.Reserve(size()); row < size(); ++row) {
      const Key key = KeyOfRow(_rows[row]);
      const uint32_t hash = base::KeyOf<Key>::Hash(key);
      if (Find(key, hash)) {
        while (size() > row) _rows.RemoveAt(size() - 1);
        throw base::KeyError("a row's key is there already: " + KeyText(key));
      }
      _index.Add(hash);
    }
  }

 private:
  const Row* Find(const Key& key, uint32_t hash) const {
    const uint32_t row =
        _index.Find(hash, [&](uint32_t row) { return base::KeyOf<Key>::Equal(KeyOfRow(begin()[row]), key); });
    return row == RowIndex::NONE ? nullptr : begin() + row;
  }
  static std::string KeyText(const Key& key) {
    if constexpr (std::is_integral_v<Key>) {
      return std::to_string(key);
    } else if constexpr (Record<Key>) {
      return ToString(key);
    } else {
      return key.Stored();
    }
  }

  List<Row> _rows;  // first: the codec finds it there
  RowIndex _index;
};

}  // namespace kx
