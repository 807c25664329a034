/*
 * Checks the stores and payments of the lobby with requests that a client wouldn't or shouldn't
 * send. Real purchases take two steps over HTTP: `Order` registers one and gives its id, `Pay`
 * reports it as paid; purchases for diamonds go to the lobby through the player. The tests then
 * read the balance straight from the world. A new role has 500 diamonds, which the expected sums
 * build on.
 */
#include <gmock/gmock.h>

#include "config/kinds.hpp"
#include "engine/data/json.hpp"
#include "protocol/lobby/officer.hpp"
#include "protocol/lobby/shop.hpp"
#include "protocol/lobby/social.hpp"
#include "server/codes.hpp"
#include "server/lobby/mail.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "tests/server/player.hpp"

namespace server {
namespace {

using engine::Json;

/// A role that speaks to the stores and the pay centre without a client's manners.
struct Shopper : testing::Test {
  Shopper() { Start(); }

  // Also serves as a restart in the middle of a test. The old server is gone before the new one
  // opens the same folder, and the same device id leads back to the same role, so what was saved
  // is still there.
  void Start() {
    server.reset();
    server.emplace(Options{.memory = folder / "world"});
    player.emplace(*server);
    player->SignIn("D@1");
  }
  // The pay server's address comes from the login, so the player must have signed in. The request
  // travels as JSON text within one form field, with the role beside it.
  Json Post(const std::string& path, const Json& request, int64_t roleId) {
    const web::Fields form = {{"protocol", request.dump()}, {"roleId", std::to_string(roleId)}};
    return Json::parse(player->Wait(web.PostForm("http://" + player->role.payServer.Stored() + path, form))->Bytes());
  }
  /// Empty when it is refused.
  std::string Order(int32_t item, double price) {
    // The order itself names the role, so the form's role stays 0. The price is what the buyer
    // claims, and the server compares it with its table.
    const Json order = {{"user_id", std::to_string(player->account.userId)},
                        {"role_id", std::to_string(player->roleId)},
                        {"item_id", item},
                        {"price", price}};
    return Post("/order/register", order, 0).value("order_id", "");
  }
  bool Pay(const std::string& order, int64_t roleId = 0) {
    // 0 stands for the player's own role; another id lets a test pay in somebody else's name.
    return Post("/notify/debug", {{"orderId", order}}, roleId ? roleId : player->roleId)["state_code"] == 1;
  }
  int32_t Diamonds() {
    int32_t count = 0;
    server->Visit([&](World& world) { count = world.GetRole(player->roleId).gem; });
    return count;
  }
  template <class Request>
  int32_t RefusalOf(typename Request::Data ask) {
    // Fills in the valid session, so a refusal is about the goods and not about the login. Fits
    // only requests that are answered with LobbyRequestRes; another reply makes `Ask` throw.
    ask.sessionId = player->role.sessionId;
    return player->Ask<Request, LobbyRequestRes>(ask).ret;
  }

  // Declared first and so destroyed last: the server is stopped before its folder goes.
  engine::TempFolder folder;
  web::Client web;
  std::optional<PracticeServer> server;
  std::optional<Player> player;
};

// A repeated notice of payment is answered with success but credits nothing more, even after a
// restart. The sum shows it: 500 + 120 = 620, where a second credit would give 740.
TEST_F(Shopper, IsCreditedOnceForEachOrderAtTheTablesPrice) {
  EXPECT_EQ(Order(6, 0.99), "");
  EXPECT_EQ(Order(777, 0.99), "");
  EXPECT_FALSE(Pay("made up"));
  const std::string order = Order(1, 0.99);
  Player other(*server);
  other.SignIn("D@2");
  EXPECT_FALSE(Pay(order, other.roleId));
  EXPECT_TRUE(Pay(order));
  Start();
  EXPECT_TRUE(Pay(order));
  EXPECT_EQ(Diamonds(), 620);

  // Both orders are registered while the bag is still for sale. The first payment closes it to new
  // orders, but the second order stands and is credited too: 620 + 60 + 60 = 740.
  const std::string first = Order(21, 0.99), second = Order(21, 0.99);  // a bag that is sold once
  EXPECT_TRUE(Pay(first));
  EXPECT_EQ(Order(21, 0.99), "");
  EXPECT_EQ(Order(25, 19.99), "") << "another bag comes first";
  EXPECT_EQ(Diamonds(), 680);
  EXPECT_TRUE(Pay(second)) << "he has paid twice";
  EXPECT_EQ(Diamonds(), 740);
}

// Whether something is for sale is decided when it is ordered, not when it is paid. The bag's
// order from the first day still brings its 180 diamonds after four days, when a new order is
// refused.
TEST_F(Shopper, GetsWhatHeHasPaidAlsoWhenItsSaleHasEndedMeanwhile) {
  const std::string order = Order(23, 2.99);  // a bag of the first three days
  server->Visit([&](World& world) { world.Skip(4 * DAY); });
  EXPECT_EQ(Order(23, 2.99), "");
  EXPECT_TRUE(Pay(order));
  EXPECT_EQ(Diamonds(), 680);

  // Two cards of 30 days make 60: after 59 days no further one is sold, a day later it is.
  const std::string card = Order(7, 4.99), another = Order(7, 4.99);
  EXPECT_TRUE(Pay(card) && Pay(another));
  server->Visit([](World& world) { world.Skip(59 * DAY); });
  EXPECT_EQ(Order(7, 4.99), "") << "the cards run one after the other";
  server->Visit([](World& world) { world.Skip(DAY); });
  EXPECT_NE(Order(7, 4.99), "");

  const std::string officer = Order(41, 6.99), same = Order(41, 6.99);
  const int32_t diamonds = Diamonds();
  // Both payments are accepted, as both were ordered in time; together they bring 420 diamonds.
  EXPECT_TRUE(Pay(officer) && Pay(same));
  EXPECT_EQ(Diamonds(), diamonds + 420) << "nobody has the same officer twice";
}

TEST_F(Shopper, GetsThirtyDaysOfAMonthCardHoweverLongHeIsAwayAndThoughTheDateWasAhead) {
  using namespace kx::lobby::protocol::social;
  ASSERT_TRUE(Pay(Order(7, 4.99)));
  EXPECT_EQ(Order(7, 4.99), "");
  // Sets the world back to before the purchase, so the card's dates lie ahead of it.
  server->Visit([](World& world) {
    world.Resume(-30 * DAY);
    world.Step();
  });
  // Steps of different lengths, 51 days in all and so more than the card lasts. The days missed in
  // one long skip have to be credited as well, but none after the thirtieth.
  for (const int64_t days : {1, 10, 40}) server->Visit([&](World& world) { world.Skip(days * DAY); });
  player->Ask<LobbyTakeAppendixReq, LobbyTakeAppendixRes>(
      {.sessionId = player->role.sessionId, .mailId = {Mail::MONTH_CARD_ID}});
  // 500 at the start, 300 with the purchase and 50 for each of 30 days make 2300. The daily share
  // waits in one mail and counts only once that is taken.
  EXPECT_EQ(Diamonds(), 500 + 300 + 30 * 50);
  EXPECT_NE(Order(7, 4.99), "");
}

TEST_F(Shopper, SeesWhetherTodaysGiftAndNewGoodsWaitForHim) {
  using namespace kx::lobby::protocol::officer;
  const kxio::Text& session = player->role.sessionId;
  // Asks anew each time: first whether the daily gift waits, second whether the bag holds
  // something new. Looking into the bag clears the second, and taking the gift clears the first
  // but sets the second again.
  const auto points = [&] {
    const auto news = player->Ask<LobbySynPoolReq, LobbySynPoolRep>({player->roleId, session}).remindMap;
    return std::pair(news.At(RemindKey::DailyReward), news.At(RemindKey::Bag));
  };
  EXPECT_EQ(points(), std::pair(true, true));
  player->Ask<LobbyBagListReq, LobbyBagListRep>({.sessionId = session});
  EXPECT_EQ(points(), std::pair(true, false));
  server->Visit([](World& world) { world.clock.Jump(1); });  // what comes in the moment of the visit isn't new
  player->Ask<kx::lobby::protocol::pay::GainDailyBoonReq, kx::lobby::protocol::pay::GainDailyBoonRep>(
      {.sessionId = session, .boonType = 1});
  EXPECT_EQ(points(), std::pair(false, true)) << "a field telephone came with it";
}

TEST_F(Shopper, ChangesHisNameWithThePapersThatHeHasBought) {
  using namespace kx::lobby::protocol::shop;
  const auto rename = [&](const char* name) {
    player->Ask<LobbySaveNameReq, LobbySaveNameRep>({.sessionId = player->role.sessionId, .name = name});
  };
  // 700 diamonds cover each way to pay: the first name costs nothing, the paper 100, and the
  // second name uses up that paper, which leaves 600. The third finds none and costs 500, which
  // leaves 100.
  server->Visit([&](World& world) { world.GetRole(player->roleId).gem = 700; });
  rename("Ashford");  // the first one is free
  player->Ask<LobbyPurchaseItemReq, LobbyPurchaseItemRep>({0, player->role.sessionId, Good::RENAME, 1});
  rename("Barlow");
  EXPECT_EQ(Diamonds(), 600);
  rename("Crewe");
  EXPECT_EQ(Diamonds(), 100);
}

TEST_F(Shopper, IsToldThatACodeWasRefusedWhenItsGiftDoesNotFit) {
  Player giver(*server);
  giver.SignIn("D@2");
  // A full balance leaves no room for the gift. The refusal has to come in the ordinary reply,
  // with its code, since `Ask` throws on any other kind.
  server->Visit([&](World& world) { world.GetRole(player->roleId).gem = INT32_MAX; });
  const auto answer = player->Ask<LobbyUseCdkeyReq, LobbyUseCdkeyRep>(
      {.sessionId = player->role.sessionId, .cdkey = "IRON-" + std::to_string(giver.roleId)});
  EXPECT_EQ(std::pair(answer.success, answer.code), std::pair(false, int32_t{TooManyGoods}));
}

TEST_F(Shopper, IsRefusedWhatNoClientWouldAskFor) {
  using namespace kx::lobby::protocol::officer;
  using namespace kx::lobby::protocol::shop;
  EXPECT_EQ(RefusalOf<LobbyPurchaseItemReq>({.itemId = Good::RECRUIT_KIT, .purchaseCnt = 4}), SoldOut);
  EXPECT_EQ(RefusalOf<LobbyPurchaseItemReq>({.itemId = Good::HORN, .purchaseCnt = -5}), BadGoods);
  // So many that the cost outgrows 32 bits: at a price of just 75 they would come to
  // 2,147,483,700, more than an int32_t holds. The answer must still be that the diamonds don't
  // suffice.
  EXPECT_EQ(RefusalOf<LobbyPurchaseItemReq>({.itemId = Good::ORDERS_3, .purchaseCnt = 28'633'116}), NotEnoughGems);
  EXPECT_EQ(RefusalOf<LobbyBuyRandomShopItemReq>({.itemId = 1, .purchaseCnt = 1}), ShelvesChanged);
  EXPECT_EQ(RefusalOf<LobbySoldGoodsReq>({.goodId = Good::RECRUIT_KIT, .goodNum = 2}), NotEnoughGoods);
  EXPECT_EQ(RefusalOf<LobbyExchangeGoodsReq>({.goodId = Good::RECRUIT_KIT, .goodNum = -1}), BadGoods);
  EXPECT_EQ((player->Ask<LobbyBuyVipBagReq, LobbyBuyVipBagRep>({0, player->role.sessionId, 1, 1}).ret), VipTooLow);
  // None of the refused requests has moved the balance, neither the negative counts nor the huge
  // one.
  EXPECT_EQ(Diamonds(), 500);
}

}  // namespace
}  // namespace server
