// The actors as the practice server tells them.
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/chips/ChipManager.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/testers.hpp"
#include "tests/battlefield/units.hpp"

namespace kx {
namespace {

// Plays against the practice server instead of pushing messages by hand. The helpers act on one
// side and wait until the other has followed, so a test can use the result at once.
struct ActorJourneysTest : UnitsTest {
  std::vector<MapObjId> Stage(const server::Staging& staging) {
    std::vector<MapObjId> ids;
    OnServer([&](server::Commander& player) {
      for (const server::Unit* unit : server::Stage(player, staging)) ids.push_back(unit->Id());
    });
    // The units exist on the server first. The client gets to know them by message, so the ids are
    // of use only once Find has an actor for each.
    Wait([&] { return std::ranges::all_of(ids, [](const MapObjId& id) { return Find(id) != nullptr; }); });
    return ids;
  }
  /// From the nearest layer, until the server knows of it.
  void Show(Vec3 place) {
    LookAt(place, 0);
    Wait([&] {
      bool isThere = false;
      OnServer([&](server::Commander& player) { isThere = player.view.target.x == place.x; });
      return isThere;
    });
  }
  void WheelTo(int32_t layer) {
    while (Eye().LayerIndex() != layer) {
      // The layer is noted before each step and the wheel is turned until it differs, so the loop
      // goes on by what the camera did and not by a number of turns. Turning by -1 leads to higher
      // layers, by 1 to lower ones.
      const int32_t before = Eye().LayerIndex();
      ASSERT_TRUE(Wait([&] {
        Wheel({640, 360}, layer > before ? -1 : 1);
        return Eye().LayerIndex() != before;
      }));
    }
    // The wheel can leave the camera anywhere within the layer. Once it has come to rest, LookAt
    // sets it over the same ground at the middle distance of that layer.
    Pass(1.5f);
    LookAt(Vec3(Eye().TargetLogicPos()), layer);
    Scout();
    Scout();
  }
};

TEST_F(ActorJourneysTest, TheWheelLeadsFromModelsToPiledChipsAndBack) {
  Show(Capital() + Vec3{0, 0, -70});
  std::vector<MapObjId> troops = Stage({.kind = Kind::SHERMAN, .troops = 4, .offset = {-70, -30}});
  for (const MapObjId& id :
       Stage({.kind = Kind::RIFLEMEN, .troops = 5, .side = server::Side::Friend, .offset = {70, -30}}))
    troops.push_back(id);

  for (const int32_t layer : {0, 1, 2, 3, 0}) {
    WheelTo(layer);
    Picture("zoom_" + std::to_string(layer));
    std::set<int32_t> piles;
    for (const MapObjId& id : troops) {
      const Chip* chip = ChipManager::Instance()->Chips().Find(id);
      // Layers 0 and 1 show models and no chips, layers 2 and 3 chips and no models; a troop never
      // has both.
      EXPECT_EQ(Find(id)->IsVisible(), layer < 2) << layer;
      EXPECT_EQ(chip != nullptr, layer >= 2) << layer;
      if (chip) piles.insert(chip->PileId());
    }
    // Fewer piles than the nine troops means that some chips share one. Without chips the set is
    // empty and this holds by itself.
    EXPECT_LT(piles.size(), troops.size());
  }
}

TEST_F(ActorJourneysTest, AnEnemyIsSeenWhenAScoutComesNear) {
  Show(Capital() + Vec3{0, 0, -480});
  const MapObjId enemy = Stage({.kind = Kind::SHERMAN, .side = server::Side::Rival}).at(0);
  Scout();
  EXPECT_FALSE(Find(enemy)->Exposed());
  // The offset counts from the enemy's place, so the riflemen stand 90 away from it.
  Stage({.kind = Kind::RIFLEMEN, .middle = Find(enemy)->ServerPosLogic(), .offset = {-90, 0}});
  EXPECT_TRUE(Wait([&] { return static_cast<bool>(Find(enemy)->CurrentPresenter()); }));
  Pass(1);
  Picture("scouted");
}

TEST_F(ActorJourneysTest, ABeatenVillageLiesInRuinsUnderItsCaptureFlag) {
  LookAt(Capital(), 3);
  Ref<Actor> village;
  // The villages come in by message after the camera has moved, so the search is repeated until
  // one that belongs to no player is there.
  ASSERT_TRUE(Wait([&] {
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      if (actor->WeaponType() == Kind::VILLAGE && id.isNpc()) village = actor;
    }
    return static_cast<bool>(village);
  }));
  Show(village->TransformPosLogic());
  // The order is given on the server; the flag on the client's actor shows that the news has come
  // through.
  OnServer([](server::Commander& player) { server::Obey(player, "ruin"); });
  EXPECT_TRUE(Wait([&] { return static_cast<bool>(ShownPart(village, "zhanling")); }));
  Pass(2);
  Picture("beaten");
}

}  // namespace
}  // namespace kx
