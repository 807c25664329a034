/*
 * Draws a ribbon behind a moving object. While it emits, each frame records the place if the
 * object has moved far enough, drops points past their lifetime, and rebuilds the mesh if either
 * changed something; the mesh is then drawn anew every frame. Points are kept in logic coordinates
 * in a ring, whose indices count on and are wrapped by the remainder, and are turned back into
 * world coordinates for the mesh.
 */
#include "battlefield/effects/SimpleTrailRenderer.hpp"

#include "base/numbers.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "engine/space/camera.hpp"
#include "engine/space/scenery.hpp"

namespace kx {

COMPONENT(SimpleTrailRenderer) {
  Bind<&Self::_lifeTime, &Self::_startWidth, &Self::_endWidth, &Self::_colors, &Self::_pointDistance,
       &Self::_autoDestruct, &Self::_emit, &Self::_faceCamera>(type);
  BindOptional<&Self::_trailMaterial>(type);
}

void SimpleTrailRenderer::Start() {
  constexpr float POINTS_A_SECOND = 30;
  // A lifetime of 2 seconds gives room for 60 points. At least 2 are kept, since a ribbon needs
  // two and the remainder must not be taken by 0.
  _points.resize(std::max(ToInt(_lifeTime * POINTS_A_SECOND), 2));
  _material =
      _trailMaterial ? _trailMaterial->SharedMaterial() : Share(Material{.shader = Shader::Unlit, .isTwoSided = true});
}

void SimpleTrailRenderer::Late() {
  if (_emit) {
    // Both calls have effects and must run each frame; joined by || the second would be skipped
    // whenever a point was added.
    const bool hasGrown = Record(), hasShrunk = Age();
    if (hasShrunk && _autoDestruct && Length() == 0 && _endIndex >= 2) return GetObject().Destroy();
    if (hasGrown || hasShrunk) _mesh = BuildMesh();
  }
  World::Current().Service<Scenery>().DrawOnce(_mesh, _material);
}

bool SimpleTrailRenderer::Record() {
  const Vec3 place = TerrainCamera::WorldPosToLogicPos(GetObject().WorldPosition());
  // The last point counts even after it has aged away, so an object at rest adds no new ones and
  // its trail can run out.
  if (_endIndex > 0 && (place - _points[(_endIndex - 1) % _points.size()].pos).Length() <= _pointDistance) return false;
  // When the ring is full, the oldest point gives way to the new one.
  if (Length() == _points.size()) ++_startIndex;
  _points[_endIndex++ % _points.size()] = {place, World::Current().GameTime()};
  return true;
}

bool SimpleTrailRenderer::Age() {
  const size_t before = _startIndex;
  while (Length() > 0 && World::Current().GameTime() - At(0).time > _lifeTime) ++_startIndex;
  return _startIndex != before;
}

// The first colour belongs to the newest end. With three colours and a newness of 0.25 the place
// is 2 * 0.75 = 1.5, halfway between the second and the third. A single colour fades out toward
// the old end.
Color SimpleTrailRenderer::ColorAt(float newness) const {
  if (_colors.size() < 2) return Lerp(Color{0, 0, 0, 0}, _colors.empty() ? Color() : _colors[0], newness);
  const float place = static_cast<float>(_colors.size() - 1) * (1 - newness);
  const size_t before = std::min(static_cast<size_t>(place), _colors.size() - 2);
  return Lerp(_colors[before], _colors[before + 1], place - static_cast<float>(before));
}

MeshPtr SimpleTrailRenderer::BuildMesh() const {
  const auto count = static_cast<uint32_t>(Length());
  // Below two points there is no direction, and the division by count - 1 would fail.
  if (count < 2) return nullptr;
  const Ref<Camera> camera = TerrainCamera::Instance() ? TerrainCamera::Instance()->RawCamera() : Camera::Main();
  Mesh mesh;
  for (uint32_t i = 0; i < count; ++i) {
    const float newness = static_cast<float>(i) / static_cast<float>(count - 1);
    const Vec3 way = i + 1 < count ? At(i + 1).pos - At(i).pos : At(i).pos - At(i - 1).pos;
    const Vec3 place = TerrainCamera::LogicPosToWorldPos(At(i).pos);
    const Vec3 facing = _faceCamera && camera ? camera->GetObject().WorldPosition() - place : Vec3{0, 1, 0};
    const Vec3 aside = Cross(way, facing).Normalized() * (Lerp(_endWidth, _startWidth, newness) / 2);
    for (const float side : {1.0f, -1.0f}) {
      mesh.vertices.push_back(place + aside * side);
      mesh.colors.push_back(ColorAt(newness));
      mesh.uv.push_back({newness, std::max(side, 0.0f)});
    }
    if (i + 1 == count) break;
    // Point i owns the vertices 2i and 2i + 1, and two triangles join them to the next pair. Three
    // points thus give 6 vertices and 4 triangles.
    for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) mesh.triangles.push_back(2 * i + corner);
  }
  return Share(std::move(mesh));
}

}  // namespace kx
