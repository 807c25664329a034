#pragma once

#include <vector>

#include "engine/core.hpp"

namespace engine {

struct Touch;

/// What has just come up under the finger takes no tap there yet: the player still means what was there.
///
///     World::Current().Service<Arrivals>().Add(&GetObject());
class Arrivals {
 public:
  explicit Arrivals(World& world) : _world(world) {}

  /// All below this has just come up, or stands for something else now.
  void Add(const Ref<Object>& root);

  // For the screen.
  void Note(const Touch& touch);
  /// Whether this tap comes too soon for what it hits.
  bool IsTooSoon(const Touch& tap, const Object& target) const;
  /// The same for the map, which comes up wherever a widget goes.
  bool IsTooSoonForMap(const Touch& tap) const;

 private:
  struct Contact {
    Vec2 place;  ///< pixels
    double time = 0;
    bool wasOnWidget = false;
  };
  struct Arrival {
    Ref<Object> root;
    Contact before;
  };

  static bool Follows(const Touch& tap, const Contact& before);

  World& _world;
  Contact _latest;
  std::vector<Arrival> _arrivals;
};

}  // namespace engine
