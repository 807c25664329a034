// What cards and studies open up in a battle.

#include "battlefield/hud/PanelCharacterHead.hpp"
#include "resources/Localization.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/costs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/world.hpp"
#include "tests/battlefield/orders.hpp"
#include "troops/queue/PanelQueueItem.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using server::Commander;

// Starts no battle in SetUp, so that a test can choose screen size and language before it enters
// one itself.
struct UnlockedTest : OrdersTest {
  void SetUp() override {}

  // Gives an empty Ref while no popup is open, so it can be polled until a window appears.
  static Ref<Object> InTop(std::string_view name) {
    return UIManager::TopPopup() ? UIManager::TopPopup()->FindDeep(name) : Ref<Object>();
  }
  // Looks the object up again after the wait, as the window may have been rebuilt. If it doesn't
  // appear in time, nothing is tapped.
  void TapInTop(const std::string& name, Caller caller = Caller::current()) {
    if (Wait([&] { return bool(InTop(name)); }, caller)) Tap(InTop(name), caller);
  }
  void TapText(const char* key, Caller caller = Caller::current()) { Tap(Localization::Get(key), caller); }
  /// One of the player's own that is in sight.
  static Ref<Actor> Own(const std::function<bool(const Actor&)>& isMeant) {
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      if (actor->IsMy() && actor->Exposed() && isMeant(*actor)) return actor;
    }
    return {};
  }
};

TEST_F(UnlockedTest, AWeaponIsMadeInItsFreePeriod) {
  ASSERT_TRUE(EnterBattle());
  OnServer([](Commander& me) {
    for (server::Unit* unit : me.battle.UnitsOf(me.id)) {
      if (unit->kind.id == Kind::ARSENAL) unit->seen.level = 3;
    }
  });
  LookAt(Capital(), 0);
  const auto isArsenal = [](const Actor& actor) { return actor.WeaponType() == Kind::ARSENAL; };
  // The arsenal can be selected only when its actor has arrived and is in sight of the moved
  // camera.
  ASSERT_TRUE(Wait([&] { return bool(Own(isArsenal)); }));
  Select({Own(isArsenal)});
  TapCommand(Localization::Get("COMMAND_MANUFACTURE"));
  WaitFor(Localization::Get("MANUFACTURE_QUEUE_EMPTY"));
  TapInTop("5403");
  TapText("MANUFACTURE_UNLOCK");  // every weapon of its class has to be, once a battle
  // The card shows 2000 until the unlock has gone through. Tapping it earlier would lead to the
  // unlock again and not to production.
  Wait([] { return InTop("5403") && std::ranges::count(ShownTexts(InTop("5403")), "2000") == 0; });
  TapInTop("5403");
  Picture("arsenal_free");
  TapText("PanelWeaponCountBox_Produce");
  EXPECT_TRUE(Wait([] { return UIManager::TopPopup()->AllBelow<PanelQueueItem>().size() == 1; }));
}

TEST_F(UnlockedTest, AStudyLeadsToAMine) {
  width = 1024, height = 768, language = "tc";
  ASSERT_TRUE(EnterBattle());
  MapObjId centreId;
  Vec3 centre, plot;
  OnServer([&](Commander& me) {
    server::Unit* found = nullptr;
    // Looks for a centre that nobody owns and that can have a rare mine. The search doesn't stop
    // at a hit, so the last one counts.
    me.battle.ForEachUnit([&](server::Unit& unit) {
      if (!unit.IsCentre() || unit.Owner()) return;
      const auto offers = server::ListBuildable(unit);
      if (std::ranges::any_of(offers, [](auto& offer) { return offer.type == Kind::RARE_MINE; })) found = &unit;
    });
    ASSERT_TRUE(found);
    // Handing the centre over spares the test a conquest; what matters is that the player may
    // build there.
    server::HandOver(*found, me.id);
    const Vector2D place = me.battle.ground.FindSite(found->territory)->plots.back();
    centreId = found->Id();
    // The server's map is flat: its y becomes the client's z, and the height is 0.
    centre = {found->Place().x, 0, found->Place().y};
    plot = {place.x, 0, place.y};
  });

  Tap(PanelCharacterHead::Instance()->GetObject().FindDeep("2btProjects"));
  Wait([] { return InTop("overview") && InTop("overview")->IsActive(); });
  Picture("research_idle_tc");
  Tap(&InTop("tgItem")->Parent()->AllBelow<Toggle>().back()->GetObject());
  TapInTop("431.4");
  TapText("TechInfoview_StartStudy");
  WaitFor(Localization::Get("TechInfoview_StopStudying"));
  TapInTop("btBack");
  Wait([] { return bool(InTop("431.1")); });
  Picture("research_tree_tc");
  // Moves the server's clock on by 121 seconds, so that the study ends without a real wait.
  OnServer([](Commander& me) { me.battle.world.Skip(121'000); });
  TapInTop("431.1");
  WaitFor(Localization::Get("RESEARCH_KNOWN"));
  Picture("research_second_tc");
  TapInTop("Close");

  LookAt(centre, 0);
  const auto isCentre = [&](const Actor& actor) { return actor.Id() == centreId; };
  ASSERT_TRUE(Wait([&] { return bool(Own(isCentre)); }));
  Select({Own(isCentre)});
  TapCommand(Localization::Get("COMMAND_CONSTRUCT"));
  TapInTop(std::to_string(Kind::RARE_MINE));
  Picture("construct_mine_tc");
  TapInTop("bt1");
  Pass(0.4f);
  Tap(PixelsOf(plot));
  // The mine counts as soon as its building has begun; it needn't be finished.
  const auto isNewMine = [](const Actor& actor) {
    return actor.WeaponType() == Kind::RARE_MINE && actor.HasState(MapObjState::Buiding);
  };
  EXPECT_TRUE(Wait([&] { return bool(Own(isNewMine)); }));
}

}  // namespace
}  // namespace kx
