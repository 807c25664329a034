/*
 * Runs a practice server in the test's own process and checks what its lobby does for one
 * signed-in player: trades, days, mail, pushes, names and the keeping of the world in a file. The
 * tests reach it by protocol requests through Ask and Poll, by typed commands through Say, and by
 * acting on the world itself through With, which turns a refusal into its code. A restart throws
 * the server and the player away but keeps the file, so what is checked afterwards has been read
 * back from it.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <thread>

#include "config/kinds.hpp"
#include "engine/data/files.hpp"
#include "protocol/lobby/chat.hpp"
#include "protocol/lobby/gametest.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/push.hpp"
#include "protocol/lobby/social.hpp"
#include "server/battle/battle.hpp"
#include "server/codes.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/mail.hpp"
#include "server/lobby/pushes.hpp"
#include "server/saved.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "tests/server/player.hpp"

namespace server {

/// The state of a feature that counts days, for the world and for each role.
struct DaysSeen {
  int32_t count = 0;
};

namespace {

using namespace kx::lobby::protocol::gametest;
using namespace kx::lobby::protocol::push;
using namespace kx::lobby::protocol::social;
using testing::HasSubstr;

// Keeps one count for the world and one for the role under the saved name "daysSeen", so a test
// can see both that a day began once and that the counts outlive a restart.
const Feature countingDays = {
    Saved<DaysSeen>("daysSeen"),
    When(WorldDayBegins, [](World& world) { ++world.State<DaysSeen>().count; }),
    When(DayBegins, [](World&, Role& role) { ++role.State<DaysSeen>().count; }),
};

// Added to a count above zero this cannot fit into 32 bits, which is how the tests provoke
// TooManyGoods.
constexpr int32_t MOST = std::numeric_limits<int32_t>::max();

/// A role on a server that keeps its world in a file.
struct LobbyFeatures : testing::Test {
  LobbyFeatures() { Start(); }

  // The server has to stand before the player, who is built on it and signs in at once. Signing in
  // with the same device name leads back to the same role as long as the file still knows it.
  void Start() {
    server.emplace(Options{.memory = file});
    player.emplace(*server);
    player->SignIn("D@1");
  }
  // The new player signs in afresh, so player->role then holds what the restarted server sent, not
  // what the old one did.
  void Restart() {
    server.reset();
    Start();
  }

  /// The code with which the call was refused.
  int32_t With(const std::function<void(World&, Role&)>& call) {
    // A Refusal becomes its code; any other exception goes on to the test and fails it.
    try {
      server->Visit([&](World& world) { call(world, world.GetRole(player->roleId)); });
      return Success;
    } catch (const Refusal& refusal) {
      return refusal.code;
    }
  }
  // The count stays 0 if the visit itself is refused.
  int32_t Has(int32_t goods) {
    int32_t count = 0;
    With([&](World&, Role& role) { count = Owned(role, goods); });
    return count;
  }
  template <class Request, class Reply>
  typename Reply::Data Ask(typename Request::Data ask = {}) {
    // Overwrites whatever session the caller gave with that of the latest sign-in, so a test need
    // not renew it after Restart.
    ask.sessionId = player->role.sessionId;
    return player->Ask<Request, Reply>(ask);
  }
  LobbySynPoolRep::Data Poll() { return Ask<LobbySynPoolReq, LobbySynPoolRep>(); }
  std::string Say(const char* line) {
    return Ask<LobbyTestCommand, LobbyTestCommandRes>({.command = line}).content.Stored();
  }

  // The order matters: the path of the file is built from the folder, and as members are destroyed
  // in reverse, the server has ended before its folder goes.
  const engine::TempFolder folder;
  const std::string file = folder / "world";
  std::optional<PracticeServer> server;
  std::optional<Player> player;
};

// The cases join a part that could be carried out with one that cannot, so an exchange that
// stopped halfway would show in the gold or in the chests. In the second case the two chests to be
// gained do not help to pay the one that is asked for.
TEST_F(LobbyFeatures, AnExchangeHappensWholeOrNotAtAll) {
  const struct {
    GoodsCounts price, gain;
    int32_t refusal;
  } cases[] = {
      {{{Good::GOLD, 1}, {Good::DIAMONDS, 501}}, {{Good::CHEST_SMALL, 1}}, NotEnoughGems},
      {{{Good::GOLD, 1}, {Good::CHEST_SMALL, 1}}, {{Good::CHEST_SMALL, 2}}, NotEnoughGoods},
      {{{Good::GOLD, -1}}, {{Good::CHEST_SMALL, 1}}, BadGoods},
      {{{Good::GOLD, 1}}, {{Good::CHEST_SMALL, 1}, {Good::DIAMONDS, -1}}, BadGoods},
      {{{Good::GOLD, 1}}, {{Good::CHEST_SMALL, 1}, {424242, 1}}, BadGoods},
      {{{Good::GOLD, 1}}, {{Good::CHEST_SMALL, 1}, {Good::DIAMONDS, MOST}}, TooManyGoods},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(each.refusal, With([&](World& world, Role& role) { Exchange(world, role, each.price, each.gain); }));
    // The one gold of the price has not been taken: 10'000, not 9'999.
    EXPECT_EQ(10'000, Has(Good::GOLD));
    EXPECT_EQ(0, Has(Good::CHEST_SMALL));
  }
  // 4 times 2^30 is 2^32, which would wrap round to 0 in 32 bits and make the goods free if it
  // were not refused.
  EXPECT_EQ(TooManyGoods, With([](World&, Role&) { Times({{Good::DIAMONDS, 4}}, 1 << 30); }));
  EXPECT_EQ(BadGoods, With([](World&, Role&) { Times({{Good::DIAMONDS, 4}}, -1); }));

  With([](World& world, Role& role) {
    // Goods are written as id,count and parted by bars. The same id may come twice: 2 and 1 of
    // 1001 make the three chests below. The 350 of id 10 are experience: 350 - 100 - 200 leaves 50
    // on level 3.
    Exchange(world, role, {{Good::DIAMONDS, 500}}, ParseGoods("1001,2|10,350|1001,1"));
    EXPECT_EQ(3, role.level);  // 100 and 200 complete the first two
    EXPECT_EQ(50, role.exp);
    EXPECT_EQ(500, CountOf(role, Deed::CostDiamondCount));
  });
  EXPECT_EQ(0, Has(Good::DIAMONDS));
  EXPECT_EQ(3, Has(Good::CHEST_SMALL));
}

TEST_F(LobbyFeatures, AVipLevelBringsTheRoomForFriendsThatItPromises) {
  // A hundred friends fill the list at the vip level with which a role starts.
  for (int i = 0; i < 100; ++i) {
    const std::string name = "Friend" + std::to_string(i);
    With([&](World& world, Role&) { world.AddRole(world.AddAccount(), name); });
    Say(("befriend " + name).c_str());
  }
  With([](World& world, Role&) { world.AddRole(world.AddAccount(), "Bo"); });
  // The same request is made twice, so the change of vip level alone explains the different
  // answers.
  const auto ask = [&] { return Ask<LobbyAddFriendByPushReq, LobbyRequestRes>({.targetRoleName = "Bo"}).ret; };
  EXPECT_EQ(ask(), TooManyContacts);
  With([](World&, Role& role) { role.vip = 1; });
  EXPECT_EQ(ask(), FriendAsked);
}

// The first start, "tomorrow" and the 25 hours of waiting begin three days between them. The
// restart falls on the third day, which has begun already, so it must not make the counts 4.
TEST_F(LobbyFeatures, EachDayBeginsOnceAndCountsItsOwnDeeds) {
  Say("tomorrow");  // so that midnight is far
  Say("deed 49 3 5402");
  Say("deed 49 2 5406");
  // 23 hours after the beginning of a day it is still the same day, so both deeds count: 3 + 2 =
  // 5.
  Say("wait 23h");
  With([](World&, Role& role) { EXPECT_EQ(5, CountOfToday(role, Deed::TrainArmy)); });
  Say("wait 2h");
  Say("deed 49 1 5402");
  Restart();
  With([](World& world, Role& role) {
    EXPECT_EQ(world.day, world.clock.Today());
    EXPECT_EQ(3, world.State<DaysSeen>().count);
    EXPECT_EQ(3, role.State<DaysSeen>().count);
    // The total runs over the days, 3 + 2 + 1 = 6, and for the riflemen 3 + 1 = 4, while the count
    // of today starts again at each midnight and holds the last deed alone.
    EXPECT_EQ(6, CountOf(role, Deed::TrainArmy));
    EXPECT_EQ(4, CountOf(role, Deed::TrainArmy, Kind::RIFLEMEN));
    EXPECT_EQ(1, CountOfToday(role, Deed::TrainArmy));
    EXPECT_EQ(0, CountOfToday(role, Deed::TrainArmy, Kind::STUART));
  });
}

TEST_F(LobbyFeatures, TimeThatHasRunFasterStaysAheadAfterARestart) {
  // At 100'000 times the usual speed even a short pass puts the world far ahead of the real clock.
  // A restart that took its time from the real clock would fall behind the moment noted here.
  With([](World& world, Role&) { world.clock.SetSpeed(1e5); });
  OneTime::Pass(0.02);
  int64_t before = 0;
  With([&](World& world, Role&) { before = world.clock.Now(); });
  Restart();
  With([&](World& world, Role&) { EXPECT_GE(world.clock.Now(), before); });
}

TEST_F(LobbyFeatures, TestersAreToldHowToSayIt) {
  EXPECT_THAT(Say("help"), HasSubstr("; give GOODS COUNT; "));
  // A missing count, a negative one and a word in place of a number are answered with the usage of
  // the command, and nothing is given.
  for (const char* line : {"give", "give 12", "give 12 -5", "give twelve 5"}) EXPECT_EQ("give GOODS COUNT", Say(line));
  for (const char* line : {"wait h", "wait 32d"}) EXPECT_THAT(Say(line), testing::StartsWith("wait "));
  const int32_t horns = player->role.hornCnt;
  Say("  give 8017   3");
  // The number of horns comes with the sign-in, so the player has to come in again to see the
  // three new ones.
  Restart();
  EXPECT_EQ(horns + 3, player->role.hornCnt);
}

TEST_F(LobbyFeatures, AMailLightsItsPointAndGivesItsGoodsOnce) {
  // The goods are written as ParseGoods reads them; as the end of the test shows, these are 30
  // diamonds and 2 small chests.
  Say("mail 12,30|1001,2");
  Restart();
  EXPECT_TRUE(RemindKey::IsOn(Poll().remindMap, RemindKey::Mail));
  // The client sends the ids of the mails that it holds, and the server names those that it does
  // not have, here 77, so that the client can drop them.
  const auto list = Ask<LobbyMailListReq, LobbyMailListRes>({.exists = {77}});
  EXPECT_THAT(list.deleted, testing::ElementsAre(77));
  const LobbyMail mail = list.mailList.First();
  EXPECT_TRUE(mail.hasAppendix && mail.readState);
  EXPECT_NE(Mail::MONTH_CARD_ID, mail.id);
  // The time of the server is in milliseconds and that of the mail in seconds, hence the division;
  // a minute of difference is allowed.
  EXPECT_NEAR(player->role.serverTimeWithTimeZone / 1000, mail.sendTime, 60);

  // Naming the mail twice in one request must not double its goods: 30 diamonds come, not 60.
  const auto take = [&] { return Ask<LobbyTakeAppendixReq, LobbyTakeAppendixRes>({.mailId = {mail.id, mail.id}}); };
  // With the purse at the largest 32-bit number, 30 more diamonds do not fit. The whole mail is
  // then refused, chests included, and can be taken once there is room.
  Say("gem 2147483647");
  EXPECT_EQ(TooManyGoods, take().retCode);  // and they stay in the mail
  Say("gem 0");
  EXPECT_EQ(30, take().atts.First().appendixes.At(Good::DIAMONDS));
  EXPECT_TRUE(take().atts.IsEmpty());
  EXPECT_EQ(30, Has(Good::DIAMONDS));
  EXPECT_EQ(2, Has(Good::CHEST_SMALL));
  EXPECT_FALSE(RemindKey::IsOn(Poll().remindMap, RemindKey::Mail));
}

TEST_F(LobbyFeatures, OthersReachHimByHisNewName) {
  Player other(*server);
  other.SignIn("D@2");
  const auto rename = [&](const char* name) {
    return other.Ask<LobbySaveNameReq, LobbySaveNameRep>({.sessionId = other.role.sessionId, .name = name}).result;
  };
  EXPECT_EQ(Success, rename("Rommel7"));
  // Sent under the first name. The list of mails must give the sender's present name, not the one
  // he had when he wrote.
  other.Ask<LobbySendPersionalMailReq, LobbySendPersionalMailRes>(
      {.sessionId = other.role.sessionId, .receiverName = player->role.roleName, .title = "At dawn"});
  // He joins the battle before the second change of name, so his units there have to be given the
  // new name too.
  With([&](World& world, Role&) { world.Match(world.GetRole(other.roleId), 101); });
  EXPECT_EQ(Success, rename("NorthWind"));
  EXPECT_EQ("NorthWind", (Ask<LobbyMailListReq, LobbyMailListRes>().mailList.First().senderName.Stored()));
  With([&](World& world, Role&) {
    for (const Unit* unit : world.battles.begin()->second->UnitsOf(other.roleId))
      EXPECT_EQ("NorthWind", unit->seen.pName.Stored());
  });
}

TEST_F(LobbyFeatures, BlanksAroundAPastedNameDoNotCount) {
  using namespace kx::lobby::protocol::chat;
  using namespace kx::lobby::protocol::gang;
  // A blank in front and a line break behind are what a pasted name may bring along. Search, mail
  // and the ranks of the alliances must each find their target in spite of them.
  const std::string name = " " + player->role.roleName.Stored() + "\n";
  EXPECT_EQ(1u, (Ask<LobbySendBirdSearchRoleReq, LobbySendBirdSearchRoleRep>({.keyName = name}).singleRole.Size()));
  Ask<LobbySendPersionalMailReq, LobbySendPersionalMailRes>({.receiverName = name, .title = "At dawn"});
  EXPECT_EQ("At dawn", (Ask<LobbyMailListReq, LobbyMailListRes>().mailList.First().title.Stored()));
  const std::string alliance = Ask<LobbyGangRankReq, LobbyGangRankRep>().gangRanks.First().gangName.Stored();
  EXPECT_FALSE((Ask<LobbyGangRankReq, LobbyGangRankRep>({.name = alliance + " "}).gangRanks.IsEmpty()));
}

TEST_F(LobbyFeatures, AFloodOfMailWashesNoGoodsAway) {
  Say("mail 12,30");
  With([](World& world, Role& role) {
    // With the first one this makes 301 mails, of which the list gives 100. The oldest is still
    // among them because it carries goods; room is made at the cost of mails without any.
    for (int i = 0; i < 300; ++i) SendMail(world, role, {.type = Mail::PERSONAL});
  });
  const auto mails = Ask<LobbyMailListReq, LobbyMailListRes>().mailList;
  EXPECT_EQ(100u, mails.Size());
  EXPECT_TRUE(mails.First().hasAppendix);
}

TEST_F(LobbyFeatures, APushGetsOneBannerAndOneAnswer) {
  int64_t id = 0;
  With([&](World& world, Role& role) {
    id = SendPush(world, role, {.type = PushMsgType::FriendRequest, .params = {.fromRoleId = 7}});
    // This kind is shut off before its push is sent, so of the two pushes one counts as new for a
    // banner, while both count in the total.
    role.State<Pushes>().withoutBanner.Add(int32_t(PushMsgType::GangMail));
    SendPush(world, role, {.type = PushMsgType::GangMail});
  });
  EXPECT_EQ(1, Poll().newPushNum);
  const auto banner = Ask<LobbyNewPushInfoReq, LobbyNewPushInfoRep>({.count = 1}).lobbyPushInfoList.First();
  EXPECT_EQ(id, banner.id);
  EXPECT_THAT(banner.paramObj.Stored(), HasSubstr(R"("fromRoleId": 7)"));
  // Fetching the banner uses it up but leaves the total at 2; that falls to 0 when the whole list
  // is asked for.
  EXPECT_EQ(0, Poll().newPushNum);
  EXPECT_EQ(2, Poll().totalPushNum);
  EXPECT_TRUE((Ask<LobbyPushInfoReq, LobbyPushInfoRep>().lobbyPushInfoList.Last().isNew));
  EXPECT_EQ(0, Poll().totalPushNum);

  const auto answer = [&](PushMsgType type) { return With([&](World&, Role& role) { TakePush(role, id, type); }); };
  // The id is right but the kind is wrong. This attempt must not use the push up, as the next line
  // still answers it; after that it is gone.
  EXPECT_EQ(NoPush, answer(PushMsgType::GangRequest));
  EXPECT_EQ(Success, answer(PushMsgType::FriendRequest));
  EXPECT_EQ(NoPush, answer(PushMsgType::FriendRequest));
}

TEST_F(LobbyFeatures, ADamagedFileIsPutAsideAndItsCopyTaken) {
  Say("give 1001 4");
  // The server has to end first, or it could write its own state over the damage done here. The
  // small chests are by then in the copy as well.
  server.reset();
  // The first 200 characters are JSON that breaks off, so the file cannot be read.
  const std::string half = engine::ReadFile(file).substr(0, 200);
  engine::WriteFile(file, half);
  Start();
  EXPECT_EQ(4, Has(Good::CHEST_SMALL));
  EXPECT_EQ(half, engine::ReadFile(file + ".damaged-1"));
  EXPECT_EQ("##PRACTICE_SAVE_RESTORED", Poll().versionNotcie.At(1).Stored());
  // The notice has been fetched once by now, and a minute later it is no longer shown.
  With([](World& world, Role&) { world.Skip(MINUTE); });
  EXPECT_TRUE(Poll().versionNotcie.IsEmpty()) << "he has read it";

  server.reset();
  engine::WriteFile(file, "");
  // This copy is well-formed JSON, but the id of its role is no number, so it has to fail by its
  // content. With the main file empty too, nothing is left to restore and the player is new.
  engine::WriteFile(file + ".copy", R"({"accounts": [], "roles": [{"id": "x"}]})");
  Start();
  EXPECT_TRUE(player->account.isNew);
  // What was put aside the first time is not overwritten by the second damage.
  EXPECT_EQ(half, engine::ReadFile(file + ".damaged-1"));
  EXPECT_EQ("##PRACTICE_SAVE_LOST", Poll().versionNotcie.At(1).Stored());
}

TEST_F(LobbyFeatures, AFlippedDigitIsNoticed) {
  Say("give 1001 4");
  server.reset();
  std::string text = engine::ReadFile(file);
  const size_t gems = text.find("\"gem\": ");
  ASSERT_NE(text.npos, gems);
  // The searched text is 7 characters long, so this is the first digit of the number. Flipping its
  // lowest bit gives another digit, 500 becoming 400 for instance, and the file remains valid
  // JSON: parsing alone would accept it.
  text[gems + 7] ^= 1;
  engine::WriteFile(file, text);
  // Taken before Start, which replaces the player and with him the role that he remembers.
  const int32_t before = player->role.gem;
  Start();
  EXPECT_EQ(before, player->role.gem);
  EXPECT_EQ(4, Has(Good::CHEST_SMALL));
  EXPECT_EQ("##PRACTICE_SAVE_RESTORED", Poll().versionNotcie.At(1).Stored());
}

TEST_F(LobbyFeatures, ADiskThatTakesNothingIsToldUntilItDoes) {
  const auto waitFor = [&](size_t notices) {
    return OneTime::PassUntil([&] { return Poll().versionNotcie.Size() == notices; }, 10);
  };
  // Without its folder the file cannot be written. The command after it gives the server something
  // to save, and the failure shows as a notice in the poll.
  std::filesystem::remove_all(folder.path);
  Say("give 1001 4");
  ASSERT_TRUE(waitFor(1));
  EXPECT_EQ("##PRACTICE_SAVE_FAILS", Poll().versionNotcie.At(1).Stored());
  // As soon as writing works again the notice goes, and the goods given in the meantime are in the
  // file for the restart.
  std::filesystem::create_directories(folder.path);
  EXPECT_TRUE(waitFor(0));
  Restart();
  EXPECT_EQ(4, Has(Good::CHEST_SMALL));
}

TEST_F(LobbyFeatures, ReadsTheFilesOfTheFirstRelease) {
  server.reset();
  // The text has nothing beside accounts and roles, and the second role has nothing but an id, so
  // whatever else a role holds must do without a value here. The gift code 6 and the visited page
  // must still be understood, as the checks below show.
  engine::WriteFile(file, R"({"accounts": [{"userId": 1, "wid": "D@1", "roleId": 5}],
                              "roles": [{"id": 5, "gem": 7, "giftCodes": [6], "hasVisitedPage": true}, {"id": 6}]})");
  Start();
  EXPECT_EQ(7, player->role.gem);
  EXPECT_FALSE(RemindKey::IsOn(Poll().remindMap, RemindKey::LikePage));
  EXPECT_EQ(GiftUsed, (Ask<LobbyUseCdkeyReq, LobbyUseCdkeyRep>({.cdkey = "IRON-6"}).code));
}

TEST_F(LobbyFeatures, ARequestWithoutAnAnswerGetsNone) {
  std::string bytes;
  const DeviceIsReceiveOfflinePush::Data ask{.roleId = player->roleId, .token = "ab"};
  // The frame is put together by hand because Player::Ask wants the type of a reply, and this
  // request has none.
  kxio::AppendFrame(bytes, DeviceIsReceiveOfflinePush::PROTOCOL_TYPE, kxio::Encode(ask).Used());
  web::Client web;
  // The post still completes, with a frame of this id in the place of a reply, and the request has
  // taken effect: the token is kept.
  EXPECT_EQ(kxio::Id(20, 9999),
            kxio::ParseFrame(player->Wait(web.Post("http://" + player->lobby, bytes, {}))->Bytes()).id);
  With([](World&, Role& role) { EXPECT_EQ("ab", role.pushToken.Stored()); });
}

TEST_F(LobbyFeatures, ABattlefieldAsksForTheHonourThatItShows) {
  constexpr int32_t SORREL_PLAIN = 102;
  const auto isOffered = [&] {
    const auto offers = Ask<ChooseBattleTypeReq, ChooseBattleTypeRep>({.type = 1}).battleList;
    // The battlefield is listed even while it is closed to him; canEnter makes the difference. The
    // list and the queue must draw the line at the same score, between 99 and 100.
    return std::ranges::find(offers, SORREL_PLAIN, &LobbyBattles::battleId)->canEnter;
  };
  const auto queue = [&] {
    return Ask<LobbySingleRoleIntoQueue, LobbyRequestRes>({.battlefieldPrototypeId = SORREL_PLAIN}).ret;
  };
  Say("score 99");
  EXPECT_FALSE(isOffered());
  EXPECT_EQ(HonourTooLow, queue());
  Say("score 100");
  EXPECT_TRUE(isOffered());
  EXPECT_EQ(Success, queue());
}

TEST_F(LobbyFeatures, NoSecondServerListensOnItsPort) {
  const auto port = static_cast<uint16_t>(base::Parse(base::Split(server->GatewayUrl(), ":/")[4]));
  EXPECT_THROW(PracticeServer({.port = port}), std::runtime_error);
}

}  // namespace
}  // namespace server
