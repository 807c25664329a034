#include <gmock/gmock.h>

#include "engine/core/layers.hpp"
#include "engine/draw/canvas.hpp"
#include "engine/draw/style.hpp"
#include "engine/space/collider.hpp"
#include "engine/space/lines.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/particles.hpp"
#include "engine/space/scenery.hpp"
#include "engine/ui/screen.hpp"

namespace engine {
namespace {

constexpr int Width = 400, Height = 200;

struct SpaceTest : testing::Test {
  SpaceTest() { world.Service<Screen>().SetSize(Width, Height); }

  /// A square of side 2 in the plane of x and y, seen from the front by who looks along +z.
  Ref<MeshRenderer> AddSquare(Vec3 position, Color color) {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
    mesh->triangles = {0, 1, 2, 0, 2, 3};
    auto renderer = Object::Create("square")->Add<MeshRenderer>();
    renderer->SetMesh(mesh);
    renderer->SetColor(color);
    renderer->GetObject().SetPosition(position);
    return renderer;
  }
  Pixel At(int x, int y) {
    canvas.Clear({0, 0, 0, 1});
    world.Service<Screen>().Draw(canvas);
    const Image image = canvas.ToImage();
    return image.Pixels()[y * Width + x];
  }

  World world;
  Canvas canvas{Width, Height};
  Ref<Camera> camera = Object::Create("camera")->Add<Camera>();
};

bool IsNear(Vec3 a, Vec3 b) { return (a - b).Length() < 1e-3f; }

TEST_F(SpaceTest, ACameraFindsPlacesOnTheScreenAndBack) {
  camera->GetObject().SetPosition({5, 2, 0});
  camera->GetObject().SetEulerAngles({0, 90, 0});  // looks along +x
  EXPECT_TRUE(IsNear(camera->WorldToScreen({15, 2, 0}), {Width / 2, Height / 2, 10}));
  EXPECT_LE(camera->WorldToScreen({0, 2, 0}).z, 0);
  for (const bool orthographic : {false, true}) {
    camera->orthographic = orthographic;
    const Vec3 place{20, 3, -4};
    EXPECT_TRUE(IsNear(camera->ScreenToWorld(camera->WorldToScreen(place)), place));
    const Vec3 screen = camera->WorldToScreen(place);
    const Ray ray = camera->ScreenRay({screen.x, screen.y});
    EXPECT_LT(Cross(place - ray.origin, ray.direction).Length(), 1e-3f);
  }
}

TEST_F(SpaceTest, ARayMeetsTheNearestOnItsLayer) {
  auto far = Object::Create("far");
  far->SetPosition({0, 0, 20});
  far->Add<SphereCollider>()->radius = 2;
  auto near = Object::Create("near");
  near->SetPosition({0, 0, 10});
  near->SetEulerAngles({0, 45, 0});
  near->SetScale({2, 2, 2});
  near->Add<BoxCollider>();
  const Ray ray{{0, 0.5f, 0}, {0, 0, 1}};
  const auto hit = RayCast(ray, "Default");
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->object, near);
  EXPECT_NEAR(hit->point.z, 10 - std::sqrt(2.0f), 1e-3f);
  near->layer = LayerNamed("UI3D");
  EXPECT_EQ(RayCast(ray, "Default")->object, far);
  EXPECT_FALSE(RayCast(ray, "Default", 5));
  EXPECT_FALSE(RayCast({{0, 3, 0}, {0, 0, 1}}, "Default"));
}

TEST_F(SpaceTest, DrawsTheNearerOverTheFarther) {
  auto near = AddSquare({0, 0, 5}, {1, 0, 0, 1});
  AddSquare({0, 0, 10}, {0, 0, 1, 1});
  EXPECT_EQ(At(Width / 2, Height / 2).r, 255);
  near->GetObject().SetEulerAngles({0, 180, 0});  // its back is not drawn
  EXPECT_EQ(At(Width / 2, Height / 2).b, 255);
  near->GetObject().SetEulerAngles({});
  near->GetObject().layer = LayerNamed("UI3D");
  camera->layers = 1;
  EXPECT_EQ(At(Width / 2, Height / 2).b, 255);
  camera->SetEnabled(false);
  EXPECT_EQ(At(Width / 2, Height / 2).b, 0);
}

TEST_F(SpaceTest, DISABLED_ParticlesFlyOffFadeAndEnd) {
  Style::Load("assets");
  auto smoke = Object::Create("smoke")->Add<ParticleSystem>();
  smoke->GetObject().SetPosition({0, 0, 5});
  smoke->rate = 0;
  smoke->startSize = 2;
  smoke->velocity = {0, 4, 0};
  smoke->spread = 0;
  smoke->startColor = {1, 0, 0, 1};
  smoke->Emit(1);
  const auto middle = [&] { return At(Width / 2, Height / 2).r; };
  EXPECT_GT(middle(), 200);
  smoke->Advance(0.5f);
  EXPECT_EQ(middle(), 0);
  EXPECT_NEAR(smoke->Particles().at(0).place.y, 2, 1e-4f);
  EXPECT_NEAR(smoke->Particles().at(0).color.a, 0.5f, 1e-4f);
  smoke->isEmitting = false;
  EXPECT_TRUE(smoke->IsAlive());
  smoke->Advance(0.6f);
  EXPECT_FALSE(smoke->IsAlive());
}

TEST_F(SpaceTest, DISABLED_CutsWhatReachesBehindTheCamera) {
  auto ground = AddSquare({0, -1, 0}, {0, 1, 0, 1});
  ground->GetObject().SetEulerAngles({90, 0, 0});
  ground->GetObject().SetScale({100, 100, 1});
  EXPECT_EQ(At(Width / 2, Height - 5).g, 255);
  EXPECT_EQ(At(Width / 2, 5).g, 0);
}

/// From behind the camera into the distance, below its middle.
struct Road : Referable {
  void Draw(const Camera&, Lines& lines) { lines.Draw({0, -1, -10}, {0, -1, 100}, {0, 1, 0, 1}); }
};

TEST_F(SpaceTest, DrawsLinesOverItsPicture) {
  AddSquare({0, 0, 5}, {1, 0, 0, 1});
  Road road;
  world.Service<Scenery>().OnCameraDrawn.Add(&road, &Road::Draw);
  EXPECT_EQ(At(Width / 2, Height / 2 + 20).g, 255);
  EXPECT_EQ(At(Width / 2, Height - 1).g, 255);
  EXPECT_EQ(At(Width / 2, Height / 2 - 5).g, 0);
}

TEST_F(SpaceTest, AMaterialIsSharedUntilOneWantsItsOwn) {
  auto first = AddSquare({0, 0, 5}, {1, 0, 0, 1});
  auto second = Object::Copy(&first->GetObject())->Get<MeshRenderer>();
  EXPECT_EQ(second->SharedMaterial(), first->SharedMaterial());
  second->SetColor({0, 1, 0, 1});
  EXPECT_EQ(first->GetColor(), (Color{1, 0, 0, 1}));
}

}  // namespace
}  // namespace engine
