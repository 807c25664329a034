/*
 * Sends a world through the older layout of the saves and back, and checks that the fields this
 * layout lacks come back empty while the others survive.
 */
#include "mission/tutorial/saved_world.hpp"

#include "tests/protocol/golden.hpp"

namespace kx {
namespace {

using namespace client::protocol;

TEST(SavedWorld, KeepsAllButTheLaterFields) {
  MoveToEnter::Data world;
  EnterAttr& tank = world.enterList.Add();
  tank.id = {7, 1};
  tank.name = "Tank";
  tank.curposOnRoad = false;
  tank.destList = {{1, 2}, {3, 4}};
  tank.curNum = 12;
  tank.dropShow = "12|7";
  tank.belong = 9;
  tank.objAttr.buffs = {1, 2};
  tank.objAttr.extStartTime = 5;
  tank.objAttr.woundedNum = 3;
  world.fightObjList.Add();

  const MoveToEnter::Data again = UnmarshalMoveToEnterOld(MarshalMoveToEnterOld(world).Used());
  EXPECT_EQ(again.fightObjList.Size(), 1u);
  const EnterAttr& saved = again.enterList.First();
  EXPECT_EQ(saved.dropShow, Text());
  EXPECT_EQ(saved.belong, 0);
  EXPECT_EQ(saved.objAttr.woundedNum, 0);

  // With the lost fields emptied here too, equal bytes prove that the others, such as
  // extStartTime, have survived.
  tank.dropShow = "";
  tank.belong = 0;
  tank.objAttr.woundedNum = 0;
  EXPECT_EQ(ToHex(Encode(again).Used()), ToHex(Encode(world).Used()));
}

}  // namespace
}  // namespace kx
