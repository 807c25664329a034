#pragma once

#include <deque>
#include <vector>

#include "engine/draw/geometry.hpp"
#include "engine/ui/touch_area.hpp"

namespace engine {

/// What the player has seen of late, and so what he can mean by a tap: what has lain there for 0.2 s, or since the
/// first of two quick clicks, and has stood for the same thing all the time.
class Sight {
 public:
  struct Target {
    Ref<TouchArea> area;  ///< none: the map
    size_t meaning = 0;
  };

  /// The next picture, with all that can be touched in it, the highest first. Places are units.
  void Begin(double now);
  void Add(const Target& target, const Rect& box) { _pictures.back().spots.push_back({target, box}); }

  bool Knows(const Target& target, Vec2 place, double now) const;
  /// The same for a window, wherever it lies. One that can't be touched counts as known.
  bool Knows(const Object& window, double now) const;
  /// Each press, for those that follow it.
  void NotePress(const Target& target, Vec2 place, double now, bool isKnown);

 private:
  struct Spot {
    Target target;
    Rect box;
  };
  struct Picture {
    double time = 0;
    std::vector<Spot> spots;

    bool Shows(const Target& target, Vec2 place) const;
    /// On top or below others.
    bool Holds(const Target& target, Vec2 place) const;
    bool Shows(const Object& window) const;
  };
  struct Press {
    Vec2 place;
    double time = -1;
    bool isExit = false;

    bool IsFollowed(Vec2 next, double now, double pause) const;
  };

  template <class Test>
  bool HasBeenSo(double since, const Test& test) const;

  std::deque<Picture> _pictures;
  Press _counted;            // the latest one that did
  Press _latest;             // of any
  Ref<TouchArea> _hammered;  // where the quick presses began of which that is the last
  bool _isSpent = false;     // something has changed there since: they go on meaning the first deed
};

}  // namespace engine
