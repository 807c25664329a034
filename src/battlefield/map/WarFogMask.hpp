#pragma once

#include <vector>

#include "app/kx.hpp"

namespace engine {
class MeshRenderer;
struct Mesh;
}  // namespace engine

namespace kx {

/// While it is active it keeps the fog of war off a circle around its object, whose scale is the diameter.
class FogLamp : public Component {
  COMPONENT_CLASS(FogLamp);

 private:
  void Shown() override;
  void Hidden() override;
};

/// Shades all of the map that no scout of the player's side can see. It is a veil with soft holes, woven anew a few
/// times a second for what is in view.
class WarFogMask : public SceneSingleton<WarFogMask> {
  COMPONENT_CLASS(WarFogMask);

 public:
  void Add(const Object& lamp) { _lamps.push_back(&lamp); }
  void Remove(const Object& lamp) { std::erase(_lamps, &lamp); }

 private:
  void Start() override;
  void Late() override;
  void OnLayerChange(int32_t layerOld, int32_t layerNew);
  /// Spans the knots of a dark veil over what is seen.
  void LayOut(const Rect& seen);
  void ShineLamps();
  void Shine(Vec2 middle, float radius);
  Mesh Weave() const;

  std::vector<const Object*> _lamps;  ///< the active ones
  Ref<MeshRenderer> _veil;
  double _wovenAt = 0;

  Rect _area;       ///< that the veil covers
  float _step = 1;  ///< from knot to knot
  int32_t _columns = 0, _rows = 0;
  std::vector<float> _shade;  ///< of each knot, row by row
};

}  // namespace kx
