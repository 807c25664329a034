/*
 * Checks bytes, printed form and hash on three plain structs declared on the spot, including one
 * without fields, independent of the real messages.
 */
#include "net/reflection.hpp"
#include "tests/protocol/golden.hpp"

namespace {

using namespace kxio;

struct Check {
  int32_t userId = 0;
  int32_t type = 0;
  Text accountName;
};
struct Flag {
  bool on = false;
};
struct Empty {};

TEST(Golden, Pattern) {
  ExpectGolden({
      {Check{5, 2, "ab"}, "00000005 00000002 04 61006200", "(5,2,ab)", 7972},
      {Check{5, 2, ""}, "00000005 00000002 00", "(5,2,)"},
      {Flag{}, "00", "(False)", 1237},
      {Empty{}, "", "()", 0},
  });
}

}  // namespace
