#include <benchmark/benchmark.h>

#include "engine/draw/canvas.hpp"
#include "engine/space/camera.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/ui/screen.hpp"

namespace engine {
namespace {

/// A hilly ground of 16,200 triangles, moving so that nothing can be kept from the last picture.
void DrawsShadedTriangles(benchmark::State& state) {
  World world;
  Canvas canvas(1280, 720);
  constexpr int Side = 90;
  auto mesh = std::make_shared<Mesh>();
  for (int z = 0; z <= Side; ++z) {
    for (int x = 0; x <= Side; ++x)
      mesh->vertices.push_back({x - Side / 2.0f, std::sin(x * 0.4f) * std::cos(z * 0.3f), z * 1.0f});
  }
  for (uint32_t z = 0; z < Side; ++z) {
    for (uint32_t x = 0; x < Side; ++x) {
      const uint32_t a = z * (Side + 1) + x, b = a + Side + 1;
      for (uint32_t corner : {a, b, b + 1, a, b + 1, a + 1}) mesh->triangles.push_back(corner);
    }
  }
  mesh->ComputeNormals();
  auto ground = Object::Create("ground")->Add<MeshRenderer>();
  ground->SetMesh(mesh);
  ground->SetColor({0.4f, 0.5f, 0.3f, 1});
  auto camera = Object::Create("camera")->Add<Camera>();
  camera->GetObject().SetPosition({0, 30, -10});
  camera->GetObject().SetEulerAngles({45, 0, 0});
  float yaw = 0;
  for (auto _ : state) {
    camera->GetObject().SetEulerAngles({45, yaw += 0.1f, 0});
    canvas.Clear({0, 0, 0, 1});
    world.Service<Screen>().Draw(canvas);
    canvas.Flush();
  }
}
BENCHMARK(DrawsShadedTriangles)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
