#pragma once

#include <map>
#include <vector>

#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/map/data/MapDataSet.hpp"

namespace kx {

/// Keeps bridges, mills, rocks and their like standing around the camera while it is near enough to see them. Those
/// that it leaves behind are used again.
class DecorationLoader : public Component {
  COMPONENT_CLASS(DecorationLoader);

 public:
  /// Neither takes away what stands.
  void EnableUpdateDeco();
  void DisableUpdateDeco();

 private:
  using Regions = TerrainCamera::Blocks;

  struct DecorationObj {
    path::Decoration decoration;
    Ref<Object> _obj;
  };
  struct Pool {
    Ref<Object> model;
    std::vector<Ref<Object>> idle;
  };

  void Start() override;
  void HandleOnLayerChange(int32_t layerOld, int32_t layerNew);
  void HandleOnEnterWorld();
  void InitDecoRegions();
  Task UpdateDecoration();
  void UnloadRegions(const Regions& kept);
  Pool& GetDecoPool(int32_t id);
  Ref<Object> CreateDecoObject(const path::Decoration& decoration);

  std::vector<std::vector<DecorationObj>> _decoRegions;  ///< row by row
  int32_t _side = 0;                                     ///< in regions
  std::map<int32_t, Pool> _decoPools;                    ///< by model
  Regions _loaded;
  Task _coroutine;
};

}  // namespace kx
