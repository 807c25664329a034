/*
 * Follows offers, pacts and wars between commanders and between alliances, from the request
 * through the push or list that announces it to the answer and the changed relation. Peace and
 * friendship wait for the other side's consent, while leaving a pact takes effect at once and a
 * war begins after a delay. The tests keep answers and send them late, twice, from the wrong side
 * or with a wrong token, and then read the relation from the battle itself. Open offers and coming
 * wars are both counted by OverturesIn, so the tests see when one is dropped.
 */
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/relation.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/diplomacy/treaties.hpp"
#include "server/battle/saving/saved_battles.hpp"
#include "server/lobby/pushes.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::relation;

class TreatiesTest : public FieldTest {
 protected:
  static AddRelationRes::Data Seek(Client& asker, int32_t relation, const char* name) {
    return asker.Ask<ReqAddRelation, AddRelationRes>({relation, name});
  }
  // Reads the last push the role has kept, so take it right after the request, before another push
  // lands on top.
  static KeptPush NewestPush(Client& client) { return client.commander.role.State<Pushes>().kept.Last(); }
  // Builds the answer a client would give from the push alone, token included. It is plain data
  // and can be sent again later or by somebody else.
  static ResponseRelation::Data AnswerTo(const KeptPush& push, int32_t select) {
    return {.select = select,
            .roleId = push.params.toRoleId,
            .pushId = push.id,
            .relationReqToken = push.params.relationReqToken};
  }
  // Asks the battle and not the messages, so it shows what really holds whatever the clients were
  // told.
  Relation::Kind Standing() const { return RelationOf(battle, me.commander.id, bob.commander.id); }

  Client bob{battle, NewRole("Bob")};
};

TEST_F(TreatiesTest, PeaceAndPactsNeedConsentButLeavingAPactDoesNot) {
  EXPECT_EQ(Relation::Enemy, Seek(me, Relation::Neutral, "bob").fromRelationType);
  // Meeting the waiting offer here also shows that the lower-case "bob" above has found him.
  EXPECT_EQ(DiplomacyCode::OfferWaits, Seek(me, Relation::Friend, "Bob").retCode);
  bob.Send<ResponseRelation>(AnswerTo(NewestPush(bob), ResponseRelation::Refuse));
  EXPECT_EQ(Relation::Enemy, Standing());
  EXPECT_EQ(static_cast<int32_t>(PushMsgType::RefusePersonalRelation), NewestPush(me).type);

  Seek(me, Relation::Friend, "Bob");
  const ResponseRelation::Data consent = AnswerTo(NewestPush(bob), ResponseRelation::Accept);
  me.Send<ResponseRelation>(consent);
  EXPECT_EQ(Relation::Enemy, Standing()) << "nobody accepts his own offer";
  bob.Send<ResponseRelation>(consent);
  EXPECT_THAT(me.Last<RelationChange>().addfriends, testing::ElementsAre(bob.commander.id));

  // Leaving the friendship needs no answer. The old consent is then sent a second time and must
  // not bring the pact back.
  Seek(bob, Relation::Neutral, "Ada");
  bob.Send<ResponseRelation>(consent);
  EXPECT_EQ(Relation::Neutral, Standing()) << "an offer is answered once";
  EXPECT_EQ(DiplomacyCode::StandsSoAlready, Seek(me, Relation::Neutral, "Bob").retCode);
  EXPECT_EQ(DiplomacyCode::NoSuchParty, Seek(me, Relation::Enemy, "Nobody").retCode);
  EXPECT_EQ(NotPossible, Seek(me, Relation::Surrendered, "Bob").retCode);
}

TEST_F(TreatiesTest, AWarBeginsAfterItsDelayAlsoAcrossARestartAndVoidsOffers) {
  SetRelation(battle, me.commander.id, bob.commander.id, Relation::Neutral);
  Seek(me, Relation::Friend, "Bob");
  const KeptPush offer = NewestPush(bob);
  EXPECT_EQ(Success, Seek(me, Relation::Enemy, "Bob").retCode);
  EXPECT_EQ(DiplomacyCode::WarIsComing, Seek(bob, Relation::Friend, "Ada").retCode);
  // The declaration of war has voided the offer that Bob still holds, so his consent comes too
  // late.
  bob.Send<ResponseRelation>(AnswerTo(offer, ResponseRelation::Accept));
  EXPECT_EQ(DiplomacyCode::OfferLapsed, bob.Complaint());
  // The delay is 600 seconds: after 599 there is still peace, and the four quarter-second steps of
  // the copy make up the last one.
  Pass(599);
  EXPECT_EQ(Relation::Neutral, Standing());

  // The rest of the delay runs in a battle read back from its saved form, so the coming war has to
  // be part of what is saved.
  const std::unique_ptr<Battle> copy = ReadBattle(world, WriteBattle(battle));
  for (int step = 0; step < 4; ++step) copy->Step(0.25);
  EXPECT_TRUE(AreEnemies(*copy, bob.commander.id, me.commander.id));
}

TEST_F(TreatiesTest, TheBattlesEndWithdrawsTheOffersThatWait) {
  Seek(me, Relation::Neutral, "Bob");
  EXPECT_EQ(PushMsgType::PersonalDiplomaticRequest, NewestPush(bob).Type());
  battle.End();
  const auto& kept = bob.commander.role.State<Pushes>().kept;
  EXPECT_EQ(0, std::ranges::count(kept, PushMsgType::PersonalDiplomaticRequest, &KeptPush::Type));
}

TEST_F(TreatiesTest, AnOfferLapsesOnceNothingCanComeOfIt) {
  Client cid{battle, NewRole("Cid")};
  // A second has to pass before counting, since offers that have lost their point are dropped as
  // the battle steps.
  const auto openOffers = [&] {
    Pass(1);
    return OverturesIn(battle).Size();
  };
  Seek(bob, Relation::Neutral, "Ada");
  Seek(cid, Relation::Neutral, "Ada");
  // One alliance alone changes nothing, as the other party still speaks for himself. Once Bob has
  // an alliance too, his offer lapses, and only that of Cid, who has none, is left until he
  // surrenders.
  Alliance& north = FoundAlliance(world, me.commander.role, "North", "gang_Badge_1001");
  EXPECT_EQ(2u, openOffers());
  Alliance& south = FoundAlliance(world, bob.commander.role, "South", "gang_Badge_1002");
  EXPECT_EQ(1u, openOffers()) << "their alliances decide now";
  Surrender(cid.commander);
  EXPECT_EQ(0u, openOffers());
  EXPECT_EQ(0, std::ranges::count(me.commander.role.State<Pushes>().kept, PushMsgType::PersonalDiplomaticRequest,
                                  &KeptPush::Type));

  // For Friend an offer waits for consent, for Enemy a war waits for its delay; both must go when
  // one alliance is about to disband.
  for (const Relation::Kind wanted : {Relation::Friend, Relation::Enemy}) {
    SetGangRelation(battle, south.id, north.id, Relation::Neutral);
    SeekRelation(battle, south.id, north.id, wanted);
    EXPECT_EQ(1u, openOffers());
    south.disbandTime = world.clock.Now() + MINUTE;
    EXPECT_EQ(0u, openOffers()) << "there is nobody to ally with, or to fight";
    // Takes the disbanding back and lets a second pass, so that the next round starts with two
    // lasting alliances.
    south.disbandTime = 0;
    Pass(1);
  }
}

TEST_F(TreatiesTest, AnAnswerFromTheLobbyHasToBearTheOffersToken) {
  Seek(me, Relation::Neutral, "Bob");
  // Feeds the encoded answer to the protocol's handler with an asker that has a link but no
  // commander. Only the answer itself can then show whom it is from, which is why the token
  // counts.
  const auto answerFromLobby = [&](const ResponseRelation::Data& answer) {
    Link link{world, [](kxio::Frame) {}};
    Asker asker{world, &link};
    FindHandler(ResponseRelation::PROTOCOL_TYPE)->read(kxio::Encode(answer).Used())(asker);
  };
  ResponseRelation::Data forged = AnswerTo(NewestPush(bob), ResponseRelation::Accept);
  // Everything but the token is right here, and the relation must stay as it was.
  forged.relationReqToken = 0;
  answerFromLobby(forged);
  EXPECT_EQ(Relation::Enemy, Standing());
  answerFromLobby(AnswerTo(NewestPush(bob), ResponseRelation::Accept));
  EXPECT_EQ(Relation::Neutral, Standing());
}

TEST_F(TreatiesTest, AlliancesDealThroughTheirListsAndOnlyWhoHasTheRightSpeaksForThem) {
  using namespace kx::ls::protocol::battlearrange;
  Client cid{battle, NewRole("Cid")};
  const int64_t north = FoundAlliance(world, me.commander.role, "North", "gang_Badge_1001").id;
  const int64_t south = FoundAlliance(world, bob.commander.role, "South", "gang_Badge_1002").id;
  AddMember(world, *FindAlliance(world, south), cid.commander.role);
  Pass(1);
  const auto seek = [](Client& asker, int64_t other, int32_t relation) {
    return asker.Ask<LogicDipRelationChangeReq, LogicDipRelationChangeRes>({0, other, relation}).retCode;
  };
  const auto situation = [](Client& asker) { return asker.Ask<LogicDipSituationReq, LogicDipSituationRep>({}); };
  EXPECT_EQ(DiplomacyCode::AlliancesDecide, Seek(me, Relation::Neutral, "Bob").retCode);
  // The id is that of a commander, and this request deals with alliances only.
  EXPECT_EQ(DiplomacyCode::NoSuchParty, seek(me, bob.commander.id, Relation::Neutral));
  EXPECT_EQ(Success, seek(me, south, Relation::Friend));
  EXPECT_TRUE(cid.Last<LogicDipHaveNew>().haveNew);
  EXPECT_FALSE(situation(cid).right);
  EXPECT_EQ("North", situation(cid).foreignApplyList.First().name.Stored());

  // Three confirmations of the same offer: Cid belongs to the alliance asked but lacks the right,
  // `me` speaks for the side that asked, and only Bob's counts. His consent then binds Cid as
  // well.
  cid.Send<LogicDipRelationChangeConfirmReq>({south, north, Relation::Friend, true});
  me.Send<LogicDipRelationChangeConfirmReq>({south, north, Relation::Friend, true});
  EXPECT_EQ(Relation::Enemy, Standing());
  bob.Send<LogicDipRelationChangeConfirmReq>({south, north, Relation::Friend, true});
  EXPECT_TRUE(AreFriends(battle, me.commander.id, cid.commander.id));
  EXPECT_FALSE(cid.Last<LogicDipHaveNew>().haveNew);
  const ForeignApplyBean notice = situation(me).foreignApplyList.First();
  EXPECT_TRUE(notice.type == 2 && notice.result);
  // The asker's list holds the result as a notice of type 2; deleting it clears his mark for news.
  me.Send<LogicDipRelationDel>({north, {{notice.id, notice.type, south}}});
  EXPECT_FALSE(me.Last<LogicDipHaveNew>().haveNew);

  seek(bob, north, Relation::Enemy);
  EXPECT_EQ(60 * MINUTE, situation(me).foreignApplyList.First().delay);
  EXPECT_THAT(NewestPush(me).content.Stored(), testing::HasSubstr("PUSH_WAR_DECLARED"));
  // An hour's delay, 60 * MINUTE, is 3600 seconds: friends after 3599, enemies one second later.
  Pass(3599);
  EXPECT_EQ(Relation::Friend, Standing());
  Pass(1);
  EXPECT_EQ(Relation::Enemy, situation(me).dipSituationList.First().relationType);
  EXPECT_TRUE(situation(me).foreignApplyList.IsEmpty());
  for (Client* member : {&me, &cid}) {
    EXPECT_THAT(NewestPush(*member).content.Stored(), testing::HasSubstr("PUSH_WAR_BEGUN"));
  }
}

}  // namespace
}  // namespace server
