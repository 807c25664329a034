/*
 * Reads small translation files from strings and checks the entries that come back as well as the
 * faults told through the callback, which Read gathers in a list it empties before each run.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/translations.hpp"

namespace {

using namespace base;

std::vector<std::string> faults;

std::vector<Translation> Read(std::string_view file) {
  faults.clear();
  return ReadTranslations(
      file, [](int line, const std::string& fault) { faults.push_back(std::to_string(line) + ": " + fault); });
}

TEST(Translations, StandSideBySide) {
  const auto all = Read(
      "\xEF\xBB\xBF# comment\r\n\r\nTITLE\r\n  en: One, two: three\\nfour\r\n  tc: 一\r\nONLY_ENGLISH\n\ten: # 1\n");
  EXPECT_THAT(faults, testing::IsEmpty());
  ASSERT_EQ(all.size(), 2u);
  EXPECT_EQ(all[0].key, "TITLE");
  EXPECT_EQ(all[0].In("en"), "One, two: three\nfour");
  EXPECT_EQ(all[0].In("tc"), "一");
  // A language without a text falls back to the English one, and a # after the colon belongs to
  // the text.
  EXPECT_EQ(all[1].In("tc"), "# 1");
}

TEST(Translations, FaultsAreToldWithTheirLine) {
  const auto all = Read("  en: lost\nA,B\n  en: x\nEMPTY\nGOOD\n  en: good\n  en: again\n  just text\n");
  EXPECT_THAT(faults, testing::ElementsAre("1: this text has no key above it", "2: a key has no comma",
                                           "7: GOOD has a text in this language already",
                                           "8: this is no \"language: text\"", "4: EMPTY has no text"));
  ASSERT_EQ(all.size(), 1u);
  EXPECT_EQ(all[0].In("en"), "good");
}

}  // namespace
