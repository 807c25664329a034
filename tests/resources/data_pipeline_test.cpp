/*
 * Drives the client's whole loading of texts, tables, bundles and maps against a local server, and
 * checks what it stores, what it asks for and what it tells the player. A test writes source
 * content, packs it into the folder that the server hands out, starts a program on a disk folder
 * that outlives it, and passes frames until the loader is ready or a message box appears. Start
 * has to come before Load, since it creates the world and points the loader at the server. After a
 * change of content, Pack has to run before the next Load, because it also renews the archive
 * names and the map list.
 */
#include <csignal>

#include <sys/resource.h>

#include <gmock/gmock.h>

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/goods.hpp"
#include "engine/data/archive.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/storage.hpp"
#include "engine/device/device.hpp"
#include "engine/draw/style.hpp"
#include "engine/program/program.hpp"
#include "pack/pack.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/LocalizationAssistant.hpp"
#include "resources/ResourceLoader.hpp"
#include "tests/driver/one_time.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "tests/resources/asset_server.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

namespace fs = std::filesystem;
using Fault = AssetServer::Fault;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::Not;

// Tests depend on two details here: the 32 cells are the width that the loaded map must have, and
// the village's English name is looked up as MAP_RIVER_LONG_FORD.
constexpr const char* RIVER = R"(cells 32
 3 ...~
 2 ...~
 1 ..~~
 0 ~~~~
area The Fords | 淺灘
  village 1,2 Long Ford | 長灘
)";

/// A client that is started on the same disk again and again, and a server with a little content.
struct DataTest : testing::Test {
  DataTest() {
    // The styles are loaded once for the whole process, but each test still checks the number of
    // faults.
    static const int faults = Style::Load("assets");
    EXPECT_EQ(faults, 0);
    Write("texts/a.txt", "HELLO\n  en: Hello\n  tc: 你好");
    Write("tables/tgoods.json", R"([{"id": 7, "name": "##HELLO"}])");
    // Id 10 ties the map file river to the entry that Pack adds to the server's list and to the id
    // that the tests enter battles with.
    Write("tables/tbattlefield_legacy.json", R"({"battlefieldMap": [{"id": 10, "map_file": "river"}]})");
    Write("maps/river.txt", RIVER);
    Write("panels/panelTip.xml", "<Panel name=\"tip\"/>");
    // The viewBox is twice as wide as high, which the texture tests use to recognise this picture.
    Write("icons/icon_goods/bread.svg",
          R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 4"><rect width="8" height="4"/></svg>)");
    Write("icons/icon_goods/scale.csv", "bread,0.5");
    Pack();
  }

  void Write(const std::string& name, std::string_view text) {
    fs::create_directories((assets / name).parent_path());
    WriteFile(assets / name, text);
  }
  /// Packs the content and names the newest of it.
  void Pack() {
    pack::PackAssets(assets, output);
    data.urlPrefix = server.Url() + "data";
    for (const auto& file : fs::directory_iterator(output / "data")) {
      // The condition picks the field that is assigned: a name ending in _texts.zip goes to
      // translateFolder, any other one to dataFolder.
      const std::string name = file.path().filename();
      (name.ends_with("_texts.zip") ? data.translateFolder : data.dataFolder) = name;
    }
    // Pack can run several times in a test, so the entries of the former run are dropped first.
    server.maps.versions.Clear();
    for (const auto& version : fs::directory_iterator(output / "maps/river")) {
      // The folder's name is the version as a decimal number; std::stoll throws if it does not
      // begin with one.
      const std::string name = version.path().filename();
      server.maps.versions.Add(10, {server.Url() + "maps/river/" + name + "/", std::stoll(name)});
    }
    // No table row has id 99, so a client that takes up this list must end with one map address,
    // not two.
    server.maps.versions.Add(99, {"a battlefield that is new to this client", 1});
  }

  void Start() {
    // The old program is destroyed before the new one is built; assigning the new one directly
    // would have both alive for a moment.
    program = nullptr;
    program = std::make_unique<Program>(WindowOptions{.width = 1280, .height = 720, .headless = true});
    // The same folder is opened at every start, so what an earlier program stored is found again.
    program->GetWorld().Service<Storage>().Open(disk.path);
    SocketWorker::_ServerIP = "127.0.0.1";
    // One server plays both parts: the lobby's POST and the asset downloads go to the same port.
    SocketWorker::_ServerPort = server.port;
    ResourceLoader::InitAssetRoot(server.Url());
    UIManager::Create();
  }
  void Frame() {
    constexpr float SECONDS = 1 / 30.f;
    // The program and the clock of OneTime move by the same step, so waiting times in the client
    // follow the frames and not the real time.
    program->Frame(SECONDS);
    OneTime::Pass(SECONDS);
  }
  /// Lets frames pass until it is so, for ten seconds at most.
  bool Wait(const std::function<bool()>& condition) {
    // 300 frames of 1/30 second make the ten seconds. The condition is checked before the first
    // frame, so one that already holds costs none, and it is asked once more at the end.
    for (int frames = 0; frames < 300 && !condition(); ++frames) Frame();
    return condition();
  }
  /// What the box on the screen says; empty when there is none.
  std::string Box() {
    const auto box = World::Current().First<KXMessageBox>();
    return box ? box->GetObject().FindDeep("Text")->Get<Label>()->Text() : "";
  }
  /// Presses the box's button. Where that starts the client anew, does what the way to the lobby would.
  void TryAgain() {
    World::Current().First<KXMessageBox>()->OnButton1();
    Frame();
    // An interface that is still there means that the button did not restart the client, and the
    // interrupted step goes on by itself. Otherwise loading is only begun here, and the caller has
    // to wait for it.
    if (UIManager::Instance()) return;
    UIManager::Create();
    ResourceLoader::LoadConfigAndBundles(data);
  }
  bool Load() {
    ResourceLoader::LoadConfigAndBundles(data);
    // Stops early at a box, so a box left over from an earlier attempt would end the wait at once.
    // The result is false for a box that comes before the loader is ready and for a timeout.
    return Wait([&] { return ResourceLoader::IsReady() || !Box().empty(); }) && ResourceLoader::IsReady();
  }
  bool EnterBattle(const std::string& url) {
    // Stays empty until the callback comes, which keeps "no answer yet" apart from "not loaded";
    // both end as false.
    std::optional<bool> result;
    ResourceLoader::LoadBattleAssets(url, 10, [&](bool isLoaded) { result = isLoaded; });
    Wait([&] { return result || !Box().empty(); });
    return result.value_or(false);
  }

  // The order of these members matters: the paths are built from the folder and the server from a
  // path. Destruction runs backwards, so the program goes while the server still answers and the
  // disk folder still exists.
  const OneTime time;
  TempFolder folder, disk;
  const fs::path assets = folder / "assets", output = folder / "data";
  AssetServer server{output};
  ResourceLoader::DataURLRep::Data data;
  std::unique_ptr<Program> program;
};

// Three loads in a row: an empty disk, a new program on the filled disk, and new content for the
// program that is already running.
TEST_F(DataTest, ComesToTheClientAndStaysThere) {
  Start();
  ASSERT_TRUE(Load()) << Box();
  EXPECT_EQ(ResourceLoader::ConfigSets().GetConfig<path::TGoods>().Get(7)->name.Get(), "Hello");
  EXPECT_TRUE(World::Current().Service<Templates>().Find("panelTip"));
  EXPECT_EQ(Localization::AllMapUrl().Size(), 1u);
  EXPECT_FALSE(World::Current().FindShown("UI Root (2D)/UI Camera/Center/panelResourceLoading(Clone)"));

  Start();
  // Forgets the requests of the first load, so that the check below sees only those of the second.
  server.Asked();
  // std::clock counts the processor time of the whole process, so time spent waiting does not
  // count against the limit of one second.
  const std::clock_t before = std::clock();
  ASSERT_TRUE(Load());
  EXPECT_LT(std::clock() - before, CLOCKS_PER_SEC) << "of the processor's time";
  // Only GET paths are recorded; the POST for the list of maps does not show up here.
  EXPECT_THAT(server.Asked(), ElementsAre("/android/hd/index.ver")) << "nothing is downloaded twice";
  EXPECT_EQ(ResourceLoader::ConfigSets().GetConfig<path::TGoods>().Get(7)->name.Get(), "Hello");

  Write("texts/a.txt", "HELLO\n  en: Good day");
  Write("panels/panelTip.xml", "<Panel><Label name=\"new\"/></Panel>");
  Pack();
  ASSERT_TRUE(Load());
  EXPECT_EQ(Localization::Get("HELLO"), "Good day");
  EXPECT_TRUE(World::Current().Service<Templates>().Find("panelTip")->Find("new"));
  // The check above emptied the list, so this one covers the third load alone. The icons were not
  // touched, and their bundle must not be asked for.
  EXPECT_THAT(server.Asked(), Not(Contains(EndsWith("icon_goods.kelbrin")))) << "only what changed is downloaded";
}

TEST_F(DataTest, IsHandedOutByBundleAndName) {
  Start();
  ASSERT_TRUE(Load()) << Box();
  EXPECT_EQ(ResourceLoader::LoadFromKernelBundle("icon_goods", "scale.csv").Text(), "bread,0.5");
  EXPECT_FALSE(ResourceLoader::LoadFromKernelBundle("icon_goods", ""));
  EXPECT_FALSE(ResourceLoader::LoadFromKernelBundle("icon_none", "bread"));
  // Asks with another case and with an extension that the source file does not have; the template
  // must be found all the same.
  const Ref<Object> tip = ResourceLoader::LoadFromKernelBundle("Panels", "PanelTip.morvel");
  ASSERT_TRUE(tip);
  EXPECT_EQ(tip->name, "panelTip");

  const TexturePtr bread = ResourceLoader::LoadTexture("icon_goods", "bread");
  EXPECT_EQ(bread->Width(), 2 * bread->Height());
  // Compares the handles, not the pixels: a second request must give the texture that was already
  // made.
  EXPECT_EQ(ResourceLoader::LoadTexture("icon_goods", "bread"), bread);
  // There is no cheese in the bundle, while scale is there but is a table and no picture. Both
  // must give the common placeholder.
  for (const char* missing : {"cheese", "scale"}) {
    EXPECT_EQ(ResourceLoader::LoadTexture("icon_goods", missing), Texture::Missing()) << missing;
  }
  EXPECT_EQ(ResourceLoader::GetSharedBattleAsset("bread.svg").Texture(), bread);
  EXPECT_FALSE(ResourceLoader::GetSharedBattleAsset("cheese"));
}

TEST_F(DataTest, GoodsHaveTheirPicturesAndScales) {
  // Good 7 has a plain icon, good 8 an icon with labelId 1, and good 9 no icon at all.
  Write("tables/tgoods.json",
        R"([{"id": 7, "icon": "bread"}, {"id": 8, "icon": "unit-armour", "labelId": 1}, {"id": 9, "labelId": -1}])");
  Write("icons/icon_goods/bread_b.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 3 3"/>)");
  // Each row tries one rule: the # line is skipped, spaces and the carriage return around tank,0.8
  // are ignored, gun has no number and falls back to 1, and the second tank row does not replace
  // 0.8 with 2.
  Write("icons/icon_weapon/iconscale.csv", "# name,scale\r\n tank,0.8 \ngun,x\ntank,2\nship,1.5");
  Pack();
  Start();
  // Before anything is loaded, the scale must already be 1 and not fail.
  EXPECT_EQ(GoodsManager::GetWeaponIconScale("tank"), 1);
  ASSERT_TRUE(Load()) << Box();
  Frame();
  const std::pair<const char*, float> scales[] = {{"tank", 0.8f}, {"gun", 1}, {"ship", 1.5f}, {"none", 1}};
  for (const auto& [icon, scale] : scales) EXPECT_EQ(GoodsManager::GetWeaponIconScale(icon), scale) << icon;
  // The width of 6 is twice the 3 of the bread_b viewBox. Plain bread, 8 wide, would give 16 at
  // that factor, so the number tells which of the two pictures was taken.
  EXPECT_EQ(GoodsManager::GetGoodsTexture(7)->Width(), 6);
  EXPECT_NE(GoodsManager::GetGoodsTexture(8), Texture::Missing()) << "an icon of the interface";
  EXPECT_EQ(GoodsManager::GetGoodsTexture(9), Texture::Missing());
  // An id that is not in the table gives no texture, unlike good 9, which is known and gets the
  // placeholder.
  EXPECT_FALSE(GoodsManager::GetGoodsTexture(10));
}

/// A server that fails at one file is told to the player, who tries again when it is back.
TEST_F(DataTest, EveryStepCanFailAndBeTriedAgain) {
  struct Case {
    const char* file;
    Fault fault;
    const char* key;
  };
  // For the texts, a missing or cut file counts as a failed download, while a damaged or empty one
  // arrives in full and fails at the digest. The bundle Panels has one message for all three of
  // its faults.
  const Case cases[] = {{"_texts.zip", Fault::Missing, "ConnectError_DownloadTranslateErr"},
                        {"_texts.zip", Fault::Cut, "ConnectError_DownloadTranslateErr"},
                        {"_texts.zip", Fault::Damaged, "ConnectError_TranslateMd5Err"},
                        {"_texts.zip", Fault::Empty, "ConnectError_TranslateMd5Err"},
                        {"_tables.zip", Fault::Missing, "ConnectError_DownloadConfigErr"},
                        {"_tables.zip", Fault::Damaged, "ConnectError_ConfigMd5Err"},
                        {"index.ver", Fault::Missing, "ResourceLoader_CheckingResInxErr"},
                        {"index.ver", Fault::Empty, "ResourceLoader_CheckingResInxErr"},
                        {"index.txt", Fault::Missing, "ResourceLoader_Download_Bundle_Index_Error"},
                        {"index.txt", Fault::Cut, "ResourceLoader_Download_Bundle_Index_Error"},
                        {"size_txt.kelbrin", Fault::Empty, "ResourceLoader_Parse_Bundle_Index_Error"},
                        {"Panels.kelbrin", Fault::Missing, "ResourceLoader_Updating_Error"},
                        {"Panels.kelbrin", Fault::Damaged, "ResourceLoader_Updating_Error"},
                        {"Panels.kelbrin", Fault::Cut, "ResourceLoader_Updating_Error"}};
  for (const Case& broken : cases) {
    // Each case needs an empty disk; with files of the case before, the client might not ask for
    // the broken file.
    fs::remove_all(disk.path);
    Start();
    server.Break(broken.file, broken.fault);
    EXPECT_FALSE(Load());
    // The name is put in for {0}; a message without that mark stays as it is.
    EXPECT_EQ(Box(), Replace(Localization::Get(broken.key), "{0}", "Panels"))
        << broken.file << " " << int(broken.fault);
    // The server has to be whole before the button is pressed, or the second attempt would meet
    // the same fault.
    server.Mend();
    TryAgain();
    EXPECT_TRUE(Wait([] { return ResourceLoader::IsReady(); })) << broken.file << " " << int(broken.fault);
  }
}

TEST_F(DataTest, OneFailedDownloadOfAnArchiveIsNotWorthABox) {
  Start();
  // The count of 1 spoils only the first request for each archive, so the load can succeed only if
  // the client asks again by itself.
  server.Break("_texts.zip", Fault::Damaged, 1);
  server.Break("_tables.zip", Fault::Cut, 1);
  EXPECT_TRUE(Load()) << Box();
}

TEST_F(DataTest, WithoutTheAssetServerTheLastContentWillDo) {
  Start();
  ASSERT_TRUE(Load());
  Start();
  // The same fault on an empty disk leads to a box, as the table of cases above shows; here the
  // first load has left content to fall back on.
  server.Break("index.ver", Fault::Missing);
  EXPECT_TRUE(Load()) << Box();
}

TEST_F(DataTest, DamagedCachesAreReplaced) {
  Start();
  ASSERT_TRUE(Load());
  // The paths are gathered before anything is damaged, because the loads below write to the folder
  // that would be walked through.
  std::vector<fs::path> files;
  for (const auto& file : fs::recursive_directory_iterator(disk.path)) {
    if (file.is_regular_file()) files.push_back(file.path());
  }
  // Keeps the test from passing with hardly any file to damage.
  ASSERT_GE(files.size(), 8u);
  for (const fs::path& file : files) {
    for (const size_t length : {0, 5}) {
      // Cuts one file to nothing, then to its first five bytes. The load after each cut must
      // repair it, so each round starts from a whole cache with a single damaged file.
      WriteFile(file, ReadFile(file).substr(0, length));
      Start();
      EXPECT_TRUE(Load()) << file << " " << Box();
      EXPECT_EQ(ResourceLoader::ConfigSets().GetConfig<path::TGoods>().Get(7)->name.Get(), "Hello") << file;
      EXPECT_TRUE(ResourceLoader::LoadFromKernelBundle("icon_goods", "bread")) << file;
    }
  }
}

TEST_F(DataTest, AnEmptiedLanguageFileIsFetchedAgainWhenItIsNeeded) {
  Start();
  ASSERT_TRUE(Load());
  // These files are not needed while the language is English. The switch to tc makes them needed,
  // and the empty files must then count as absent and not as a language without texts.
  GetFiles().Write("txt_client_tc.csv", "");
  GetFiles().Write("txt_data_tc.csv", "");
  Localization::SetCurLanguage(Language::tc);
  Start();
  ASSERT_TRUE(Load());
  EXPECT_EQ(Localization::Get("HELLO"), "你好");
}

TEST_F(DataTest, SizesThatAreNoListKeepNobodyOut) {
  // Valid JSON, but an object where a list is expected. This must not stop the load, while an
  // empty file in this place does lead to a box.
  WriteFile(output / "android/hd/size_txt.kelbrin", "{}");
  Start();
  EXPECT_TRUE(Load()) << Box();
}

TEST_F(DataTest, ArchivesReachNothingButTheirOwnFiles) {
  Start();
  ASSERT_TRUE(Load());
  const std::string index = GetFiles().Read("ResIndex.dat");
  // The two paths that lead out of the folder must fail the load. The name of the client's own
  // index may pass, but the index must keep its content.
  const std::pair<const char*, bool> cases[] = {
      {"../../escaped.csv", false}, {"/tmp/escaped.csv", false}, {"ResIndex.dat", true}};
  for (const auto& [name, isReady] : cases) {
    // The language files are complete, so only the first entry can make a difference.
    const std::string archive = engine::Pack(std::vector<std::pair<std::string, std::string>>{
        {name, "x"}, {"txt_client_en.csv", "HELLO,Hi"}, {"txt_data_en.csv", ""}});
    // The name carries the true digest of the archive, so the load gets past that check and
    // reaches the unpacking.
    data.translateFolder = Md5(archive) + "_texts.zip";
    WriteFile(output / "data" / data.translateFolder.Stored(), archive);
    EXPECT_EQ(Load(), isReady) << name;
    EXPECT_FALSE(fs::exists("/tmp/escaped.csv"));
    EXPECT_FALSE(fs::exists(disk / "escaped.csv"));
    EXPECT_EQ(GetFiles().Read("ResIndex.dat"), index);
    // A box that stayed would end the wait of the next Load before anything had happened.
    if (const auto box = World::Current().First<KXMessageBox>()) box->GetObject().DestroyNow();
  }
}

TEST_F(DataTest, NewTablesTakeTheirPlaceOnlyWhole) {
  Start();
  ASSERT_TRUE(Load());
  const auto goods = ResourceLoader::ConfigSets().GetConfig<path::TGoods>().size();
  const std::string archive =
      engine::Pack(std::vector<std::pair<std::string, std::string>>{{"tgoods", "nonsense"}, {"tnew", ""}});
  // The digest fits here too, so it is the parsing that fails.
  data.dataFolder = Md5(archive) + "_tables.zip";
  WriteFile(output / "data" / data.dataFolder.Stored(), archive);
  EXPECT_FALSE(Load());
  EXPECT_EQ(Box(), Localization::Get("ConnectError_ConfigParseErr"));
  // The tables that were in use must stay, with as many goods as before.
  EXPECT_EQ(ResourceLoader::ConfigSets().GetConfig<path::TGoods>().size(), goods);
}

/// As long as it lives, no file can grow.
struct FullDisk {
  FullDisk() {
    // Writing past the limit raises SIGXFSZ, which ends the process by default. Ignored, it lets
    // the write fail with an error that the client can handle.
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit becomes 0. The hard limit stays, so the destructor may raise the soft
    // one again without special rights.
    const rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
  rlimit before;
};

TEST_F(DataTest, AFullDiskIsToldAndHarmsNothing) {
  Start();
  {
    const FullDisk full;
    EXPECT_FALSE(Load());
    // On an empty disk the unpacked texts are the first thing that cannot be stored.
    EXPECT_EQ(Box(), Localization::Get("ConnectError_UnzipTranslateErr"));
  }
  TryAgain();
  ASSERT_TRUE(Wait([] { return ResourceLoader::IsReady(); }));

  // The limit holds for the whole process, so new content has to be written and packed before the
  // disk is full.
  Write("tables/tgoods.json", R"([{"id": 7}, {"id": 8}])");
  Pack();
  {
    const FullDisk full;
    EXPECT_FALSE(Load());
    // The texts have not changed, so this time the load gets as far as storing the tables. The
    // running client must keep its one good.
    EXPECT_EQ(Box(), Localization::Get("ResourceLoader_cache_Config_Error"));
    EXPECT_EQ(ResourceLoader::ConfigSets().GetConfig<path::TGoods>().size(), 1u);
  }
  Start();
  EXPECT_TRUE(Load());
  EXPECT_EQ(ResourceLoader::ConfigSets().GetConfig<path::TGoods>().size(), 2u);
}

TEST_F(DataTest, CanBeClearedAndComesAgain) {
  Start();
  ASSERT_TRUE(Load());
  GetPreferences().SetInt("mark", 1);
  ResourceLoader::ClearCache();
  // The box must name the folder that was cleared.
  EXPECT_THAT(Box(), testing::HasSubstr(GetFiles().Root().string()));
  EXPECT_TRUE(GetFiles().IsEmpty());
  EXPECT_EQ(GetPreferences().GetInt("mark"), 1) << "settings stay";
  TryAgain();
  // TryAgain lets no frame pass after it has begun a load, so nothing is stored yet and the second
  // clearing finds an empty folder.
  ResourceLoader::ClearCache();
  EXPECT_EQ(Box(), "Cache is empty.");
  Start();
  EXPECT_TRUE(Load());
  EXPECT_EQ(Localization::Get("HELLO"), "Hello");
}

TEST_F(DataTest, ALongPauseRestartsABattleOnly) {
  struct Case {
    const char* settings;
    bool isInBattle, isForced, isTutorial, restarts;
  };
  // The pause below lasts 0.02 seconds, longer than 0.01 and shorter than 60. Only the first case
  // restarts; each of the others changes one thing that must prevent it.
  const Case cases[] = {{R"({"pauseTime": 0.01})", true, false, false, true},
                        {R"({"pauseTime": 0.01, "notReload": true})", true, false, false, false},
                        {R"({"pauseTime": 60})", true, false, false, false},
                        {R"({"pauseTime": 0.01})", false, false, false, false},
                        {R"({"pauseTime": 0.01})", true, true, false, false},
                        {R"({"pauseTime": 0.01})", true, false, true, false}};
  Start();
  ASSERT_TRUE(Load());
  World& world = World::Current();
  for (const Case& pause : cases) {
    // Sets the scene anew, since a case that restarts leaves the client in logo.
    world.LoadScene("somewhere");
    Frame();
    // The presence of a PlayerManager is what makes this a battle.
    if (pause.isInBattle) Object::Create("battle")->Add<PlayerManager>();
    GameUtils::SetGameJson(pause.settings);
    ResourceLoader::IsForceNoPause = pause.isForced;
    GameLobbyManager::IsTeachBattle = pause.isTutorial;
    world.Service<Device>().SetPaused(true);
    OneTime::Pass(0.02);
    world.Service<Device>().SetPaused(false);
    Frame();
    EXPECT_EQ(world.Scene(), pause.restarts ? "logo" : "somewhere") << &pause - cases;
    // The flag must be off after every pause, also after the case that set it, so it covers one
    // pause only.
    EXPECT_FALSE(ResourceLoader::IsForceNoPause);
  }
}

TEST_F(DataTest, MapsComeWithTheirTextsAndAreKept) {
  Start();
  ASSERT_TRUE(Load());
  const std::string url = server.maps.versions.At(10).url.Stored();
  server.Asked();
  ASSERT_TRUE(EnterBattle(url)) << Box();
  // The two requests are for the map and for its texts, river.zip and localization.zip.
  EXPECT_EQ(server.Asked().size(), 2u);
  EXPECT_EQ(TerrainDatabase::MapSet()->_map._width, 32);
  EXPECT_EQ(Localization::Get("MAP_RIVER_LONG_FORD"), "Long Ford");

  Start();
  ASSERT_TRUE(Load());
  server.Asked();
  ASSERT_TRUE(EnterBattle(url)) << Box();
  EXPECT_THAT(server.Asked(), IsEmpty());
  EXPECT_EQ(Localization::Get("MAP_RIVER_LONG_FORD"), "Long Ford");

  Write("maps/river.txt", Replace(RIVER, "cells 32", "cells 64"));
  Pack();
  ASSERT_TRUE(Load());
  // Counted while the older map is still stored. The same number after entering means that the new
  // map took its place and did not come on top.
  const size_t files = std::distance(fs::directory_iterator(GetFiles().Root()), {});
  ASSERT_TRUE(EnterBattle(server.maps.versions.At(10).url.Stored())) << Box();
  EXPECT_EQ(TerrainDatabase::MapSet()->_map._width, 64);
  EXPECT_EQ(std::distance(fs::directory_iterator(GetFiles().Root()), {}), files) << "the older map goes";
}

TEST_F(DataTest, TextsOfAMapInAFormerLanguageAreNotTakenUp) {
  Start();
  ASSERT_TRUE(Load());
  bool isOver = false;
  Localization::LoadMaps({10}, [&] { isOver = true; });
  // No frame has passed since LoadMaps, so the language changes while the English texts are under
  // way. The callback must still come, but the map must not count as loaded.
  Localization::SetCurLanguage(Language::tc);
  ASSERT_TRUE(Wait([&] { return isOver; }));
  EXPECT_FALSE(Localization::IsMapLoaded(10));
}

TEST_F(DataTest, ABattleThatCannotBeLoadedIsGivenUpOrTriedAgain) {
  Start();
  ASSERT_TRUE(Load());
  const std::string url = server.maps.versions.At(10).url.Stored();
  // The first address is not a full one and fails without any fault of the server. The others
  // spoil river.zip, and since no case stores a good map, each one asks for it again.
  const std::tuple<std::string, const char*, Fault, const char*> cases[] = {
      {"river", "", Fault::None, "ResourceLoader_Map_Version_File_Not_Exist"},
      {url, "river.zip", Fault::Missing, "ResourceLoader_Download_Map_Error"},
      {url, "river.zip", Fault::Damaged, "ResourceLoader_Unzip_Map_Error"},
      {url, "river.zip", Fault::Empty, "ResourceLoader_Bad_Cached_Map_Data"}};
  for (const auto& [address, file, fault, key] : cases) {
    if (fault != Fault::None) server.Break(file, fault);
    // A list and not a flag, so that a callback that comes twice would show.
    std::vector<bool> results;
    ResourceLoader::LoadBattleAssets(address, 10, [&](bool isLoaded) { results.push_back(isLoaded); });
    Wait([&] { return !Box().empty(); });
    EXPECT_EQ(Box(), Localization::Get(key));
    TryAgain();
    EXPECT_THAT(results, ElementsAre(false));
    server.Mend();
  }

  // With the map's texts the same button has another effect: it tries again, and the battle is
  // entered.
  server.Break("localization.zip", Fault::Missing);
  bool isIn = false;
  ResourceLoader::LoadBattleAssets(url, 10, [&](bool isLoaded) { isIn = isLoaded; });
  Wait([&] { return !Box().empty(); });
  EXPECT_EQ(Box(), Localization::Get("ResourceLoader_Download_Map_Language_Error"));
  server.Mend();
  TryAgain();
  EXPECT_TRUE(Wait([&] { return isIn; }));
}

TEST_F(DataTest, ABattleGoesOnWithoutNamesThatCannotBeHad) {
  Start();
  ASSERT_TRUE(Load());
  server.Break("localization.zip", Fault::Missing);
  bool isIn = false;
  ResourceLoader::LoadBattleAssets(server.maps.versions.At(10).url.Stored(), 10,
                                   [&](bool isLoaded) { isIn = isLoaded; });
  ASSERT_TRUE(Wait([&] { return !Box().empty(); }));
  // The second button goes on without the texts. The server is still broken, so the battle cannot
  // have waited for them.
  World::Current().First<KXMessageBox>()->OnButton2();
  EXPECT_TRUE(Wait([&] { return isIn; }));
}

TEST_F(DataTest, AnIndexThatAsksForWhatIsNotThereGoes) {
  Start();
  ASSERT_TRUE(Load());
  const fs::path index = GetFiles().Root() / "ResIndex.dat";
  auto packages = Decode<resouceloader::ResourceIndex>(AsBytes(GetFiles().Read("ResIndex.dat")));
  // Flips the lowest bit, so 6 would become 7: the index now names a version that the server does
  // not have.
  packages.packages[0].version ^= 1;
  WriteFile(index, AsText(Encode(packages).Used()));  // as versions without checksums wrote it
  Start();
  ASSERT_FALSE(Load());
  // The server was never broken here, so only dropping the stored index can make the second
  // attempt succeed.
  TryAgain();
  EXPECT_TRUE(Wait([] { return ResourceLoader::IsReady(); })) << Box();
}

}  // namespace
}  // namespace kx
