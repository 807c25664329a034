/*
 * Plays diplomacy through the game's own windows: a foreign unit's command, the news, the
 * alliance's window and the list of relations. In the first three tests OnServer changes the
 * battle on the server and Wait lets the change reach the client, where DiplomacyManager or a
 * label shows it. The last test silences the server's diplomatic answers and pushes messages
 * itself, so that it decides their order. War and the end of a pact need no consent, while peace
 * and a pact are offers that wait for an answer.
 */
#include "alliance/field/manage/PanelManageGang.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/hud/PanelOtherFunc.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "diplomacy/PanelDiplomacy.hpp"
#include "diplomacy/PanelWarNewsDiplomacy.hpp"
#include "resources/Localization.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/diplomacy/treaties.hpp"
#include "server/world.hpp"
#include "tests/battlefield/orders.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

using namespace ls::protocol::battlearrange;

using DiplomacyJourneyTest = OrdersTest;

TEST_F(DiplomacyJourneyTest, AWarIsDeclaredBeginsAfterItsDelayAndEndsByConsent) {
  Stage({.kind = Kind::LORRY, .offset = {-50, 0}});  // it sees, and starts no fight
  int64_t me = 0, other = 0;
  MapObjId convoyId;
  OnServer([&](server::Commander& commander) {
    server::World& world = commander.battle.world;
    me = commander.id;
    other = commander.battle.Join(world.AddRole(world.AddAccount(), "Monty")).id;
    SetRelation(commander.battle, me, other, server::Relation::Neutral);
    convoyId = commander.battle.Place({other, Kind::LORRY, {origin.x, origin.z}, 4})->Id();
  });
  // Monty is in no alliance here, hence the -1 where the next test passes the alliance's id.
  const auto standing = [&] { return DiplomacyManager::Instance()->GetDiplomacy(other, -1, 0); };
  const auto choose = [&](const std::string& button) {
    TapCommand("Diplomacy");
    Tap(button);
  };
  Ref<Actor> convoy;
  // The convoy is missing until it has reached the client, so the order of the && matters: the
  // later terms look into it.
  ASSERT_TRUE(Wait([&] {
    return (convoy = ActorManager::Instance()->TryGetActor(convoyId)) && convoy->scoutInitialized && convoy->Exposed();
  }));
  Frame(2);
  Select(convoy);
  TapCommand("Diplomacy");
  ASSERT_TRUE(WaitFor("At present: Neutral"));
  Pass(0.5f);
  Picture("diplomacy_popup");
  Tap("Be neutral");
  ASSERT_TRUE(WaitFor("That is already how you stand."));
  choose("Declare war");
  ASSERT_TRUE(WaitFor("War is declared. It begins in 10" + Localization::Get("Unit_Minute") + "."));
  // The declaration alone changes nothing yet; the relation turns when the delay is over.
  EXPECT_EQ(standing(), DiplomacyType::Neutral);

  // The extra 1000 carries the clock past the moment at which the war begins.
  OnServer([&](server::Commander& commander) { commander.battle.world.Skip(10 * server::MINUTE + 1000); });
  ASSERT_TRUE(Wait([&] { return standing() == DiplomacyType::Enemy; }));
  Select(convoy);
  choose("Be neutral");
  ASSERT_TRUE(WaitFor("Your offer is on its way."));
  // The one who made the offer comes first, then the one who answers: Monty agrees to the player's
  // peace.
  OnServer(
      [&](server::Commander& commander) { AnswerOffer(commander.battle, me, other, server::Relation::Neutral, true); });
  ASSERT_TRUE(Wait([&] { return standing() == DiplomacyType::Neutral; }));

  // His own offer comes with the news, and is answered there.
  OnServer([&](server::Commander& commander) { SeekRelation(commander.battle, other, me, server::Relation::Friend); });
  Tap(PanelCharacterHead::Instance()->GetObject().FindDeep("btMessages"));
  Tap("News");
  Tap("Front");
  Tap("Accept");
  EXPECT_TRUE(Wait([&] { return standing() == DiplomacyType::Friend; }));
}

TEST_F(DiplomacyJourneyTest, AnAlliancesLeaderAcceptsPeaceInItsWindow) {
  int64_t other = 0, wolves = 0;
  OnServer([&](server::Commander& commander) {
    server::Battle& battle = commander.battle;
    server::Role& monty = battle.world.AddRole(battle.world.AddAccount(), "Monty");
    other = battle.Join(monty).id;
    wolves = FoundAlliance(battle.world, monty, "Wolves", "gang_Badge_1002").id;
    const int64_t own = FoundAlliance(battle.world, commander.role, "North", "gang_Badge_1001").id;
    // Comes after both foundings and before SeekRelation, which names the alliances by their ids,
    // not the players.
    FollowAlliances(battle);
    SeekRelation(battle, wolves, own, server::Relation::Neutral);
  });
  ASSERT_TRUE(Wait([] { return PanelOtherFunc::Instance()->HaveNewDip; }));
  PanelManageGang::Open();
  Tap("Diplomacy");
  ASSERT_TRUE(WaitFor("Wolves"));
  Picture("diplomacy_window");
  Tap("Proposals");
  Tap("Accept");
  EXPECT_TRUE(
      Wait([&] { return DiplomacyManager::Instance()->GetDiplomacy(other, wolves, 0) == DiplomacyType::Neutral; }));
  EXPECT_TRUE(Wait([] { return !PanelOtherFunc::Instance()->HaveNewDip; }));
  Picture("diplomacy_window_empty");

  OnServer([&](server::Commander& commander) {
    SeekRelation(commander.battle, wolves, GangIdOf(commander.battle, commander.id), server::Relation::Friend);
  });
  EXPECT_TRUE(WaitFor("Wolves offers you a pact.")) << "the open list follows";
}

TEST_F(DiplomacyJourneyTest, AnOpenPopupFollowsTheRelationOfTheAlliances) {
  int64_t wolves = 0, own = 0;
  OnServer([&](server::Commander& commander) {
    server::Battle& battle = commander.battle;
    server::Role& monty = battle.world.AddRole(battle.world.AddAccount(), "Monty");
    battle.Join(monty);
    wolves = FoundAlliance(battle.world, monty, "Wolves", "gang_Badge_1002").id;
    own = FoundAlliance(battle.world, commander.role, "North", "gang_Badge_1001").id;
    FollowAlliances(battle);
  });
  ASSERT_TRUE(Wait([&] { return PlayerManager::Instance()->MainPlayer()._ganId == own; }));
  // Opened with Enemy by hand, so "Allied" can come only from the popup following the server.
  OpenPopup<PanelDiplomacy>()->Init("Monty", "Wolves", wolves, true, DiplomacyType::Enemy);
  OnServer(
      [&](server::Commander& commander) { SetGangRelation(commander.battle, own, wolves, server::Relation::Friend); });
  ASSERT_TRUE(WaitFor("At present: Allied"));
  Tap("Be neutral");
  EXPECT_TRUE(WaitFor("The pact is ended. You are neutral now."));
}

TEST_F(DiplomacyJourneyTest, TheAlliancesPageListsRelationsAndTakesProposalsAndAnswers) {
  // Left unanswered, these requests can't mix the server's answers with those that the test pushes
  // below.
  for (const char* request : {"LogicDipSituationReq", "LogicDipRelationChangeReq", "LogicDipRelationChangeConfirmReq",
                              "LogicDipRelationDel"}) {
    server->Break(request, {.isSilent = true});
  }
  const auto page = OpenPopup<PanelWarNewsDiplomacy>();
  // Shared with the callback, which the page keeps and may still call when this function has
  // ended.
  const auto isPending = std::make_shared<bool>();
  page->Init({nullptr, [isPending](bool haveNew) { *isPending = haveNew; }});
  Frame(2);
  const auto gang = [](int64_t id, int32_t relation, const char* name) {
    return LogicDipSituation{id, 1, relation, "gang_Badge_1001", name, "Monty", 20, 7};
  };
  // Relation 1 is hostile, 2 allied and 3 neutral; a party with 0 isn't on the first list. An
  // entry of type 1 is a proposal to the player, type 2 an answer to his own: the Wolves offer
  // peace, and the eagles refuse a pact.
  LogicDipSituationRep::Data situation{
      .dipSituationList = {gang(1, 1, "Wolves"), gang(2, 1, "eagles"), gang(3, 2, "Bears"), gang(4, 0, "Ghosts")},
      .foreignApplyList = {{.id = 1, .gangId = 1, .name = "Wolves", .relationType = 3, .originalType = 1, .type = 1},
                           {.id = 2, .gangId = 2, .name = "eagles", .relationType = 2, .type = 2, .result = false}}};
  const auto tell = [&] {
    Push<LogicDipHaveNew>({true});  // makes the page ask
    Push<LogicDipSituationRep>(situation);
  };
  Push<LogicDipSituationRep>(situation);
  Pass(0.5f);
  Picture("diplomacy_page");
  // Pixels count downwards, so eagles stands above Wolves. By character codes W (87) would come
  // before e (101); the list sorts without regard to case.
  EXPECT_LT(PixelsOf(LabelOf("eagles")->GetObject()).y, PixelsOf(LabelOf("Wolves")->GetObject()).y);
  EXPECT_FALSE(Shows("Bears") || Shows("Ghosts"));

  Tap(page->GetObject().FindDeep("btn_Alliance"));
  Tap("Bears");
  EXPECT_FALSE(Shows("Offer a pact"));
  Tap("Be neutral");
  ASSERT_TRUE(WaitFor("End the pact with Bears?"));
  // The pact turns into war while the question is still open. OK must then not send the old wish
  // but ask again, as peace has to be offered.
  situation.dipSituationList[2].relationType = 1;
  tell();
  Tap("OK");
  ASSERT_TRUE(WaitFor("Offer Bears peace?")) << "another officer has declared war meanwhile";
  Tap("OK");
  Tap(page->GetObject().FindDeep("btn_Hostile"));
  Tap("eagles");
  Tap("Offer a pact");
  Tap("OK");
  // Two changes have been sent by now, peace for Bears and a pact for the eagles, and two answers
  // follow: one success and one refusal.
  Push<LogicDipRelationChangeRes>({});
  ASSERT_TRUE(WaitFor("Your offer is on its way."));
  Push<LogicDipRelationChangeRes>({server::DiplomacyCode::NoSuchParty});
  ASSERT_TRUE(WaitFor("They take no part in this battle any more.")) << "each change has an answer of its own";
  // It would show if an answer were still taken for the end of the pact, which the player had
  // asked for first.
  EXPECT_FALSE(Shows("The pact is ended. You are neutral now."));

  // The Insert below changes the list in place, so the old entries are kept in a copy.
  const auto former = situation.foreignApplyList.Copy();
  Tap("Proposals");
  ASSERT_TRUE(WaitFor("eagles has answered your offer of a pact: Refuse."));
  situation.foreignApplyList.Insert(0, {.gangId = 3, .name = "Bears", .relationType = 2, .originalType = 1, .type = 1});
  tell();
  ASSERT_TRUE(WaitFor("Bears offers you a pact."));
  Picture("diplomacy_proposals");
  // Bears is first in the data, yet has the larger y and so stands lower on the page.
  EXPECT_GT(PixelsOf(LabelOf("Bears offers you a pact.")->GetObject()).y,
            PixelsOf(LabelOf("Wolves offers you peace.")->GetObject()).y)
      << "nothing takes the place of what he reads";
  situation.foreignApplyList = former;
  tell();
  Tap("Accept");
  // Accept only asks; the proposal stays pending until OK, and then goes at once, before any
  // answer is pushed.
  EXPECT_TRUE(*isPending);
  Tap("OK");
  EXPECT_FALSE(*isPending);
  // This situation still holds the Wolves' proposal and calls them hostile. The page keeps to the
  // answer just given: no new mark, and Wolves among the neutral ones.
  Push<LogicDipSituationRep>(situation);
  Frame(2);
  EXPECT_FALSE(*isPending) << "asked before the last answer";
  Tap(page->GetObject().FindDeep("btn_Neutrality"));
  EXPECT_TRUE(WaitFor("Wolves"));

  // The next situation counts again, so the proposal is back; without the right to decide, it can
  // be read but not accepted.
  situation.right = false;
  Push<LogicDipSituationRep>(situation);
  Tap("Proposals");
  ASSERT_TRUE(WaitFor("Wolves offers you peace."));
  EXPECT_FALSE(Shows("Accept"));
}

}  // namespace
}  // namespace kx
