#include "engine/space/scenery.hpp"

#include <algorithm>

#include "engine/draw/canvas.hpp"
#include "engine/space/camera.hpp"
#include "engine/space/lines.hpp"
#include "engine/space/renderer_list.hpp"
#include "engine/ui/screen.hpp"

namespace engine {

struct Scenery::Contents {
  std::vector<Ref<Camera>> cameras;
  RendererList renderers;
  Effort effort;
};

Scenery::Scenery(World& world) : _world(world), _contents(std::make_unique<Contents>()) {
  world.Service<Screen>().OnDrawWorld.Add(this, &Scenery::Draw);
}

Scenery::~Scenery() = default;

const Scenery::Effort& Scenery::LastEffort() const { return _contents->effort; }
RendererList& Scenery::Renderers() { return _contents->renderers; }
void Scenery::DrawOnce(MeshPtr, MaterialPtr) {}
void Scenery::Add(ParticleSystem&) {}
void Scenery::Remove(ParticleSystem&) {}
void Scenery::Add(LineRenderer&) {}
void Scenery::Remove(LineRenderer&) {}

Ref<Camera> Scenery::MainCamera() const {
  for (auto& camera : _contents->cameras) {
    if (camera && camera->IsRunning() && camera->GetObject().tag == "MainCamera") return camera;
  }
  return {};
}

void Scenery::Add(Camera& camera) {
  auto& cameras = _contents->cameras;
  if (std::find(cameras.begin(), cameras.end(), &camera) == cameras.end()) cameras.push_back(&camera);
}

// Flat triangles from the back to the front, until the graphics card takes over.
void Scenery::Draw(Canvas& canvas) {
  std::erase_if(_contents->cameras, [](auto& camera) { return !camera || !camera->IsRunning(); });
  for (auto& camera : _contents->cameras) {
    std::vector<std::pair<float, std::array<Vertex, 3>>> triangles;
    for (auto& entry : Renderers().Entries()) {
      const MeshRenderer& renderer = *entry.renderer;
      if (!renderer.IsRunning() || !renderer.GetMesh() || !(camera->layers >> entry.object->layer & 1)) continue;
      const Mesh& mesh = *renderer.GetMesh();
      for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        std::array<Vertex, 3> v;
        float depth = 0;
        for (size_t k = 0; k < 3; ++k) {
          const uint32_t index = mesh.triangles[i + k];
          const Vec3 at = camera->WorldToScreen(entry.object->ToWorld(mesh.vertices[index]));
          Color color = renderer.GetColor() * (mesh.colors.empty() ? Color() : mesh.colors[index]);
          if (!mesh.normals.empty()) {
            const float lit = 0.7f + 0.35f * Dot(entry.object->WorldRotation() * mesh.normals[index], daylight.toSun);
            color = color * Color{lit, lit, lit, 1};
          }
          v[k] = {at.x, static_cast<float>(canvas.Height()) - at.y, color};
          depth += at.z > 0 ? at.z : -INFINITY;
        }
        const bool isFront = (v[1].x - v[0].x) * (v[2].y - v[0].y) > (v[1].y - v[0].y) * (v[2].x - v[0].x);
        if (depth > 0 && isFront) triangles.push_back({depth, v});
      }
    }
    std::sort(triangles.begin(), triangles.end(), [](auto& a, auto& b) { return a.first > b.first; });
    for (auto& triangle : triangles) canvas.Triangles(triangle.second, std::array<uint32_t, 3>{0, 1, 2});
    Lines lines(*camera, canvas);
    OnCameraDrawn(*camera, lines);
  }
}

}  // namespace engine
