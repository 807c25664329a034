/*
 * Lets a wreck fall from the air along an arc, spinning and shrinking, and sets off a blast when
 * it reaches the ground. `Wake` notes the starting height and the axis of the fall, `Frame` turns
 * the wreck around a pivot, and `Explode` ends the motion. A corpse that doesn't crash, or has no
 * parent, goes to `Explode` straight away.
 */
#include "battlefield/presenters/Corpse.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/chips/ChipManager.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/particles.hpp"

namespace kx {

COMPONENT(Corpse) {
  Bind<&Self::_crashDown>(type);
  BindOptional<&Self::_groundExplo>(type);
}

void Corpse::Wake() {
  Object& self = GetObject();
  _startY = self.WorldPosition().y;
  _axis = self.Parent() ? self.Parent()->Right() : Vec3{1, 0, 0};
  if (ChipManager::Instance()) {
    self.SetScale(ChipManager::ModelScale());
    TerrainCamera::Instance()->OnLayerChange.Add(this, &Self::OnLayerChange);
  }
  // `Explode` disables the component, so `Frame`, which reads the parent, doesn't run without one.
  if (!_crashDown || !self.Parent()) Explode();
}

void Corpse::OnLayerChange(int32_t, int32_t) {
  ScaleTo(&GetObject(), ChipManager::ModelScale(), {.seconds = ChipManager::SCALE_SECONDS});
}

void Corpse::Frame() {
  // It falls on a wide arc around a point deep below its actor. Degrees a second.
  constexpr float PIVOT_HEIGHT = -50, FALL = 20, SPIN = 180;
  Object& self = GetObject();
  const float seconds = World::Current().FrameTime();
  const Vec3& above = self.Parent()->WorldPosition();
  const Vec3 pivot{above.x, PIVOT_HEIGHT, above.z};
  const Quaternion fall = Quaternion::About(_axis, FALL * seconds);
  // Turning the offset from the pivot keeps the distance to it constant, which makes the path an
  // arc.
  self.SetWorldPosition(pivot + fall * (self.WorldPosition() - pivot));
  self.SetWorldRotation(fall * self.WorldRotation() * Quaternion::About({0, 0, 1}, SPIN * seconds));

  const float height = self.WorldPosition().y;
  // Shrinks towards half size on the way down: from a height of 20, the scale at 10 is 10 * 0.5 /
  // 20 + 0.5 = 0.75.
  if (height >= 1) return self.SetScale(Vec3{1, 1, 1} * (height * 0.5f / _startY + 0.5f));
  for (const Ref<MeshRenderer>& renderer : self.AllBelow<MeshRenderer>()) renderer->SetEnabled(false);
  // The smoke is stopped rather than disabled, unlike the meshes.
  for (const Ref<ParticleSystem>& smoke : self.AllBelow<ParticleSystem>()) smoke->Stop();
  // The blast becomes a child, so the shrunken scale is undone before it is added.
  self.SetScale({1, 1, 1});
  Explode();
}

void Corpse::Explode() {
  SetEnabled(false);
  // The wreck has tilted in its fall; the blast has to stand upright all the same.
  if (const auto blast = PresenterTools::AddChild(&GetObject(), _groundExplo)) blast->SetWorldRotation({});
}

}  // namespace kx
