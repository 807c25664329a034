#include "engine/space/scenery.hpp"

#include <algorithm>
#include <bit>

#include "engine/space/camera.hpp"
#include "engine/space/lines.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/particles.hpp"
#include "engine/ui/screen.hpp"

namespace engine {
namespace {

template <class T>
void Join(std::vector<Ref<T>>& all, T& one) {
  if (std::find(all.begin(), all.end(), &one) == all.end()) all.push_back(&one);
}

template <class T>
void LeaveOutHidden(std::vector<Ref<T>>& all) {
  std::erase_if(all, [](auto& one) { return !one || !one->IsRunning(); });
}

/// By queue, then from the farthest to the nearest; `depth` is the sum over a triangle's corners.
uint64_t OrderOf(int queue, float depth) {
  // Distances are positive, so their bits are in the order of their values.
  return static_cast<uint64_t>(queue) << 32 | (~std::bit_cast<uint32_t>(depth) & 0xFFFFFFFF);
}

}  // namespace

Scenery::Scenery(World& world) : _world(world) { world.Service<Screen>().OnDrawWorld.Add(this, &Scenery::Draw); }

void Scenery::Add(Camera& camera) { Join(_cameras, camera); }
void Scenery::Add(MeshRenderer& renderer) { Join(_renderers, renderer); }
void Scenery::Add(ParticleSystem& particles) { Join(_particles, particles); }

void Scenery::Draw(Canvas& canvas) {
  LeaveOutHidden(_cameras);
  LeaveOutHidden(_renderers);
  LeaveOutHidden(_particles);
  if (_renderers.empty() && _particles.empty() && OnCameraDrawn.IsEmpty()) return;
  std::stable_sort(_cameras.begin(), _cameras.end(), [](auto& a, auto& b) { return a->order < b->order; });
  const Affine before = canvas.GetTransform();
  canvas.SetTransform({});
  for (auto& camera : _cameras) DrawFor(*camera, canvas);
  canvas.SetTransform(before);
}

void Scenery::DrawFor(const Camera& camera, Canvas& canvas) {
  _camera = &camera;
  _pixels = camera.PixelRect();
  const Vec2 half = camera.HalfView(1);
  _pixelsPerUnit = {_pixels.width / half.x / 2, _pixels.height / half.y / 2};
  _pixels.y = _world.Service<Screen>().PixelSize().y - _pixels.y - _pixels.height;

  _vertices.clear();
  _triangles.clear();
  for (auto& renderer : _renderers) {
    if (!renderer->GetMesh() || !renderer->SharedMaterial() || !(camera.layers >> renderer->GetObject().layer & 1))
      continue;
    const float rim = renderer->SharedMaterial()->GetFloat("_Outline");
    if (rim > 0) Add(*renderer, rim);
    Add(*renderer, 0);
  }
  for (auto& system : _particles) {
    if (camera.layers >> system->GetObject().layer & 1) AddParticles(*system);
  }
  const Clipped clipped(canvas, _pixels);
  Flush(canvas);
  Lines lines(camera, canvas);
  OnCameraDrawn(camera, lines);
}

void Scenery::Add(const MeshRenderer& renderer, float rim) {
  const Object& object = renderer.GetObject();
  const Object& eye = _camera->GetObject();
  const Mesh& mesh = *renderer.GetMesh();
  const Material& material = *renderer.SharedMaterial();

  const Vec3 center = _camera->ToView(object.WorldPosition());
  const Vec3 scale = object.WorldScale();
  const float radius = renderer.Radius() * std::max({std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)}) + rim;
  if (center.z + radius < _camera->nearest || center.z - radius > _camera->farthest) return;
  const Vec2 half = _camera->HalfView(center.z + radius);
  if (std::fabs(center.x) - radius > half.x + radius || std::fabs(center.y) - radius > half.y + radius) return;

  const Quaternion turn = eye.WorldRotation().Inverse() * object.WorldRotation();
  const Vec3 x = turn * Vec3{scale.x, 0, 0}, y = turn * Vec3{0, scale.y, 0}, z = turn * Vec3{0, 0, scale.z};
  const Vec3 lightHere = object.WorldRotation().Inverse() * light;
  const Color tint = rim > 0 ? material.GetColor("_OutlineColor") : material.GetColor();
  const bool isShaded = rim == 0 && !mesh.normals.empty();

  _corners.clear();
  const uint32_t first = static_cast<uint32_t>(_vertices.size());
  for (size_t i = 0; i < mesh.vertices.size(); ++i) {
    const Vec3& v = mesh.vertices[i];
    Corner corner{center + x * v.x + y * v.y + z * v.z, tint, {}};
    if (rim == 0 && !mesh.colors.empty()) corner.color = corner.color * mesh.colors[i];
    if (isShaded) {
      const float bright = Lerp(shade, 1, std::max(0.0f, Dot(mesh.normals[i], lightHere)));
      corner.color = corner.color * Color{bright, bright, bright, 1};
    }
    if (rim > 0 && !mesh.normals.empty()) corner.view += turn * mesh.normals[i] * rim;
    if (!mesh.uv.empty()) {
      corner.uv = {mesh.uv[i].x * material.textureScale.x + material.textureOffset.x,
                   mesh.uv[i].y * material.textureScale.y + material.textureOffset.y};
    }
    _corners.push_back(corner);
    _vertices.push_back(Project(corner));
  }

  const float nearest = _camera->nearest;
  for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    const uint32_t a = mesh.triangles[i], b = mesh.triangles[i + 1], c = mesh.triangles[i + 2];
    const float za = _corners[a].view.z, zb = _corners[b].view.z, zc = _corners[c].view.z;
    if (za >= nearest && zb >= nearest && zc >= nearest) {
      Add({first + a, first + b, first + c}, za + zb + zc, material, rim > 0);
    } else if (za >= nearest || zb >= nearest || zc >= nearest) {
      AddCut({_corners[a], _corners[b], _corners[c]}, material, rim > 0);
    }
  }
}

void Scenery::AddParticles(const ParticleSystem& system) {
  for (const auto& particle : system.Particles()) {
    const Vec3 center = _camera->ToView(particle.place);
    if (center.z < _camera->nearest || center.z > _camera->farthest) continue;
    const auto first = static_cast<uint32_t>(_vertices.size());
    const float half = particle.size / 2;
    for (const Vec2 corner : {Vec2{-1, 1}, {1, 1}, {1, -1}, {-1, -1}}) {
      _vertices.push_back(Project({center + Vec3{corner.x * half, corner.y * half, 0},
                                   particle.color,
                                   {(1 + corner.x) / 2, (1 - corner.y) / 2}}));
    }
    const uint64_t order = OrderOf(Material::Transparent, center.z * 3);
    _triangles.push_back({order, {first, first + 1, first + 2}, &system.GetTexture()});
    _triangles.push_back({order, {first, first + 2, first + 3}, &system.GetTexture()});
  }
}

Vertex Scenery::Project(const Corner& corner) const {
  const float distance = _camera->orthographic ? 1 : std::max(corner.view.z, _camera->nearest);
  return {_pixels.x + _pixels.width / 2 + corner.view.x / distance * _pixelsPerUnit.x,
          _pixels.y + _pixels.height / 2 - corner.view.y / distance * _pixelsPerUnit.y, corner.color, corner.uv.x,
          corner.uv.y};
}

void Scenery::Add(const uint32_t (&vertices)[3], float depth, const Material& material, bool isRim) {
  const Vertex &a = _vertices[vertices[0]], &b = _vertices[vertices[1]], &c = _vertices[vertices[2]];
  const bool isFront = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x) > 0;  // clockwise, with y down
  if (isFront == isRim && !material.isTwoSided) return;
  _triangles.push_back({OrderOf(material.queue, depth), {vertices[0], vertices[1], vertices[2]}, &material.texture});
}

// What reaches behind the camera is cut off just in front of it.
void Scenery::AddCut(const Corner (&corners)[3], const Material& material, bool isRim) {
  const float nearest = _camera->nearest;
  uint32_t kept[4];
  int count = 0;
  const auto keep = [&](const Corner& corner) {
    kept[count++] = static_cast<uint32_t>(_vertices.size());
    _vertices.push_back(Project(corner));
  };
  for (int i = 0; i < 3; ++i) {
    const Corner &from = corners[i], &to = corners[(i + 1) % 3];
    if (from.view.z >= nearest) keep(from);
    if ((from.view.z >= nearest) == (to.view.z >= nearest)) continue;
    const float part = (nearest - from.view.z) / (to.view.z - from.view.z);
    keep({Lerp(from.view, to.view, part), Lerp(from.color, to.color, part), Lerp(from.uv, to.uv, part)});
  }
  for (int i = 2; i < count; ++i) Add({kept[0], kept[i - 1], kept[i]}, nearest * 3, material, isRim);
}

void Scenery::Flush(Canvas& canvas) {
  std::sort(_triangles.begin(), _triangles.end(), [](auto& a, auto& b) { return a.order < b.order; });
  for (size_t i = 0; i < _triangles.size();) {
    const TexturePtr& texture = *_triangles[i].texture;
    _batch.clear();
    for (; i < _triangles.size() && *_triangles[i].texture == texture; ++i) {
      for (uint32_t vertex : _triangles[i].vertices) _batch.push_back(_vertices[vertex]);
    }
    while (_indices.size() < _batch.size()) _indices.push_back(static_cast<uint32_t>(_indices.size()));
    canvas.Triangles(_batch, std::span(_indices).first(_batch.size()), texture);
  }
}

}  // namespace engine
