/*
 * Loads small made-up styles, and the real one in "assets", and checks both what can be looked up
 * afterwards and what was logged. The fixture writes an SVG and an XML file to a temporary folder,
 * loads them and gathers log lines in a string. The style itself is reached through static calls,
 * so it outlives a test, and a new load replaces what the last one left.
 */
#include "engine/draw/style.hpp"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "base/log.hpp"
#include "tests/engine/data/temp_folder.hpp"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct StyleTest : testing::Test {
  // The sink captures `this` and writes to `log`. This body runs before the members are destroyed,
  // so no line can reach a dead string.
  ~StyleTest() override { base::Log::RemoveSink(sink); }

  // Gives the count of faults that Load returns. Each stream is a temporary that closes at the end
  // of its statement, so the files are complete before Load reads them, and the log is cleared so
  // that it tells of this load alone.
  int LoadXml(const std::string& xml) {
    fs::create_directories(folder / "style");
    fs::create_directories(folder / "icons");
    std::ofstream(folder / "style/a.svg") << R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="4">)"
                                          << R"(<rect width="8" height="4" fill="$face"/></svg>)";
    std::ofstream(folder / "style/test.xml") << "<Style>" << xml << "</Style>";
    log.clear();
    return Style::Load(folder);
  }

  const TempFolder temp;
  // Refers into `temp`, which therefore has to be declared first.
  const fs::path& folder = temp.path;
  std::string log;
  const int sink = base::Log::AddSink([this](base::LogLevel, const std::string& line) { log += line + '\n'; });
};

TEST_F(StyleTest, TheClientsOwnStyleIsWhole) {
  EXPECT_EQ(Style::Load("assets"), 0);
  for (const auto kind : {Style::Kind::Sprite, Style::Kind::Icon}) {
    for (const std::string& name : Style::Names(kind)) {
      const Image image = Style::GetSprite(name).RenderScaled(1)->ToImage();
      EXPECT_TRUE(std::any_of(image.Pixels().begin(), image.Pixels().end(), [](Pixel p) { return p.a > 100; })) << name;
    }
  }
  // Nothing is checked here directly: whatever goes wrong in laying out Latin and Chinese letters
  // shows in the log, which has to be empty at the end.
  for (const std::string& name : Style::Names(Style::Kind::Text)) TextLayout("Ag裝", Style::GetText(name));
  EXPECT_EQ(log, "");
}

TEST_F(StyleTest, ThingsBuildOnOthers) {
  // The skins name sprites and texts that stand further down, and these name a colour that comes
  // last, so a count of 0 also shows that the order within the file doesn't matter.
  ASSERT_EQ(LoadXml(R"(
    <Skin name="plain" sprite="red" text="big" padding="4 8"><Disabled color="base 50%"/></Skin>
    <Skin name="other" like="plain"><Hover sprite="blue"/></Skin>
    <Sprite name="red" file="a.svg" face="base" borders="1"/>
    <Sprite name="blue" file="a.svg" face="0000ff" tiled="true"/>
    <Text name="small" size="10" color="base"/>
    <Text name="big" like="small" size="30"/>
    <Color name="base" value="ff0000"/>)"),
            0)
      << log;
  EXPECT_EQ(Style::GetText("big").size, 30);
  EXPECT_EQ(Style::GetText("big").color, (Color{1, 0, 0, 1}));
  // "other" sets only its Hover sprite; the normal sprite, the half transparent disabled text and
  // the padding all come from "plain".
  const Skin& skin = Style::GetSkin("other");
  EXPECT_EQ(skin[SkinState::Normal].sprite, Style::FindSprite("red"));
  EXPECT_EQ(skin[SkinState::Hover].sprite, Style::FindSprite("blue"));
  EXPECT_EQ(skin[SkinState::Disabled].text.color.a, 0.5f);
  EXPECT_EQ(skin.padding, (Borders{4, 8, 4, 8}));
  // The SVG is 8 by 4, so at scale 2 the last pixel is (15, 7). It is red because `face` fills in
  // "$face" with the colour "base".
  EXPECT_EQ(Style::GetSprite("red").RenderScaled(2)->ToImage().At(15, 7), (Pixel{255, 0, 0, 255}));
}

TEST_F(StyleTest, AFaultIsNamedAndCostsOnlyItself) {
  const struct {
    const char *xml, *message;
  } cases[] = {
      {R"(<Color name="x" value="nonsense"/>)", "Color \"x\": there is no colour \"nonsense\""},
      {R"(<Color value="ffffff"/>)", "it has no name"},
      {R"(<Text name="x" seize="3"/>)", "a text style has no \"seize\""},
      {R"(<Text name="x" like="y"/>)", "no text style \"y\""},
      {R"(<Sprite name="x" file="b.svg"/>)", "cannot read"},
      {R"(<Sprite name="x" file="a.svg"/>)", "there is no colour \"face\""},
      {R"(<Skin name="x" sprite="y"/>)", "there is no sprite \"y\""},
      {R"(<Text name="x" size="wide"/>)", "\"wide\" is no number"},
      {R"(<Text)", "test.xml"},
  };
  for (auto& [xml, message] : cases) {
    // A sound colour goes before each faulty element: one fault is counted, and "dawn" must still
    // be there unless the XML as a whole can't be read.
    EXPECT_EQ(LoadXml(std::string(R"(<Color name="dawn" value="ffeedd"/>)") + xml), 1);
    EXPECT_THAT(log, testing::HasSubstr(message));
    EXPECT_EQ(Style::Has(Style::Kind::Color, "dawn"), xml != std::string("<Text"));  // a broken file counts as a whole
  }
}

TEST_F(StyleTest, AnUnknownNameIsLoggedOnceAndSeen) {
  LoadXml("");
  EXPECT_EQ(Style::FindSprite("x"), nullptr);
  EXPECT_EQ(log, "");
  for (int i = 0; i < 2; i++) {
    EXPECT_EQ(Style::GetSprite("x").RenderScaled(1), Texture::Missing());
    EXPECT_EQ(Style::GetColor("x").g, 0);
  }
  // Two rounds asked for both names, yet each has one line.
  EXPECT_EQ(log, "The style has no sprite or icon \"x\"\nThe style has no colour \"x\"\n");
}

}  // namespace
}  // namespace engine
