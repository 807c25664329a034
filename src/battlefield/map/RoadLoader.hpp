#pragma once

#include <vector>

#include "battlefield/camera/TerrainCamera.hpp"
#include "engine/space/material.hpp"

namespace kx {

/// Lays the surface, ruts and all, on the roads around the camera while it rests; their beds are part of the ground.
/// It is the third stage of the `FrameUpdateManager`.
class RoadLoader : public Component {
  COMPONENT_CLASS(RoadLoader);

 private:
  using Regions = TerrainCamera::Blocks;

  struct Road {
    std::vector<Vec3> course;
    Regions regions;  ///< all that it leads through
    Ref<Object> object;
  };

  void Start() override;
  void Gone() override;
  void InitPathRegions();
  Task UpdateRoad();
  void UnloadRegions();
  Ref<Object> CreatePathObject(const std::vector<Vec3>& course);

  std::vector<Road> _paths;
  Regions _loaded;
  MaterialPtr _surface;
};

}  // namespace kx
