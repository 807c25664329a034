/*
 * Checks how costs, gift bags, discounts and stored sign-ins are computed and turned into text,
 * mostly by calling static helpers without a panel. The configuration tables have to be loaded
 * first, since goods are looked up by their number. The gift bag test sets the server's time
 * itself and builds its dates from it. Only the last test opens a panel and presses its button.
 */
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "config/goods.hpp"
#include "config/production.hpp"
#include "config/store.hpp"
#include "protocol/ls/login.hpp"
#include "resources/GoodsManager.hpp"
#include "tests/ui/fixture.hpp"
#include "ui/boxes/PanelDialogBox.hpp"

namespace kx {
namespace {

using testing::ElementsAre;
using testing::Pair;

struct Prices : PanelTest {
  Prices() { LoadTables(); }

  // Puts the sprite and the text of each cost on one line, so that the colour mark in front of a
  // number is compared as well.
  static std::vector<std::string> Print(const std::vector<KXCostBox::BuildingCostItem>& items) {
    std::vector<std::string> lines;
    for (auto& item : items) lines.push_back(item._spriteName + " " + item._costStr);
    return lines;
  }
};

TEST_F(Prices, OfBuildingsShowWhatTheCityLacks) {
  // No goods have the number 999999, so that cost is left out of the list instead of failing.
  const path::BuildingCost cost{
      .costTime = 120, .costMoney = 120, .resIdKey1 = 5, .numValue1 = 10, .resIdKey2 = 999999, .numValue2 = 3};
  const std::string goods = GoodsManager::GetGoods(5)->icon.Get() + "_s";
  // The factor applies to everything: 120 seconds become 1m0s, 120 money becomes 60, and 10 goods
  // become 5. Without a city nothing is marked as lacking.
  EXPECT_THAT(Print(KXCostBox::GetCostListByCost(cost, 0.5f)),
              ElementsAre("gTime_s 1m0s", "gMoney_s 60", goods + " 5"));

  // Money is resource 1. The city has 60 of it and 4 of the goods, so at half the price only the
  // goods, 5 against 4, are marked red.
  ls::protocol::login::CityInfo city;
  city.resMap.Set(1, {.num = 60});
  city.resMap.Set(5, {.num = 4});
  // At half the price the money is enough.
  EXPECT_THAT(Print(KXCostBox::GetCostListByCost(cost, 0.5f, &city)),
              ElementsAre("gTime_s 1m0s", "gMoney_s 60", goods + " [FF0000]5"));
  EXPECT_THAT(Print(KXCostBox::GetCostListByCost(cost, 1, &city)),
              ElementsAre("gTime_s 2m0s", "gMoney_s [FF0000]120", goods + " [FF0000]10"));
  for (const char* sprite : {"gTime_s", "gMoney_s", "gPeople_s", "gDiamond_s", "gGold_s"})
    EXPECT_TRUE(SpriteWidget::Has(sprite)) << sprite;
}

TEST_F(Prices, OfGiftBagsHoldForTheirTime) {
  // Writes a time some hours from the server's now as the text form in which the tables keep
  // dates.
  const auto at = [](int hours) {
    return kxio::Text(
        FormatDate(GameLobbyManager::ServerDateTimeNow() + hours * 3600 * TICKS_PER_SECOND, "yyyy-MM-dd HH:mm:ss"));
  };
  // Has to come before the first date is made, since those are counted from this time, which is in
  // milliseconds.
  GameLobbyManager::SetServerTime(1'700'000'000'000);
  path::LobbyGiftbag bag{.status = 1, .isLimitTime = 1, .limitTimeStartTime = at(-1), .limitTimeEndTime = at(2)};
  EXPECT_TRUE(GameUtils::IsGiftBagBetweenLimiteTime(bag));
  // Two hours are 7,200,000 ms. The texts hold whole seconds only and the clock runs on, hence the
  // tolerance.
  EXPECT_NEAR(static_cast<double>(GameUtils::GetGiftLimiteTime(bag)), 7'200'000, 2000);
  bag.limitTimeEndTime = at(-1);
  EXPECT_FALSE(GameUtils::IsGiftBagBetweenLimiteTime(bag));
  // With status 2 the bag is on offer although its time has passed.
  bag.status = 2;
  EXPECT_TRUE(GameUtils::IsGiftBagBetweenLimiteTime(bag));
  EXPECT_GE(GameUtils::GetLimitGiftBagLeftTime(), 0);
}

TEST_F(Prices, AreReadOutOfTexts) {
  // Entries are split at "#" and their fields at "_"; the first is the key and the third the
  // number. "22_50" has no third field and is dropped, the middle field isn't read, so "x" does no
  // harm, and the later 13 replaces the earlier one: 3, not 5.
  EXPECT_THAT(GameUtils::GetDropMap("13_50_2#22_50#24_x_7#13_10_3"), ElementsAre(Pair(13, 3), Pair(24, 7)));
  // What stands before the first digit is cut off; a text without digits comes back whole.
  EXPECT_EQ(GameUtils::ExtractPriceFromLocalPrice("US$ 1,234.50"), "1,234.50");
  EXPECT_EQ(GameUtils::ExtractPriceFromLocalPrice("free"), "free");
  std::vector<std::string> sales;
  // A sale is the price that remains in ten-thousandths: 8500 leaves 85%, which is 15% off.
  for (const int sale : {8000, 8500, 500, 10000}) sales.push_back(GameUtils::GetSaleJiaobiaoStr(sale));
  EXPECT_THAT(sales, ElementsAre("20% off", "15% off", "95% off", "0% off"));
}

TEST_F(Prices, OfSignInsAreKeptSecret) {
  const std::string key = GameUtils::AesKey();
  // The key has to be the same on every call, or what was stored earlier couldn't be read again.
  EXPECT_EQ(key, GameUtils::AesKey());
  const std::string stored = GameUtils::Encrypt("marshal@example.com", key);
  EXPECT_EQ(stored.find("marshal"), std::string::npos);
  EXPECT_EQ(GameUtils::Decrypt(stored, key), "marshal@example.com");
  EXPECT_THROW(GameUtils::Decrypt("no base64!", key), std::invalid_argument);
  // AES with 256 bits needs 32 bytes, so a shorter text is brought to that length.
  EXPECT_EQ(GameUtils::GetAesKey("short").size(), 32u);
}

TEST_F(Prices, AdvisersBringRewards) {
  const auto root = UIManager::AddFlatPanel(ui->_anchorBottom, "Panels", "panelDialogBox");
  std::string told;
  // "bubble" is handed through unchanged to the callback when the button is pressed.
  root->Get<PanelDialogBox>()->Init("The harbour is open again, Commander. The merchants send their thanks.", 5, 20,
                                    "bubble", {nullptr, [&](const Any& data) { told = data.As<std::string>(); }});
  Picture("dialog_box");
  Tap(Text("OK"));
  EXPECT_EQ(told, "bubble");
  // The panel closes itself with the press.
  EXPECT_FALSE(root);
}

}  // namespace
}  // namespace kx
