// Frames of the world at 1280 × 720, until the picture is done. With GALLIUM_NOOP=1 the driver draws nothing, which
// leaves our own share. "CPU" is that of all threads.
#include "engine/space/scenery.hpp"

#include <benchmark/benchmark.h>

#include "engine/draw/color.hpp"
#include "engine/program/program.hpp"
#include "engine/space/camera.hpp"
#include "engine/space/mesh_renderer.hpp"

namespace engine {
namespace {

/// A mound of 2 × rings × sectors triangles with a radius of 1.
Mesh Mound(uint32_t rings, uint32_t sectors) {
  Mesh mesh;
  for (uint32_t ring = 0; ring <= rings; ++ring) {
    for (uint32_t sector = 0; sector < sectors; ++sector) {
      mesh.vertices.push_back(Quaternion::Euler({-90.0f * ring / rings, 360.0f * sector / sectors, 0}) * Vec3{0, 0, 1});
      mesh.owned.push_back(ring > rings / 2);
      if (ring == rings) continue;
      const uint32_t a = ring * sectors + sector, b = ring * sectors + (sector + 1) % sectors;
      mesh.triangles.insert(mesh.triangles.end(), {a, b, b + sectors, a, b + sectors, a + sectors});
    }
  }
  mesh.normals = mesh.vertices;
  return mesh;
}

struct Field {
  static constexpr float Side = 1536;

  Field() {
    camera->fieldOfView = 35;
    camera->nearest = 50;
    camera->farthest = 6000;
    camera->GetObject().SetEulerAngles({55, 0, 0});
    camera->GetObject().SetPosition(camera->GetObject().Forward() * -1300);
  }

  Ref<MeshRenderer> Add(const MeshPtr& mesh, const MaterialPtr& material, Vec3 place, float size,
                        Ref<Object> parent = {}) {
    const auto renderer = Object::Create("part", parent)->Add<MeshRenderer>();
    renderer->SetMesh(mesh);
    renderer->SetSharedMaterial(material);
    renderer->GetObject().SetPosition(place);
    renderer->GetObject().SetScale({size, size, size});
    return renderer;
  }

  void AddTiles(const MaterialPtr& material, float height) {
    constexpr int Tiles = 24;
    constexpr float Tile = Side / Tiles * 1.3f;
    for (int i = 0; i < Tiles * Tiles; ++i) {
      Add(Mesh::Square(), material, Vec3{i % Tiles - 11.5f, 0, i / Tiles - 11.5f} * Tile + Vec3{0, height, 0}, Tile);
    }
  }

  /// Of 20 kinds and 300 triangles each, with a shadow and a material of their own in the owner's colour.
  void AddVehicles(int count, bool haveTurrets, float spread = 1) {
    const MaterialPtr paint = Share(Material{.shader = Shader::Troop});
    const MeshPtr turret = Share(Mound(5, 10));
    std::vector<MeshPtr> hulls;
    for (int i = 0; i < 20; ++i) hulls.push_back(Share(Mound(10, haveTurrets ? 10 : 15)));
    const int row = int(std::sqrt(count));
    for (int i = 0; i < count; ++i) {
      const Vec3 place = Vec3{(i % row / float(row) - 0.5f) * 1100, 0, (i / row / float(row) - 0.5f) * 750} * spread;
      const auto hull = Add(hulls[i % hulls.size()], paint, place, 8);
      hull->OwnMaterial().tintColor = Rgb(i % 3 ? 0x000f7c : 0x7c0f00);
      hull->SetShadow(Shadow::Standing);
      if (haveTurrets) Add(turret, paint, {0, 0.9f, 0}, 0.5f, &hull->GetObject())->OwnMaterial();
      vehicles.push_back(&hull->GetObject());
    }
  }

  void Run(benchmark::State& state, bool isMoving) {
    float step = 1;
    const auto frame = [&] {
      step = -step;
      const Quaternion heading = Quaternion::About({0, 1, 0}, step * 20);
      for (Object* vehicle : std::span(vehicles).first(isMoving ? vehicles.size() : 0)) {
        vehicle->SetPosition(vehicle->Position() + Vec3{step, 0, 0});
        vehicle->SetRotation(heading);
      }
      program.Frame(1.0f / 30);
      program.GetWindow().GetCanvas().Finish();
    };
    frame();  // compiles the shaders
    for (auto _ : state) frame();
    const Scenery::Effort& effort = program.GetWorld().Service<Scenery>().LastEffort();
    state.counters = {{"seen", effort.renderers}, {"triangles", effort.triangles}, {"calls", effort.drawCalls}};
  }

  Program program{{.headless = true}};
  Ref<Camera> camera = Object::Create("camera")->Add<Camera>();
  std::vector<Object*> vehicles;
};

void AsFrames(benchmark::internal::Benchmark* bench) {
  bench->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();
}

void ThousandVehiclesOnTiles(benchmark::State& state) {
  Field field;
  field.AddTiles(Share(Material{.color = Rgb(0x7d8f55)}), 0);
  field.AddVehicles(1000, false);
  field.Run(state, true);
}
BENCHMARK(ThousandVehiclesOnTiles)->Apply(AsFrames);

void TenThousandMovingModels(benchmark::State& state) {
  Field field;
  field.AddVehicles(10000, state.range(0));
  field.Run(state, true);
}
BENCHMARK(TenThousandMovingModels)->ArgName("turrets")->DenseRange(0, 1)->Apply(AsFrames);

void TenThousandModelsOutOfView(benchmark::State& state) {
  Field field;
  field.AddVehicles(10000, true, 30);
  field.Run(state, false);
}
BENCHMARK(TenThousandModelsOutOfView)->Apply(AsFrames);

/// Each fills the screen.
void LandAndSea(benchmark::State& state) {
  Field field;
  const TexturePtr picture = Texture::Make(Image(1024, 1024, {120, 140, 90, 255}));
  if (state.range(0)) field.AddTiles(Share(Material{.shader = Shader::Ground, .texture = picture}), -5);
  if (state.range(1)) field.AddTiles(Share(Material{.shader = Shader::Sea, .texture = picture}), 0);
  field.Run(state, false);
}
BENCHMARK(LandAndSea)->ArgNames({"land", "sea"})->Args({1, 0})->Args({0, 1})->Apply(AsFrames);

}  // namespace
}  // namespace engine
