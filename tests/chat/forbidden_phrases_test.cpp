/*
 * Checks the word filter, the display width of text and the rules for names built on both. The
 * filter is first tried with a small list of its own, then through ForbidenPhaseManager with the
 * loaded tables. Names are judged by width as well as by content, while longer texts are either
 * kept whole or emptied.
 */
#include "chat/ForbidenPhaseManager.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

TEST(ProfanityFilterTest, FindsWordsInAnyCaseAndWhatIsInsideOthersAsWritten) {
  // "?" stands for one character and "*" for a run that may cross spaces but no line break: "so
  // shy" goes entirely, "so\nshy" loses its second line. The empty phrase must match nothing.
  const ProfanityFilter filter({"bad", "b?t", "s*y", "*ab", "壞人", ""});
  // Inside a longer word the case has to agree, so "abadday" is cut and "aBADday" stays, though it
  // is still reported. A phrase found inside gets three stars whatever its length: 壞人 has two
  // characters and gets two when it stands alone.
  const struct {
    const char *text, *starred, *cut;
    bool isForbidden = true;
  } cases[] = {
      {"a BAD day", "a *** day", "a  day"},
      {"abadday", "a***day", "aday"},
      {"aBADday", "aBADday", "aBADday"},
      {"bad", "***", ""},
      {"bad BAD, bad", "*** ***, ***", " , "},
      {"a bit, a bat", "a ***, a ***", "a , a "},
      {"a bite", "a bite", "a bite", false},
      {"a shady way", "a ***** way", "a  way"},
      {"so shy", "******", ""},
      {"so\nshy", "so\n***", "so\n"},
      {"shyness", "shyness", "shyness", false},
      {"AB", "**", ""},
      {"壞人", "**", ""},
      {"一個壞人來了", "一個***來了", "一個來了"},
      {"five * hotel", "five * hotel", "five * hotel"},
      {"", "", "", false},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(filter.CleanTextProfanity(c.text), c.starred) << c.text;
    EXPECT_EQ(filter.CleanTextProfanityEmpty(c.text), c.cut) << c.text;
    EXPECT_EQ(filter.HasProfanity(c.text), c.isForbidden) << c.text;
  }
}

TEST(DisplayLengthTest, CountsWideCharactersTwice) {
  // Cyrillic counts one a letter by itself or after "A", but two after a small "a": 1 + 1 + 6 * 2
  // = 14.
  const std::pair<const char*, int> cases[] = {{"", 0},
                                               {"abc", 3},
                                               {"привет", 6},
                                               {"a привет", 14},
                                               {"A привет", 8},
                                               {"一二三四五六七八", 16},
                                               {"一二三四五六七八九", 18},
                                               {"Li李", 4}};
  for (const auto& [text, length] : cases) EXPECT_EQ(ForbidenPhaseManager::LenStr(text), length) << text;
  // In spite of its name this keeps the beginning: eight wide characters fill a width of 16.
  EXPECT_EQ(ForbidenPhaseManager::GetRightString("一二三四五六七八九", 16), "一二三四五六七八");
  EXPECT_EQ(ForbidenPhaseManager::GetRightString("abcdefghijklmnopqrst", 16), "abcdefghijklmnop");
  EXPECT_EQ(ForbidenPhaseManager::GetRightString("ab😀", 3), "ab") << "half a character is none";
}

/// With the phrases of the game.
struct ForbiddenPhrasesTest : PanelTest {
  ForbiddenPhrasesTest() { LoadTables(); }
};

TEST_F(ForbiddenPhrasesTest, TellsWhatIsWrongWithAName) {
  const std::string tooLong = Text("CREATE_CHARACTER_ERROR"), unusable = Text("CREATE_CHARACTER_NOT_NULL");
  // The limit is a width of 16, so sixteen letters or eight wide characters still pass. An empty
  // name is no error here.
  const std::pair<const char*, std::string> cases[] = {
      {"", ""},
      {"Ab1", ""},
      {"sixteen16letters", ""},
      {"seventeen17letter", tooLong},
      {"一二三四五六七八", ""},
      {"一二三四五六七八九", tooLong},
      {"Ab_1", unusable},
      {"two words", unusable},
      {"Привет", unusable},
      {"TheModerator", unusable},
      {"客服人員", unusable},
  };
  for (const auto& [name, expected] : cases) {
    std::string error;
    // The result and the message have to agree: true comes with a text, false with none.
    EXPECT_EQ(ForbidenPhaseManager::CheckHasForbidenPhase(name, error, true), !expected.empty()) << name;
    EXPECT_EQ(error, expected) << name;
  }
  std::string error;
  // With false as the last argument the rules for names don't apply, so spaces, commas and more
  // than 16 letters pass.
  EXPECT_FALSE(ForbidenPhaseManager::CheckHasForbidenPhase("A notice of any length, with commas.", error, false));

  // This overload takes no string for the error and shows it on the screen instead, which needs a
  // frame.
  EXPECT_TRUE(ForbidenPhaseManager::CheckHasForbidenPhase("Ab_1", true));
  Frame();
  EXPECT_TRUE(Shows(unusable));
}

TEST_F(ForbiddenPhrasesTest, ClearsATextWithAForbiddenWord) {
  const auto clear = &ForbidenPhaseManager::RemoveForbidenPhaseByReplace;
  // One forbidden word empties the whole text. "moderators" stays because the phrase is just part
  // of a longer word, whereas the Chinese phrase is found without gaps around it.
  EXPECT_EQ(clear("ask a Moderator"), "");
  EXPECT_EQ(clear("moderators"), "moderators");
  EXPECT_EQ(clear("找客服人員"), "");
  EXPECT_EQ(clear(""), "");
}

}  // namespace
}  // namespace kx
