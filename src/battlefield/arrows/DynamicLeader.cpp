/*
 * Turns a list of points into a ribbon mesh. Sections places the cuts across the path and finds
 * the sideways direction of each, and BuildMesh makes two vertices of each cut and joins
 * neighbours with two triangles. The renderer is made on waking, so clearing and rebuilding must
 * come after that. Changes to the public fields show only after the next RebuildMesh.
 */
#include "battlefield/arrows/DynamicLeader.hpp"

#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(DynamicLeader) {
  Bind<&Self::_width, &Self::_headLength, &Self::_headU, &Self::_swapUV, &Self::_path, &Self::_localSpace,
       &Self::_upward, &Self::_texture, &Self::_color>(type);
}

void DynamicLeader::Wake() {
  _renderer = GetObject().GetOrAdd<MeshRenderer>();
  _renderer->SetSharedMaterial(Share(Material{.shader = Shader::Arrow, .repeats = false, .color = _color}));
}

void DynamicLeader::Clear() {
  _path.clear();
  _renderer->SetMesh(nullptr);
}

void DynamicLeader::RebuildMesh() {
  if (_path.size() < 2) return;
  Material& material = _renderer->OwnMaterial();
  if (!material.texture) material.texture = ResourceLoader::LoadTexture("UI", _texture);
  _renderer->SetMesh(Share(BuildMesh(Sections())));
}

/// The last stretch is the head: a short last leg is drawn out to its length, a long one gets a neck.
std::vector<DynamicLeader::PathSection> DynamicLeader::Sections() const {
  std::vector<PathSection> sections;
  // The last point is left out, since the leg's length decides below where the tip goes.
  for (size_t i = 0; i + 1 < _path.size(); ++i) sections.push_back({_path[i]});
  const Vec3 from = sections.back().point, ahead = (_path.back() - from).Normalized();
  const float lastLeg = (_path.back() - from).Length();
  // With a head of 10, a last leg of 40 gets a neck at 30, one of 12 becomes all head, and one of
  // 3 is drawn out to 10.
  if (lastLeg > 1.5f * _headLength) sections.push_back({from + ahead * (lastLeg - _headLength)});
  sections.push_back({lastLeg < 0.5f * _headLength ? from + ahead * _headLength : _path.back()});

  for (size_t i = 1; i < sections.size(); ++i) {
    PathSection& before = sections[i - 1];
    sections[i].widthDir = Cross(sections[i].point - before.point, _upward).Normalized();
    // A bend takes the middle between the directions of its two legs, so the ribbon has no gap
    // there. The first and last cuts have one leg and use its direction alone.
    before.widthDir = (before.widthDir + sections[i].widthDir).Normalized();
  }
  return sections;
}

Mesh DynamicLeader::BuildMesh(const std::vector<PathSection>& sections) const {
  Mesh mesh;
  const auto count = static_cast<uint32_t>(sections.size());
  for (uint32_t i = 0; i < count; ++i) {
    // Body cuts are spaced by their number, not by distance. Five cuts with the head at 0.5 get 0,
    // 0.1, 0.2, 0.5 and 1.
    const float inBody = (1 - _headU) * static_cast<float>(i) / static_cast<float>(count);
    const float u = i == count - 1 ? 1 : i == count - 2 ? _headU : inBody;
    for (const float side : {0.0f, 1.0f}) {
      const Vec3 corner = sections[i].point + sections[i].widthDir * ((side - 0.5f) * _width);
      mesh.vertices.push_back(_localSpace ? corner : GetObject().ToLocal(corner));
      mesh.normals.push_back(_upward);
      mesh.uv.push_back(_swapUV ? Vec2{side, u} : Vec2{u, side});
    }
    if (i + 1 == count) break;
    // Cut 1 yields the triangles 2, 3, 4 and 4, 3, 5, which reach into the next cut's vertices;
    // hence the break at the last one.
    for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) mesh.triangles.push_back(2 * i + corner);
  }
  return mesh;
}

}  // namespace kx
