/*
 * Shows an order on the ground in two ways: a single marker that is moved to the goal and
 * replayed, and a new arrow object for each call that draws itself. Waking loads what both need,
 * and a call does nothing if its prototype did not load. The marker takes logic positions and
 * converts them, while the arrow takes world positions as they are.
 */
#include "battlefield/arrows/ArrowCreator.hpp"

#include "battlefield/actors/zoom.hpp"
#include "battlefield/arrows/DirectArrow.hpp"
#include "engine/motion/tween.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(ArrowCreator) { Bind<&Self::_speed, &Self::_redTex, &Self::_blueTex, &Self::_clickTex>(type); }

Ref<ArrowCreator> ArrowCreator::Instance() {
  if (_instance) return _instance;
  const Ref<Object> original = ResourceLoader::LoadFromKernelBundle("UI", "ArrowCreator");
  // Without the prototype an empty object carries the component, so callers get an instance either
  // way.
  const Ref<Object> creator = original ? Object::Copy(original) : Object::Create("");
  creator->name = "ArrowCreator";
  return _instance = creator->GetOrAdd<ArrowCreator>();
}

void ArrowCreator::Wake() {
  _protoArrow = ResourceLoader::LoadFromKernelBundle("UI", "DirectArrow");
  const Ref<Object> marker = ResourceLoader::LoadFromKernelBundle("Effect", "click");
  if (!marker) return;
  _clickArrow = Object::Copy(marker, &GetObject());
  _clickArrow->SetActive(false);
  Material& material = _clickArrow->Below<MeshRenderer>(true)->OwnMaterial();
  material.texture = ResourceLoader::LoadTexture("Effect", _clickTex);
  // Half the texture's width is shown at a time; PlayArrow picks the half by an offset of 0 for
  // blue or 0.5 for red.
  material.textureScale = {0.5f, 1};
}

void ArrowCreator::PlayArrow(const Vec3&, const Vec3& endLogicPos, ArrowType at) {
  if (IsFarLayer() || !_clickArrow) return;
  // One marker serves all orders, so a new order moves it and restarts its clock and its scaling,
  // which cuts an earlier flash short.
  _clickArrow->SetActive(true);
  _clickArrow->SetWorldPosition(TerrainCamera::LogicPosToWorldPos({endLogicPos.x, 1, endLogicPos.z}));
  Material& material = _clickArrow->Below<MeshRenderer>()->OwnMaterial();
  material.textureOffset = {at == ArrowType::Blue ? 0 : 0.5f, 0.01f};
  material.startTime = static_cast<float>(World::Current().GameTime());
  _clickArrow->Below<TweenScale>()->Restart();
}

void ArrowCreator::BuildArrow(const Vec3& startPos, const Vec3& endPos, ArrowType at) {
  if (!_protoArrow) return;
  const TexturePtr texture = ResourceLoader::LoadTexture("UI", at == ArrowType::Blue ? _blueTex : _redTex);
  Object::Copy(_protoArrow)->Get<DirectArrow>()->BuildArrow(startPos, endPos, _speed, texture);
}

}  // namespace kx
