/*
 * Tests the mailbox from the player's taps to the lobby's records and back. Mail comes either from
 * the server itself or from Monty, a second player who sends ordinary requests; results are read
 * from the client's list, from the role on the server, or through Monty's own mailbox. Many tests
 * set up trouble with server->Break before a tap and lift it with Mend before trying again. Others
 * deliver a list that is out of date and check that it doesn't undo what was deleted or collected
 * since.
 */
#include <gmock/gmock.h>

#include "app/scenes/Logo.hpp"
#include "engine/device/device.hpp"
#include "mail/MailManager.hpp"
#include "mail/PanelLobbyMailNew.hpp"
#include "server/battle/battle.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/mail.hpp"
#include "server/words.hpp"
#include "store/boxes/ShowInfo.hpp"
#include "tests/mail/social.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::social;
using testing::ElementsAre;

struct MailTest : SocialTest {
  void Receive(const server::Mail& mail) {
    // Puts the mail into the mailbox on the server's side, as mail of the game and not of a
    // player.
    OnRole([&](server::World& world, server::Role& me) { server::SendMail(world, me, mail); });
  }
  // A mail with 50 diamonds and 700 gold, the figures that the tests below look for. Its title is
  // a key, so the tests find it by its localized text.
  void ReceiveSupplies() {
    Receive({.title = server::Words("MAIL_SUPPLIES"),
             .content = server::Words("MAIL_SUPPLIES_TEXT"),
             .goods = {{Good::DIAMONDS, 50}, {Good::GOLD, 700}}});
  }
  void MontyWrites(const std::string& title, const std::string& content) {
    const auto reply = MontyAsks<LobbySendPersionalMailReq, LobbySendPersionalMailRes>(
        {.receiverName = MyName(), .title = title, .content = content});
    // Makes sure that the lobby took the mail, so that a later wait for it doesn't fail for a
    // reason that is hard to see.
    ASSERT_EQ(reply.retCode, 0);
  }
  void OpenMailbox(size_t mails) {
    Tap("Mail");
    // Waits until the client's list has exactly this many mails, then gives the window two frames
    // to show them.
    Wait([&] { return Titles().size() == mails; });
    Frame(2);
  }
  // Gives the titles in the order of the client's list, including rows that are scrolled out of
  // sight. Being static, it can be used in lambdas that capture nothing.
  static std::vector<std::string> Titles() {
    std::vector<std::string> titles;
    for (const LobbyMail& mail : MailManager::Instance()->ListMail()) titles.push_back(mail.title.Stored());
    return titles;
  }
  void Write(const std::string& field, const std::string& text) {
    Tap(Named(field));
    // Selects what the field holds, so that the typed text replaces it and isn't added to it.
    Key("Left Ctrl+A");
    Type(text);
  }
  // The row is two levels above the label of the title, and its tick box is looked up from there.
  void Tick(const std::string& title) { Tap(LabelOf(title)->GetObject().Parent(2)->Find("tgSelected")); }
  // Reads the gems from the role on the server, so it doesn't depend on what the client shows.
  int32_t Gems() {
    int32_t gems = 0;
    OnRole([&](auto&, server::Role& me) { gems = me.gem; });
    return gems;
  }
};

TEST_F(MailTest, IsReadAnsweredAndDeleted) {
  MontyWrites("At dawn", "Shall we take the bridge together?");
  OpenMailbox(1);
  Tap("At dawn");
  ASSERT_TRUE(WaitFor("Shall we take the bridge together?"));
  Picture("mail_personal");
  Tap("Reply");
  EXPECT_FALSE(Named("Pick")) << "the receiver is given";
  Write("Body", "With pleasure.");
  Key("Return");
  Type("I bring the tanks, and you the guns. We meet at the old mill before the sun is up, and not a minute later.");
  Picture("mail_writer");
  Tap("Send");
  ASSERT_TRUE(WaitFor("Your mail is on its way."));

  const LobbyMail answer = MontyAsks<LobbyMailListReq, LobbyMailListRes>({}).mailList.First();
  // No subject was written, so the title is made from the body: its first ten characters, "With
  // pleas", and three dots.
  EXPECT_EQ(answer.title.Stored(), "With pleas...");
  EXPECT_EQ(answer.senderName.Stored(), MyName());
  const auto body = MontyAsks<LobbyReadMailReq, LobbyReadMailRes>({.mailId = answer.id}).content;
  // Return must have begun a new line in the letter and not sent it.
  EXPECT_TRUE(body.Stored().starts_with("With pleasure.\nI bring"));

  Tap("At dawn");
  WaitForAnswers();
  Tap(Named("Close"));
  Tick("At dawn");
  Tap("Delete");
  Tap("OK");
  ASSERT_TRUE(WaitFor("Your mailbox is empty"));
  Picture("mail_empty");
}

TEST_F(MailTest, GivesItsAttachmentsOnce) {
  ReceiveSupplies();
  const int32_t before = Gems();
  OpenMailbox(1);
  Tap(Localization::Get("MAIL_SUPPLIES"));
  ASSERT_TRUE(WaitFor("700"));
  Picture("mail_supplies");
  // Mail of the game has no player behind it who could be answered.
  EXPECT_FALSE(LabelOf("Reply")->GetObject().Above<Button>()->IsEnabled());

  server->Break("LobbyTakeAppendixReq", {.code = server::TooManyGoods});
  Tap("Collect");
  ASSERT_TRUE(WaitFor(Localization::GetErrMsg(server::TooManyGoods)));
  server->Mend();
  Tap("Collect");
  // The mailbox, the open mail and the goods received are the three windows.
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 3; })) << "what was received";
  EXPECT_EQ(Gems(), before + 50);
  // Closes the goods and the mail, so that the mail can be opened afresh from the list.
  UIManager::RemovePopupPanel();
  UIManager::RemovePopupPanel();

  Tap(Localization::Get("MAIL_SUPPLIES"));
  WaitForAnswers();
  EXPECT_FALSE(Shows("Collect") || Shows("700"));
}

TEST_F(MailTest, BringsHornsThatTheChatCanUseAtOnce) {
  const int32_t before = GameLobbyManager::hornCnt;
  for (const char* title : {"One", "Two"}) Receive({.title = title, .goods = {{Good::HORN, 5}}});
  OpenMailbox(2);
  Tap("One");
  // The lobby hands out the horns but its answer is lost, so the client must find out by itself
  // that they have been given.
  server->Break("LobbyTakeAppendixReq", {.loss = server::Trouble::Loss::Answer});
  Tap("Collect");
  ASSERT_TRUE(WaitFor(Localization::Get("ConnectError_WaitingTimeOut")));
  server->Mend();
  Tap("OK");
  ASSERT_TRUE(Wait([this] { return !Shows("Collect"); })) << "he has got them, and they would count twice";
  UIManager::RemovePopupPanel();
  Tap("Collect all");
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 2; }));
  // Two mails of 5 horns make 10. Counting the first one again after the lost answer would make
  // 15.
  EXPECT_EQ(GameLobbyManager::hornCnt, before + 10);
}

TEST_F(MailTest, OfTheMonthCardBringsDiamondsEachDayThoughItsIdStays) {
  const auto beginDay = [&](const char* title) {
    OnRole([](server::World& world, auto&) { world.clock.Jump(server::DAY); });
    // The id is the same each day, so the client can't tell by the id alone that a new mail has
    // come.
    Receive({.id = server::Mail::MONTH_CARD_ID, .title = title, .goods = {{Good::DIAMONDS, 50}}});
  };
  beginDay("First day");
  const auto collect = [this] {
    Tap("Collect all");
    ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 2; }));
    UIManager::RemovePopupPanel();
  };
  OpenMailbox(1);
  collect();

  beginDay("Second day");
  MailManager::Instance()->RequestMailAppend();
  ASSERT_TRUE(WaitFor("Second day"));
  Tap("Delete all");
  // The second day's mail has the id of one that was collected, but its own attachments are still
  // there, so it must not be deleted.
  EXPECT_TRUE(WaitFor("Mail with attachments was kept."));
  collect();

  UIManager::RemovePopupPanel();
  beginDay("Third day");
  const int32_t before = Gems();
  // The new list can't arrive, and what the client still holds is the second day's mail, already
  // collected, under the same id.
  server->Break("LobbyMailListReq", {.isCut = true});
  Tap("Mail");
  Pass(1);
  EXPECT_FALSE(LabelOf("Delete all")->GetObject().Above<Button>()->IsEnabled()) << "before it is known what that means";
  server->Mend();
  ASSERT_TRUE(WaitFor("Third day"));
  collect();
  EXPECT_EQ(Gems(), before + 50);

  // The fourth day's mail is on the server while the client still shows the third day's. Deleting
  // by id alone would take the new one along with its diamonds.
  beginDay("Fourth day");
  Tap("Delete all");
  ASSERT_TRUE(WaitFor("Your mailbox is empty"));
  MailManager::Instance()->RequestMailAppend();
  EXPECT_TRUE(WaitFor("Fourth day")) << "only the third day's was deleted";
}

TEST_F(MailTest, CollectsAllOnlyWhenTheLobbyAgreesAndNeverDeletesAllAttachments) {
  ReceiveSupplies();
  ReceiveSupplies();
  MontyWrites("At dawn", "Well?");
  OpenMailbox(3);
  Picture("mail_list");
  Tap("Delete all");
  ASSERT_TRUE(WaitFor("Mail with attachments was kept."));
  // Monty's mail has no attachments and goes, unread as it is; the two with supplies stay.
  EXPECT_EQ(Titles().size(), 2u);

  const int32_t before = Gems();
  server->Break("LobbyTakeAppendixReq", {.code = server::TooManyGoods});
  Tap("Collect all");
  ASSERT_TRUE(WaitFor(Localization::GetErrMsg(server::TooManyGoods)));
  // After a refusal the mark of the attachments must still be there, as nothing was collected.
  EXPECT_TRUE(Named("spFile"));
  server->Mend();
  // Keeps the list as it was before collecting, to be delivered again below as an answer that
  // comes too late.
  const List<LobbyMail> former = MailManager::Instance()->ListMail().Copy();
  Tap("Collect all");
  ASSERT_TRUE(Wait([] { return UIManager::PopupNum() == 2; }));
  // Two mails with 50 diamonds each make 100.
  EXPECT_EQ(Gems(), before + 100);
  UIManager::RemovePopupPanel();
  Push<LobbyMailListRes>({.mailList = former});  // asked for before, and late
  EXPECT_FALSE(Named("spFile"));

  Tap("Delete all");
  EXPECT_TRUE(WaitFor("Mails deleted: 2"));
}

TEST_F(MailTest, DeletesWhatWasTickedHoweverFarTheListHasScrolled) {
  for (int i = 10; i < 40; ++i) Receive({.title = "Order " + std::to_string(i)});
  OpenMailbox(30);
  std::vector<std::string> kept = Titles();
  Tick(kept.front());
  // Turns the wheel until the last row can be tapped, 60 times at most so that the test ends in
  // any case. The comma keeps the frames within the loop.
  for (int i = 0; i < 60 && !CanTap(kept.back()); ++i) Wheel({640, 360}, -3), Frame(3);
  Tick(kept.back());
  Tap("Delete");
  ASSERT_TRUE(WaitFor(Localization::Get("MAIL_CONFIRM_DELETE_HAS_UNREAD")));
  Tap("OK");
  WaitForAnswers();
  // The first and the last mail are gone and the 28 between them are left in their order.
  EXPECT_EQ(Titles(), std::vector(kept.begin() + 1, kept.end() - 1));

  Tap(Named("SelectAll"));
  Tap("Delete");
  Tap("OK");
  EXPECT_TRUE(WaitFor("Your mailbox is empty")) << "those out of sight too";
}

TEST_F(MailTest, IsKeptUnreadFirstAndFollowsTheLobby) {
  // A readState of false means that the mail has been read; those without it count as unread.
  // Unread mail comes first, then the later sendTime, and of two sent at the same time the higher
  // id, so 3 stands before 2.
  Push<LobbyMailListRes>({.mailList = {{.id = 1, .title = "new but read", .sendTime = 9, .readState = false},
                                       {.id = 2, .title = "long title", .sendTime = 5},
                                       {.id = 3, .title = "short", .sendTime = 5},
                                       {.id = 4, .title = "old", .sendTime = 1}}});
  EXPECT_THAT(Titles(), ElementsAre("short", "long title", "old", "new but read"));
  // This answer holds changes, not the whole list: 3 is replaced, 4 is removed, 7 is unknown and
  // passed over, and 1 and 2 stay although they aren't mentioned.
  Push<LobbyMailListRes>(
      {.mailList = {{.id = 3, .title = "read", .sendTime = 5, .readState = false}}, .deleted = {4, 7}});
  EXPECT_THAT(Titles(), ElementsAre("long title", "new but read", "read"));

  GameLobbyManager::EnterBattleData.roleId = monty->roleId;
  MailManager::Instance()->MailRequest();
  // The list must be empty at once, before any answer for the other role arrives.
  EXPECT_TRUE(Titles().empty()) << "another role sees none of them";
}

TEST_F(MailTest, ThatWasDeletedStaysAwayWhenAnOlderListComesLate) {
  MontyWrites("At dawn", "Well?");
  OpenMailbox(1);
  // Asks for the list while the mail still exists; the answer comes after the deletion and must
  // not bring the mail back.
  const uint32_t list = AskSlowly<LobbyMailListReq>("LobbyMailListReq");
  Tick("At dawn");
  Tap("Delete");
  Tap("OK");
  ASSERT_TRUE(WaitFor("Your mailbox is empty"));
  ASSERT_TRUE(WaitForAnswerTo(list));
  EXPECT_TRUE(Titles().empty());
  MontyWrites("At noon", "Then now?");
  MailManager::Instance()->RequestMailAppend();
  // Mail that is really new must still get through after that.
  EXPECT_TRUE(Wait([] { return Titles().size() == 1; }));
}

TEST_F(MailTest, OfPlayersCannotPoseAsTheGameOrCarryLinks) {
  std::string visited;
  // Notes the address in place of opening a browser.
  World::Current().Service<Device>().browser = [&](const std::string& url) { visited = url; };
  const std::string body = R"([ff0000]Go <text="here" url="https://a.example">)";
  // Both mails have the same body. From a player it must appear letter by letter, marks included,
  // and a tap on it must lead nowhere; from the game it becomes "Go here" with a working link.
  MontyWrites("##MAIL_SUPPLIES", body);
  Receive({.title = "Bulletin", .content = body});
  OpenMailbox(2);

  Tap("##MAIL_SUPPLIES");
  Tap(body);
  EXPECT_EQ(visited, "");
  Tap(Named("Close"));
  Tap("Bulletin");
  Tap("Go here");
  EXPECT_EQ(visited, "https://a.example");
}

TEST_F(MailTest, ThatIsRefusedStaysToBeCorrected) {
  OpenMailbox(0);
  Tap("New mail");
  Write("Receiver", "Monti");
  Write("Body", std::string(705, 'x'));
  // The field takes 700 characters, so the last 5 of the 705 are dropped and none are left to
  // write.
  EXPECT_TRUE(Shows("0"));
  Tap("Send");
  ASSERT_TRUE(WaitFor("There is no commander of this name."));
  Key("Escape");
  ASSERT_TRUE(Named("Body")) << "the letter is lost";
  EXPECT_EQ(Named("Body")->Get<TextInput>()->Text().size(), 700u);
  // Correcting the receiver must be enough, with the body still in place.
  Write("Receiver", "Monty");
  Tap("Send");
  EXPECT_TRUE(WaitFor("Your mail is on its way."));

  PanelLobbyMailNew::Open()->SetData(LobbyMail::GangMail);
  EXPECT_TRUE(Shows("Your alliance") && Shows("To all members"));
  Write("Body", "Hello");
  Tap("Send");
  // The role has no alliance, so the lobby refuses even though the window could be opened.
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::NoAlliance)));
}

TEST_F(MailTest, ThatIsBeingWrittenOutlastsANewStartOfTheClient) {
  OpenMailbox(0);
  Tap("New mail");
  Write("Receiver", "Monty");
  Write("Subject", "At dawn");
  Write("Body", "We meet at the old mill.");
  // Opening an empty letter to somebody else must not replace the draft to Monty.
  MailManager::SendPersonalMail("Anna");  // nothing is written in that one
  Logo::Reload();
  Logo::Reload();  // for another reason
  ASSERT_TRUE(WaitForLobby());
  // Looks the field up at each call, as another window is open each time.
  const auto body = [this] { return Named("Body")->Get<TextInput>()->Text(); };
  MailManager::SendPersonalMail("Anna");
  EXPECT_EQ(body(), "") << "it isn't hers";
  UIManager::RemovePopupPanel();
  // Without a name the draft must come back with its receiver, subject and body, so that it can be
  // sent as it is.
  MailManager::SendPersonalMail();
  Tap("Send");
  ASSERT_TRUE(WaitFor("Your mail is on its way."));
  const auto arrived = MontyAsks<LobbyMailListReq, LobbyMailListRes>({}).mailList;
  EXPECT_EQ(arrived.First().title.Stored(), "At dawn");
  MailManager::SendPersonalMail();
  EXPECT_EQ(body(), "");

  Write("Receiver", "Monty");
  Write("Body", "At noon, then.");
  Tap("Send");
  // The client turns to the battle before the answer has come. The draft must be dropped all the
  // same, or the letter could be sent twice.
  GameLobbyManager::OnEnterBattle();
  UIManager::RemovePopupPanel();
  WaitForAnswers();
  MailManager::SendPersonalMail();
  EXPECT_EQ(body(), "") << "it has gone already";
}

TEST_F(MailTest, SendersCanBeInvitedToTheAllianceAndBlocked) {
  OnRole([](server::World& world, server::Role& me) { server::FoundAlliance(world, me, "Otters", "gang_Badge_1002"); });
  // The alliance was founded on the server, so the client has to ask for its role again before it
  // knows of it.
  GameLobbyManager::RequestSynRoleInfo();
  Wait([] { return GameLobbyManager::EnterBattleData.gangId > 0; });
  MontyWrites("Again", "And again.");
  OpenMailbox(1);
  Tap("Again");
  WaitForAnswers();
  const auto sender = LabelOf("From")->GetObject().Parent()->Below<Button>();
  Tap(&sender->GetObject());
  Picture("mail_sender");
  Tap("Invite to alliance");
  EXPECT_TRUE(WaitFor("The invitation is on its way."));
  Tap(&sender->GetObject());
  Tap("Block");
  ASSERT_TRUE(WaitFor("Monty is blocked now."));
  // Sent without MontyWrites, which expects success, because this time the refusal is what counts.
  const auto reply = MontyAsks<LobbySendPersionalMailReq, LobbySendPersionalMailRes>({.receiverName = MyName()});
  EXPECT_EQ(reply.retCode, server::Unwelcome);
}

TEST_F(MailTest, HistoryListsBattlesAndGivesTheirRewards) {
  Tap("Mail");
  Tap("Battles");
  ASSERT_TRUE(WaitFor(Localization::Get("LOBBY_BATTLE_HISTORY_NONE")));
  Tap(Named("Close"));
  // Starts a battle on the server and ends it at once, which leaves an entry with a reward in the
  // history.
  OnRole([](server::World& world, server::Role& me) { world.Match(me, GANNET_STRAIT).End(); });
  WaitForNews();

  Tap("Mail");
  Frame(2);
  // The last child of the button is its red point. It is on while a reward waits and must go out
  // once the reward is collected.
  const auto point = Named("btHistory")->Children().back();
  EXPECT_TRUE(point->IsActive());
  Tap("Battles");
  ASSERT_TRUE(WaitFor("Details"));
  Picture("history");
  Tap("Details");
  WaitFor("Collect");
  Picture("history_result");
  Tap("Collect");
  ASSERT_TRUE(WaitFor("Collected"));
  Tap(Named("Close"));
  EXPECT_FALSE(Named("Tips") || point->IsActive());
}

}  // namespace
}  // namespace kx
