// The situation map: who holds what, the popup of a territory, and the picture that is kept.

#include "app/Preference.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/situation/SituationMap.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "battlefield/situation/battle_map.hpp"
#include "battlefield/situation/panelSituation_info.hpp"
#include "engine/data/storage.hpp"
#include "events/PanelEvents.hpp"
#include "protocol/coordinates.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/world.hpp"
#include "tests/battlefield/hud/hud.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using namespace ls::protocol::situation;

// Blue is the player's own, yellow a neutral commander, red an enemy, and grey what the raiders
// hold.
constexpr Pixel BLUE{0, 0, 255, 255}, RED{255, 0, 0, 255}, YELLOW{255, 235, 4, 255}, GREY{135, 137, 143, 255};

// Tests read the map in two ways: ColourOf() looks into the picture itself, while PixelsOnMap()
// finds the spot on the screen to tap. AddRivals() fills own and rivals with territories, so it
// has to run before either is used.
struct SituationTest : HudTest {
  bool OpenMap() {
    Tap(Hud("btMap"));
    // The popup appears before its data does; only when the picture is active and nothing is
    // awaited can colours be read.
    return Wait([] { return UIManager::Popuping() && InPopup("holders")->IsActive() && !UIManager::IsWaiting(); });
  }
  static Pixel ColourOf(int32_t territory) {
    const Vec3 at = PlaceOnBattleMap(CityPos(territory), CUT_PICTURE_SIDE);
    // Places on the map count upwards from the bottom, rows of the image downwards from the top,
    // so y = 0 is found in row 1023.
    return InPopup("holders")->Get<TextureWidget>()->GetTexture()->ToImage().At(ToInt(at.x), 1023 - ToInt(at.y));
  }
  void TapTerritory(int32_t territory) { TapMap(CityPos(territory)); }
  void TapMap(const Vector2D& place) { Tap(PixelsOnMap(place)); }
  static Vec2 PixelsOnMap(const Vector2D& place) {
    const auto map = InPopup("holders");
    const float side = map->Get<Widget>()->Width();
    // The place is measured from the corner of the map, but the widget's own coordinates start at
    // its centre, hence the shift by half a side.
    const Vec3 at = map->ToWorld(PlaceOnBattleMap(place, side) - Vec3{side / 2, side / 2, 0});
    const Screen& screen = World::Current().Service<Screen>();
    const Vec2 pixels = screen.ToPixels({at.x, at.y});
    // Taps count from the top of the screen, so y is turned round.
    return {pixels.x, screen.PixelSize().y - pixels.y};
  }
  /// Each takes the computer's centre that is nearest to his city.
  void AddRivals(int count) {
    OnServer([&](server::Commander& me) {
      server::Battle& battle = me.battle;
      own = me.Capital()->territory;
      for (int i = 0; i < count; ++i) {
        server::Commander& other = battle.Join(battle.world.AddRole(battle.world.AddAccount(), Format("Rival{0}", i)));
        // The relations repeat in threes: rival 0 is left as he is, 1 becomes an enemy, 2 a
        // friend, 3 is like 0 again.
        if (i % 3 != 0)
          SetRelation(battle, me.id, other.id, i % 3 == 1 ? server::Relation::Enemy : server::Relation::Friend);
        const auto distance = [&](const server::Unit* unit) {
          // Whatever is no centre is infinitely far away, so it is never picked as long as the
          // villagers still hold a centre.
          return unit->IsCentre() ? server::Distance(unit->Place(), other.Capital()->Place()) : INFINITY;
        };
        HandOver(**std::ranges::min_element(battle.UnitsOf(server::VILLAGERS), {}, distance), other.id);
        rivals.push_back(other.Capital()->territory);
      }
    });
  }

  int32_t own = 0;
  std::vector<int32_t> rivals;
};

TEST_F(SituationTest, ShowsWhoHoldsWhatAndLeadsToATappedTerritory) {
  ASSERT_TRUE(EnterBattle(SORREL_PLAIN));
  AddRivals(14);
  ASSERT_TRUE(OpenMap());
  EXPECT_EQ(ColourOf(own), BLUE);
  EXPECT_EQ(ColourOf(rivals[0]), YELLOW);
  EXPECT_EQ(ColourOf(rivals[1]), RED);
  Picture("situation");

  TapTerritory(rivals[1]);
  ASSERT_TRUE(WaitFor("Holder"));
  Pass(0.3f);
  Picture("situation_territory");
  // An answer about another territory than the one shown comes too late and must not overwrite the
  // popup.
  Push<CityBelongInfoRes>({.terId = own, .roleName = "Late"});
  EXPECT_FALSE(Shows("Late"));
  // A second tap on the same territory closes its popup.
  TapTerritory(rivals[1]);
  EXPECT_FALSE(Shows("Holder"));

  TapTerritory(rivals[1]);
  ASSERT_TRUE(WaitFor("Holder"));
  Pass(0.3f);
  Tap(PixelsOf(InPopup("bg_sprite")->Below<Label>()->GetObject()));
  EXPECT_FALSE(Shows("Holder")) << "its heading is no line: the tap is for the map under it";

  // Another territory is tapped in between, so that the popup has to change over to the new one
  // instead of closing.
  TapMap(CityPos(own));
  TapTerritory(rivals[1]);
  ASSERT_TRUE(WaitFor("Holder"));
  Push<ls::protocol::battlefield::DeclareWinInfoRep>(
      {.voteState = 1, .totalVoterCnt = 3, .layoutMap = {{rivals[0], 1}, {rivals[1], 2}}});
  // Two of three voters are 66.66 percent; the display cuts this off to 66.6 and does not round it
  // up to 66.7.
  Push<CityBelongInfoRes>({.terId = rivals[1], .roleName = "Rival1", .curPlayerVoteVnt = 2});
  EXPECT_TRUE(Shows("Against") && Shows("2(66.6%)"));
  Pass(0.3f);
  Picture("situation_vote");
  Tap("Holder");
  EXPECT_FALSE(UIManager::Popuping());
  EXPECT_TRUE(WaitForCamera({CityPos(rivals[1]).x, 0, CityPos(rivals[1]).y}));
}

TEST_F(SituationTest, GoThereLeadsToTappedLand) {
  ASSERT_TRUE(EnterBattle());
  constexpr int32_t SHIPS = 4;  // a path type
  Vector2D sea;
  // A place open to ships lies in no territory, so there is nothing to go to and the map asks for
  // a tap.
  OnServer([&](server::Commander& me) { sea = me.battle.ground.NearestOpen({600, 600}, SHIPS); });
  ASSERT_TRUE(OpenMap());
  TapMap(sea);
  Tap("Go there");
  EXPECT_TRUE(WaitFor("Tap a territory first."));

  const int32_t territory = SitutationManager::Instance()->SubAreaCuts.begin()->first;
  // Two quick taps must leave the territory chosen, although two separate ones would close it
  // again.
  DoubleTap(PixelsOnMap(CityPos(territory)));
  const auto& entry = GameLobbyManager::EnterBattleData;
  // Forgets that the events were shown for this role and battle, so that this counts as the first
  // time.
  Preference<int32_t>("panelEvents_battle_{0}_{1}").For(entry.roleId, entry.id) = 0;
  Tap("Go there");
  EXPECT_TRUE(WaitForCamera({CityPos(territory).x, 0, CityPos(territory).y}));
  EXPECT_TRUE(PanelEvents::Instance()) << "the first time of the day";
}

TEST_F(SituationTest, TheKeptPictureFollowsChangesAndMayBeDamaged) {
  OneTime::PassMidnight();
  width = 1024, height = 768;
  ASSERT_TRUE(EnterBattle());
  AddRivals(2);
  ASSERT_TRUE(OpenMap());
  Picture("situation_strait");
  Tap(InPopup("btnClose"));
  const auto manager = SitutationManager::Instance();
  manager->LoadSituationData();
  // A copy from before the change below. It serves later as outdated data that can be damaged on
  // purpose.
  client::SituationDatas kept = *manager->SituationData;
  EXPECT_FALSE(kept.colorArray.IsEmpty() || kept.colorArrayBG.IsEmpty());
  EXPECT_TRUE(kept.situationMap.Contains(rivals[0]));
  const std::string file = GetFiles().Read(SitutationManager::FILE_NAME);

  // The commander with the highest id joined last and is thus rivals[1], whose territory turns
  // grey.
  OnServer([&](server::Commander& me) { HandOver(*me.battle.commanders.rbegin()->second.Capital(), server::RAIDERS); });
  // Whatever has been kept, the opened map has to show the present holders. It runs three times:
  // with an outdated picture, with a file that lacks its last three bytes, and with far too few
  // colours. A failed assertion in here leaves only the lambda, not the test.
  const auto expectTruth = [&] {
    ASSERT_TRUE(OpenMap());
    EXPECT_EQ(ColourOf(own), BLUE);
    EXPECT_EQ(ColourOf(rivals[1]), GREY);
    Tap(InPopup("btnClose"));
  };
  expectTruth();
  GetFiles().Write(SitutationManager::FILE_NAME, file.substr(0, file.size() - 3));
  expectTruth();
  kept.colorArray = {1, 2, 3};
  manager->SituationData = kept;
  manager->SaveSituationData();
  expectTruth();

  // Data kept for another battlefield is well formed but must not be used, so loading it yields an
  // empty map.
  kept.battleId = SORREL_PLAIN;
  manager->SituationData = kept;
  manager->SaveSituationData();
  manager->LoadSituationData();
  EXPECT_TRUE(manager->SituationData->situationMap.IsEmpty());
}

TEST(SituationMap, PopupsOpenTowardsTheMiddle) {
  // The popup is 200 by 100 on a map with a side of 600. Near the left edge it moves by half its
  // width plus 20, which is 120; near the bottom edge by half its height plus 20, which is 70. In
  // a corner it moves both ways, by half of each plus 3, and in the middle it goes to the negative
  // side of y.
  const std::pair<Vec2, Vec2> cases[] = {{{20, 300}, {120, 0}},   {{20, 20}, {103, 53}}, {{580, 580}, {-103, -53}},
                                         {{580, 300}, {-120, 0}}, {{250, 20}, {0, 70}},  {{250, 300}, {0, -70}}};
  for (const auto& [place, offset] : cases) {
    EXPECT_EQ(SituationMap::PopUpOffset(place, {200, 100}, 600, false), offset) << place.x << "," << place.y;
  }
}

struct SituationHelpTest : PanelTest {};

TEST_F(SituationHelpTest, HasWordsForEveryTopicAndFitsTheScreen) {
  // Runs through the values by number, so the topics have to follow each other without gaps, and
  // one placed after RebirthReward would not be covered.
  for (int topic = 0; topic <= static_cast<int>(SituationInfoType::RebirthReward); ++topic) {
    const auto help = OpenPopup<panelSituation_info>();
    help->Init(static_cast<SituationInfoType>(topic));
    Frame();
    // At least two texts, as a heading alone would help nobody. A text containing the panel's name
    // would be a key that has no translation.
    EXPECT_GE(ShownTexts(&help->GetObject()).size(), 2u) << topic;
    EXPECT_THAT(ShownTexts(), testing::Not(testing::Contains(testing::HasSubstr("panelSituation")))) << topic;
    EXPECT_LT(help->GetObject().Get<Widget>()->Height(), Screen::HEIGHT) << topic;
    if (topic == static_cast<int>(SituationInfoType::FastTarget)) Picture("situation_help");
    // The texts of the whole screen are searched above, so each help has to be gone before the
    // next one opens.
    ClosePopup(help);
  }
}

}  // namespace
}  // namespace kx
