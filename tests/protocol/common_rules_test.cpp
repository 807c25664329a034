/*
 * Checks small rules on protocol types: how an owner's number tells its kind, how keys and vectors
 * compare, how coordinates are shown, and what states, progress and buffs mean. The tests build
 * their values in memory and share nothing. Many cases sit at the edges, such as the sign bit,
 * NaN, negative zero and numbers outside the named range.
 */
#include <gtest/gtest.h>

#include "protocol/client.hpp"
#include "protocol/coordinates.hpp"
#include "protocol/progress.hpp"

namespace kx {
namespace {

TEST(MapObjId, ToldByItsOwnersKind) {
  struct Case {
    int64_t kind;
    bool npc, gang, playerGang;
  };
  // Kind 5 is a gang but no player gang, so isPlayerGang can't simply repeat isGang.
  for (const Case& is : std::initializer_list<Case>{{0, false, false, false},
                                                    {1, true, false, false},
                                                    {2, false, true, true},
                                                    {3, false, true, true},
                                                    {4, false, false, false},
                                                    {5, false, true, false},
                                                    {7, false, false, false},
                                                    {8, false, false, false},
                                                    {15, false, false, false}}) {
    // The kind fills the top four bits. Shifting as unsigned lets kinds 8 and 15 reach the sign
    // bit; the owner is then negative, and Kind must still give 8 or 15 instead of a negative
    // number.
    const auto owner = static_cast<int64_t>(static_cast<uint64_t>(is.kind) << 60 | 0x123);
    SCOPED_TRACE(is.kind);
    EXPECT_EQ(MapObjId::Kind(owner), is.kind);
    EXPECT_EQ(MapObjId::isNpc(owner), is.npc);
    EXPECT_EQ((MapObjId{owner, 7}.isNpc()), is.npc);
    EXPECT_EQ(MapObjId::isGang(owner), is.gang);
    EXPECT_EQ((MapObjId{owner, 7}.isGang()), is.gang);
    EXPECT_EQ(MapObjId::isPlayerGang(owner), is.playerGang);
    EXPECT_EQ(MapObjId::Camp(owner), 3);
  }
}

TEST(MapObjId, IsAKeyByValue) {
  Map<MapObjId, int32_t> objects;
  for (int32_t i = 0; i < 1000; ++i) objects.Add({i % 10, i}, i);
  // Differs from the key {1, 1} added above in its owner alone, so both must live side by side.
  objects.Add({int64_t{1} << 60, 1}, -1);
  EXPECT_EQ(objects.At({7, 997}), 997);
  EXPECT_EQ(objects.At({int64_t{1} << 60, 1}), -1);
  // 998 was added under 998 % 10 = 8, so the pair with 7 is missing though each half occurs in
  // some key.
  EXPECT_FALSE(objects.Contains({7, 998}));
}

TEST(Vector2D, ComparesByBits) {
  // With == the two zeros would be equal, but their sign bits differ.
  EXPECT_FALSE(Equals(Vector2D{-0.0f, 0}, Vector2D{0, 0}));
  EXPECT_NE(GetHashCode(Vector2D{-0.0f, 0}), GetHashCode(Vector2D{0, 0}));
  // With == NaN never equals itself, so such a vector could not be found again as a key.
  EXPECT_TRUE(Equals(Vector2D{NAN, 0}, Vector2D{NAN, 0}));
}

TEST(Coordinates, ArePlayersHundreds) {
  // Divides by 100 and cuts towards zero: -150 gives -1, not the -2 of rounding down. NaN needs a
  // rule of its own, as converting it to an integer is undefined in C++.
  for (auto [logic, shown] : std::initializer_list<std::pair<float, int32_t>>{
           {99.9f, 0}, {-99.9f, 0}, {100, 1}, {199, 1}, {-150, -1}, {NAN, 0}}) {
    EXPECT_EQ(ShownCoordinate(logic), shown) << logic;
  }
  // The way back gives the start of the hundred: 799 is shown as 7, and typing 7 leads to 700.
  EXPECT_EQ(TypedCoordinate(7), 700);
  EXPECT_EQ(ShownPosition({1234, -150}), "X12 Y-1");
  EXPECT_EQ(CellOf(127.9f), 1);
}

TEST(MapObjState, TellsItsStates) {
  // Sets bits 3 and 31. The cast is needed because the literal is too large for an int32_t and
  // braces refuse to narrow it.
  const MapObjState state{static_cast<int32_t>(0x80000008)};
  EXPECT_TRUE(state.Has(MapObjState::DEAD));
  EXPECT_TRUE(state.Has(MapObjState::STATE_RESERVE3));
  EXPECT_FALSE(state.Has(MapObjState::RUIN));
}

TEST(Progress, DeploymentThenTheFirstProcess) {
  MapObjAttr attr;
  EXPECT_FALSE(ProgressOf(attr, 2));

  attr.curState.processes.Add(MapObjState::STATE_MERGE, {3, 10});
  attr.curState.processes.Add(MapObjState::Buiding, {0, 99});
  // The 2 is time that has passed since the state was received: 3 + 2 gives 5 of 10. The process
  // added second would give 2 of 99.
  auto progress = ProgressOf(attr, 2);
  EXPECT_EQ(progress->title, "PROGRESS_TYPE_MERGE");
  EXPECT_EQ(progress->current, 5);
  EXPECT_EQ(progress->total, 10);

  // A deployment goes before the processes, which are still in attr.
  attr.extState = 1;
  // These two are in thousandths while the result is in whole units: 1.5 + 2 gives 3.5 of 8.
  attr.extStartTime = 1500;
  attr.extTime = 8000;
  progress = ProgressOf(attr, 2);
  EXPECT_EQ(progress->title, "PROGRESS_TYPE_SPAWN");
  EXPECT_EQ(progress->current, 3.5);
  EXPECT_EQ(progress->total, 8);
}

TEST(Progress, TitlesOfProcesses) {
  EXPECT_EQ(ProcessTitle(MapObjState::Pacifying), "PROGRESS_TYPE_PACIFY");
  EXPECT_EQ(ProcessTitle(MapObjState::Pacifying, true), "PROGRESS_TYPE_REBUILD");
  EXPECT_EQ(ProcessTitle(MapObjState::RebuildingToDistrict), "PROGRESS_TYPE_TOSPECIAL");
  // Runs past both ends of the named numbers and through the gap from 19 to 31, where the title
  // must be "--".
  for (int32_t process = -1; process < 40; ++process) {
    const bool isNamed = (process >= 5 && process <= 18) || (process >= 32 && process <= 34);
    EXPECT_EQ(ProcessTitle(process) != "--", isNamed) << process;
  }
}

TEST(MapObjAttr, TellsWhatBuffsDo) {
  MapObjAttr attr;
  EXPECT_TRUE(attr.CanAttack());
  EXPECT_EQ(attr.InvincibleTime(), -1);
  attr.buffs.Add(1);
  attr.nbuffs = {PNBuff{.buffId = 3, .lifetime = 7}, PNBuff{.buffId = 4, .lifetime = 8}, PNBuff{.buffId = 2}};
  EXPECT_FALSE(attr.CanAttack());
  EXPECT_TRUE(attr.CanMove());
  // The 8 is the lifetime of the buff with buffId 4, not the 7 of buffId 3. Without a fitting buff
  // the answer was -1.
  EXPECT_EQ(attr.InvincibleTime(), 8);
}

}  // namespace
}  // namespace kx
