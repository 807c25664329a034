#include "engine/draw/style.hpp"

#include <gmock/gmock.h>

namespace engine {
namespace {

TEST(StyleTest, TheClientsOwnStyleHasNoFaults) { EXPECT_EQ(Style::Load("assets"), 0); }

}  // namespace
}  // namespace engine
