/*
 * Checks what a commander can ask about his country: studying leadership, the troop limit,
 * founding a city, the state of an office and the bubbles of his capital. A test first sets the
 * commander and his units directly, then sends protocol messages through the client `me` and
 * compares the reply, the complaint or the last pushed message with the battle's own state.
 * Refusals are checked by code, and where something could have been taken, that nothing was.
 */
#include "config/kinds.hpp"
#include "protocol/ls/bubble.hpp"
#include "protocol/ls/globallist.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/map/view.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

struct CountryTest : FieldTest {
  // Returns what the server complained of; a study that goes through reads as Success, so both
  // outcomes compare the same way.
  int32_t Study(float money, float steel = 0) {
    me.Send<StudyLeaderReq>({Capital().Id(), money, steel});
    return me.Complaint();
  }
};

TEST_F(CountryTest, StudyTakesAllOrNothingAndEndsAtTheLastLevel) {
  me.commander.money = 1e6;
  EXPECT_EQ(1350, Study(800));
  GainExperience(me.commander, 200);
  const int32_t left = LeadershipLeft(me.commander);
  // He has the 800 in money, and only the steel is short. His money must still be 1e6 after all
  // these refusals, so nothing may be taken before everything is checked.
  EXPECT_EQ(NotEnoughStock, Study(800, 1e9f));
  EXPECT_EQ(BadGoods, Study(800, -1));
  EXPECT_EQ(BadGoods, Study(NAN));
  EXPECT_EQ(1352, Study(7));
  EXPECT_EQ(1e6, me.commander.money);

  // This sum brings him to studyLeader 2 with 10 exp over, and 4 more leadership. The 900'000
  // below raises the gain to 20, where the levels end, so another 800 is refused.
  EXPECT_EQ(Success, Study(4080));
  const auto studied = me.Last<StudyLeaderRep>();
  EXPECT_EQ(std::tuple(2, 10, 1e6 - 4080), std::tuple(studied.studyLeader, studied.exp, studied.fortune));
  EXPECT_EQ(left + 4, LeadershipLeft(me.commander));
  EXPECT_EQ(studied.totalLeader, me.Last<SynRoleInfo>().maxLeaderPower);
  EXPECT_EQ(Success, Study(900'000));
  EXPECT_EQ(left + 20, LeadershipLeft(me.commander));
  EXPECT_EQ(1351, Study(800));
}

TEST_F(CountryTest, TheTroopLimitIsWhatItsSharesAddUpTo) {
  me.commander.role.vip = 2;
  Capital().SetLevel(3);
  Put(Kind::CITY, At(0));
  const auto limit = me.Ask<TroopsMaxLimitReq, TroopsMaxLimitRep>({});
  // levelValue 5 and two cities at 1 each make the 7, which TroopLimit has to give as well.
  EXPECT_EQ(std::tuple(7, 5, 2, 1), std::tuple(limit.totalArmy, limit.levelValue, limit.cityNum, limit.cityValue));
  EXPECT_EQ(7, TroopLimit(me.commander));
}

TEST_F(CountryTest, OnlyWhoHasNoCityFoundsOneAndOnlyOnTheComputers) {
  const auto found = [&](const Unit& site) {
    return me.Ask<CreateCenterBuildingReq, CreateCityRes>({Kind::CITY, site.Id()}).retCode;
  };
  Unit& site = Put(Kind::CITY, At(0), Side::Enemy);
  EXPECT_EQ(1353, found(site));
  // As long as he has a capital he is refused with 1353. Only without one does the owner of the
  // site matter: the rival's city gives 1354, the first site succeeds.
  HandOver(Capital(), site.OwnerId());
  EXPECT_EQ(1354, found(Put(Kind::CITY, At(200), Side::Rival)));
  EXPECT_EQ(Success, found(site));
  EXPECT_EQ(&site, me.commander.Capital());
}

TEST_F(CountryTest, AnOfficeInRuinsIsNotSaidToBeUnderConstruction) {
  using namespace kx::ls::protocol::globallist;
  Unit& office = StageAnnex(me.commander, Kind::TRADE_OFFICE);
  const auto check = [&] { return me.Ask<CityAndResCheckReq, CityAndResCheckRep>({office.Id()}).code; };
  EXPECT_EQ(Success, check());
  Beat(office, nullptr);
  EXPECT_EQ(NotAtWork, check());
  const auto* reason = world.tables.GetConfig<kx::path::TCombatResultCode>().Get(NotAtWork);
  EXPECT_TRUE(reason && !reason->description.IsEmpty());
}

TEST_F(CountryTest, BubblesThatWereOnlyAskedForEndWithTheirCapitalToo) {
  using namespace kx::ls::protocol::bubble;
  const MapObjId former = Capital().Id();
  me.commander.role.crystal = 20;
  // The tax bubble reaches the client in answer to this request. Moving the capital must still
  // push its end under the former capital's id.
  me.Send<BubbleEventReq>({BubbleEvent::Type_All});
  me.Send<BubbleEventOprateReq>({{.type = BubbleEvent::Type_MoveCapital,
                                  .id = Put(Kind::CITY, At(0)).Id(),
                                  .state = BubbleEvent::State_Trigger}});
  const auto news = me.Last<BubbleEventRes>().bubleEventList;
  EXPECT_TRUE(std::ranges::any_of(news, [&](const BubbleEvent& event) {
    return event.type == BubbleEvent::Type_Tax && event.id == former && event.state == BubbleEvent::State_End;
  }));
}

TEST_F(CountryTest, WhoGetsHisCapitalLongBeforeHeSeesTheMapIsToldOfItsTax) {
  using namespace kx::ls::protocol::bubble;
  // The capital is set aside and given back before the view opens, so three seconds pass in which
  // he has it but sees nothing. Exactly one tax bubble has to follow once he enters.
  const int32_t capital = std::exchange(me.commander.capital, 0);
  CloseView(me.commander);
  EXPECT_TRUE((me.Ask<BubbleEventReq, BubbleEventRes>({BubbleEvent::Type_All}).bubleEventList.IsEmpty()));
  me.commander.capital = capital;
  Pass(3);
  me.Send<EnterWorld>({{.viewSize = {1e6, 1e6}}});
  Pass(1);
  const auto news = me.Last<BubbleEventRes>().bubleEventList;
  EXPECT_EQ(1, std::ranges::count(news, BubbleEvent::Type_Tax, &BubbleEvent::type));
}

}  // namespace
}  // namespace server
