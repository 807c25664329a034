/*
 * Checks the arrows drawn on the battlefield: the mesh of a ribbon, the path and queue arrows of
 * the selected troop, and the marker and straight arrows of an order. For the troop's arrows a
 * test sets its record and queue, selects it, lets frames pass and reads the points back from the
 * scene. Points are compared relative to the test's origin, and a hidden arrow counts as one
 * without points.
 */
#include "battlefield/arrows/ArrowCreator.hpp"
#include "battlefield/arrows/DirectArrow.hpp"
#include "battlefield/arrows/DynamicLeader.hpp"
#include "battlefield/command/Selector.hpp"
#include "tests/battlefield/units.hpp"

namespace kx {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct ArrowsTest : UnitsTest {
  /// The points of an arrow of the scene, from `origin`; none while it is hidden.
  std::vector<Vec2> WayOf(std::string_view name) {
    Frame(11);
    const auto leader = World::Current().FindShown(name)->Get<DynamicLeader>();
    std::vector<Vec2> way;
    if (!leader->Renderer().IsEnabled()) return way;
    for (const Vec3& point : leader->_path) way.push_back({point.x - origin.x, point.z - origin.z});
    return way;
  }
  void March(const Ref<Actor>& troop, const List<Vector2D>& way) {
    Change(troop, [&](EnterAttr& attr) {
      // With the moving bit set but a speed of 0 the troop has a way to show and yet stays put, so
      // the first point can be compared exactly.
      attr.objAttr.speed = 0;
      attr.objAttr.curState.value = 1 << MapObjState::MOVE;
      attr.destList = way;
    });
    Selector::Instance()->SetSingleSelection(PickInfo::Of(*troop));
  }
};

TEST_F(ArrowsTest, ARibbonEndsInAHeadOfOneLength) {
  const auto leader = Object::Create("ribbon")->Add<DynamicLeader>();
  const auto sectionsFor = [&](float length) {
    leader->_path = {{}, {0, 0, length}};
    leader->RebuildMesh();
    const Mesh& mesh = *leader->Renderer().GetMesh();
    std::vector<Vec2> sections;  // how far, and where in the texture
    // The vertices come in pairs, one on each side of the way and 10 apart; each pair is one
    // section.
    for (size_t i = 0; i < mesh.vertices.size(); i += 2) {
      EXPECT_EQ(std::fabs(mesh.vertices[i].x - mesh.vertices[i + 1].x), 10);
      sections.push_back({mesh.vertices[i].z, mesh.uv[i].x});
    }
    return sections;
  };
  // The head takes the right half of the texture, from 0.5 to 1, and is 10 long, so a way of 40
  // has a shaft up to 30. A way of 14 is all head, and one of 4 is drawn out to 10.
  EXPECT_THAT(sectionsFor(4), ElementsAre(Vec2{0, 0.5f}, Vec2{10, 1}));
  EXPECT_THAT(sectionsFor(14), ElementsAre(Vec2{0, 0.5f}, Vec2{14, 1}));
  EXPECT_THAT(sectionsFor(40), ElementsAre(Vec2{0, 0}, Vec2{30, 0.5f}, Vec2{40, 1}));
  leader->Clear();
  EXPECT_FALSE(leader->Renderer().GetMesh());
}

TEST_F(ArrowsTest, ShowTheWayAndTheQueueOfTheSelectedTroop) {
  const auto tank = Enter(Record(me, Kind::SHERMAN, {-100, 0}));
  March(tank, {At({-40, 40}), At({20, 0})});
  // This order ends where the march does, so the path arrow covers it and no queue arrow appears.
  // The next order is drawn from its end, (20, 0).
  List<ExecuteListBean> queue = {ExecuteListBean{.despos = At({20, 0}), .pathList = {At({-40, 40}), At({20, 0})}}};
  ActorManager::Instance()->ExeQueueData().Set(tank->Id(), queue);
  EXPECT_THAT(WayOf("Path Arrow"), ElementsAre(Vec2{-100, 0}, Vec2{-40, 40}, Vec2{20, 0}));
  EXPECT_THAT(WayOf("Queue Arrow"), IsEmpty());

  queue.Add({.pathList = {At({70, -40}), At({130, 20})}});
  EXPECT_THAT(WayOf("Queue Arrow"), ElementsAre(Vec2{20, 0}, Vec2{70, -40}, Vec2{130, 20}));
  Picture("arrows_near");
  Zoom(3);
  EXPECT_EQ(WayOf("Path Arrow").size(), 3u);
  EXPECT_EQ(World::Current().FindShown("Queue Arrow")->Get<DynamicLeader>()->_width, 55);
  Picture("arrows_far");

  Zoom(0);
  // The tank stands at -100, so only 9 are left to go.
  March(tank, {At({-91, 0})});
  EXPECT_THAT(WayOf("Path Arrow"), IsEmpty()) << "it is almost there";
  // A friend's troop can be selected, but its way is not shown.
  March(Enter(Record(FRIEND, Kind::SHERMAN, {})), {At({100, 0})});
  EXPECT_THAT(WayOf("Path Arrow"), IsEmpty());
  EXPECT_THAT(WayOf("Queue Arrow"), IsEmpty());

  // No actor has entered under this id. The queue arrow then takes its start from the first point
  // of the queue.
  const MapObjId outOfView{me, 7};
  ActorManager::Instance()->ExeQueueData().Set(outOfView, {ExecuteListBean{.pathList = {At({0, 0}), At({50, 0})}}});
  Selector::Instance()->SetSingleSelection({._id = outOfView});
  EXPECT_THAT(WayOf("Queue Arrow"), ElementsAre(Vec2{0, 0}, Vec2{50, 0}));
}

TEST_F(ArrowsTest, TheMarkerFlashesInNearLayersAndStraightArrowsGoByThemselves) {
  using enum ArrowCreator::ArrowType;
  Zoom(1);
  const auto creator = ArrowCreator::Instance();
  creator->PlayArrow({}, origin + Vec3{30, 50, 0}, Red);
  creator->BuildArrow(origin + Vec3{-200, 1, -60}, origin + Vec3{100, 1, -100}, Blue);
  creator->BuildArrow(origin + Vec3{-200, 1, 60}, origin + Vec3{100, 1, 100}, Red);
  Pass(0.6f);
  const auto marker = creator->GetObject().Below<MeshRenderer>();
  // The marker lies at height 1, whatever height the order was given at.
  EXPECT_EQ(marker->GetObject().WorldPosition(), origin + (Vec3{30, 1, 0}));
  // Red uses the second half of the texture.
  EXPECT_EQ(marker->SharedMaterial()->textureOffset.x, 0.5f);
  EXPECT_FLOAT_EQ(marker->GetObject().Scale().x, 1);
  Pass(0.6f);
  // The flash is over after 1.2, and the marker is hidden by a scale of 0.
  EXPECT_EQ(marker->GetObject().Scale().x, 0);
  creator->PlayArrow({}, origin, Blue);
  Pass(0.3f);
  Picture("arrows_orders");
  // After 1.5 in all both straight arrows are still there; 4 later they have removed themselves.
  EXPECT_EQ(World::Current().All<DirectArrow>().size(), 2u);
  Pass(4);
  EXPECT_FALSE(World::Current().First<DirectArrow>());

  // From layer 2 on an order leaves the marker hidden.
  Zoom(2);
  creator->PlayArrow({}, origin, Blue);
  EXPECT_EQ(marker->GetObject().Scale().x, 0);
}

}  // namespace
}  // namespace kx
