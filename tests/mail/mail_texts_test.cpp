/*
 * Checks the two helpers that ready mail for the screen: FitTitle cuts a title to a width, and
 * ParseMailContent turns the first link of a body into coloured text and gives its kind and target
 * apart.
 */
#include "mail/mail_texts.hpp"

#include <gtest/gtest.h>

#include "base/text.hpp"

namespace kx {
namespace {

TEST(MailTexts, CutTitlesByTheirWidth) {
  const std::string narrow(45, 'a');
  EXPECT_EQ(FitTitle(narrow, 45), narrow);
  EXPECT_EQ(FitTitle(narrow + "b", 45), narrow + "...");
  // These characters are two columns wide: three take 6 of the 7, and the fourth would make 8.
  EXPECT_EQ(FitTitle("戰場報告", 7), "戰場報...");
  EXPECT_EQ(FitTitle(Verbatim("[ab]"), 4), Verbatim("[ab]"));
}

TEST(MailTexts, FindTheFirstLink) {
  using enum MailContent::Link;
  const std::pair<std::string, MailContent> cases[] = {
      {R"(See <text="here" url="https://a.example">!)", {"See [0000ff]here[-]!", Address, "https://a.example"}},
      {R"(<faq="help" id="7">)", {"[0000ff]help[-]", Article, "7"}},
      {R"(<faq="a" id="7"> <text="b" u="c">)", {R"(<faq="a" id="7"> [0000ff]b[-])", Address, "c"}},
      {R"(<text="a" url="b)", {}},
      {R"(<text="a"> <faq="help" id="7">)", {}},
      {R"(no tag ">)", {}},
  };
  for (const auto& [body, expected] : cases) {
    const MailContent content = ParseMailContent(body);
    // Cases without a link leave their text empty in the table, since the body must come back
    // unchanged.
    EXPECT_EQ(content.text, expected.link == None ? body : expected.text);
    EXPECT_EQ(content.link, expected.link) << body;
    EXPECT_EQ(content.target, expected.target) << body;
  }
}

}  // namespace
}  // namespace kx
