/*
 * Checks the list from which a battle is chosen and the window that describes a single battle.
 * Offer opens the list and answers its request with the given battles, after which Buttons and
 * Part read what the panel shows. The buttons also depend on the role's alliance and on the
 * battles it is already in, so both are set before Offer. The tests of the description window
 * compare it with the configuration tables, one of them after filling a table with rows of its
 * own.
 */
#include "base/format.hpp"
#include "base/text.hpp"
#include "config/goods.hpp"
#include "config/production.hpp"
#include "lobby/battle/PanelBattleInfo.hpp"
#include "lobby/battle/PanelBattleList.hpp"
#include "lobby/battle/PanelEnterBattleSummary.hpp"
#include "resources/ResourceLoader.hpp"
#include "tests/lobby/battle/quiet_lobby.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using lobby::protocol::battle::ChooseBattleTypeRep;
using lobby::protocol::battle::LobbyBattlecopyBean;
using lobby::protocol::battle::RoleDoingBattlecopyListRep;
using Battle = lobby::protocol::battle::LobbyBattles;

struct BattleListTest : QuietLobbyTest {
  // The panel is opened first and gets its battles as a reply, in the order of a real visit. Call
  // this before Buttons or Part, as list is null until then.
  void Offer(const List<Battle>& battles) {
    GameLobbyManager::EnterSelectBattle(1);
    Frame();
    Reply<ChooseBattleTypeRep>({battles});
    list = World::Current().First<PanelBattleList>();
  }
  /// The buttons below the cards, "-" before those that can't be pressed.
  std::string Buttons() {
    std::string all;
    for (const auto& button : list->GetObject().FindDeep("btns")->AllBelow<Button>()) {
      const std::string text = button->GetObject().Below<Label>()->Text();
      // Only the first line of a button's text is kept. Two buttons, the first disabled, would
      // read "-Open a room | Fight now".
      all += (all.empty() ? "" : " | ") + std::string(button->IsEnabled() ? "" : "-") + text.substr(0, text.find('\n'));
    }
    return all;
  }
  Ref<Object> Part(const char* name) { return list->GetObject().FindDeep(name); }

  Ref<PanelBattleList> list;
};

TEST_F(BattleListTest, OffersWhatCanBeDoneNow) {
  struct Case {
    int64_t gang;
    Battle battle;
    LobbyBattlecopyBean copy;
    const char* buttons;
  };
  const LobbyBattlecopyBean none;
  // An alliance adds the button for rooms, and a room that exists is joined instead of opened,
  // unless it is full (3 of 3). Queueing for another battle (state 4) disables "Fight now", while
  // an uncollected reward there (state 5) doesn't. An unknown state such as 9 leaves no buttons.
  for (const auto& [gang, battle, copy, buttons] : {
           Case{0, {.battleId = PERSONAL}, none, "Fight now"},
           {7, {.battleId = PERSONAL}, none, "Open a room | Fight now"},
           {0, {.battleId = PERSONAL, .canEnter = false}, none, "-Fight now"},
           {7, {.battleId = PERSONAL, .roomId = 5}, none, "Join the room | Fight now"},
           {0, {.battleId = PERSONAL}, {.battleId = PERSONAL, .state = 4}, "Leave the queue"},
           {0, {.battleId = PERSONAL}, {.battleId = PERSONAL, .state = 1}, "Enter the battle"},
           {0, {.battleId = PERSONAL}, {.battleId = PERSONAL, .state = 5}, "Collect your reward"},
           {0, {.battleId = PERSONAL}, {.battleId = PERSONAL, .state = 6}, "Fight now"},
           {0, {.battleId = PERSONAL}, {.battleId = PERSONAL, .state = 9}, ""},
           {0, {.battleId = PERSONAL}, {.battleId = OTHER_PERSONAL, .state = 4}, "-Fight now"},
           {0, {.battleId = PERSONAL}, {.battleId = OTHER_PERSONAL, .state = 5}, "Fight now"},
           {7, {.battleId = ALLIANCE}, none, "Open a room"},
           {7, {.battleId = ALLIANCE, .battleInstanceId = 3}, none, "Join"},
           {7,
            {.battleId = ALLIANCE, .roomId = 5, .roomCurMemberCnt = 2, .roomMaxMemberCnt = 3},
            none,
            "Join the room"},
           {7,
            {.battleId = ALLIANCE, .roomId = 5, .roomCurMemberCnt = 3, .roomMaxMemberCnt = 3},
            none,
            "-Join the room"},
       }) {
    GameLobbyManager::RoleData.gangId = gang;
    RoleDoingBattlecopyListRep::Data doing;
    // A copy without a battleId stands for no running battle; the empty reply also removes the one
    // from the case before.
    if (copy.battleId) doing.battlecopyList.Add(copy);
    Reply<RoleDoingBattlecopyListRep>(doing);
    Offer({battle});
    EXPECT_EQ(Buttons(), buttons) << ToString(battle) << ToString(copy);
  }
}

TEST_F(BattleListTest, TellsWhatKeepsTheRoleOut) {
  struct Case {
    const char *reason, *condition, *sprite, *value;
  };
  // A name in brackets is taken as a sprite, with the text before it as condition and the text
  // after it as value, both without the spaces. If the brackets don't form a pair in the right
  // order, the whole reason stays plain text.
  for (const auto& [reason, condition, sprite, value] : {
           Case{"Join an alliance", "Join an alliance", "", ""},
           {"Needs [cup_first] 3", "Needs", "cup_first", "3"},
           {"Needs [cup_first 3", "Needs [cup_first 3", "", ""},
           {"Needs ]cup_first[ 3", "Needs ]cup_first[ 3", "", ""},
       }) {
    Offer({{.battleId = PERSONAL, .whyCantEnter = {reason}}});
    const auto lock = Part("0")->FindDeep("Lock");
    EXPECT_TRUE(lock->IsActive());
    EXPECT_EQ(lock->FindDeep("condition")->Get<Label>()->Text(), condition);
    EXPECT_EQ(lock->FindDeep("value")->Get<Label>()->Text(), value);
    EXPECT_EQ(lock->FindDeep("cup")->Get<SpriteWidget>()->SpriteName(), sprite);
  }
}

TEST_F(BattleListTest, BeginsWithTheFirstOpenBattleOfThoseThatItKnows) {
  // The battle 999 isn't in the tables and gets no card. Of the two that remain the first is
  // closed, so the list starts at the second, with only the way to the left open.
  Offer({{.battleId = 999}, {.battleId = PERSONAL, .canEnter = false}, {.battleId = OTHER_PERSONAL, .passStar = 3}});
  Picture("battle_list");
  EXPECT_TRUE(Part("left")->IsActive());
  EXPECT_FALSE(Part("right")->IsActive());
  Tap(Part("left"));
  Pass(1);
  EXPECT_FALSE(Part("left")->IsActive());
  EXPECT_EQ(Buttons(), "-Fight now");
  Tap(Part("right"));
  Pass(1);
  EXPECT_EQ(Buttons(), "Fight now");

  GameLobbyManager::EnterSelectBattle(2);
  Frame();
  // Checked before the reply comes: the old cards must be gone already, but the list may not call
  // itself empty until the answer says so.
  EXPECT_FALSE(Part("0")->IsActive()) << "the personal ones are gone before the others come";
  EXPECT_EQ(Buttons(), "");
  EXPECT_FALSE(Shows(Text("BATTLE_LIST_EMPTY")));
  Reply<ChooseBattleTypeRep>({});
  EXPECT_TRUE(Shows(Text("BATTLE_LIST_EMPTY")));
  EXPECT_EQ(Buttons(), "");
  Tap(Text("SETTING_RETURN_LOBBY"));
  EXPECT_FALSE(list->GetObject().IsActive());
}

TEST_F(BattleListTest, EntersTheCopyThatTheLobbyHandsOverAsItIs) {
  namespace battle = lobby::protocol::battle;
  Offer({{.battleId = PERSONAL}});
  sent.clear();
  // The lobby hands over a copy, and the client must ask to enter it without any tap.
  Reply<battle::LobbyRoleIntoPveRep>({{.id = 8, .battleId = PERSONAL}});
  EXPECT_THAT(sent, testing::ElementsAre(battle::EnterBattlecopyReq::PROTOCOL_TYPE));
  // The answer is encoded and processed like one from the network, with its fields left unset; the
  // summary must open all the same.
  const battle::EnterBattlecopyRep::Data withoutAddress;
  SocketWorker::ProcessProtocol(Encode(withoutAddress).Used(), battle::EnterBattlecopyRep::PROTOCOL_TYPE);
  EXPECT_TRUE(world.First<PanelEnterBattleSummary>());
}

TEST_F(BattleListTest, FindsEachWeaponAtTheLevelThatUnlocksIt) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  // Goes through the army, air and navy weapons of every battlefield: the building level returned
  // must exist and name the weapon in its comma-separated unLock list.
  for (const auto& [id, battlefield] : tables._configBattles.battlefieldMap) {
    for (const auto& weapons : {battlefield.armyProduceList, battlefield.airProduceList, battlefield.navyProduceList}) {
      for (const int32_t weapon : weapons) {
        const path::BuildingCost* level = PanelBattleInfo::GetTechLevel(id, weapon);
        ASSERT_TRUE(level) << weapon;
        EXPECT_THAT(ParseNumbers(level->unLock.Stored(), ","), testing::Contains(weapon));
      }
    }
  }
  OpenPopup<PanelBattleInfo>()->Init(PERSONAL);
  Pass(1);
  Picture("battle_info");
  EXPECT_TRUE(Shows("Arsenal 2"));
}

TEST_F(BattleListTest, TellsWhatABattleMayBringToWhoeverKnowsItsPools) {
  using path::LobbyRandom;
  auto& pools = ResourceLoader::ConfigSets()._configLobbyRandom.randomMap;
  // Emptied so that only the five rows below decide what is shown.
  pools.Clear();
  int32_t rate = 0;
  // Of pool 7 only the 200 is displayed, as the second row has display 0. Pool 8 gives the 9,
  // while "none" can't be read as a reward. Pool 9 isn't named in the award list, so 777 must not
  // appear.
  for (const auto& [pool, reward, display] :
       {std::tuple(7, "13,200", 1), {7, "12,5", 0}, {8, "12,9", 1}, {8, "none", 1}, {9, "13,777", 1}}) {
    // The running number keeps the keys of rows from the same pool apart.
    pools.Add({pool, ++rate}, LobbyRandom{.id = pool, .rate = rate, .reward = reward, .display = display});
  }
  const auto info = OpenPopup<PanelBattleInfo>();
  info->Init(PERSONAL);
  Frame();
  EXPECT_FALSE(Shows(Text("BATTLE_INFO_AWARDS")));
  // Names the pools 7 and 8; the number after the comma may be missing, and an entry that isn't a
  // number is passed over. Before this call the heading of the awards is hidden.
  info->UpdateAwardList("7,50|8|what");
  Frame();
  Picture("battle_info_awards");
  EXPECT_TRUE(Shows(Text("BATTLE_INFO_AWARDS")) && Shows("200") && Shows("9"));
  EXPECT_FALSE(Shows("5") || Shows("777"));
}

}  // namespace
}  // namespace kx
