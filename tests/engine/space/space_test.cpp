/*
 * Draws small scenes into a canvas of 400 by 200 pixels and judges them by the colour of single
 * pixels, next to some checks of plain geometry such as rays and curves. The fixture owns the
 * world, one camera and the canvas; tests add squares, change materials or scenery, and then ask
 * for a pixel, which clears the canvas and draws the whole picture again. Most scenes either look
 * along +z at upright squares or look straight down on white ground. Time passes just where a test
 * steps the world or advances particles itself, so repeated looks between steps see the same
 * moment.
 */
#include <gmock/gmock.h>

#include "engine/core/layers.hpp"
#include "engine/draw/canvas.hpp"
#include "engine/draw/style.hpp"
#include "engine/space/collider.hpp"
#include "engine/space/line_renderer.hpp"
#include "engine/space/lines.hpp"
#include "engine/space/lod_group.hpp"
#include "engine/space/mesh_renderer.hpp"
#include "engine/space/particles.hpp"
#include "engine/space/ribbon.hpp"
#include "engine/space/scenery.hpp"
#include "engine/ui/screen.hpp"

namespace engine {
namespace {

constexpr int Width = 400, Height = 200;

struct SpaceTest : testing::Test {
  SpaceTest() { world.Service<Screen>().SetSize(Width, Height); }

  /// A square of side 2 in the plane of x and y, seen from the front by who looks along +z.
  Ref<MeshRenderer> AddSquare(Vec3 position, Color color) {
    auto renderer = Object::Create("square")->Add<MeshRenderer>();
    renderer->SetMesh(square);
    renderer->SetColor(color);
    renderer->GetObject().SetPosition(position);
    return renderer;
  }
  /// White ground at height 0, seen from straight above with 10 pixels to the unit; +z is up.
  Material& LookDownOnGround() {
    // 20 units fit into the 200 rows, hence 10 pixels to the unit, and the view reaches from -20
    // to 20 in x.
    camera->orthographic = true;
    camera->halfHeight = 10;
    camera->GetObject().SetPosition({0, 100, 0});
    camera->GetObject().SetEulerAngles({90, 0, 0});
    // The sun stands at 45 degrees on the side of -x, so a shadow lands as far towards +x as its
    // caster is high.
    scenery.daylight = {.toSun = Vec3{-1, 1, 0}.Normalized(), .sun = {0, 0, 0}, .sky = {}};
    const auto ground = AddFlat({}, 100, {.queue = Material::Ground});
    // The ground's own material is handed out, so that a test can still change its queue, colour
    // or picture.
    return *ground->SharedMaterial();
  }
  Ref<MeshRenderer> AddFlat(Vec3 position, float side, Material material) {
    auto renderer = AddSquare(position, {});
    // This mesh lies flat and has side 1, so the scale below is the side in units.
    renderer->SetMesh(Mesh::Square());
    renderer->SetSharedMaterial(Share(std::move(material)));
    renderer->GetObject().SetScale({side, side, side});
    return renderer;
  }
  Pixel Middle() { return At(Width / 2, Height / 2); }
  // Rows count downwards while +z is up on the screen, hence the minus. Over(-15, 0) is column 50
  // in the middle row.
  Pixel Over(float x, float z) { return At(Width / 2 + int(x * 10), Height / 2 - int(z * 10)); }
  // Each call draws anew, so changes made since the last look take effect. Tests also use this as
  // their way to draw: the canvas and the scenery's count of effort then belong to the latest
  // call.
  Pixel At(int x, int y) {
    canvas.Clear({0, 0, 0, 1});
    world.Service<Screen>().Draw(canvas);
    const Image image = canvas.ToImage();
    return image.Pixels()[y * Width + x];
  }

  // The world has to stand before the scenery, which is a reference to one of its services;
  // members are built in this order.
  World world;
  Canvas canvas{Width, Height};
  Ref<Camera> camera = Object::Create("camera")->Add<Camera>();
  Scenery& scenery = world.Service<Scenery>();
  MeshPtr square = Share({.vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}},
                          .uv = {{0, 1}, {0, 0}, {1, 0}, {1, 1}},
                          .owned = {1, 1, 1, 1},
                          .triangles = {0, 1, 2, 0, 2, 3}});
};

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

// Allows 3 steps of rounding per channel and ignores alpha. The unary plus prints the channels as
// numbers instead of characters.
MATCHER_P3(Shows, r, g, b, "") {
  *result_listener << +arg.r << ' ' << +arg.g << ' ' << +arg.b;
  return std::abs(arg.r - r) <= 3 && std::abs(arg.g - g) <= 3 && std::abs(arg.b - b) <= 3;
}

bool IsNear(Vec3 a, Vec3 b) { return (a - b).Length() < 1e-3f; }

TEST_F(SpaceTest, ACameraFindsPlacesOnTheScreenAndBack) {
  camera->GetObject().SetPosition({5, 2, 0});
  camera->GetObject().SetEulerAngles({0, 90, 0});  // looks along +x
  EXPECT_TRUE(IsNear(camera->WorldToScreen({15, 2, 0}), {Width / 2, Height / 2, 10}));
  // A place behind the camera is told by its z, which is the distance ahead: 10 for the place
  // above, not positive here.
  EXPECT_LE(camera->WorldToScreen({0, 2, 0}).z, 0);
  for (const bool orthographic : {false, true}) {
    camera->orthographic = orthographic;
    const Vec3 place{20, 3, -4};
    EXPECT_TRUE(IsNear(camera->ScreenToWorld(camera->WorldToScreen(place)), place));
    const Vec3 screen = camera->WorldToScreen(place);
    const Ray ray = camera->ScreenRay({screen.x, screen.y});
    // The cross product vanishes when the place lies on the line of the ray, however far along it
    // is.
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
  // The box has side 2 and is turned by 45 degrees, so an edge faces the ray, half a diagonal or
  // 1.414 before the centre.
  EXPECT_NEAR(hit->point.z, 10 - std::sqrt(2.0f), 1e-3f);
  near->layer = LayerNamed("UI3D");
  EXPECT_EQ(RayCast(ray, "Default")->object, far);
  // The sphere is met at about 18.06, beyond the reach of 5. The next ray, at height 3, passes
  // over its top at 2.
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
  // The mask keeps the first layer alone, so the red square drops out and the blue one behind it
  // shows.
  camera->layers = 1;
  EXPECT_EQ(At(Width / 2, Height / 2).b, 255);
  camera->SetEnabled(false);
  // With its camera off nothing is drawn, and the black of the cleared canvas remains.
  EXPECT_EQ(At(Width / 2, Height / 2).b, 0);
}

TEST_F(SpaceTest, SurfacesThatCrossHideEachOtherPixelByPixel) {
  AddSquare({0, 0, 5}, Red)->GetObject().SetEulerAngles({0, 30, 0});
  const auto mirrored = AddSquare({0, 0, 5}, Blue);
  // A negative scale reverses the winding of the triangles; the square must still count as seen
  // from its front.
  mirrored->GetObject().SetScale({-1, 1, 1});
  // The squares cross in the middle column, so neither is in front as a whole. Sorting them by
  // object would give one colour on both sides.
  EXPECT_THAT(At(Width / 2 + 10, Height / 2), Shows(255, 0, 0));
  EXPECT_THAT(At(Width / 2 - 10, Height / 2), Shows(0, 0, 255));
}

TEST_F(SpaceTest, ClearSurfacesGoFromTheBackToTheFront) {
  // The squares are added neither in order of depth nor with one shader, so the order has to come
  // from sorting. Blue, green, then red at one half each give 128, 64, 32.
  for (const auto& [z, color] : {std::pair{5.0f, Red}, {9.0f, Blue}, {7.0f, Green}}) {
    Material& material = AddSquare({0, 0, z}, WithAlpha(color, 0.5f))->OwnMaterial();
    material.shader = color == Green ? Shader::Glass : Shader::Unlit;
  }
  EXPECT_THAT(Middle(), Shows(128, 64, 32));
  // Opaque black at 6 hides green and blue but not red at 5, which leaves half of red over black.
  AddSquare({0, 0, 6}, {0, 0, 0, 1});
  EXPECT_THAT(Middle(), Shows(128, 0, 0));
  // The overlay queue is drawn last and over nearer things, though this square is the farthest.
  AddSquare({0, 0, 20}, Green)->OwnMaterial().queue = Material::Overlay;
  EXPECT_THAT(Middle(), Shows(0, 255, 0));
}

TEST_F(SpaceTest, EachShaderShowsItsProperties) {
  camera->background = Blue;
  Material& material = AddSquare({0, 0, 5}, {})->OwnMaterial();
  // The values are set once, before the loop, and have to last through the changes of shader.
  material.SetColor("_TintColor", {0.25f, 0, 0, 0.5f});
  material.SetColor("_Highlight", Green);
  material.SetFloat("_Light", 0.1f);
  // The expected colours include the blue background where a shader lets it through. "Icon" is an
  // example: red 0.25 * 0.5 * 255 = 32, and half of the blue is left, 128.
  const struct {
    const char* name;
    bool hasTint;
    int r, g, b;
  } cases[] = {{"Lit", false, 255, 255, 255},
               {"Torvelid/Building", true, 64, 38, 0},
               {"Torvelid/BuildingOutline", true, 64, 38, 0},
               {"Torvelid/Troop", true, 138, 20, 20},
               {"Torvelid/TroopOutline", true, 138, 20, 20},
               {"Torvelid/TroopCovert", true, 115, 115, 242},
               {"VQ/TroopTransparent", true, 83, 64, 191},
               {"Icon", true, 32, 0, 128},
               {"Additive", false, 255, 255, 255}};
  for (const auto& [name, hasTint, r, g, b] : cases) {
    material.shader = ShaderNamed(name).value();
    EXPECT_EQ(material.HasProperty("_TintColor"), hasTint) << name;
    EXPECT_THAT(Middle(), Shows(r, g, b)) << name;
    // The green highlight must reach past the edge of the square for the outline shaders and for
    // no others.
    const Pixel justOutside = At(Width / 2 + 35, Height / 2);
    EXPECT_EQ(justOutside.g > 50, std::string_view(name).ends_with("Outline")) << name;
  }
  EXPECT_THROW(material.SetColor("_Tint", Red), std::invalid_argument);
}

TEST_F(SpaceTest, AllShadersCompile) {
  Material& material = AddSquare({0, 0, 5}, {})->OwnMaterial();
  // Counts on Sea being the last shader and on values without gaps; one added after Sea would not
  // be tried here.
  for (int i = 0; i <= int(Shader::Sea); ++i) {
    for (const TexturePtr& texture : {TexturePtr(), Texture::Make(Image(2, 2, {255, 255, 255, 255}))}) {
      material.shader = Shader(i);
      material.texture = texture;
      EXPECT_GT(Middle().r, 100) << NameOf(material.shader);
    }
  }
}

TEST_F(SpaceTest, OwnColoursCostNoDrawCallAndWhatIsOutOfViewNothing) {
  std::vector<Ref<MeshRenderer>> all;
  for (int i = 0; i < 100; ++i) all.push_back(AddSquare({i < 60 ? 0.0f : 500.0f, 0, 5.0f + i}, {i / 100.f, 1, 0, 1}));
  // The comma draws a frame first and then reads the count that this frame left behind.
  const auto seen = [&] { return Middle(), scenery.LastEffort().renderers; };
  EXPECT_EQ(seen(), 60u);
  EXPECT_EQ(scenery.LastEffort().drawCalls, 1u);

  // Whatever happens to the others, a move is noticed, also that of a parent.
  all[0]->GetObject().Destroy();
  all[1]->SetEnabled(false);
  EXPECT_EQ(seen(), 58u);
  world.Step(0.1f);
  const auto parent = Object::Create("parent");
  all[99]->GetObject().SetParent(parent);
  const auto second = all[99]->GetObject().Add<MeshRenderer>();
  second->SetMesh(square);
  second->SetColor(Red);
  // The object at x = 500 now has two renderers, but both are still out of view.
  EXPECT_EQ(seen(), 58u);
  parent->SetPosition({-500, 0, 0});
  all[98]->GetObject().SetPosition({0, 0, 50});
  // Moving the parent brings both renderers of the last square into view, and the other move
  // brings one: 58 + 2 + 1.
  EXPECT_EQ(seen(), 61u);
}

TEST_F(SpaceTest, AMeshWhoseListsDoNotFitIsLeftOut) {
  Mesh broken = *square;
  // Four vertices allow the indices 0 to 3, so 4 points past the end. The mesh must vanish as a
  // whole and not be read out of bounds.
  broken.triangles.back() = 4;
  AddSquare({0, 0, 5}, Red)->SetMesh(Share(broken));
  EXPECT_THAT(Middle(), Shows(0, 0, 0));
}

TEST_F(SpaceTest, FogThickensWithTheDistance) {
  AddSquare({0, 0, 15}, Red);
  // Fog runs from 10 to 20, so at 15 half of the red has turned to blue.
  scenery.fog = {true, Blue, 10, 20};
  EXPECT_THAT(Middle(), Shows(128, 0, 128));
  scenery.fog.isOn = false;
  EXPECT_THAT(Middle(), Shows(255, 0, 0));
}

TEST_F(SpaceTest, LevelsOfDetailGoBySizeOrAreForced) {
  Mesh fine = *square, coarse = *square;
  // The coarse mesh is coloured so that the picture tells which one was drawn. Between the
  // distances 20 and 30 the size on the screen falls below the limit.
  coarse.colors.assign(4, Blue);
  fine.coarser = Share(coarse);
  fine.coarserBelow = 0.1f;
  const auto thing = AddSquare({0, 0, 20}, {});
  thing->SetMesh(Share(fine));
  EXPECT_THAT(Middle(), Shows(255, 255, 255));
  thing->GetObject().SetPosition({0, 0, 30});
  EXPECT_THAT(Middle(), Shows(0, 0, 255));

  const auto group = Object::Create("group")->Add<LodGroup>();
  group->levels = {&AddSquare({0, 0, 5}, Red)->GetObject(), &AddSquare({0, 0, 6}, Green)->GetObject()};
  // 2 brings out the second of the two levels although the first is nearer, and -1 returns to the
  // choice by size.
  group->ForceLevel(2);
  EXPECT_THAT(Middle(), Shows(0, 255, 0));
  group->ForceLevel(-1);
  EXPECT_THAT(Middle(), Shows(255, 0, 0));
}

TEST_F(SpaceTest, ShadowsFallAwayFromTheSun) {
  LookDownOnGround();
  const auto plane = AddFlat({-25, 30, 0}, 2, {.color = Red});  // itself out of view
  plane->SetShadow(Shadow::Flying);
  // From x = -25 and height 30 the shadow lands around x = 5, between 4 and 6.
  EXPECT_LT(Over(5, 0).g, 200);
  EXPECT_EQ(Over(2, 0).g, 255);

  Mesh roof;
  roof.Append(*Mesh::Square(), {0, 1, 0});
  const auto house = AddFlat({-5, 0, 0}, 2, {.color = Red});
  house->SetMesh(Share(roof));
  house->SetShadow(Shadow::Standing);
  // The roof is at height 2 and covers -6 to -4, so its shadow covers -4 to -2. Turning the house
  // must not turn the shadow with it, nor darken the roof itself.
  for (const float yaw : {0, 10, 90, 180, 270}) {
    house->GetObject().SetEulerAngles({0, yaw, 0});
    EXPECT_LT(Over(-3.3f, 0).g, 200) << yaw;
    EXPECT_EQ(Over(-6.7f, 0).g, 255) << yaw;
    EXPECT_THAT(Over(-4.5f, 0), Shows(255, 0, 0)) << yaw;
  }
}

TEST_F(SpaceTest, OnFlatGroundNoHillHidesATroop) {
  LookDownOnGround().queue = Material::Solid;
  AddFlat({0, 1, 0}, 2, {.color = Red});
  // The green square lies 19 units above the red one and hides it until flatGround is changed.
  AddFlat({0, 20, 0}, 8, {.shader = Shader::Ground, .color = Green});
  EXPECT_EQ(Middle().r, 0);
  scenery.flatGround = -1;
  EXPECT_THAT(Middle(), Shows(255, 0, 0));
}

TEST_F(SpaceTest, TheSeaIsClearAtTheCoastAndMoves) {
  LookDownOnGround().color = Red;
  Image depths(40, 1);
  // The picture has one pixel to the unit: depth is 0 up to x = -10, then rises by 17 a unit to
  // 255 at x = 5.
  for (int x = 0; x < 40; ++x) depths.At(x, 0) = {uint8_t(std::clamp(x - 10, 0, 15) * 17), 0, 0, 255};
  AddFlat({}, 40, {.shader = Shader::Sea, .color = {0, 0, 0.5f}, .texture = Texture::Make(depths), .detailSize = 10});
  EXPECT_THAT(Over(-15, 0), Shows(255, 0, 0));
  EXPECT_GT(Over(15, 0).b, Over(15, 0).r + 60);
  // Reads the canvas without drawing, so this is the picture of the last look. Middle() below
  // draws the one after the step.
  const Image before = canvas.ToImage();
  world.Step(0.3f);
  Middle();
  EXPECT_NE(canvas.ToImage(), before);
}

TEST_F(SpaceTest, AnArrowGrowsStaysAndFades) {
  LookDownOnGround();
  Material& arrow =
      *AddFlat({}, 20, {.shader = Shader::Arrow, .color = Red, .playTime = 1, .stayTime = 2})->SharedMaterial();
  // The arrow grows for 1 second and stays for 2. At 0.5 it covers its tail but not its head, at 2
  // both, and at 4 it has gone.
  for (const auto& [time, tail, head] : {std::tuple{0.5f, 0, 255}, {2.0f, 0, 0}, {4.0f, 255, 255}}) {
    arrow.SetFloat("_CurrTime", time);
    EXPECT_EQ(Over(-8, 0).g, tail) << time;
    EXPECT_EQ(Over(8, 0).g, head) << time;
  }
}

TEST_F(SpaceTest, APictureFlowsAndIsEditedAndUploadedAgain) {
  Material& ground = LookDownOnGround();
  Image halves(64, 1, {255, 0, 0, 255});
  for (int x = 32; x < 64; ++x) halves.At(x, 0) = {0, 0, 255, 255};
  ground.texture = Texture::Make(halves);
  ground.textureFlow = {2, 0};
  EXPECT_THAT(Over(-10, 0), Shows(255, 0, 0));
  // Two pictures a second for a quarter of a second shift the ground by half a picture, from the
  // red half to the blue.
  world.Step(0.25f);
  EXPECT_THAT(Over(-10, 0), Shows(0, 0, 255));
  // The new picture differs in size too, and the material keeps the same texture object.
  ground.texture->Update(Image(8, 8, {0, 255, 0, 255}));
  EXPECT_THAT(Over(-10, 0), Shows(0, 255, 0));
}

TEST_F(SpaceTest, ARibbonFollowsItsCurveForOneFrame) {
  LookDownOnGround();
  const std::vector<Vec3> nodes = {{-8, 0, 0}, {0, 0, 8}, {8, 0, 0}, {0, 0, -8}};
  // Guided ends treat the first and last node as guides alone: the curve runs from the second node
  // to the third. Three nodes are too few and give no points.
  const auto guided = CurveThrough(nodes, CurveEnds::Guided, 5);
  EXPECT_EQ(guided.front(), nodes[1]);
  EXPECT_EQ(guided.back(), nodes[2]);
  EXPECT_THAT(CurveThrough(std::span(nodes).first(3), CurveEnds::Guided, 5), testing::IsEmpty());

  scenery.DrawOnce(Share(Ribbon(CurveThrough(nodes, CurveEnds::Closed, 24), {.width = 1})),
                   Share(Material{.shader = Shader::Decal, .color = Red}));
  for (const Vec2 on : {Vec2{-8, 0}, {0, -8}, {5, 5}, {-5, -5}}) EXPECT_THAT(Over(on.x, on.y), Shows(255, 0, 0));
  EXPECT_EQ(Over(4, 4).g, 255);  // where a straight line would go
  world.Step(0.1f);
  // The ribbon outlasts the repeated looks above, because its frame ends with the step and not
  // with a drawing.
  EXPECT_EQ(Over(5, 5).g, 255);
}

TEST_F(SpaceTest, ATrailFollowsItsObjectAndDiesAway) {
  LookDownOnGround();
  const auto trail = Object::Create("shell")->Add<TrailRenderer>();
  trail->startColor = trail->endColor = Red;
  trail->lifetime = 0.55f;
  for (int x = 0; x <= 10; ++x) {
    trail->GetObject().SetPosition({float(x), 1, 0});
    world.Step(0.1f);
  }
  EXPECT_EQ(Over(9, 0).g, 0);
  // The point at x = 5 is 0.5 seconds old and still within 0.55, while the one at x = 4 is 0.6 old
  // and gone.
  EXPECT_EQ(Over(5, 0).g, 0);
  EXPECT_EQ(Over(4, 0).g, 255);
  trail->isEmitting = false;
  for (int i = 0; i < 6; ++i) world.Step(0.1f);
  EXPECT_THAT(trail->points, testing::IsEmpty());
}

TEST_F(SpaceTest, ABlastBurstsOnceAndEndsByItself) {
  const auto blast = Object::Create("blast")->Add<ParticleSystem>();
  blast->rate = 0;
  blast->burst = 7;
  blast->duration = 0.15f;
  for (int i = 0; i < 2; ++i) {
    for (int frame = 0; frame < 3; ++frame) world.Step(0.1f);
    // 0.3 seconds are twice the duration, yet there are just the 7 of one burst. The second round
    // shows that Play starts it afresh.
    EXPECT_EQ(blast->Particles().size(), 7u);
    for (int frame = 0; frame < 10; ++frame) world.Step(0.1f);
    EXPECT_FALSE(blast->IsAlive());
    blast->Play();
  }
}

TEST_F(SpaceTest, ParticlesFlyOffFadeAndEnd) {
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
  // At 4 units a second the particle is 2 up after half a second; with size 2 it ends 1 above the
  // middle.
  EXPECT_EQ(middle(), 0);
  EXPECT_NEAR(smoke->Particles().at(0).place.y, 2, 1e-4f);
  EXPECT_NEAR(smoke->Particles().at(0).color.a, 0.5f, 1e-4f);
  smoke->isEmitting = false;
  // Being alive outlasts emitting: the system lives until its last particle, at 1.1 seconds, has
  // ended.
  EXPECT_TRUE(smoke->IsAlive());
  smoke->Advance(0.6f);
  EXPECT_FALSE(smoke->IsAlive());

  smoke->Emit(1);
  smoke->GetObject().SetActive(false);
  smoke->GetObject().SetActive(true);
  EXPECT_TRUE(smoke->Particles().empty()) << "it may be at another place now";
}

TEST_F(SpaceTest, CutsWhatReachesBehindTheCamera) {
  auto ground = AddSquare({0, -1, 0}, {0, 1, 0, 1});
  ground->GetObject().SetEulerAngles({90, 0, 0});
  ground->GetObject().SetScale({100, 100, 1});
  // The square reaches from 100 behind the camera to 100 ahead. Its triangles have to be cut,
  // since dropping those with a corner behind would leave a hole here.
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
  // The line touches the lower edge of the square at distance 5 and runs on behind it, but still
  // has to show.
  EXPECT_EQ(At(Width / 2, Height / 2 + 20).g, 255);
  EXPECT_EQ(At(Width / 2, Height - 1).g, 255);
  EXPECT_EQ(At(Width / 2, Height / 2 - 5).g, 0);
}

TEST_F(SpaceTest, AMaterialIsSharedUntilOneWantsItsOwn) {
  auto first = AddSquare({0, 0, 5}, {1, 0, 0, 1});
  auto second = Object::Copy(&first->GetObject())->Get<MeshRenderer>();
  EXPECT_EQ(second->SharedMaterial(), first->SharedMaterial());
  // The copy starts with the same material, so giving it a colour must not reach the first.
  second->SetColor({0, 1, 0, 1});
  EXPECT_EQ(first->GetColor(), (Color{1, 0, 0, 1}));
}

}  // namespace
}  // namespace engine
