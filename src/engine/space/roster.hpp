#pragma once

#include <cstddef>
#include <unordered_map>
#include <vector>

namespace engine {

/// Things that come and go often, in no order. Neither takes a search.
template <class T>
class Roster {
 public:
  void Add(T& one) {
    if (_places.emplace(&one, _all.size()).second) _all.push_back(&one);
  }
  void Remove(T& one) {
    const auto place = _places.extract(&one);
    if (!place) return;
    T* last = _all.back();
    _all.pop_back();
    if (last == &one) return;
    _all[place.mapped()] = last;
    _places[last] = place.mapped();
  }
  const std::vector<T*>& All() const { return _all; }

 private:
  std::vector<T*> _all;
  std::unordered_map<T*, size_t> _places;
};

}  // namespace engine
