#pragma once

#include <vector>

#include "app/kx.hpp"

namespace kx {

class Actor;
class DynamicLeader;

/// Draws the rest of the way of the player's selected troop with the `DynamicLeader` beside it, in the near zoom layers
/// and at the troop's height.
class PathArrow : public Component {
  COMPONENT_CLASS(PathArrow);

 public:
  /// Shows the way of one of the player's moving troops at once, until the next look at the selection.
  void Attach(const Ref<Actor>& actor);

 protected:
  /// Asked every eleventh frame.
  virtual void Refresh() { FollowSelectionWhenNear(); }
  virtual float HeightOf(float troopHeight) const { return troopHeight; }

  void FollowSelection();
  void FollowSelectionWhenNear();
  void Draw(std::vector<Vec3> logicPoints);
  void Hide();
  DynamicLeader& Leader() const;

 private:
  static constexpr int32_t REBUILD_INTERVAL = 10;
  static constexpr float ARROW_HEAD_LENGTH = 10;

  void Frame() override;
  void RebuildMesh(const Actor& actor);

  int32_t _rebuildStep = 0;
};

}  // namespace kx
