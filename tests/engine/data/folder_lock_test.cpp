/*
 * Checks that a folder, which needn't exist yet, has one lock holder at a time, even within one
 * process, until that holder is destroyed.
 */
#include "engine/data/folder_lock.hpp"

#include <gtest/gtest.h>

#include "tests/engine/data/temp_folder.hpp"

namespace engine {
namespace {

TEST(FolderLock, HasOneHolderAtATime) {
  const TempFolder disk;
  {
    const FolderLock first(disk / "new/data");
    EXPECT_TRUE(first.IsHeld());
    EXPECT_FALSE(FolderLock(disk / "new/data").IsHeld());
    EXPECT_TRUE(FolderLock(disk / "other").IsHeld());
  }
  EXPECT_TRUE(FolderLock(disk / "new/data").IsHeld());
}

}  // namespace
}  // namespace engine
