#include "protocol/ls/relation.hpp"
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
  static KeptPush NewestPush(Client& client) { return client.commander.role.State<Pushes>().kept.Last(); }
  static ResponseRelation::Data AnswerTo(const KeptPush& push, int32_t select) {
    return {.select = select,
            .roleId = push.params.toRoleId,
            .pushId = push.id,
            .relationReqToken = push.params.relationReqToken};
  }
  Relation::Kind Standing() const { return RelationOf(battle, me.commander.id, bob.commander.id); }

  Client bob{battle, NewRole("Bob")};
};

TEST_F(TreatiesTest, PeaceAndPactsNeedConsentButLeavingAPactDoesNot) {
  EXPECT_EQ(Relation::Enemy, Seek(me, Relation::Neutral, "bob").fromRelationType);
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
  bob.Send<ResponseRelation>(AnswerTo(offer, ResponseRelation::Accept));
  EXPECT_EQ(DiplomacyCode::OfferLapsed, bob.Complaint());
  Pass(599);
  EXPECT_EQ(Relation::Neutral, Standing());

  const std::unique_ptr<Battle> copy = ReadBattle(world, WriteBattle(battle));
  for (int step = 0; step < 4; ++step) copy->Step(0.25);
  EXPECT_TRUE(AreEnemies(*copy, bob.commander.id, me.commander.id));
}

TEST_F(TreatiesTest, AnAnswerFromTheLobbyHasToBearTheOffersToken) {
  Seek(me, Relation::Neutral, "Bob");
  const auto answerFromLobby = [&](const ResponseRelation::Data& answer) {
    Link link{world, [](kxio::Frame) {}};
    Asker asker{world, &link};
    FindHandler(ResponseRelation::PROTOCOL_TYPE)->answer(asker, kxio::Encode(answer).Used());
  };
  ResponseRelation::Data forged = AnswerTo(NewestPush(bob), ResponseRelation::Accept);
  forged.relationReqToken = 0;
  answerFromLobby(forged);
  EXPECT_EQ(Relation::Enemy, Standing());
  answerFromLobby(AnswerTo(NewestPush(bob), ResponseRelation::Accept));
  EXPECT_EQ(Relation::Neutral, Standing());
}

}  // namespace
}  // namespace server
