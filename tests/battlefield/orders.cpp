/*
 * Sets up a battle on open ground and lets a test command troops by taps, as a player would. Begin
 * clears the stage and searches for an origin; Stage puts units on the server and waits until the
 * client has them as actors; the tapping methods turn places or actors into pixels. Begin has to
 * come first, since the places a test gives count from the origin it finds.
 */
#include "tests/battlefield/orders.hpp"

#include "battlefield/actors/bearing.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/data/TerrainType.hpp"

namespace kx {
namespace {

// Each tap lets this time go by, so that the next one is not taken for the second half of a double
// tap.
constexpr float DOUBLE_TAP_TIME = 0.35f;

// Samples a rectangle of 200 by 120 units every 10 units, then asks for room around it: 170 units
// from the player's own buildings, 330 from others. Only buildings that the client already has as
// actors can be seen here.
bool IsOpenAround(const Vec3& middle) {
  for (float x = -100; x <= 100; x += 10) {
    for (float z = -60; z <= 60; z += 10) {
      const int32_t ground = TerrainDatabase::getPassabilityType(middle + Vec3{x, 0, z});
      if (ground != path::TerrainType::OPEN && ground != path::TerrainType::ROAD) return false;
    }
  }
  return std::ranges::none_of(ActorManager::Instance()->Actors(), [&](const auto& entry) {
    const Actor& actor = *entry.second;
    return actor.IsBuilding() && (actor.TransformPosLogic() - middle).Length() < (actor.IsMy() ? 170 : 330);
  });
}

}  // namespace

void OrdersTest::Begin() {
  ASSERT_TRUE(EnterBattle());
  OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
  LookAt(Capital(), 2);
  // The rings grow outwards from 200 and each is tried in 32 directions, so the first hit lies on
  // the nearest ring with room. Each try overwrites origin, which is why the search can simply
  // return.
  for (float radius = 200; radius < 900; radius += 40) {
    for (float angle = 0; angle < 2 * Pi; angle += 0.2f) {
      origin = Capital() + Vec3{std::cos(angle), 0, std::sin(angle)} * radius;
      if (IsOpenAround(origin)) return LookAt(origin, 0);
    }
  }
  FAIL() << "no open country near the capital";
}

std::vector<Ref<Actor>> OrdersTest::Stage(server::Staging staging) {
  if (!staging.middle) staging.middle = Vector2D{origin.x, origin.z};
  std::vector<MapObjId> ids;
  OnServer([&](server::Commander& player) {
    for (const server::Unit* unit : server::Stage(player, staging)) ids.push_back(unit->Id());
  });
  std::vector<Ref<Actor>> actors;
  // The list is built anew on each poll, as actors may arrive one by one. It keeps the order of
  // the server's units, so a test can tell them apart by their index.
  Wait([&] {
    actors.clear();
    for (const MapObjId& id : ids) actors.push_back(ActorManager::Instance()->TryGetActor(id));
    return std::ranges::all_of(actors,
                               [](auto& actor) { return actor && actor->scoutInitialized && actor->Exposed(); });
  });
  Frame(2);
  return actors;
}

float OrdersTest::Distance(const Ref<Actor>& actor, Vec2 place) const {
  return Flat(actor->TransformPosLogic() - At(place)).Length();
}

void OrdersTest::TapAt(Vec2 place) {
  Tap(PixelsOf(At(place)));
  Pass(DOUBLE_TAP_TIME);
}

void OrdersTest::TapOn(const Ref<Actor>& actor) {
  Tap(PixelsOf(actor->TransformPosLogic()));
  Pass(DOUBLE_TAP_TIME);
}

void OrdersTest::Select(const Ref<Actor>& actor) {
  TapOn(actor);
  EXPECT_EQ(SelectedIds(), std::vector{actor->Id()});
}

void OrdersTest::Select(const std::vector<Ref<Actor>>& actors) {
  Picks picks;
  for (const auto& actor : actors) picks.push_back(PickInfo::Of(*actor));
  Selector::Instance()->SetMultiSelections(std::move(picks));
}

Ref<Object> OrdersTest::Bar() {
  return World::Current().FindShown("UI Root (2D)/UI Camera/AnchorBottom/panelCommands(Clone)");
}

void OrdersTest::TapCommand(const std::string& name, Caller caller) {
  if (!Wait([&] { return std::ranges::count(Offered(), name) > 0; }, caller)) return;
  const auto names = Offered();
  // Offered walks the same buttons in the same order, so the place of a name is also the place of
  // its button. Of equal names the first is taken.
  const auto index = static_cast<size_t>(std::ranges::find(names, name) - names.begin());
  Tap(&Bar()->Find("panelBtns/panelBtn/grid btn")->AllBelow<Button>()[index]->GetObject(), caller);
}

std::vector<std::string> OrdersTest::Offered() {
  std::vector<std::string> names;
  if (!Bar()) return names;
  for (const auto& button : Bar()->Find("panelBtns/panelBtn/grid btn")->AllBelow<Button>()) {
    names.push_back(button->GetObject().Find("lbl_name")->Get<Label>()->Text());
  }
  return names;
}

std::vector<MapObjId> OrdersTest::SelectedIds() {
  std::vector<MapObjId> ids;
  for (const PickInfo& pick : Selector::Instance()->Selections()) {
    // Picks without an id are left out, so the list can be shorter than the selection.
    if (pick._id) ids.push_back(*pick._id);
  }
  return ids;
}

}  // namespace kx
