/*
 * Checks FromJson, which fills plain records from text by their field names, and the messages it
 * throws for what does not fit. The records below are its targets; their defaults show which
 * fields the text left alone. A message begins with the path to the faulty value, such as
 * .units[0].id.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "net/json.hpp"
#include "net/reflection.hpp"

namespace {

using namespace kxio;

struct Place {
  int32_t row = 0, column = 0;
};
struct Unit {
  int32_t id = 0;
  Text name = "0";
  float speed = 1;
  bool isNaval = false;
  Place place;
  List<int64_t> costs;
};
// Begins with the fields of Place, so a plain list of steps can fill a map keyed by Place: row 1
// and column 2 land under Place{1, 2}.
struct Step {
  int32_t row = 0, column = 0;
  uint8_t height = 0;
};
struct All {
  Map<int32_t, Unit> units;
  Map<Text, int32_t> byName;
  Map<Place, Step> steps;
  Octets seal;
};

All Read(std::string_view text) { return FromJson<All>(text); }

TEST(Json, FillsRecordsByFieldName) {
  // A record may also be an array of its values in field order: [3, 4] is row 3, column 4.
  const All all = Read(R"({
    // what is left out keeps its default
    "units": [{"id": 7, "name": "##TANK", "speed": 2.5, "place": [3, 4], "costs": [9000000000]}, {"id": 2}],
    "byName": {"a": 1, "b": -1},
    "steps": [{"row": 1, "column": 2, "height": 255}],
    "seal": "00fF"
  })");
  const Unit& tank = all.units.At(7);
  EXPECT_EQ(tank.name.Stored(), "##TANK");
  EXPECT_EQ(tank.speed, 2.5f);
  EXPECT_EQ(tank.place.column, 4);
  EXPECT_EQ(tank.costs.First(), 9'000'000'000);
  EXPECT_EQ(all.units.At(2).name.Stored(), "0");
  EXPECT_EQ(all.byName.At("b"), -1);
  EXPECT_EQ(all.steps.At(Place{1, 2}).height, 255);
  EXPECT_EQ(all.seal.GetBytes(), (std::vector<uint8_t>{0, 255}));
  // Written as an object, a map takes its keys from the member names, so the unit with id 70 is
  // found under 7.
  EXPECT_EQ(Read(R"({"units": {"7": {"id": 70}}})").units.At(7).id, 70);
}

TEST(Json, TellsWhatDoesNotFit) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"units": [{"id": 1, "nam": ""}]})", R"(.units[0]: there is no field "nam")"},
      {R"({"units": [{"id": 1.5}]})", ".units[0].id: is no whole number"},
      {R"({"units": [{"id": 3000000000}]})", ".units[0].id: 3000000000 is beyond what fits"},
      {R"({"units": [{"id": 1}, {"id": 1}]})", ".units[1]: comes twice"},
      {R"({"units": {"x": {}}})", ".units.x: is no whole number"},
      {R"({"units": [{"place": [1]}]})", ".units[0].place: has 1 values for 2 fields"},
      {R"({"units": [{"isNaval": 1}]})", ".units[0].isNaval: is neither true nor false"},
      {R"({"seal": "0g"})", ".seal: is not hexadecimal"},
  };
  for (const auto& [text, fault] : cases) {
    // A plain variable for the lambda to capture, as not every compiler lets it capture a
    // structured binding such as text.
    const std::string_view json = text;
    EXPECT_THAT([json] { Read(json); }, testing::ThrowsMessage<std::invalid_argument>(fault)) << text;
  }
  EXPECT_THROW(Read("{"), std::invalid_argument);
}

}  // namespace
