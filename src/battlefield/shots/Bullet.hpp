#pragma once

#include <vector>

#include "battlefield/shots/Projectile.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace kx {

/// A shell or a bullet of a ground unit, a ship or a building, on a straight or a ballistic way. All places are logic.
class Bullet : public Projectile {
  COMPONENT_CLASS(Bullet);

 public:
  struct Trajectory {
    Vec3 speedV;
    float lifeTime = 0;  ///< seconds
  };

  float _speed = 64;         ///< at the muzzle; raised for a target out of reach
  float _accuracy = 0.7f;    ///< 1 doesn't scatter
  float _halfGravity = -20;  ///< by how much its upward speed changes in a second; 0 flies straight
  float _timeToShow = 0;     ///< seconds for which it is hidden at first

  /// Asked of the template, once for a salvo. A near target gets a flat shot, a far one a lob.
  Trajectory CalculateTrajectory(const Vec3& p0, const Vec3& p1) const;

  void Fly(const Vec3& logicStartP, const Trajectory& trajectory);
  /// From a muzzle that lies ahead of `calculateP`, the place for which the trajectory was found.
  void Fly(const Vec3& logicStartP, Trajectory trajectory, const Vec3& calculateP);

 private:
  void Wake() override;
  void Late() override;
  void Show(bool isShown);

  Ref<Object> _groundLight;  ///< goes along on the ground; may be none

  std::vector<Ref<MeshRenderer>> _renderers;  ///< of one that is hidden at first
  Vec3 _startLogicPos, _speedVector;
  float _lifeTime = 0, _flyTime = 0;
};

}  // namespace kx
