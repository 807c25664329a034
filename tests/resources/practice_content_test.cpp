/*
 * Loads the game's packed content from a practice server and checks that it comes over, that later
 * starts cost less than the first, and that the models and pictures the tables name can be had.
 * Start has to run before a case asks ResourceLoader for content, since it launches the client,
 * points it at the server and waits for the tables. The disk belongs to the test and outlives a
 * launch, which is how a second start can be cheaper.
 */
#include <ctime>
#include <set>

#include "app/session/SocketWorker.hpp"
#include "base/arrival.hpp"
#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "engine/data/storage.hpp"
#include "engine/draw/style.hpp"
#include "engine/models/model_library.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/practice_server.hpp"
#include "tests/driver/driver.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "tests/server/player.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

/// The game's own content on its whole way: packed by the build, served by the practice server, taken up by a client.
struct PracticeContentTest : Driver {
  // The client quits here, while the disk and server it uses still exist: members are destroyed
  // after this body has run.
  ~PracticeContentTest() override { Quit(); }

  /// Gives the seconds that the processor was busy with it.
  double Start() {
    Launch().Service<Storage>().Open(disk.path);
    UIManager::Create();
    const auto gateway = player.AskGateway(server);
    SocketWorker::_ServerIP = gateway[1];
    SocketWorker::_ServerPort = std::stoi(gateway[2]);
    ResourceLoader::InitAssetRoot(gateway[3]);
    const auto data = player.Ask<server::DataURLReq, server::DataURLRep>({.clientVersion = "1.0.0"});

    // std::clock counts the processor time of the whole process and leaves out the waiting.
    const std::clock_t start = std::clock();
    ResourceLoader::LoadConfigAndBundles(data);
    // A message box ends the wait too, so a failed load is reported by the check below and doesn't
    // hold up the test.
    Wait([] { return ResourceLoader::IsReady() || World::Current().First<KXMessageBox>(); });
    EXPECT_TRUE(ResourceLoader::IsReady());
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
  }

  TempFolder disk;
  server::PracticeServer server{{.assets = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data"}};
  server::Player player{server};
};

TEST_F(PracticeContentTest, ComesOnceAndIsReadyWithinASecondFromThenOn) {
  // The two are set from left to right, so the time is read once the first start is over.
  const double first = Start(), before = Clock::RealTime();
  double second = Start();
  EXPECT_LT(Clock::RealTime() - before, 1 + 5 * Arrival::lag) << "which a download of each file would take";
  // Other programs can only make it slower, so the best of a few counts.
  for (int again = 0; again < 5 && second >= first / 2; ++again) second = Start();
  EXPECT_LT(second, first / 2) << "of the processor's time";

  for (const auto& [id, map] : Localization::AllMapUrl()) {
    bool isIn = false;
    ResourceLoader::LoadBattleAssets(map.url.Stored(), id, [&](bool isLoaded) { isIn = isLoaded; });
    Wait([&] { return isIn || World::Current().First<KXMessageBox>(); });
    EXPECT_TRUE(isIn) << id;
    const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(id);
    // A name whose key has no translation comes back as stored, with its ## in front.
    EXPECT_FALSE(battlefield->name.Get().starts_with("##")) << battlefield->name;
  }
  // With no maps the loop above would check nothing and pass.
  EXPECT_GT(Localization::AllMapUrl().Size(), 0u);
}

/// The names under which the battlefield asks for the models of a unit or building.
std::set<std::string> ModelNamesOf(int32_t weaponType, int32_t armyType, const std::string& artPrefix) {
  // An army type below 300 has one model. From 300 on there is one for each level in the cost
  // table, or four by side for a naval base or port: prefix x with levels 1 and 2 gives x_model_1
  // and x_model_2 inland, and eight names from x_model_1_d to x_model_2_r at the water.
  if (armyType < 300) return {artPrefix + "_model"};
  std::set<std::string> names;
  for (const auto& cost : ResourceLoader::ConfigSets()._configBuildingCost) {
    if (cost.buildingId != weaponType) continue;
    const std::string name = fmt::format("{}_model_{}", artPrefix, cost.modellevel);
    const bool facesWater = weaponType == Kind::NAVAL_BASE || weaponType == Kind::PORT;
    // Inland the same name goes in four times, and the set keeps one.
    for (const char* side : {"_d", "_u", "_l", "_r"}) names.insert(facesWater ? name + side : name);
  }
  EXPECT_FALSE(names.empty()) << artPrefix << " has no levels";
  return names;
}

TEST_F(PracticeContentTest, EveryModelCanBeBuiltAndEveryRowOfTheTablesHasItsOwn) {
  Start();
  const auto load = [](const std::string& name) -> Ref<Object> { return ResourceLoader::GetSharedBattleAsset(name); };
  const ModelLibrary library("assets/models");
  for (const auto& [name, file] : library.Entries()) EXPECT_TRUE(load(name)) << name << " in " << file;

  std::set<std::string> prefixes;
  for (const auto& [id, weapon] : ResourceLoader::ConfigSets()._configGameUnit.weapons) {
    const std::string prefix = weapon.artPrefix.Stored();
    // insert gives false in second when the prefix is there already; two rows would then share
    // icon and models.
    EXPECT_TRUE(prefixes.insert(prefix).second) << prefix << " stands for two things";
    EXPECT_TRUE(Style::FindSprite(prefix + "_s")) << prefix << " has no icon";
    const char* portraits = weapon.armyType < 300 ? "icon_weapon" : "icon_build";
    EXPECT_TRUE(ResourceLoader::LoadFromKernelBundle(portraits, prefix + "_b.png")) << prefix << " has no portrait";
    for (const std::string& name : ModelNamesOf(id, weapon.armyType, prefix)) EXPECT_TRUE(load(name)) << name;
  }
  for (const auto& decoration : ResourceLoader::ConfigSets()._configDecoration) {
    EXPECT_TRUE(load(decoration.decName.Stored())) << decoration.decName;
  }
  EXPECT_TRUE(ResourceLoader::LoadFromKernelBundle("share_03", "chip_red").Material());
}

}  // namespace
}  // namespace kx
