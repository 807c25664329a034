/*
 * Takes the client's translations through restarts on one disk and checks which text, language and
 * table version come out. A case calls Start, saves the language files of a version and calls
 * Load, which turns them into the current texts and a cache for the next start. The folder
 * outlives each world, and the cases rely on the files, the cache and the chosen language being
 * found again.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/storage.hpp"
#include "engine/device/device.hpp"
#include "resources/text_cache.hpp"

namespace kx {
namespace {

/// A client that is started again and again on the same disk.
struct LocalizationTest : testing::Test {
  ~LocalizationTest() override { std::filesystem::remove_all(folder); }

  void Start(const std::string& language = "en", const std::string& country = "",
             std::optional<Language> ofThisRun = {}) {
    world.reset();
    world = std::make_unique<World>();
    world->Service<Storage>().Open(folder);
    world->Service<Device>().info.language = language;
    world->Service<Device>().info.country = country;
    // Written on each start, also when empty, so that the language asked for one run doesn't carry
    // over into the next.
    Localization::LanguageOfThisRun = ofThisRun;
    Localization::instance();
  }
  // The cases read the texts right after this returns, so they count on Run carrying the load
  // through without a further wait.
  void Load(const std::string& version) {
    struct Caller : Component {};
    Object::Create("caller")->Add<Caller>()->Run(Localization::Load(version));
  }
  void SaveFiles(const std::string& version, const std::string& english, const std::string& chinese) {
    Localization::SaveFiles(version, {{"txt_client_en.csv", english},
                                      {"txt_data_en.csv", ""},
                                      {"txt_client_tc.csv", chinese},
                                      {"txt_data_tc.csv", ""}});
  }

  // The process id keeps test programs that run at the same time out of one another's folder.
  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("localization-" + std::to_string(getpid()));
  std::unique_ptr<World> world;
};

TEST_F(LocalizationTest, SpeaksTheSystemsLanguageUntilThePlayerChoosesOne) {
  const std::tuple<const char*, const char*, Language> cases[] = {
      {"en", "US", Language::en}, {"zh", "TW", Language::tc}, {"zh", "CN", Language::tc}, {"fr", "FR", Language::en}};
  for (const auto& [language, country, expected] : cases) {
    Start(language, country);
    EXPECT_EQ(Localization::CurLanguage(), expected) << language;
  }
  EXPECT_EQ(Localization::Get("OK"), "OK");
  Localization::SetCurLanguage(Language::tc);
  Start("en");
  EXPECT_EQ(Localization::CurLanguage(), Language::tc);
  EXPECT_EQ(Localization::Get("OK"), "確定");
  EXPECT_EQ(Localization::Get("NO_SUCH_KEY"), "NO_SUCH_KEY");
  // A language given for one run wins over the saved choice without replacing it: the start after
  // it speaks tc again.
  Start("en", "", Language::en);
  EXPECT_EQ(Localization::Get("NOTE"), "Please note");
  Start("en");
  EXPECT_EQ(Localization::CurLanguage(), Language::tc);
}

TEST_F(LocalizationTest, KeepsADownloadedTableForTheNextStart) {
  Start();
  EXPECT_FALSE(Localization::CanLoad("1"));
  // The first comma parts key from text, a written \n becomes a line break, and lines without a
  // comma or a key are dropped. That leaves TANK and OK, so the cache holds 2 texts, and CANCEL
  // comes from the core texts.
  SaveFiles("1", "\xEF\xBB\xBFTANK,A tank, heavy\\nand slow\r\nno comma\r\n,no key\r\nOK,Fine\r\n", "TANK,坦克\n");
  Load("1");
  EXPECT_TRUE(Localization::IsReady());
  EXPECT_EQ(Localization::Get("TANK"), "A tank, heavy\nand slow");
  EXPECT_EQ(Localization::Get("OK"), "Fine");
  EXPECT_EQ(Localization::Get("CANCEL"), "Cancel");
  EXPECT_EQ(TextCache<std::string>::Load("translations.dat")->texts.size(), 2u) << "a newer program has its own texts";

  Start();
  EXPECT_EQ(Localization::Version(), "1");
  EXPECT_EQ(Localization::Get("TANK"), "A tank, heavy\nand slow");
  EXPECT_TRUE(Localization::CanLoad("1"));
  EXPECT_FALSE(Localization::CanLoad("2"));

  // The cache was written in en, so it is passed over after this change. The files of version 1
  // are still there, so CanLoad agrees and Load reads TANK from the tc table.
  Localization::SetCurLanguage(Language::tc);
  Start();
  EXPECT_EQ(Localization::Get("OK"), "確定") << "the cache is in another language";
  EXPECT_TRUE(Localization::CanLoad("1"));
  Load("1");
  EXPECT_EQ(Localization::Get("TANK"), "坦克");
}

TEST_F(LocalizationTest, StandsADamagedCacheAndMissingFiles) {
  Start();
  SaveFiles("1", "TANK,Tank", "");
  Load("1");
  // A start that meets a cut cache deletes it and falls back on the core texts. The Load that ends
  // a round writes a whole one, which the next round needs to cut.
  for (const size_t length : {0, 3, 20}) {
    GetFiles().Write("translations.dat", GetFiles().Read("translations.dat").substr(0, length));
    Start();
    EXPECT_EQ(Localization::Version(), "");
    EXPECT_EQ(Localization::Get("OK"), "OK");
    EXPECT_EQ(Localization::Get("CANCEL"), "Cancel") << "the core texts stay";
    EXPECT_FALSE(GetFiles().Has("translations.dat"));
    Load("1");
    EXPECT_EQ(Localization::Get("TANK"), "Tank");
  }
  GetFiles().Remove("translations.dat");
  // With one table missing, Load still takes what is there but writes no cache, so the gap doesn't
  // last beyond this run.
  GetFiles().Remove("txt_data_en.csv");
  Start();
  Load("1");
  EXPECT_EQ(Localization::Get("TANK"), "Tank");
  EXPECT_FALSE(GetFiles().Has("translations.dat"));
  Start();
  EXPECT_FALSE(Localization::CanLoad("1")) << "the next start downloads the files again";
}

TEST_F(LocalizationTest, TakesOnlyLanguageFilesFromAnArchive) {
  Start();
  GetFiles().Write("configsets.dat", "tables");
  Localization::SaveFiles(
      "1",
      {{"configsets.dat", "x"}, {"txt_core_en.csv", "x"}, {"sub/txt_data_en.csv", "x"}, {"txt_data_en.csv", "A,b"}});
  EXPECT_EQ(GetFiles().Read("configsets.dat"), "tables");
  EXPECT_FALSE(GetFiles().Has("txt_core_en.csv"));
  EXPECT_FALSE(GetFiles().Has("sub/txt_data_en.csv"));
  EXPECT_TRUE(GetFiles().Has("txt_data_en.csv"));
}

TEST_F(LocalizationTest, TranslatesStoredTexts) {
  Start();
  SaveFiles("1",
            "TANKS,tanks\nCOUNT,{0} x {1}, {2}\nARMYTYPE_CITY,city\nBIG,big city\nmessage_msg_m_di2,place #3\n"
            "message_other,place #3\nOUTER,<{0}>\nerr_description_7,No fuel",
            "");
  Load("1");
  // Parameters are filled in one pass: {0} and {1} become 5 and tanks, {2} has none and stays, and
  // a {1} that comes in as a parameter isn't filled again. A parameter that is itself a stored
  // text is translated first. If a key is unknown or the JSON can't be used, the stored text comes
  // back as it is.
  const std::pair<std::string, std::string> cases[] = {
      {"plain", "plain"},
      {"##TANKS", "tanks"},
      {"##NONE", "##NONE"},
      {R"(@@{"mainKey":"##COUNT","parameters":[5,"##TANKS"]})", "5 x tanks, {2}"},
      {R"(@@{"mainKey":"##COUNT","parameters":["{1}","a"]})", "{1} x a, {2}"},
      {R"(@@{"mainKey":"##COUNT","parameters":["##NONE"]})", R"(@@{"mainKey":"##COUNT","parameters":["##NONE"]})"},
      {R"(@@{"mainKey":"##OUTER","parameters":["@@{\"mainKey\":\"##TANKS\"}"]})", "<tanks>"},
      {R"(@@{"mainKey":"##message_msg_m_di2","parameters":[3]})", "place 3rd"},
      {R"(@@{"mainKey":"##message_other","parameters":[3]})", "place #3"},
      {R"(@@{"mainKey":"##COUNT","parameters":["##BIG","Rivermouth"]})", "Rivermouth"},
      {"@@no json", "@@no json"},
      {"@@[]", "@@[]"},
  };
  for (const auto& [stored, shown] : cases) EXPECT_EQ(Text(stored).Get(), shown) << stored;
  // Until this is set, the case with ##BIG shows just its other parameter, Rivermouth. From here
  // on the COUNT text is filled in as usual.
  Localization::SetTryParseConfigNoOne(true);
  EXPECT_EQ(Text(R"(@@{"mainKey":"##COUNT","parameters":["##BIG","Rivermouth"]})").Get(), "big city x Rivermouth, {2}");

  EXPECT_EQ(Localization::GetErrMsg(7), "No fuel");
  EXPECT_EQ(Localization::GetErrMsg(8), "combat_result_code:8");
  Localization::SetCurLanguage(Language::debug);
  EXPECT_EQ(Localization::Get("TANKS"), "TANKS");
  EXPECT_EQ(Text("##TANKS").Get(), "##TANKS");
}

}  // namespace
}  // namespace kx
