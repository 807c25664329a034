/*
 * Fills battle log texts with values from the server, reads XML layouts into views, shows them in
 * the log panel and turns log entries into lines. Malformed and unknown input is mixed into the
 * cases, and it has to end in a skipped part or a plain message. The fixture loads the tables
 * first, as the texts are looked up by key.
 */
#include "battlefield/logs/LogManager.hpp"
#include "battlefield/logs/PanelLogDetail.hpp"
#include "server/words.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

struct LogLayoutTest : PanelTest {
  LogLayoutTest() { LoadTables(); }

  // Takes the verbatim marks out of the result, so that the cases can expect plain text. A check
  // of the marks themselves has to call SearchStringFromData directly.
  static std::string Fill(const std::string& text, const LogLayout::Values& values) {
    return Replace(LogLayout::SearchStringFromData(text, values), VERBATIM_MARK, "");
  }
};

TEST_F(LogLayoutTest, FillsTextsWithWhateverTheServerSends) {
  // A placeholder without a value stays as it is. A key given as a value becomes its text, whose
  // own placeholders are filled too ({city} becomes Ormby), but braces that a plain value brings
  // along are not filled again.
  const std::tuple<const char*, LogLayout::Values, const char*> cases[] = {
      {"LOG_LOST", {{"{attacker}", "Ada"}, {"{place}", "LOG_SPOILS"}}, "Ada has taken Spoils."},
      {"LOG_LOST", {{"{attacker}", "Ada"}}, "Ada has taken {place}."},
      {"no key, x", {{"x", "12"}, {"key", "word"}, {"", "never"}}, "no word, x"},
      {"{a}", {{"{a}", "##LOG_SPOILS||5"}}, "Spoils|5"},
      {"{a}.", {{"{a}", "|||"}}, "."},
      {"{a}", {{"{a}", "LOG_WELCOME"}, {"{city}", "Ormby"}}, "The people of Ormby hope for a short war."},
      {"{a} {b}", {{"{a}", "{a}{b}"}, {"{b}", "Bert"}}, "{a}{b} Bert"},
  };
  for (const auto& [text, values, filled] : cases) EXPECT_EQ(Fill(text, values), filled);
  EXPECT_EQ(LogLayout::SearchStringFromData("{a}", {{"{a}", "[ff0000]red"}}), Verbatim("[ff0000]red"));
  // Forty values each turn one a into ten. If each were applied to the result of the one before,
  // the text would grow tenfold forty times.
  EXPECT_LT(Fill("a", LogLayout::Values(40, {"a", "aaaaaaaaaa"})).size(), 20'000) << "values that breed";
}

TEST_F(LogLayoutTest, LaysOutWhatItCanAndSkipsTheRest) {
  const auto layout =
      LogLayout::ReadXmaLayout(R"(<any title='LOG_CAPTURED_TITLE'>
      <text title='LOG_LOST_TITLE' value='{who}'/> <unknown/>
      <reward title='LOG_SPOILS' data='{goods}'/> <reward title='LOG_SPOILS'/>
      <table title='LOG_SIDES' value='{who}' data='{cells}'><column name='LOG_SIDE'/><column name='LOG_UNIT'/></table>
      <table data='{cells}'/>
      <map><row key='LOG_LEFT' value='{who}|LOG_UNIT|3'/></map></any>)",
                               {{"{who}", "A|da"}, {"{goods}", "13|500|gold|1|424242|1|3"}, {"{cells}", "a|b|c"}});
  // Six views come from text, two rewards, two tables and the map. The unknown tag gives none,
  // while a reward without data and a table without columns still count.
  ASSERT_EQ(layout->views.size(), 6);
  EXPECT_EQ(layout->Line(), "Ada");
  // Read in pairs, the data holds 13 with 500, gold with 1, 424242 with 1 and a last 3 without a
  // count. Two of these are kept.
  EXPECT_EQ(std::get<LogLayout::RewardView>(layout->views[1]).goods.size(), 2);
  // Three cells over two columns make two rows, the second one filled up with an empty cell.
  EXPECT_THAT(std::get<LogLayout::TableView>(layout->views[3]).rows,
              ElementsAre(ElementsAre("a", "b"), ElementsAre("c", "")));
  // The row is split before its values are filled in, so the bar inside A|da does not make another
  // cell.
  EXPECT_THAT(std::get<LogLayout::MapView>(layout->views[5]).rows,
              ElementsAre(ElementsAre("Left", "A|da", "Unit", "3")));

  const auto page = PanelLogDetail::Open();
  page->Show(layout);
  Frame(2);
  EXPECT_TRUE(Shows("Place captured") && Shows("500") && Shows("c"));
  Picture("log_layouts");

  // The same page is used again, so this also proves that the former views are gone.
  page->Show(LogLayout::ReadXmaLayout("<log><text", {}));
  Frame(2);
  EXPECT_TRUE(Shows(Text("LOG_UNREADABLE")) && !Shows("500"));
}

TEST_F(LogLayoutTest, AnUnknownLayoutGivesNoLine) {
  const List<LogEntry> logs = {{.template_ = 999},
                               {.template_ = 13,
                                .paramMap = {{"{name}", "Ada"},
                                             {"{points}", "+5"},
                                             {"{time}", "03:12"},
                                             {"{deed}", server::Words("POINTS_FOR_CAPTURE", "Ormay")}}}};
  EXPECT_THAT(LogManager::GetVectoryPointLog(logs), ElementsAre("03:12  Ada: +5 for taking Ormay"));
  EXPECT_THAT(Logged(), testing::HasSubstr("can't find logtemplate by id."));
}

}  // namespace
}  // namespace kx
