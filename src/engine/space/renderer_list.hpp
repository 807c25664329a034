#pragma once

#include <span>
#include <vector>

#include "engine/space/mesh_renderer.hpp"

namespace engine {

/// The renderers that are shown, each with a ball around it, packed so that those out of view are passed over without
/// a look at their objects.
class RendererList {
 public:
  struct Entry {
    Vec3 center;
    float radius = 0;
    MeshRenderer* renderer = nullptr;
    Object* object = nullptr;
    bool isStale = true;      ///< the ball has to be found anew; its object sets this when it moves
    bool isWatching = false;  ///< else it is always stale, since another renderer watches that object
  };

  void Add(MeshRenderer& renderer);
  void Remove(MeshRenderer& renderer);
  /// Its mesh or its shadow is another.
  void Changed(const MeshRenderer& renderer);

  std::span<Entry> Entries() { return _entries; }

 private:
  std::vector<Entry> _entries;
};

}  // namespace engine
