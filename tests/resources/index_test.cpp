/*
 * Runs the readers of the package index and of the size list on raw bytes, and compares what they
 * give, or the exact message they throw, with what is expected.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "resources/ResourceIndex.hpp"

namespace kx::resouceloader {
namespace {

TEST(ResourceIndex, ListsPackages) {
  // A lone \r ends a line just as \r\n and \n do. The version is the last word, so the name before
  // it may hold blanks. Blanks around the name are dropped, while one after a file name is kept.
  const auto packages = ParseIndexData(
      "\xEF\xBB\xBF\r\n# a comment\r\n#Package Panels  4294967295 \r\n -m panelTip.xml\r\n-m pieces/Big window.xml\r\n"
      "-d Fonts\r\n##\r\n#Package Two words 7\r-m blank \n##\n#Package Open 8\n");
  ASSERT_EQ(packages.Size(), 2u) << "one that isn't closed doesn't count";
  EXPECT_EQ(packages[0].packageName.Stored(), "Panels");
  // 4294967295 is 2^32 - 1, whose bits read as a signed number give -1.
  EXPECT_EQ(packages[0].version, -1) << "all 32 bits count";
  EXPECT_EQ(packages[0].assetsName[1].Stored(), "pieces/Big window.xml");
  EXPECT_EQ(packages[0].dependPackage[0].Stored(), "Fonts");
  EXPECT_EQ(packages[1].packageName.Stored(), "Two words");
  EXPECT_EQ(packages[1].assetsName[0].Stored(), "blank ");
}

TEST(ResourceIndex, SizesBeginWithAByteOrderMark) {
  const std::string sizes = WriteSizeData({{"Panels", 5}});
  EXPECT_EQ(sizes.substr(0, 4), "\xEF\xBB\xBF[");
  EXPECT_EQ(ParseSizeData(sizes).at(0).size, 5);
}

TEST(ResourceIndex, RefusesWhatWasCutOrMixedUp) {
  const std::pair<const char*, const char*> cases[] = {
      {"-m panelTip.xml", "line 1 of the index stands outside of a package"},
      {"\n##", "line 2 of the index closes a package that isn't open"},
      {"#Package A 1\n#Package B 1", "line 2 of the index opens a package within another"},
      {"#Package A", "line 1 of the index has no version"},
      {"#Package A 4294967296\n##", "line 1 of the index is no version of a package"},
  };
  for (const auto& [text, fault] : cases) {
    const std::string_view index = text;
    EXPECT_THAT([index] { ParseIndexData(index); }, testing::ThrowsMessage<std::invalid_argument>(fault));
  }
}

}  // namespace
}  // namespace kx::resouceloader
