// Transport lines, through the whole client.

#include "city/transport/transport_rules.hpp"
#include "resources/Localization.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/transport/lines.hpp"
#include "tests/battlefield/hud/hud.hpp"
#include "tests/city/double_tap.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using ls::protocol::army::PlayerCityListItem;
using testing::Contains;
using testing::ElementsAre;

// OpenList must run first in a test: it stages an office at the capital and a second city, fixes
// the stock the tests count on (9000 food, 30 fuel), and leaves the resource tab's transport list
// open at "0/2".
struct TransportTest : HudTest {
  void OpenList() {
    ASSERT_TRUE(EnterBattle());
    OnServer([&](server::Commander& me) {
      server::Unit& built = *server::Stage(me, {.kind = Kind::TRADE_OFFICE})[0];
      built.home = me.capital;
      office = built.Id();
      server::Unit& city = *server::Stage(me, {.kind = Kind::CITY})[0];
      city.seen.name = "Port";
      port = city.Id();
      me.Capital()->State<server::Stock>().goods.Set(Good::FOOD, 9000);
      me.Capital()->State<server::Stock>().goods.Set(Good::FUEL, 30);
    });
    Tap(Hud("btCity"));
    ASSERT_TRUE(Wait([] { return UIManager::Popuping(); }));
    Tap(InPopup("tabs")->Find("resource"));
    ASSERT_TRUE(Wait([] { return bool(InPopup("transport")); }));
    Tap(InPopup("transport"));
    ASSERT_TRUE(WaitFor("0/2"));
  }
  // Rows are named by their place, not by their good, so look one up again after a tap: when a
  // good is used up, the next one takes over its number.
  Ref<Object> Offer(const char* row, const char* part) { return InPopup("Offers")->FindDeep(row)->FindDeep(part); }
  void Select(const char* row, const std::string& count) {
    Tap(Offer(row, "input"));
    Type(count);
    Key("Return");
  }

  MapObjId office, port;
};

TEST_F(TransportTest, ALineIsLoadedSentAndClosed) {
  OpenList();
  Picture("transport_empty");
  Tap("New line");
  ASSERT_TRUE(WaitFor("0/200"));
  Tap("Send off");
  WaitFor("Add some goods first.");

  // The open form's line starts at the capital, so a reply about the port must not turn the limit
  // of 200 into 7.
  Push<ls::protocol::army::TransportGetLineInfoRes>({.srcCityId = port, .weightMax = 7});
  EXPECT_TRUE(Shows("0/200")) << "a late reply for another source";

  Tap("Supplies");
  // 999 is cut to the 30 in stock, and one tap on minus makes it 29.
  Select("1", "999");  // there are 30
  Tap(Offer("1", "4btnSub"));
  Tap(Offer("1", "Add"));
  EXPECT_THAT(ShownTexts(InPopup("Load")), Contains("29"));
  // Of the 9000 asked for, only 3971 fit: with the 29 fuel that makes 4000 pieces for a weight of
  // 200, or 20 to one. The 3971 alone come to 198.55, shown as 199 below.
  Select("0", "9000");  // the rest of the weight
  Tap(Offer("0", "Add"));
  EXPECT_THAT(ShownTexts(InPopup("Load")), Contains("3971"));
  EXPECT_TRUE(Shows("200/200"));
  // Fuel was added first and so is row 0 of the load. Deleting it must also give the pieces back
  // to the offer, which says "/30" again.
  Tap(InPopup("Load")->FindDeep("0")->FindDeep("3btnDelete"));
  EXPECT_TRUE(Shows("/30") && Shows("199/200"));
  Tap("Send off");
  WaitFor("Choose the city that gets the goods.");

  Tap(InPopup("Destination"));
  Tap("Port  (Lv.1)");
  Tap(InPopup("btConfirm"));
  Tap(InPopup("Rate"));
  Tap("Send the same goods again and again");
  Tap(InPopup("More"));
  Picture("transport_rate");
  Hold(PixelsOf(*InPopup("More")), 20);
  Tap("OK");
  ASSERT_TRUE(WaitFor("Every 72 h"));
  Picture("transport_new");
  // Both taps send before an answer comes, yet only one line may result: "1/2", not "2/2".
  TapTwice(*this, "Send off");
  ASSERT_TRUE(WaitFor("1/2"));
  EXPECT_TRUE(Shows("Port") && Shows("Own line") && Shows("0.5h"));
  Picture("transport_list");

  Tap("Show");
  ASSERT_TRUE(WaitFor("3971"));
  Picture("transport_detail");
  Tap("OK");
  // An arrival of 0 has long passed, so the goods come in without the half hour's wait.
  OnServer([&](server::Commander& me) { me.battle.State<server::TransportLines>().lines[0].arrival = 0; });
  ASSERT_TRUE(Wait([&] {
    int32_t food = 0;
    OnServer([&](server::Commander& me) { food = server::AmountHeld(me.Own(port), Good::FOOD); });
    return food >= 3971;
  }));
  WaitLong([] { return Shows("Waiting"); });  // the open list notices by itself
  Tap("Delete");
  Tap("OK");
  WaitFor("0/2");
}

TEST_F(TransportTest, WhoseGoodsHaveGoneMeanwhileSeesWhatIsLeft) {
  OpenList();
  Tap("New line");
  ASSERT_TRUE(WaitFor("0/200"));
  Tap(InPopup("Destination"));
  Tap("Port  (Lv.1)");
  Tap(InPopup("btConfirm"));
  Tap("Supplies");
  Select("2", "7");
  Select("1", "30");
  // All 30 fuel go with the first tap, so row 2 with its typed 7 becomes row 1, under the finger.
  // The second tap must not add it.
  TapTwice(*this, [&] { return Offer("1", "Add"); });
  EXPECT_EQ(Offer("1", "input")->Get<TextInput>()->Text(), "7") << "what has moved up is still to be added";
  // The form still holds 30 fuel while the server has 30 - 18 = 12. Sending must then fail, empty
  // the load and show the new stock.
  OnServer([](server::Commander& me) { server::Pay(*me.Capital(), {{Good::FUEL, 18}}); });
  Tap("Send off");
  WaitFor("0/200");
  Tap("Supplies");
  EXPECT_TRUE(WaitFor("/12"));

  Select("1", "12");
  Tap(Offer("1", "Add"));
  OnServer([](server::Commander& me) { me.Capital()->State<server::Stock>() = {}; });
  Tap("Send off");
  EXPECT_TRUE(WaitFor(Localization::Get("TRANS_ADD_NOTHING_HERE")));
}

// The second argument is the capital, {1, 5}. Cities sharing its first number follow by instance,
// 3 before 9, and {2, 1} comes last although its instance is the lowest.
TEST(TransportRules, TheCapitalComesFirstAndForeignCitiesLast) {
  List<PlayerCityListItem> cities;
  for (const MapObjId id : {MapObjId{2, 1}, {1, 9}, {1, 5}, {1, 3}}) cities.Add({.cityId = id});
  std::vector<int32_t> order;
  for (const PlayerCityListItem& city : SortCityList(cities, {1, 5})) order.push_back(city.cityId.instance);
  EXPECT_THAT(order, ElementsAre(5, 3, 9, 1));
}

}  // namespace
}  // namespace kx
