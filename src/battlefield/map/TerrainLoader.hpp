#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "app/kx.hpp"
#include "battlefield/map/ground/GroundPatch.hpp"
#include "engine/space/material.hpp"

namespace kx {

class PatchWorkshop;

/// Keeps the ground in place around what the camera sees, as the first stage of the `FrameUpdateManager`.
///
/// The ground is not laid from a mesh for each terrain model, which would show as squares, but grown from the squares
/// of all of them (`Landscape`) in patches: small ones near the camera and large ones far from it. Where a patch isn't
/// finished yet, a larger one stands in.
///
/// Hills and woods hide nothing but each other. Units, arrows and marks stay at height 0 wherever they are.
class TerrainLoader : public SceneSingleton<TerrainLoader> {
  COMPONENT_CLASS(TerrainLoader);

 public:
  TerrainLoader();
  ~TerrainLoader() override;

  /// Whether all ground in view is there, at least in a coarse form.
  static bool IsIdle() { return Instance() && Instance()->_isIdle; }
  /// Whether it is also as fine as it gets.
  static bool IsSharp() { return Instance() && Instance()->_isSharp; }
  /// Whether it is worth waiting for that. Never where the ground is switched off.
  static bool IsPainting() { return Instance() && Instance()->IsEnabled() && !Instance()->_isSharp; }
  /// How high the ground is drawn at a logic position, for what is to lie on it.
  static float HeightAt(float x, float z);

 private:
  struct Patch {
    Ref<Object> object;
    uint64_t lastWanted = 0;  ///< the frame
  };
  struct Sight {
    Vec3 eye;
    Rect seen;

    bool operator==(const Sight&) const = default;
  };

  void Start() override;
  void Late() override;
  void Gone() override;
  void OnLayerChange(int32_t layerOld, int32_t layerNew);

  void FollowTreeSwitch();
  void LoadTerrains();
  Ref<Object> Build(const PatchKey& key, GroundPatch patch);
  std::vector<PatchKey> Roots() const;
  bool Touches(const PatchKey& key, const Rect& area) const;
  void Want(const PatchKey& key, const Sight& sight, std::vector<PatchKey>& missing);
  bool Choose(const PatchKey& key, const Sight& sight, std::vector<PatchKey>& chosen);
  void Show(std::vector<PatchKey> chosen);
  void TrimInvisibleTerrains();

  std::unique_ptr<const Landscape> _land;
  std::unique_ptr<PatchWorkshop> _workshop;
  std::map<PatchKey, Patch> _patches;
  std::vector<PatchKey> _visibleTerrains;  ///< sorted
  std::optional<Sight> _complete;          ///< the last one, if nothing was missing: then a frame has nothing to do
  MaterialPtr _leaves;
  int32_t _smartPerFrame = 10;
  bool _isIdle = false, _isSharp = false;
};

}  // namespace kx
