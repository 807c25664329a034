/*
 * Checks the rules about officers on small rows made up in place: sales, prices, drills, ranks,
 * sorting and the assignment to troops. Many cases sit right on a boundary, such as a sale that
 * starts or ends at the very second asked for. The steps of the rank test build on each other
 * through the static OfficerDataMap, so their order matters. The fixture loads the tables before
 * each test.
 */
#include "config/kinds.hpp"
#include "config/officer_rules.hpp"
#include "officer/GameLobbyOfficerManager.hpp"
#include "officer/OfficerAssignment.hpp"
#include "officer/staff/officer_offers.hpp"
#include "officer/training/panelMilitaryTrainingItem.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

struct OfficerRulesTest : PanelTest {
  using Officers = GameLobbyOfficerManager;
  OfficerRulesTest() { LoadTables(); }
};

TEST_F(OfficerRulesTest, SalesHaveTheirTimesAndTheirAudience) {
  const int64_t noon = ParseDate("2020/5/1 12:00:00");
  // An empty bound is open. The start belongs to the window and the end doesn't: at noon, a sale
  // from 12:00:00 is on and one until 12:00:00 is over. A date that can't be read gives nullopt,
  // not false.
  const std::tuple<const char*, const char*, std::optional<bool>> windows[] = {{"", "", true},
                                                                               {"2020-5-1 12:00:00", "", true},
                                                                               {"2020/5/1 12:00:01", "", false},
                                                                               {"", "2020/5/1 12:00:00", false},
                                                                               {"", "soon", std::nullopt}};
  for (const auto& [start, end, isOn] : windows)
    EXPECT_EQ(isOn, path::IsInSaleWindow({.startTime = start, .endTime = end}, noon)) << start << "–" << end;
  // The moment of diffNewOldTime itself falls on the side of type 2.
  EXPECT_FALSE(path::IsForRoleOf({.diffNewOldTime = "2020/5/1 12:00:00", .showNewOldtype = 1}, noon));
  EXPECT_TRUE(path::IsForRoleOf({.diffNewOldTime = "2020/5/1 12:00:00", .showNewOldtype = 2}, noon));

  // With -1 in all four fields, the second argument alone decides whether he is listed.
  const path::OfficerInfoNew prize{.diamond = -1, .gold = -1, .dollar = -1, .isExchange = -1};
  EXPECT_TRUE(IsOfficerListed(prize, true) && !IsOfficerListed(prize, false));
}

TEST_F(OfficerRulesTest, AReducedPriceHoldsOnItsOwnBattlefield) {
  const std::vector<GemItemBean> items = {{.itemId = 1, .productId = 7, .limitBattleId = 101},
                                          {.itemId = 2, .productId = 7},
                                          {.itemId = 3, .productId = 8, .limitBattleId = 102}};
  // On 101, item 1 is the reduced one and item 2, which has no limit, the normal one. On 102, item
  // 1 doesn't apply. Product 8 gets its item 3 as the normal one even on 101, for want of another.
  EXPECT_EQ(1, ProductsOfOfficer(7, items, 101).discounted.value().itemId);
  EXPECT_EQ(2, ProductsOfOfficer(7, items, 101).normal.value().itemId);
  EXPECT_FALSE(ProductsOfOfficer(7, items, 102).discounted);
  EXPECT_EQ(3, ProductsOfOfficer(8, items, 101).normal.value().itemId) << "the only one is both";
}

TEST_F(OfficerRulesTest, DrillsTellTheirTimeAndTheirBonus) {
  // Two units at most: from an hour on the seconds are dropped, so 3661 becomes 1h1m.
  const std::pair<int64_t, const char*> times[] = {{0, "0"},         {59, "59s"},    {60, "1m0s"},
                                                   {3599, "59m59s"}, {3600, "1h0m"}, {3661, "1h1m"}};
  for (const auto& [seconds, text] : times) EXPECT_EQ(text, panelMilitaryTrainingItem::TimeText(seconds));
  const path::MilitaryTraining row{.base1 = 50, .base2 = 100, .minrate = 0.5f, .maxrate = 1.5f};
  // 50 times the rates 0.5 and 1.5. With equal values, as in the next line, the upper end is still
  // 2.
  EXPECT_EQ(std::pair(25, 75), TrainingBonus(row, 100, 150));
  EXPECT_EQ(std::pair(0, 2), TrainingBonus(row, 100, 100));
}

TEST_F(OfficerRulesTest, EquipmentGoesByItsPositionAndAllOfItOpensTheNextRank) {
  LobbyOfficerDetail detail{.officerId = 20, .prototypeId = 1, .rank = 2};
  // Added from 6 down to 2, so a status that followed the order of adding would be wrong. Position
  // 1 is missing, and its status is at index 0.
  for (int32_t position = 6; position > 1; --position) detail.equips.Add(position, {OfficerData::Worn});
  Officers::SetOfficerListData({detail});
  EXPECT_EQ(OfficerData::Lacking, Officers::OfficerDataMap.at(20).equipmentStatus[0]);
  EXPECT_FALSE(Officers::CheckAllOfficerState());
  // The third argument brings the missing position 1, so all six are worn.
  Officers::UpdateSingleOfficerData(detail, 300, {{1, OfficerData::Worn}});
  EXPECT_EQ(5, Officers::OfficerDataMap.at(20).canUpgrade);
  detail.rank = 5;
  EXPECT_EQ(OfficerData::CANNOT_RISE, Officers::GetSingleOfficerData(detail)->canUpgrade);

  EXPECT_TRUE(Officers::OfficerDataMap.at(20).isNew);
  Officers::SaveOfficerID(20);
  // Worked out anew from the detail, so it takes in the id just saved.
  EXPECT_FALSE(Officers::GetSingleOfficerData(detail)->isNew);
  EXPECT_FALSE(Officers::GetSingleOfficerData({.officerId = 21, .prototypeId = 2, .rank = 1})->isNew) << "too modest";

  Officers::UpdateSingleOfficerData({.officerId = 22, .prototypeId = 999});
  EXPECT_FALSE(Officers::OfficerDataMap.contains(22));
  // The greater second number comes first, even with 10 against 900 in the third. 999, the
  // prototype refused above, comes behind in spite of its 9 and 900.
  EXPECT_LT(Officers::CompareOfficer({1, 2, 10}, {2, 1, 900}), 0);
  EXPECT_GT(Officers::CompareOfficer({999, 9, 900}, {1, 1, 10}), 0);
}

TEST_F(OfficerRulesTest, OnlyTheCitysFreeOfficersAreAssignedEachToHisService) {
  constexpr int32_t CITY = 7, SOLDIER = 1, SAILOR = 6;
  const auto id = [](int32_t instance) { return MapObjId{1, instance}; };
  OfficerAssignment assignment(
      {.cityId = id(CITY),
       .allTroops = {{.objId = id(11), .beanId = Kind::CORVETTE, .armyLevel = 3},
                     {.objId = id(12), .officerId = id(24), .beanId = Kind::STUART, .armyLevel = 2},
                     {.objId = id(13), .beanId = Kind::STUART, .armyLevel = 1}},
       .allOfficers = {{.officerId = id(21), .beanId = SAILOR, .power = 10, .belong = CITY},
                       {.officerId = id(22), .beanId = SOLDIER, .power = 20, .belong = CITY},
                       {.officerId = id(23), .beanId = SOLDIER, .power = 30, .belong = CITY, .status = 1},
                       {.officerId = id(24), .beanId = SOLDIER, .power = 40, .belong = 8}}});
  const auto leaders = [&] {
    std::vector<int32_t> officers;
    for (const auto& [troop, officer] : assignment.ToRequest().disedMap) officers.push_back(officer.instance);
    return officers;
  };
  assignment.Distribute(OfficerAssignment::ALL_SERVICES);
  // Troop 11, a corvette, gets the sailor 21; troop 12 keeps 24; troop 13 gets 22. Officer 23 has
  // more power than 22, but his status is 1 and he is passed over.
  EXPECT_THAT(leaders(), testing::ElementsAre(21, 24, 22));
  EXPECT_FALSE(assignment.HasRelievedStranger());

  assignment.Clear();
  // Clear took 24 from troop 12, and he belongs to city 8, not 7.
  EXPECT_TRUE(assignment.HasRelievedStranger());
  EXPECT_THAT(assignment.Count(), testing::Pair(1, 3));
  assignment.Distribute(1);  // the army's tab
  EXPECT_THAT(leaders(), testing::ElementsAre(0, 22, 21));
}

}  // namespace
}  // namespace kx
