/*
 * Opens the boxes, the waiting mask and the short messages of UIManager, and operates them as a
 * player would, by taps, keys and the passing of time. The tests look at what the callbacks were
 * told, at how many popups are left, and at what is shown and where. Several open one thing on top
 * of another, because boxes, mask and messages share the screen and have to agree on who lies
 * above and who gets the input.
 */
#include "app/device/GameAndroidManager.hpp"
#include "app/scenes/Logo.hpp"
#include "app/scenes/Scenes.hpp"
#include "base/format.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "protocol/client.hpp"
#include "tests/ui/fixture.hpp"
#include "ui/boxes/PanelErrMsgZone.hpp"
#include "ui/boxes/panelMessageBoxGroup.hpp"

namespace kx {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Boxes : PanelTest {
  /// A panel that asks, and can be closed meanwhile.
  struct Asker : Component {
    std::vector<int> answers;
    // Keeps every answer in order, so that one which came twice, or for the wrong box, shows up in
    // the list.
    void OnAnswer(int button) { answers.push_back(button); }
  };
  Ref<Asker> MakeAsker() { return Object::Create("asker", ui->_anchorCenter)->Add<Asker>(); }
};

TEST_F(Boxes, TellWhoAskedWhatWasPressed) {
  const auto asker = MakeAsker();
  const MessageBoxText box{
      .title = "Sell it?", .text = "Sell the 3rd division?", .buttons = {"Sell", "Keep"}, .showClose = true};
  for (const char* button : {"Sell", "Keep"}) {
    UIManager::ShowMessageBox(box, {asker.Get(), &Asker::OnAnswer});
    Picture("message_box");
    Tap(button);
  }
  // Closing isn't one of the buttons. These are numbered from 0 in the order of the list, and the
  // cross answers -1.
  const auto last = UIManager::ShowMessageBox(box, {asker.Get(), &Asker::OnAnswer});
  Frame();
  Tap(last->FindDeep("Close"));
  EXPECT_THAT(asker->answers, ElementsAre(0, 1, -1));
  EXPECT_EQ(UIManager::PopupNum(), 0);

  // Confirm calls back for a yes only. Both answers are given here, yet 100 is added once.
  for (const char* answer : {"MESSAGEBOX_NO", "MESSAGEBOX_YES"}) {
    UIManager::Confirm("Sell all?", {nullptr, [&] { asker->answers.push_back(100); }});
    Tap(Text(answer));
  }
  EXPECT_THAT(asker->answers, ElementsAre(0, 1, -1, 100));

  // The callback is tied to the asker by its first part. Once that is destroyed, OK still closes
  // the box, but the callback must not run, as it could reach into a panel that is gone.
  UIManager::ShowMessageBox({.text = "Only to read."}, {asker.Get(), [&](int) { FAIL() << "his panel is gone"; }});
  asker->GetObject().Destroy();
  Tap(Text("OK"));
  EXPECT_EQ(UIManager::PopupNum(), 0);
}

TEST_F(Boxes, HoldBackAllOtherTouchesUntilTheyAreAnswered) {
  OpenText(R"(<Object size="1000,700"><Button literal="Behind" place="topLeft"/></Object>)", false);
  const std::function<void()> questions[] = {
      [] { UIManager::Confirm("Sell it?", {}); },
      [] { UIManager::ShowCostBox({}, true, {}, "Build", "A barracks?", "Yes", "No"); },
      [] { UIManager::ShowDiamondCostBox("Finish now?", 10, {}); },
      [] { UIManager::ShowCrystalCostBox("Finish now?", 10, {}); },
      [] { UIManager::ShowMoneyCostBox("Buy", "A chest?", 1, "USD", {}); },
      [] { UIManager::ShowAttackRemoveProtectMsgBox({}); },
  };
  // Each kind of box has to block the button by itself. It is then removed without an answer, and
  // the button must be free again before the next one opens.
  for (const auto& ask : questions) {
    ask();
    Frame();
    EXPECT_FALSE(CanTap("Behind")) << UIManager::TopPopup()->name;
    UIManager::RemovePopupPanel();
    EXPECT_TRUE(CanTap("Behind"));
  }
}

TEST_F(Boxes, GetKeysOnlyWhenNothingLiesOverThem) {
  ui->GetObject().Add<GameAndroidManager>();
  std::vector<std::string> answers;
  const auto ask = [&](const std::string& text) {
    // The text is captured by value because the box outlives this call; `answers` lives until the
    // end of the test.
    UIManager::ShowMessageBox({.text = text, .showClose = true}, {nullptr, [&answers, text](int button) {
                                                                    answers.push_back(text + std::to_string(button));
                                                                  }});
  };
  ask("Lower");
  ask("Upper");
  UIManager::ShowInfo("NOTE");
  Frame();
  // The note lies over both boxes, so Return reaches neither of them. Escape takes away the note
  // alone and leaves the two.
  Key("Return");
  EXPECT_THAT(answers, IsEmpty());
  Key("Escape");
  EXPECT_EQ(UIManager::PopupNum(), 2);
  // A box that has just come to the front doesn't take keys yet. After half a second Return
  // answers Upper with 0, the second Return comes too early for Lower, and Escape then closes that
  // with -1.
  Pass(0.5f);
  Key("Return");
  Key("Return");  // the second of a double press
  Key("Escape");
  EXPECT_THAT(answers, ElementsAre("Upper0", "Lower-1"));
  EXPECT_EQ(UIManager::PopupNum(), 0);

  // Here no time passes between the opening and the keys, so neither of them may answer.
  ask("Sudden");
  for (const char* key : {"Return", "Escape"}) HoldKey(key, 0);
  EXPECT_EQ(UIManager::PopupNum(), 1) << "he still means what was there";
}

TEST_F(Boxes, GrowWithTheirTextAndStayOnTheScreen) {
  std::string text = "The lobby server reports:";
  const auto root = UIManager::ShowMessageBox(
      {.title = "A very long title that nobody would ever give to a message box", .text = text});
  // The lines are added after the box has opened, so it has to be laid out again as it grows.
  for (int i = 0; i < 60; ++i)
    root->Get<KXMessageBox>()->AppendMsg("Line " + std::to_string(i) + ": a supply column was lost");
  Picture("message_box_long");
  const auto button = LabelOf(Text("OK"));
  // Positions count from the middle of the screen, hence half the height is the edge. If the
  // button went beyond it, nobody could close the box.
  EXPECT_LT(std::abs(button->GetObject().WorldPosition().y), Screen::HEIGHT / 2);
  Tap(Text("OK"));
  EXPECT_EQ(UIManager::PopupNum(), 0);
}

TEST_F(Boxes, EndTheWaitingThatTheyTellOf) {
  UIManager::BeginWaiting(ui, UIWaitingEndType::Close, "");
  // The first call decides how the waiting ends. If this one replaced it, the client would start
  // anew after the time is up, instead of showing a box.
  UIManager::BeginWaiting(ui, UIWaitingEndType::Login, "ignored");
  Picture("waiting");
  EXPECT_TRUE(UIManager::IsWaiting());
  EXPECT_TRUE(screen.At({300, 300}));
  Pass(31);
  EXPECT_TRUE(Shows(Text("CONNECTING_BUSY")));
  // Whatever opens meanwhile, the box has to stay above the mask.
  UIManager::ShowInfo("NOTE");
  Picture("waiting_box");
  // The answer has to end the waiting and remove the mask. With the note gone as well, nothing may
  // be left in the middle of the screen.
  Tap(Text("MESSAGEBOX_YES"));
  EXPECT_FALSE(UIManager::IsWaiting());
  UIManager::RemovePopupPanel();
  EXPECT_FALSE(screen.At({}));

  // Ending has to stop the clock too: 41 s after the beginning, a clock still running would have
  // opened the box. The second EndWaiting has no waiting left to end.
  UIManager::BeginWaiting(ui);
  Pass(10);
  UIManager::EndWaiting(ui);
  UIManager::EndWaiting(ui);
  Pass(31);
  EXPECT_EQ(UIManager::PopupNum(), 0);

  UIManager::BeginWaiting(ui);
  Pass(0.5f);
  UIManager::EndWaiting(ui);
  EXPECT_TRUE(screen.IsKnown(Vec2{200, 0})) << "it is seen through the mask";
}

TEST_F(Boxes, StartTheClientAnewWhenTheSignInGetsNoAnswer) {
  UIManager::BeginWaiting(ui, UIWaitingEndType::Login, "ConnectError_AuthReq");
  // 29 s are still within the limit and 31 s are beyond it. No box asks first in this case; the
  // scene changes by itself.
  Pass(29);
  EXPECT_NE(world.Scene(), Scenes::Start);
  Pass(2);
  EXPECT_EQ(world.Scene(), Scenes::Start);
}

TEST_F(Boxes, StartTheClientAnewOnlyForTheFirstError) {
  struct Reloads : Component {
    void Count() { ++count; }
    int count = 0;
  };
  const auto reloads = Object::Create("reloads")->Add<Reloads>();
  Logo::OnReload.Add(reloads.Get(), &Reloads::Count);
  UIManager::ShowConnectionError("ConnectError_AuthReq");
  UIManager::ShowConnectionError("ConnectError_GateWay");
  EXPECT_EQ(reloads->count, 1);
  // Once the client is to start anew, no box is opened and the result is empty. Whoever uses the
  // returned object has to test it first.
  EXPECT_FALSE(UIManager::ShowMessageBox({.text = "too late"}));
}

TEST_F(Boxes, ShowWhatSomethingCosts) {
  std::vector<int> answers;
  UIManager::ShowCostBox({nullptr, [&](int button) { answers.push_back(button); }}, true,
                         {{"clock", "1h20m"}, {"people", "[FF0000]1200"}, {"money", "60"}, {"steel", "25"}},
                         "Tank factory", "Build a tank factory of level 3?", "Build", "Not now");
  Picture("cost_box");
  Tap("Build");
  // This box has no callback, so "Not now" leaves nothing in `answers`.
  UIManager::ShowCostBox({}, true, {{"money", "60"}}, "Tank factory", "Repair it?", "Repair", "Not now");
  Picture("cost_box_one");
  // The parent of the label holds the whole entry, and its bounds are taken relative to the
  // central anchor. A single cost has to stand in the middle, within one unit of 0.
  EXPECT_NEAR(BoundsOf(*LabelOf("60")->GetObject().Parent(), *ui->_anchorCenter)->Center().x, 0, 1);
  Tap("Not now");
  // A price of 0 is shown as free, but still has to be confirmed.
  UIManager::ShowDiamondCostBox("Finish it now?", 0, {nullptr, [&] { answers.push_back(10); }});
  EXPECT_TRUE(Shows(Text("LobbyOfficerRecruit_Free")));
  Tap(Text("MsgBox_OK"));
  EXPECT_THAT(answers, ElementsAre(0, 10));
  EXPECT_EQ(UIManager::PopupNum(), 0);
}

TEST_F(Boxes, StopAskingWhenThePlayerSaysSo) {
  int attacks = 0;
  const auto attack = [&] { UIManager::ShowAttackRemoveProtectMsgBox({nullptr, [&] { ++attacks; }}); };
  // The tick counts only together with a yes. After the refusal the box comes again; after the
  // consent the third attack goes ahead without one, which makes 2.
  attack();
  Picture("protection");
  Tap(Text("LoginNotShow_DontAsk"));
  Tap(Text("LoginNotShow_Cancer"));
  EXPECT_EQ(attacks, 0);
  attack();
  Tap(Text("LoginNotShow_DontAsk"));
  Tap(Text("LoginNotShow_Sure"));
  attack();
  EXPECT_EQ(attacks, 2);
}

TEST_F(Boxes, OfferNewProtectionWhenNothingElseIsOpen) {
  const auto players = Object::Create("players")->Add<PlayerManager>();
  players->MainPlayer()._id = 1001;
  // Makes a new object at each call. The two requests for the player's own city are equal in
  // content but not in address.
  const auto city = [](int64_t owner) {
    auto made = std::make_shared<CityAttr>();
    made->id.owner = owner;
    made->name = "Port Arthur";
    return made;
  };
  const std::string question = Format(Text("AddProtect_Content"), "Port Arthur");
  UIManager::ShowInfo("NOTE");
  UIManager::ShowLoseProtectMsgBox(city(7));  // somebody else's
  UIManager::ShowLoseProtectMsgBox(city(1001));
  UIManager::ShowLoseProtectMsgBox(city(1001));
  // The note is still open, so the question has to wait, however many frames pass.
  Frame(3);
  EXPECT_FALSE(Shows(question));
  UIManager::RemovePopupPanel();
  Frame(2);
  EXPECT_TRUE(Shows(question));
  // One answer has to be enough, although the question was asked for twice. A second box would
  // show in the number of popups.
  Tap(Text("AddProtect_Cancer"));
  Frame(2);
  EXPECT_EQ(UIManager::PopupNum(), 0);
}

TEST_F(Boxes, LeaveBeginnersAlone) {
  int goneOn = 0;
  // With nothing to show, the callback has to run all the same, or whatever was to follow the
  // events would never start.
  UIManager::ShowEvents({nullptr, [&] { ++goneOn; }});
  UIManager::ShowGang();
  EXPECT_EQ(goneOn, 1);
  EXPECT_EQ(UIManager::PopupNum(), 0);
}

TEST_F(Boxes, LetMessagesGoOneAfterTheOther) {
  const auto isShown = [&](const char* text) { return Shows(text); };
  UIManager::BeginWaiting(ui);
  UIManager::ShowErrorMessage("The harbour is ours.", true);
  UIManager::ShowErrorMessage("There is no way to this place.");
  UIManager::ShowErrorMessage("There is no way to this place.");
  EXPECT_TRUE(UIManager::IsWaiting()) << "who pays could do so twice";
  UIManager::EndWaiting(ui);
  Picture("toasts");
  // The hidden pattern and two messages make 3. The repeated one must not add a fourth.
  EXPECT_EQ(ui->_anchorCenter->FindDeep("List")->ChildCount(), 3u);  // with the hidden pattern
  EXPECT_GT(LabelOf("The harbour is ours.")->GetObject().WorldPosition().y,
            LabelOf("There is no way to this place.")->GetObject().WorldPosition().y);
  // The messages end one by one: at this point the first has gone and the second is still there,
  // though they were shown together.
  Pass(2.9f);
  EXPECT_FALSE(isShown("The harbour is ours."));
  EXPECT_TRUE(isShown("There is no way to this place."));
  Pass(2);
  EXPECT_FALSE(isShown("There is no way to this place."));

  const std::string advice =
      "That city is too strong for the troops that you have sent. Call them back, and form more of them.";
  // The time on the screen depends on the length of the text. This one still stands after 3.5 s
  // and has gone after 6.5 s.
  UIManager::ShowErrorMessage(advice);
  Pass(3.5f);
  EXPECT_TRUE(isShown(advice.c_str())) << "nobody reads that in two seconds";
  Pass(3);
  EXPECT_FALSE(isShown(advice.c_str()));

  UIManager::ShowErrorMessage("The harbour is ours.", true);
  Pass(0.3f);
  UIManager::ShowMessageBox({.title = "Sell it?", .text = "Sell all?", .buttons = {"Sell", "Keep"}});
  Pass(0.3f);
  Picture("toast_below_title");
  // y grows upwards, so the message has to end up below the buttons of a box that opened after it.
  EXPECT_LT(LabelOf("The harbour is ours.")->GetObject().WorldPosition().y,
            LabelOf("Keep")->GetObject().WorldPosition().y)
      << "it lay on the title";
  Tap("Keep");
  Pass(3);

  // The oldest ones make room for what would lie below the screen.
  for (int i = 1; i <= 12; ++i) UIManager::ShowErrorMessage("Message " + std::to_string(i));
  Pass(1);
  // Newer messages lie lower, so if the last of the twelve is above the lower edge, the others are
  // too.
  EXPECT_GT(LabelOf("Message 12")->GetObject().WorldPosition().y, -Screen::HEIGHT / 2);
}

}  // namespace
}  // namespace kx
