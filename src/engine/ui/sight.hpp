#pragma once

#include <deque>
#include <vector>

#include "engine/draw/geometry.hpp"
#include "engine/ui/touch_area.hpp"

namespace engine {

/// What the player has seen of late, and so what he can mean by a tap: what has lain there, and stood for the same
/// thing, for 0.2 s, and at the second of two quick clicks since the first one.
///
/// - Who hammers on after something has changed goes on meaning his first deed.
/// - Windows that lie over each other close by quick clicks at one place, where each has its X.
/// - Glass hides nothing, except from who presses the same button again, since he may not have looked.
class Sight {
 public:
  struct Target {
    Ref<TouchArea> area;  ///< none: the map
    size_t meaning = 0;
  };

  /// The next picture, with all that can be touched in it, the highest first. Places are units.
  void Begin(double now);
  void Add(const Target& target, const Rect& box) {
    _pictures.back().spots.push_back({target, box, target.area->isGlass});
  }

  bool Knows(const Target& target, Vec2 place, double now) const;
  /// The same for a window, wherever it lies. One that can't be touched counts as known.
  bool Knows(const Object& window, double now) const;
  /// Each press, for those that follow it.
  void NotePress(const Target& target, Vec2 place, double now, bool isKnown);

 private:
  struct Spot {
    Target target;
    Rect box;
    bool isGlass;
  };
  struct Picture {
    double time = 0;
    std::vector<Spot> spots;

    /// On top, or below glass alone.
    bool Shows(const Target& target, Vec2 place, bool isGlassClear) const;
    /// On top or below others.
    bool Holds(const Target& target, Vec2 place) const;
    bool Shows(const Object& window) const;
  };
  struct Press {
    Vec2 place;
    double time = -1;
    Ref<TouchArea> area;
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
