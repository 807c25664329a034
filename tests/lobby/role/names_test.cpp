#include "chat/ForbidenPhaseManager.hpp"
#include "lobby/role/PanelChangeArmyInfo.hpp"
#include "lobby/role/PanelChangeRoleName.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "server/world.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct NameTest : OnlineTest {
  server::Role Role() {
    server::Role role;
    server.Visit([&](server::World& world) { role = world.roles.at(player.roleId); });
    return role;
  }
  void Enter(const std::string& text, const char* field = "Input") {
    const auto input = ui->_anchorCenter->FindDeep(field)->Get<TextInput>();
    input->SetText("");
    Tap(&input->GetObject());
    Type(text);
  }
  /// The arrow beside what is chosen now.
  void Turn(const std::string& chosen, const char* handler) {
    for (auto& button : Shown(chosen)->GetObject().Parent()->AllBelow<Button>()) {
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
  Turn("Infantry", "ReduceArmyType");
  Turn("Regiment", "AddArmyGrade");
  Turn("Brigade", "AddArmyGrade");
  EXPECT_TRUE(Shown("Mountain Division No. 7"));
  Press("Take command");
  WaitForAnswers();
  EXPECT_THAT(names, ElementsAre("Ashford7"));
  const server::Role role = Role();
  EXPECT_EQ(role.name.Stored(), "Ashford7");
  EXPECT_THAT(std::tuple(role.armyNumber, role.armyType, role.armyGrade), std::tuple(7, 5, 3));

  Pass(2);
  EXPECT_TRUE(Shown("3s"));
  EXPECT_FALSE(Shown("Take command"));
  Picture("first_name_waiting");
}

TEST_F(FirstNameTest, SaysWhatIsWrongWithAName) {
  server::Player other(server);
  other.SignIn("D@2");
  other.Ask<server::LobbySaveNameReq, server::LobbySaveNameRep>({.sessionId = other.role.sessionId, .name = "Taken"});
  const struct {
    const char *name, *error, *left;
  } cases[] = {{"", "Creat_Name_errornull", ""},
               {"Seventeen17Letter", "CREATE_CHARACTER_ERROR", "Seventeen17Letter"},
               {"two words", "CREATE_CHARACTER_NOT_NULL", ""},
               {"AModerator", "CREATE_CHARACTER_NOT_NULL", ""},
               {"taken", "err_description_3", ""}};
  for (const auto& c : cases) {
    Enter(c.name);
    Press("Take command");
    WaitForAnswers();
    Frame();
    EXPECT_TRUE(Shown(Text(c.error))) << c.name;
    Press("OK");
    EXPECT_EQ(ui->_anchorCenter->FindDeep("Input")->Get<TextInput>()->Text(), c.left);
  }
  EXPECT_FALSE(Role().isNamed);
  EXPECT_THAT(names, IsEmpty());
}

TEST_F(FirstNameTest, DrawsNamesThatWillDo) {
  std::set<std::string> drawn;
  const auto input = ui->_anchorCenter->FindDeep("Input")->Get<TextInput>();
  for (int i = 0; i < 5; ++i) {
    Tap(ui->_anchorCenter->FindDeep("Dice"));
    WaitForAnswers();
    drawn.insert(input->Text());
    std::string error;
    EXPECT_FALSE(ForbidenPhaseManager::CheckHasForbidenPhase(input->Text(), error, true)) << input->Text() << error;
  }
  EXPECT_GT(drawn.size(), 1u);
}

struct RenameTest : NameTest {
  RenameTest() {
    server.Visit([&](server::World& world) { world.roles.at(player.roleId).isNamed = true; });
  }
  void Open() {
    OpenPopup<PanelChangeRoleName>({.isDimming = false})->Init(500, Note());
    Frame();
  }
};

TEST_F(RenameTest, CostsDiamonds) {
  for (const char* name : {"Northwind", "Southwind"}) {
    Open();
    Picture("rename");
    Enter(name);
    Press("Rename");
    WaitForAnswers();
  }
  EXPECT_THAT(names, ElementsAre("Northwind"));
  EXPECT_TRUE(Shown(Text("PayStore_Tip_LackGem")));
  EXPECT_EQ(Role().name.Stored(), "Northwind");
  EXPECT_EQ(Role().gem, 0);
}

TEST_F(RenameTest, ChecksTheNameFirst) {
  Open();
  const auto input = ui->_anchorCenter->FindDeep("Input")->Get<TextInput>();
  Press("Rename");
  EXPECT_FALSE(UIManager::IsWaiting()) << "there is nothing to send";
  Enter("TheModerator客服");
  Press("Rename");
  EXPECT_TRUE(Shown(Text("CREATE_CHARACTER_NOT_NULL")));
  EXPECT_EQ(input->Text(), "TheModerator") << "what can be taken out is gone";
  Enter("一二三四五六七八九");
  Press("Rename");
  EXPECT_FALSE(UIManager::IsWaiting());
  Enter("一二三四五六七八");
  Press("Rename");
  EXPECT_TRUE(UIManager::IsWaiting());
  WaitForAnswers();
  EXPECT_THAT(names, ElementsAre("一二三四五六七八"));
}

TEST_F(RenameTest, TellsNobodyOnceItIsClosed) {
  Open();
  Enter("Northwind");
  Press("Rename");
  world.First<PanelChangeRoleName>()->GetObject().Destroy();
  WaitForAnswers();
  EXPECT_THAT(names, IsEmpty());
  EXPECT_THAT(exceptions, IsEmpty());
}

TEST_F(RenameTest, GivesANewRoleTheNameOfItsAccount) {
  server.Visit([&](server::World& world) { world.roles.at(player.roleId).isNamed = false; });
  GameLobbyManager::EnterBattleData.userName = "ThisIsAVeryLongAccountName";
  OpenPopup<PanelChangeRoleName>()->Init(0, Note(), false);
  while (names.empty()) WaitForAnswers();
  EXPECT_THAT(names, ElementsAre("ThisIsAVeryLongA"));
  EXPECT_EQ(UIManager::PopupNum(), 0);

  // Where that won't do, he is asked.
  GameLobbyManager::EnterBattleData.userName = "Mr. Smith";
  OpenPopup<PanelChangeRoleName>()->Init(0, Note(), false);
  while (!Shown("Rename")) WaitForAnswers();
  Picture("rename_forced");
  Enter("Smith");
  Press("Rename");
  WaitForAnswers();
  EXPECT_EQ(names.back(), "Smith");
}

TEST_F(NameTest, ChangesTheArmyAndKeepsTheName) {
  GameLobbyManager::EnterBattleData.userName = player.role.roleName;
  std::string army;
  OpenPopup<PanelChangeArmyInfo>()->Init(12, 2, 3, {nullptr, [&](int32_t number, auto& type, auto& grade) {
                                                      army = ArmyChoice::NameOf(number, type, grade);
                                                    }});
  Frame();
  EXPECT_TRUE(Shown("Armoured Division No. 12"));
  Picture("army");
  Turn("Armoured", "AddArmyType");
  Press("Save");
  WaitForAnswers();
  EXPECT_EQ(army, "Airborne Division No. 12");
  EXPECT_EQ(Role().armyType, 3);
  EXPECT_EQ(Role().name.Stored(), player.role.roleName.Stored());

  army.clear();
  OpenPopup<PanelChangeArmyInfo>()->Init(1, 99, 99, {nullptr, [&](auto...) { army = "changed"; }});
  Frame();
  EXPECT_TRUE(Shown("Infantry Regiment No. 1"));
  Tap(ui->_anchorCenter->FindDeep("Close"));
  EXPECT_EQ(army, "") << "nothing was saved";
}

}  // namespace
}  // namespace kx
