#pragma once

#include <vector>

#include "engine/core.hpp"

namespace engine {

/// Levels of detail that the game chooses between: of some objects below its own, one is active.
/// For those that go by the size on the screen there is `Mesh::coarser`.
class LodGroup : public Component {
  COMPONENT_CLASS(LodGroup);

 public:
  /// The finest first. At a level without an object nothing shows.
  std::vector<Ref<Object>> levels;

  /// A level beyond the last is the last; a negative one gives up forcing, which shows the finest.
  void ForceLevel(int level);
  int Level() const { return _level; }

 private:
  void Start() override { ForceLevel(_level); }

  int _level = 0;
};

}  // namespace engine
