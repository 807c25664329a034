/*
 * Compares map records with their bytes on the wire, and checks how repeated keys are read and how
 * a key point fits into one number.
 */
#include "battlefield/map/data/ConnectInfo.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/map/data/TerrainTileSet.hpp"
#include "battlefield/situation/SituationDatas.hpp"
#include "net/wire.hpp"
#include "tests/protocol/golden.hpp"

namespace kx::path {
namespace {

TEST(MapRecords, HaveTheirWireForms) {
  MapDefine grid;
  grid._width = 1;
  grid._cells = {{3, 0}};
  grid._keyPoints = {KeyPoint{1, 200, 100}.Code()};
  grid._ters = {-1};
  grid._slots.Add(5, {{64, 128}, {0, 1}, {{{1, 2}, {3, 4}}}});
  TerrainTileSet tiles;
  tiles._tiles.Add(3, {3, "a", {{3, 0, 1, -1, {7}}}});
  // An empty map is 34 zero bytes, two digits each. In the second record 10320064 is the key point
  // 1, 200, 100, and the territory -1 takes two bytes, FFFF.
  ExpectGolden({
      {MapDataSet(), std::string(34 * 2, '0')},
      {grid,
       "00000000 00000001  01 0300  01 10320064  01 FFFF  00"
       "01 00000005 00000040 00000080 00000000 3F800000 01 00000001 00000002 40400000 40800000  00"},
      {tiles, "01 03  03 02 6100  01 03 00 00000001 FFFFFFFF 01 00000007"},
      {AreaDepictInfo(), "00000000 00 0000000000000000 01"},
      {client::SituationDatas{{1, 2}, {}, 9, {{5, 0x21}}}, "02 01 02  00  00000009  01 00000005 21"},
  });
}

TEST(MapRecords, AKeyMayComeOnceInAMapAndAnyTimesInASet) {
  // Tile 3 comes twice and is refused, while the road from 1 to 2 comes twice and is kept once.
  EXPECT_THROW(Decode<TerrainTileSet>(Hex("02  03 03 00 00  03 03 00 00")), MarshalException);
  const auto roads = Decode<ConnectInfo>(Hex("00  02 00000001 00000002 00000001 00000002  00 00 00"));
  EXPECT_EQ(roads._connects.Size(), 1u);
  EXPECT_TRUE(roads._connects.Contains({1, 2}));
}

TEST(KeyPoint, PacksIntoOneNumber) {
  // The last two numbers have 14 bits each, so 0x3FFF is the largest that does not spill into its
  // neighbour.
  for (const KeyPoint& point : {KeyPoint{1, 200, 100}, {5, 0x3FFF, 0x3FFF}, {0, 0, 1}}) {
    EXPECT_EQ(KeyPoint::FromCode(point.Code()), point);
  }
  EXPECT_EQ((KeyPoint{1, 200, 100}.Code()), 1 << 28 | 200 << 14 | 100);
}

}  // namespace
}  // namespace kx::path
