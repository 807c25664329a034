/*
 * Lays a flat mesh of six vertices between two world points, hands its measures and times to the
 * arrow shader, and from then on only advances the clock in the material. The object destroys
 * itself after a fixed time, so whoever builds an arrow need not keep it.
 */
#include "battlefield/arrows/DirectArrow.hpp"

#include "battlefield/actors/zoom.hpp"

namespace kx {

COMPONENT(DirectArrow) {}

void DirectArrow::BuildArrow(const Vec3& startPos, const Vec3& endPos, float, const TexturePtr& t) {
  constexpr float HEAD_LENGTH = 30, BODY_SHORTER_BY = 50;
  constexpr float GAP = 0.65f;  // between the start and the tail, in half widths
  const float length = (endPos - startPos).Length();
  const float halfWidth = _Width_Half * static_cast<float>(ZoomLayerIndex());
  const Vec3 ahead = (endPos - startPos).Normalized();
  const Vec3 aside = Cross(ahead, {0, 1, 0}).Normalized() * halfWidth;

  Mesh mesh;
  // Three pairs of vertices: tail, neck and tip. With a length of 200 and a half width of 30 they
  // lie 19.5, 170 and 200 from the start.
  for (const float along : {GAP * halfWidth, length - HEAD_LENGTH, length}) {
    mesh.vertices.push_back(startPos + ahead * along + aside);
    mesh.vertices.push_back(startPos + ahead * along - aside);
  }
  mesh.uv = {{0, 0}, {0, 1}, {0.5f, 0}, {0.5f, 1}, {1, 0}, {1, 1}};
  mesh.triangles = {0, 2, 1, 2, 3, 1, 2, 4, 3, 4, 5, 3};

  const auto renderer = GetObject().GetOrAdd<MeshRenderer>();
  renderer->SetMesh(Share(std::move(mesh)));
  Material& material = renderer->OwnMaterial();
  material.shader = Shader::Arrow;
  material.texture = t;
  material.repeats = false;
  material.bodyLength = length - BODY_SHORTER_BY;
  material.stayTime = _stayTime;
  material.playTime = _playTime;
  Run(AnimaUVs(renderer));
  GetObject().DestroyAfter(_destroyTime);
}

Task DirectArrow::AnimaUVs(Ref<MeshRenderer> renderer) {
  const double start = World::Current().GameTime();
  while (true) {
    co_await NextFrame();
    // Counts from when the task began, in seconds like stayTime and playTime, and not in game
    // time.
    renderer->OwnMaterial().currTime = static_cast<float>(World::Current().GameTime() - start);
  }
}

}  // namespace kx
