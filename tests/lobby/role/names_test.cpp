/*
 * Drives the windows that name a role, its army and its cities, from typed text to what the server
 * has stored. The fixtures build on `NameTest`: its helpers type and press as a player would,
 * `Note` collects the names reported to the opener, and `Role` reads the server's side. Names are
 * first checked by the client, which sends nothing if they won't do, and then by the server, which
 * may still refuse. The opener may hear only of names that were accepted, so many tests compare
 * `names` with the stored role. `CityNameTest` also has to enter a battle before its window can be
 * opened.
 */
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "lobby/role/PanelChangeArmyInfo.hpp"
#include "lobby/role/PanelChangeRoleName.hpp"
#include "lobby/role/PanelCreateCharacter.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "protocol/gate.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/role.hpp"
#include "server/battle/battle.hpp"
#include "server/world.hpp"
#include "store/PanelGameStore.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

using ls::protocol::login::SynRoleInfo;
using testing::ElementsAre;
using testing::IsEmpty;

struct NameTest : OnlineTest {
  // This is a copy made at the moment of the call; later changes on the server are seen only by
  // calling again.
  server::RoleRecord Role() {
    server::RoleRecord role;
    server.Visit([&](server::World& world) { role = world.roles.at(player.roleId); });
    return role;
  }
  void Enter(const std::string& text, const char* field = "Input") {
    const auto input = ui->_anchorCenter->FindDeep(field)->Get<TextInput>();
    // The field is emptied directly, but the text is typed into it after a tap, so focus and input
    // handling take part as they do for a player.
    input->SetText("");
    Tap(&input->GetObject());
    Type(text);
  }
  /// The arrow beside what is chosen now.
  void Turn(const std::string& chosen, const char* handler) {
    // The arrows have no text, so they are found through the label they stand beside and told
    // apart by the name of their handler. `chosen` must be the value shown right now: after one
    // step from "Regiment" the next call has to say "Brigade".
    for (auto& button : LabelOf(chosen)->GetObject().Parent()->AllBelow<Button>()) {
      if (button->onClick.Handlers() == std::vector<std::string>{handler}) return Tap(&button->GetObject());
    }
    FAIL() << "no " << handler;
  }
  Callback<const std::string&> Note() {
    return {nullptr, [this](const std::string& name) { names.push_back(name); }};
  }

  std::vector<std::string> names;  ///< that the openers were told
};

struct FirstNameTest : NameTest {
  FirstNameTest() {
    OpenPopup<panelCreatRoleName>()->Init(Note());
    Frame();
  }
};

TEST_F(FirstNameTest, NamesThePlayerAndHisArmy) {
  Picture("first_name");
  Type("Ashford7");  // the field has the focus
  Enter("7", "Number");
  // One step back from Infantry goes round to Mountain, stored as type 5. The two steps up lead
  // from Regiment to Division, stored as grade 3.
  Turn("Infantry", "ReduceArmyType");
  Turn("Regiment", "AddArmyGrade");
  Turn("Brigade", "AddArmyGrade");
  EXPECT_TRUE(Shows("Mountain Division No. 7"));
  Tap("Take command");
  WaitForAnswers();
  EXPECT_THAT(names, ElementsAre("Ashford7"));
  EXPECT_EQ(Role().name.Stored(), "Ashford7");
  EXPECT_THAT(std::tuple(Role().armyNumber, Role().armyType, Role().armyGrade), std::tuple(7, 5, 3));

  Pass(2);
  EXPECT_TRUE(Shows("3s"));
  EXPECT_FALSE(Shows("Take command"));
  Picture("first_name_waiting");
}

TEST_F(FirstNameTest, SaysWhatIsWrongWithAName) {
  server::Player other(server);
  other.SignIn("D@2");
  other.Ask<server::LobbySaveNameReq, server::LobbySaveNameRep>({.sessionId = other.role.sessionId, .name = "Taken"});
  // Each row has the name, the key of the message and what stays in the field. The name of 17
  // letters is too long but is kept for the player to shorten; the others are cleared. The last
  // row differs from the other player's name only in case and is still refused.
  const struct {
    const char *name, *error, *left;
  } cases[] = {{"", "Creat_Name_errornull", ""},
               {"Seventeen17Letter", "CREATE_CHARACTER_ERROR", "Seventeen17Letter"},
               {"two words", "CREATE_CHARACTER_NOT_NULL", ""},
               {"AModerator", "CREATE_CHARACTER_NOT_NULL", ""},
               {"taken", "err_description_3", ""}};
  for (const auto& c : cases) {
    Enter(c.name);
    Tap("Take command");
    WaitForAnswers();
    Frame();
    EXPECT_TRUE(Shows(Text(c.error))) << c.name;
    Tap("OK");
    EXPECT_EQ(ui->_anchorCenter->FindDeep("Input")->Get<TextInput>()->Text(), c.left);
    // The field isn't tapped again, so this fails unless closing the box gives the focus back.
    Type("7");
    EXPECT_EQ(ui->_anchorCenter->FindDeep("Input")->Get<TextInput>()->Text(), std::string(c.left) + "7");
  }
  EXPECT_FALSE(Role().isNamed);
  EXPECT_THAT(names, IsEmpty());
}

TEST_F(FirstNameTest, HasTheNameWhoseAnswerWasLost) {
  Enter("Ashford");
  // The request still reaches the server, which stores "Ashford"; only the client doesn't learn of
  // it.
  server.Break("LobbySaveNameReq", {.isCut = true});
  server.Break("LobbyRoleInfoReq", {.isCut = true});  // which would tell
  Tap("Take command");
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(WaitFor("OK"));
    Tap("OK");
    Frame();
  }
  EXPECT_THAT(names, IsEmpty());
  server.Mend();
  Enter("Bexley");
  Tap("Take command");
  EXPECT_TRUE(Wait([&] { return !names.empty(); }));
  // The second attempt finds the role already named, so the opener is told the stored name and not
  // the one just typed. The 500 diamonds are untouched, so nothing was charged as a rename.
  EXPECT_THAT(names, ElementsAre("Ashford"));
  EXPECT_EQ(std::pair(Role().name.Stored(), Role().gem), std::pair(std::string("Ashford"), 500));
}

TEST_F(FirstNameTest, DrawsNamesThatWillDo) {
  std::set<std::string> drawn;
  const auto input = ui->_anchorCenter->FindDeep("Input")->Get<TextInput>();
  for (int i = 0; i < 5; ++i) {
    const std::string former = input->Text();
    Tap(ui->_anchorCenter->FindDeep("Dice"));
    // The name comes from the server, so the text changes only some time after the tap.
    ASSERT_TRUE(Wait([&] { return input->Text() != former; }));
    drawn.insert(input->Text());
    std::string error;
    EXPECT_FALSE(ForbidenPhaseManager::CheckHasForbidenPhase(input->Text(), error, true)) << input->Text() << error;
  }
  EXPECT_GT(drawn.size(), 1u);
}

TEST_F(FirstNameTest, TakesNoNameThatTheDiceAreAboutToReplace) {
  const auto input = ui->_anchorCenter->FindDeep("Input")->Get<TextInput>();
  const auto dice = ui->_anchorCenter->FindDeep("Dice");
  // The delay leaves a second between the dice and their name, in which the player can press or
  // type something else.
  server.Break("LobbyRoleRandomNameReq", {.delay = std::chrono::seconds(1)});
  Enter("Ashford");
  Tap(dice);
  Tap(PixelsOf(LabelOf("Take command")->GetObject()));
  // The drawn name has arrived, but the press in between must not have sent "Ashford".
  ASSERT_TRUE(Wait([&] { return input->Text() != "Ashford"; }));
  EXPECT_THAT(names, IsEmpty());
  Tap(dice);
  Enter("Bexley");
  // Two seconds are longer than the delay, so the late name has come by now and was dropped.
  Pass(2);
  EXPECT_EQ(input->Text(), "Bexley") << "what he types counts more than the dice";
  Tap("Take command");
  EXPECT_TRUE(Wait([&] { return !names.empty(); }));
  EXPECT_THAT(names, ElementsAre("Bexley"));
}

struct RenameTest : NameTest {
  RenameTest() {
    // The role must count as named already, or this wouldn't be a rename that costs something.
    server.Visit([&](server::World& world) { world.roles.at(player.roleId).isNamed = true; });
  }
  void Open() {
    OpenPopup<PanelChangeRoleName>({.isDimming = false})->Init(500, Note());
    Frame();
  }
};

TEST_F(RenameTest, CostsDiamonds) {
  // The role has 500 diamonds and a name costs 500. The first round leaves 0, so the second is
  // turned down with a box and the opener hears of one name only.
  for (const char* name : {"Northwind", "Southwind"}) {
    Open();
    Picture("rename");
    Enter(name);
    Tap("Rename");
    WaitForAnswers();
  }
  EXPECT_THAT(names, ElementsAre("Northwind"));
  EXPECT_TRUE(Shows(Text("PayStore_Tip_LackGem")));
  EXPECT_FALSE(ui->_anchorCenter->FindDeep("Input")->Get<TextInput>()->HasFocus()) << "Enter is for the box";
  EXPECT_EQ(Role().name.Stored(), "Northwind");
  EXPECT_EQ(Role().gem, 0);
}

TEST_F(RenameTest, LetsThePlayerTypeOnWhenHeWantsNoDiamonds) {
  server.Visit([&](server::World& world) { world.roles.at(player.roleId).gem = 0; });
  Open();
  const auto input = ui->_anchorCenter->FindDeep("Input")->Get<TextInput>();
  const auto ask = [&] {
    Key("Return");
    WaitForAnswers();
    EXPECT_TRUE(Shows(Text("PayStore_Tip_LackGem")));
    EXPECT_FALSE(input->HasFocus()) << "Enter is for the box";
  };
  Type("Northwind");
  ask();
  Tap("Cancel");
  // There is no tap on the field before this: after "Cancel" the focus must be back, with the
  // cursor behind the old text.
  Type("s");
  EXPECT_EQ(input->Text(), "Northwinds");

  ask();
  Tap("OK");
  Frame(2);
  const auto store = world.First<PanelGameStore>();
  ASSERT_TRUE(store);
  EXPECT_FALSE(input->HasFocus()) << "he is in the store";
  // The focus belongs to the store while that is open, and returns to the field once it closes.
  ClosePopup(store);
  Frame();
  Type("7");
  EXPECT_EQ(input->Text(), "Northwinds7");
}

TEST_F(RenameTest, ChecksTheNameFirst) {
  Open();
  const auto input = ui->_anchorCenter->FindDeep("Input")->Get<TextInput>();
  Tap("Rename");
  EXPECT_FALSE(UIManager::IsWaiting()) << "there is nothing to send";
  Enter("TheModerator客服");
  Tap("Rename");
  EXPECT_TRUE(Shows(Text("CREATE_CHARACTER_NOT_NULL")));
  EXPECT_EQ(input->Text(), "TheModerator") << "what can be taken out is gone";
  // Nine of these characters are refused and eight are accepted. Each counts as two, so nine make
  // 18 and eight make 16, the most that a name may have.
  Enter("一二三四五六七八九");
  Tap("Rename");
  EXPECT_FALSE(UIManager::IsWaiting());
  Enter("一二三四五六七八");
  TapAtOnce(PixelsOf(LabelOf("Rename")->GetObject()));
  EXPECT_TRUE(UIManager::IsWaiting());
  WaitForAnswers();
  EXPECT_THAT(names, ElementsAre("一二三四五六七八"));
}

TEST_F(RenameTest, LetsThePlayerTypeOnAfterARefusal) {
  server::Player other(server);
  other.SignIn("D@2");
  other.Ask<server::LobbySaveNameReq, server::LobbySaveNameRep>({.sessionId = other.role.sessionId, .name = "Taken"});
  Open();
  // The rounds build on the same field. Nothing is sent for the empty one; the second is stopped
  // by the check, which cuts the text to "Taken"; the third sends that and is refused as another's
  // name; the fourth adds the 7. Refusals here must keep both the text and the focus.
  for (const char* typed : {"", "Taken客服", "", "7"}) {
    Type(typed);
    Key("Return");
    WaitForAnswers();
  }
  EXPECT_THAT(names, ElementsAre("Taken7"));
}

TEST_F(RenameTest, TellsNobodyOnceItIsClosed) {
  Open();
  Enter("Northwind");
  TapAtOnce(PixelsOf(LabelOf("Rename")->GetObject()));
  // The window is gone while its request is still under way, so the answer finds nobody who may
  // pass it on.
  world.First<PanelChangeRoleName>()->GetObject().Destroy();
  WaitForAnswers();
  EXPECT_THAT(names, IsEmpty());
}

TEST_F(RenameTest, GivesANewRoleTheNameOfItsAccount) {
  server.Visit([&](server::World& world) { world.roles.at(player.roleId).isNamed = false; });
  // The account name has 26 letters and is cut to the 16 that are allowed. The window then sends
  // it and closes without the player doing anything.
  GameLobbyManager::EnterBattleData.userName = "ThisIsAVeryLongAccountName";
  OpenPopup<PanelChangeRoleName>()->Init(0, Note(), false);
  Wait([&] { return !names.empty(); });
  EXPECT_THAT(names, ElementsAre("ThisIsAVeryLongA"));
  EXPECT_EQ(UIManager::PopupNum(), 0);

  // Where that won't do, he is asked.
  GameLobbyManager::EnterBattleData.userName = "Mr. Smith";
  OpenPopup<PanelChangeRoleName>()->Init(0, Note(), false);
  WaitFor("Rename");
  Picture("rename_forced");
  Enter("Smith");
  Tap("Rename");
  WaitForAnswers();
  // The list still holds the name from the first half, so only its last entry is looked at.
  EXPECT_EQ(names.back(), "Smith");
}

/// The role is in a battle, where a city is his.
struct CityNameTest : NameTest {
  // Stands in for the battle scene: it answers the gate's challenge with the request to enter,
  // then remembers the capital from the role's data. That data comes again after a change, so
  // `name` follows the server.
  struct Visitor : Component {
    void OnChallenge(const gate::protocol::gate::Challenge::Data&) {
      SocketWorker::Send<ls::protocol::role::EnterBattleFromLobbyReq>(GameLobbyManager::EnterBattleData);
    }
    void OnSynRoleInfo(const SynRoleInfo::Data& info) {
      city = {info.roleId, info.capitalId};
      name = info.capitalName.Stored();
    }
    protocol::common::MapObjId city;
    std::string name;
  };

  CityNameTest() {
    const auto copy = player.QueueForFirstBattle();
    // The role joins on the server first, since the client can only enter a battle that it belongs
    // to. The listeners are added before connecting, or the challenge could arrive with nobody to
    // answer it.
    server.Visit([&](server::World& world) { world.battles.at(copy.id)->Join(world.roles.at(player.roleId)); });
    GameLobbyManager::EnterBattleData.id = copy.id;
    GameLobbyManager::EnterBattleData.battleId = copy.battleId;
    const auto players = Object::Create("players")->Add<PlayerManager>();
    SocketWorker::AddProtListener<gate::protocol::gate::Challenge>(visitor.Get(), &Visitor::OnChallenge);
    SocketWorker::AddProtListener<SynRoleInfo>(visitor.Get(), &Visitor::OnSynRoleInfo);
    SocketWorker::Instance()->ConnectBattleField(copy.ip.Stored() + ":" + copy.port.Stored());
    // A nonzero instance shows that the role's data has arrived, and `city` can be used from here
    // on.
    Wait([&] { return visitor->city.instance != 0; });
    // This changes only what the client believes. With a price of 20 and 5 crystals in hand, the
    // window has to offer the other 15 in diamonds.
    players->MainPlayer()._crystal = 5;
  }
  void Open() {
    OpenPopup<PanelChangeRoleName>()->Init(0, Note(), true, CityChangeNameInfo{visitor->city, 20},
                                           ChangeNameType::City);
    Frame();
  }

  // Made before the constructor's body runs, which registers it as a listener.
  Ref<Visitor> visitor = Object::Create("visitor")->Add<Visitor>();
};

TEST_F(CityNameTest, NamesCitiesForCrystals) {
  Open();
  Picture("rename_city");
  EXPECT_TRUE(Shows("15 of them in diamonds"));
  // All of these are caught by the client, so no request may start and the field keeps the focus.
  // Six Chinese characters are already too many, as are eleven Latin letters.
  const std::pair<const char*, const char*> bad[] = {{"Elevenchars", "CREATE_CITYNAME_ERROR"},
                                                     {"一二三四五六", "CREATE_CITYNAME_ERROR"},
                                                     {"Capital7", "CREATE_CITYNAME_ERROR3"},
                                                     {"Port Said", "CREATE_CHARACTER_NOT_NULL"}};
  for (const auto& [name, error] : bad) {
    Enter(name);
    Tap("Rename");
    EXPECT_TRUE(Shows(Text(error))) << name;
    EXPECT_FALSE(UIManager::IsWaiting());
    EXPECT_TRUE(ui->_anchorCenter->FindDeep("Input")->Get<TextInput>()->HasFocus()) << name;
  }
  Enter("PortSaid");
  Tap("Rename");
  WaitForAnswers();
  EXPECT_THAT(names, ElementsAre("PortSaid"));
  Wait([&] { return visitor->name == "PortSaid"; });
  // The server had 100 crystals for the role and takes the whole price of 20 from them, whatever
  // the client showed.
  EXPECT_EQ(Role().crystal, 80) << "the server knows better what he has";
}

TEST_F(CityNameTest, LeavesTheWindowOpenWhenTheServerRefuses) {
  server.Visit([&](server::World& world) {
    server::Role& role = world.roles.at(player.roleId);
    role.crystal = role.gem = 0;  // diamonds would make up for the crystals
  });
  Open();
  Enter("PortSaid");
  Tap("Rename");
  WaitForAnswers();
  EXPECT_THAT(names, IsEmpty());
  EXPECT_TRUE(Shows("Rename"));
}

TEST_F(CityNameTest, TellsTheBattleThatTheRoleHasAnotherName) {
  OpenPopup<PanelChangeRoleName>()->Init(500, Note());
  Frame();
  Enter("Northwind");
  Tap("Rename");
  // Reads the owner's name as it stands on the city in the battle, which is kept apart from the
  // name in the role's record.
  const auto ownerOfCity = [&] {
    std::string name;
    server.Visit([&](server::World& world) {
      name = world.FindBattle(GameLobbyManager::EnterBattleData.id)->Find(visitor->city)->seen.pName.Stored();
    });
    return name;
  };
  Wait([&] { return ownerOfCity() == "Northwind"; });
}

TEST_F(NameTest, ChangesTheArmyAndKeepsTheName) {
  GameLobbyManager::EnterBattleData.userName = player.role.roleName;
  std::string army;
  OpenPopup<PanelChangeArmyInfo>()->Init(12, 2, 3, {nullptr, [&](int32_t number, int32_t type, int32_t grade) {
                                                      army = fmt::format("{}/{}/{}", number, type, grade);
                                                    }});
  Frame();
  EXPECT_TRUE(Shows("Armoured Division No. 12"));
  Picture("army");
  Turn("Armoured", "AddArmyType");
  Tap("Save");
  WaitForAnswers();
  // Only the type moves, from 2 to 3; the number 12 and the grade 3 are handed back as they came.
  EXPECT_EQ(army, "12/3/3");
  EXPECT_EQ(Role().armyType, 3);
  EXPECT_EQ(Role().name.Stored(), player.role.roleName.Stored());

  army.clear();
  // Type and grade 99 don't exist, so the window falls back to the first of each.
  OpenPopup<PanelChangeArmyInfo>()->Init(1, 99, 99, {nullptr, [&](auto...) { army = "changed"; }});
  Frame();
  EXPECT_TRUE(Shows("Infantry Regiment No. 1"));
  Tap(ui->_anchorCenter->FindDeep("Close"));
  EXPECT_EQ(army, "") << "nothing was saved";
}

TEST_F(NameTest, MakesARoleByHand) {
  server::Player newcomer(server);
  // Signing in creates an account without a role, which is the state that this window is for.
  const int32_t userId = newcomer.Ask<server::AuthReq, server::AuthRep>({.wid = "D@new"}).userId;
  GameLobbyManager::EnterBattleData.userId = userId;
  OpenPopup<PanelCreateCharacter>();
  Pass(2);
  Picture("create_character");
  const auto input = ui->_anchorCenter->FindDeep("Input")->Get<TextInput>();
  // The proposals come from the lobby, so early taps may find none yet. The limit keeps the loop
  // from running forever if none ever come.
  for (int i = 0; input->Text().empty() && i < 1000; ++i) Tap(ui->_anchorCenter->FindDeep("Dice"));
  EXPECT_NE(input->Text(), "") << "the lobby proposes names";
  // The space makes the name unacceptable, so the window must stay open.
  Enter("no way");
  Tap("Take command");
  EXPECT_EQ(UIManager::PopupNum(), 1);
  Enter("Ashford");
  Tap("Take command");
  EXPECT_EQ(UIManager::PopupNum(), 0);

  ASSERT_TRUE(Wait([&] {
    // The account's role number stays 0 until the server has made the role. Storing it in `player`
    // lets `Role` read the new one below.
    server.Visit([&](server::World& world) { player.roleId = world.accounts.at(userId).roleId; });
    return player.roleId != 0;
  }));
  EXPECT_EQ(Role().name.Stored(), "Ashford");
  EXPECT_EQ(Role().headId.Stored(), "role_icon_1");
}

}  // namespace
}  // namespace kx
