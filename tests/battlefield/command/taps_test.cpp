/*
 * Taps a troop and a centre building of either side from camera layers 0 to 3 and expects each tap
 * to select exactly the actor it was aimed at. The targets are kept as ids and places because the
 * camera moves between them; MarkOf then turns the actor found at that moment into the pixel to
 * tap, which depends on the layer.
 */
#include "app/testers/CheatConfig.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/chips/ChipManager.hpp"
#include "battlefield/presenters/BasePresenter.hpp"
#include "tests/battlefield/orders.hpp"

namespace kx {
namespace {

struct TapsTest : OrdersTest {
  static Ref<Actor> NearestCentre(const Vec3& place, bool isMine) {
    Ref<Actor> nearest;
    const auto distance = [&](const Ref<Actor>& centre) { return (centre->TransformPosLogic() - place).Length(); };
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      // With isMine false the nearest centre of anybody else will do, whoever that is.
      if (!actor->IsCenterBuilding() || actor->IsMy() != isMine) continue;
      if (!nearest || distance(actor) < distance(nearest)) nearest = actor;
    }
    return nearest;
  }
  /// Where the player sees it from this height: a badge or a chip from afar, or the model.
  static Vec2 MarkOf(const Ref<Actor>& actor) {
    if (actor->IsTroop() && IsFarLayer())
      return PixelsOf(ChipManager::Instance()->Chips().At(actor->Id()).GetObject()->WorldPosition());
    if (IsFarLayer()) return PixelsOf(actor->CurrentPresenter()->GetObject().FindDeep("icon")->WorldPosition());
    return PixelsOf(actor->TransformPosLogic());
  }
};

TEST_F(TapsTest, FromEveryHeightATapTakesWhatTheFingerIsOn) {
  CheatConfig::Instance().BOpenAllView = true;
  struct Case {
    const char* name;
    Vec3 place;
    MapObjId id;
  };
  const auto caseOf = [](const char* name, const Ref<Actor>& actor) {
    return Case{name, actor->TransformPosLogic(), actor->Id()};
  };
  LookAt(origin, 2);
  const Case cases[] = {
      caseOf("an own troop", Stage({.kind = Kind::SHERMAN}).front()),
      caseOf("an enemy's troop",
             Stage({.kind = Kind::SHERMAN, .side = server::Side::Enemy, .offset = {150, 0}}).front()),
      caseOf("an own city", NearestCentre(origin, true)),
      caseOf("an enemy's port", NearestCentre(origin, false)),
  };
  for (int32_t layer = 0; layer < 4; ++layer) {
    for (const Case& each : cases) {
      LookAt(each.place, layer);
      Ref<Actor> actor;
      // The wait leaves in this variable the actor that MarkOf reads next, so it has to end on one
      // that is loaded and exposed.
      ASSERT_TRUE(Wait([&] { return (actor = ActorManager::Instance()->TryGetActor(each.id)) && actor->Exposed(); }));
      Pass(1);
      Tap(MarkOf(actor));
      Pass(0.4f);
      EXPECT_THAT(SelectedIds(), testing::ElementsAre(each.id)) << each.name << " from layer " << layer;
      // The pointer difference is the row in the table: the enemy's troop from layer 2 becomes
      // taps_21.
      Picture("taps_" + std::to_string(layer) + std::to_string(&each - cases));
    }
  }
}

}  // namespace
}  // namespace kx
