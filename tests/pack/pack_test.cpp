/*
 * Packs small asset trees in a temporary folder and checks what lands in the output. PackTest
 * writes source files, runs PackAssets over them, then reads or unpacks the results. The Pack
 * calls of one test share the same assets and output, so a later call meets what an earlier one
 * left; the tests of rebuilding and of faults depend on that order. Some output names change with
 * their content, so they are looked up by folder and ending instead of being spelled out.
 */
#include "pack/pack.hpp"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/text.hpp"
#include "config/ConfigSets.hpp"
#include "config/goods.hpp"
#include "engine/data/archive.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/files.hpp"
#include "tests/engine/data/temp_folder.hpp"

namespace pack {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct PackTest : testing::Test {
  void Write(const std::string& name, std::string_view text) {
    fs::create_directories((assets / name).parent_path());
    engine::WriteFile(assets / name, text);
  }
  Packed Pack() { return PackAssets(assets, output); }
  // Takes names relative to the output. A path from Only fits too, as fs::path converts to
  // std::string by itself where native paths are made of char.
  std::string Read(const std::string& name) { return engine::ReadFile(output / name); }
  /// The only file there that ends so.
  fs::path Only(const std::string& folder, const std::string& ending) {
    std::vector<fs::path> found;
    for (const auto& entry : fs::directory_iterator(output / folder)) {
      // Paths are kept relative to the output, the form that Read and Unpack take.
      if (entry.path().string().ends_with(ending)) found.push_back(entry.path().lexically_relative(output));
    }
    EXPECT_EQ(found.size(), 1u) << ending;
    // EXPECT_EQ lets the test run on after a wrong count, so an empty list must not be indexed
    // here.
    return found.empty() ? fs::path() : found[0];
  }
  std::map<std::string, std::string> Unpack(const fs::path& archive) {
    std::map<std::string, std::string> files;
    engine::Unpack(Read(archive), [&](const std::string& name, std::string bytes) { files[name] = std::move(bytes); });
    return files;
  }

  // Must stay above assets and output: members are initialised in the order they are declared, and
  // both paths are built from this one.
  engine::TempFolder folder;
  const fs::path assets = folder / "assets", output = folder / "data";
};

TEST_F(PackTest, MakesWhatClientsDownload) {
  Write("builtin/texts.txt", "OK\n  en: OK");
  Write("texts/lobby.txt", "HELLO\n  en: Hello,\\nyou\n  tc: 你好\nONLY\n  en: Only");
  Write("texts/goods.txt", "BREAD\n  en: Bread");
  Write("tables/tgoods.json", R"([{"id": 7, "name": "##BREAD"}, {"id": 8, "name": "##CHEESE"}])");
  Write("panels/lobby/panelTip.xml", "<Panel/>");
  Write("panels/pieces/Window.xml", "<Panel/>");
  Write("icons/back.svg", "<svg/>");
  Write("sounds/Audio/beep.score", "instrument key sine\nkey A4");
  Write("icons/icon_goods/bread.svg", "<svg/>");
  Write("maps/river.txt", "cells 16\n 1 ..\n 0 ..\narea Banks | 河岸\nvillage 0,1 The ford | 渡口");
  // CHEESE has no text and warns. ONLY lacks a Chinese text, yet that gives no warning, as
  // ElementsAre would reject a second one.
  EXPECT_THAT(Pack().warnings, ElementsAre("tables/tgoods.json: there is no text CHEESE"));

  const fs::path texts = Only("data", "_texts.zip");
  // The name begins with the digest of the archive's own bytes, so other texts mean another name.
  EXPECT_EQ(texts.filename(), engine::Md5(Read(texts)) + "_texts.zip");
  const auto languages = Unpack(texts);
  // Keys from both files under texts come out in one sorted list. The \n of a text stays a
  // backslash and an n, and its comma isn't quoted.
  EXPECT_EQ(languages.at("txt_client_en.csv"), "BREAD,Bread\nHELLO,Hello,\\nyou\nONLY,Only\n");
  // BREAD and ONLY have no tc text and fall back to the English one.
  EXPECT_EQ(languages.at("txt_client_tc.csv"), "BREAD,Bread\nHELLO,你好\nONLY,Only\n");
  EXPECT_EQ(languages.at("txt_data_tc.csv"), "");

  const auto tables = Unpack(Only("data", "_tables.zip"));
  // The assets hold a single table, so the other entries are there without a source file.
  EXPECT_EQ(tables.size(), 102u);
  kx::ConfigSets sets;
  const auto bytes =
      std::span(reinterpret_cast<const uint8_t*>(tables.at("tgoods").data()), tables.at("tgoods").size());
  // ASSERT rather than EXPECT, since the next check dereferences a row of the parsed table.
  ASSERT_TRUE(kx::ConfigSets::ParseConfig(sets._mapTable.At("tgoods"), bytes));
  // The table keeps the key with its ##; packing doesn't put the text in its place.
  EXPECT_EQ(sets.GetConfig<kx::path::TGoods>().Get(7)->name.Stored(), "##BREAD");

  const uint32_t panels = engine::Crc32(Read("android/hd/Panels.kelbrin")),
                 icons = engine::Crc32(Read("android/hd/icon_goods.kelbrin"));
  const std::string index = Read("android/hd/index.txt");
  // The folder lobby is dropped from the name while pieces stays, so two panels in different
  // folders can end up with one name.
  EXPECT_THAT(index,
              HasSubstr("#Package Panels " + std::to_string(panels) + "\n-m panelTip.xml\n-m pieces/Window.xml\n##\n"));
  EXPECT_THAT(index, HasSubstr("#Package icon_goods " + std::to_string(icons) + "\n-m bread.svg\n##\n"));
  EXPECT_THAT(index, HasSubstr("-m beep.ogg\n"));
  EXPECT_THAT(index, HasSubstr("\n-m tiles.bytes\n-m army_path.csv\n-m path_passability.csv\n"));
  EXPECT_THAT(index, HasSubstr("\n-m situation-river.png\n"));
  EXPECT_THAT(index, HasSubstr("\n-m campaign-river.png\n-m campaign-river_b.png\n"));
  EXPECT_EQ(Read("android/hd/index.ver"), engine::Md5(Read("android/hd/index.txt")));
  EXPECT_THAT(Read("android/hd/size_txt.kelbrin"), HasSubstr(R"("packageName": "icon_goods")"));

  const fs::path map = Only("maps/river", "");
  EXPECT_GT(std::stoll(map.filename()), 0);
  EXPECT_TRUE(Unpack(map / "river.zip").contains("river.bytes"));
  // A place's key is MAP, the map's name and the English name in capitals, with underscores for
  // spaces: "The ford" of river gives MAP_RIVER_THE_FORD.
  EXPECT_EQ(Unpack(map / "localization.zip").at("txt_river_en.csv"),
            "MAP_RIVER_BANKS,Banks\nMAP_RIVER_THE_FORD,The ford\n");
}

TEST_F(PackTest, MakesOnlyWhatHasChanged) {
  Write("texts/a.txt", "A\n  en: a");
  Write("panels/panelTip.xml", "<Panel/>");
  Write("maps/river.txt", "cells 16\n 0 .");
  Write("maps/hill.txt", "cells 16\n 0 n");
  Pack();
  // Nothing was touched since the first run, so the second must find all its output up to date.
  EXPECT_THAT(Pack().made, IsEmpty());

  // These paths are taken before the sources change, to be compared with the new ones below.
  const fs::path texts = Only("data", "_texts.zip"), river = Only("maps/river", "");
  Write("texts/a.txt", "A\n  en: b");
  Write("maps/river.txt", "cells 16\n 0 ~");
  fs::remove(assets / "maps/hill.txt");
  EXPECT_EQ(Pack().made.size(), 11u);  // the texts, the map with its texts and pictures, their packages, and the index
  // Only also fails if the old archive still lies beside the new one, so this checks the clean-up
  // too.
  EXPECT_NE(Only("data", "_texts.zip"), texts);
  EXPECT_NE(Only("maps/river", ""), river);
  EXPECT_FALSE(fs::exists(output / "maps/hill"));

  fs::remove(output / "android/hd/Panels.kelbrin");
  // A lost output is made again although its sources are unchanged. The index isn't made again
  // with it.
  EXPECT_THAT(Pack().made, ElementsAre("android/hd/Panels.kelbrin"));
}

TEST_F(PackTest, TellsWhereTheFaultIs) {
  Write("texts/a.txt", "A\n  en: a");
  // Gives the last check a finished output to compare with.
  Pack();
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"texts/b.txt", "\nA\n  en: again", "texts/b.txt:2: A is in texts/a.txt:1 already"},
      {"texts/b.txt", "B\n  hello", "texts/b.txt:2: this is no \"language: text\""},
      {"tables/tgood.json", "[]", "tables/tgood.json: there is no such table"},
      {"tables/tgoods.json", R"([{"id": "x"}])", R"(tables/tgoods.json: [0].id: is no whole number in {"id":"x"})"},
      {"panels/x/panelTip.xml", "", "panels/y/panelTip.xml: another file of the package panels has this name"},
  };
  // Stays through the loop. It does no harm alone, but clashes with panels/x/panelTip.xml in the
  // last case.
  Write("panels/y/panelTip.xml", "");
  for (const auto& [file, text, fault] : cases) {
    Write(file, text);
    EXPECT_THAT([&] { Pack(); }, testing::ThrowsMessage<PackError>(fault));
    // Without this the next case would meet the old fault as well as its own.
    fs::remove(assets / file);
  }
  // The failed runs leave the texts as they were, so what remains to be made is the package of the
  // new panel and the index files.
  EXPECT_THAT(Pack().made, ElementsAre("android/hd/Panels.kelbrin", "android/hd/size_txt.kelbrin",
                                       "android/hd/index.txt", "android/hd/index.ver"));
}

}  // namespace
}  // namespace pack
