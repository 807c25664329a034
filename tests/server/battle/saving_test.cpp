/*
 * Checks that battles outlive a restart and that spoiled files do no harm. Some tests write a
 * battle to bytes and read it back, some save a world to a folder and load it into another, and
 * some start a second PracticeServer on the memory of the first. The folder holds a battle under
 * its id as .battle, with a .copy to fall back on and a .damaged for what couldn't be read. Tests
 * spoil these files by hand between saving and loading.
 */
#include <unistd.h>

#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "engine/data/archive.hpp"
#include "engine/data/files.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/saving/saved_battles.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/work/queues.hpp"
#include "server/missions/battle_deeds.hpp"
#include "tests/server/battle/field.hpp"
#include "tests/server/soldier.hpp"

namespace server {
namespace {

class SavingTest : public FieldTest {
 protected:
  // Does nothing when a test never wrote to the folder. Tests in one process share its name, so
  // what one of them left would be found by the next.
  ~SavingTest() override { std::filesystem::remove_all(folder); }

  // The process id keeps test programs that run at the same time out of each other's files.
  const std::filesystem::path folder = testing::TempDir() + "battles-" + std::to_string(getpid());
};

TEST_F(SavingTest, ABattleThatIsReadBackGoesOnAsTheFirstDoes) {
  Unit &plane = Put(Kind::DAKOTA, At(0)), &gun = Put(Kind::FIELD_GUN, At(0));
  Put(Kind::RIFLEMEN, At(10));
  Put(Kind::LORRY, At(120), Side::Rival, 400);
  BeginBehaviour(plane, CommandId::AirDrop, At(300));
  BeginBehaviour(gun, CommandId::Setup, {});
  AddBuff(Capital(), PROTECTION, 20);
  Enqueue(Capital(), {.kind = 6, .duration = 25'000});
  // The battle is written in the middle of things: eight seconds in, the behaviours have begun and
  // the protection still holds, as the checks on the copy show.
  Pass(8);
  me.commander.Leave();  // telling a client stamps the units

  const std::unique_ptr<Battle> copy = ReadBattle(world, WriteBattle(battle));
  EXPECT_EQ(8000, copy->Elapsed());
  EXPECT_EQ(gun.seen.objAttr.range, copy->Find(gun.Id())->seen.objAttr.range);
  EXPECT_TRUE(copy->Find(Capital().Id())->figures.isInvincible);
  for (Battle* each : {&battle, copy.get()}) {
    // Both battles draw from the generator of the same world. Without a new seed the copy would go
    // on where the first one stopped and play differently. Each then plays 160 steps of a quarter
    // second, 40 seconds in all.
    world.random.Seed(1);
    for (int step = 0; step < 160; ++step) each->Step(0.25);
  }
  // Makes sure that there was a fight and a drop to compare; two idle battles would match too
  // easily.
  EXPECT_GT(gun.kills, 0);
  EXPECT_TRUE(plane.cargo.IsEmpty());
  // Deeds find their battle by its id, so those of the copy were counted in the first.
  for (Battle* each : {&battle, copy.get()}) {
    for (auto& [role, commander] : each->commanders) commander.State<BattleDeeds>().counts.Clear();
  }
  // Comparing the written bytes covers all that is saved, with no need to list fields here.
  EXPECT_TRUE(WriteBattle(battle) == WriteBattle(*copy));
}

TEST_F(SavingTest, ADamagedFileIsPutAside) {
  SavedBattles(folder).SaveAndWait(world);
  const std::string bytes = engine::ReadFile(folder / "1.battle");
  // Empties the copy, so that the battle can't be restored from it.
  engine::WriteFile(folder / "1.copy", "");
  // Once cut in half and once empty. The second round also shows that an older .damaged file is
  // replaced.
  for (const std::string& damaged : {bytes.substr(0, bytes.size() / 2), std::string()}) {
    engine::WriteFile(folder / "1.battle", damaged);
    World next(0, Downloads("", ""));
    SavedBattles(folder).Load(next);
    EXPECT_TRUE(next.battles.empty());
    EXPECT_EQ("##PRACTICE_BATTLE_LOST", next.saveNotice);
    EXPECT_EQ(damaged, engine::ReadFile(folder / "1.damaged"));
  }
}

TEST_F(SavingTest, ADamagedBattleComesFromItsCopy) {
  SavedBattles(folder).SaveAndWait(world);
  const std::string bytes = engine::ReadFile(folder / "1.battle");
  std::string damaged = bytes;
  // Flips one bit in the middle and leaves the size as it is, so the damage shows in the content
  // alone.
  damaged[damaged.size() / 2] ^= 4;
  engine::WriteFile(folder / "1.battle", damaged);
  World next(0, Downloads(DataBesideProgram(), ""));
  // The new world gets the same roles, with no more than their ids, for the commanders of the
  // battle to refer to.
  for (const auto& [id, role] : world.roles) next.roles[id].id = id;
  SavedBattles(folder).Load(next);
  EXPECT_EQ(1u, next.battles.size());
  EXPECT_EQ("##PRACTICE_BATTLE_RESTORED", next.saveNotice);
  // The good bytes are back in the main file too, not just in memory.
  EXPECT_EQ(bytes, engine::ReadFile(folder / "1.battle"));
}

TEST_F(SavingTest, APlayerFindsHisBattleAfterARestart) {
  std::filesystem::create_directories(folder);
  const Options options{.memory = folder / "world.json", .speed = 0};
  MapObjId tanks;
  {
    PracticeServer server(options);
    Player player(server);
    player.SignIn("D@1");
    player.QueueForFirstBattle();
    server.Visit([&](World& first) {
      tanks = Stage(PlayerOf(first), {.kind = Kind::STUART, .size = 7})[0]->Id();
      first.Skip(20'000);
    });
  }
  PracticeServer server(options);
  Player player(server);
  player.SignIn("D@1");
  const auto copy =
      player.Ask<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>({.sessionId = player.role.sessionId})
          .battlecopyList.First();
  EXPECT_EQ(20, copy.elapsed);
  const auto seen = Soldier(copy).Enter(player, copy).enterList;
  const auto* found = std::ranges::find(seen, tanks, &EnterAttr::id);
  ASSERT_NE(seen.end(), found);
  EXPECT_EQ(7, found->curNum);
}

TEST_F(SavingTest, WhoLacksTheGamesTablesTouchesNothing) {
  const auto write = [&](const std::string& name, const std::string& archive) {
    std::filesystem::create_directories(folder / name / "data");
    engine::WriteFile(folder / name / "data/1_tables.zip", archive);
  };
  std::vector<std::pair<std::string, std::string>> tables;
  world.downloads.ReadTables([&](const std::string& name, std::string bytes) {
    // Replaces the table of units by an encoded empty one, so the archive has every table and yet
    // no units.
    if (name == "weaponinfo") bytes = kxio::AsText(kxio::Encode(kx::resouce::tech::WeaponInfo()).Used());
    tables.emplace_back(name, std::move(bytes));
  });
  write("unitless", engine::Pack(tables));
  // Must come after the archive above is written, which needs the full list; this one lacks the
  // last table.
  tables.pop_back();
  write("incomplete", engine::Pack(tables));
  // Just the first two letters of a zip file, with nothing behind them.
  write("damaged", "PK");

  const Options options{.memory = folder / "world.json", .speed = 0};
  PracticeServer(options).Visit([](World& first) { first.BeginBattle(GANNET_STRAIT); });
  const std::string saved = engine::ReadFile(options.memory + ".battles/1.battle");
  for (const std::string assets : {"", "/missing", "/world.json.battles", "/damaged", "/incomplete", "/unitless"}) {
    Options wrong = options;
    wrong.assets = assets.empty() ? "" : folder.string() + assets;
    EXPECT_THROW(PracticeServer server(wrong), std::runtime_error) << assets;
    // A start that fails must leave the saved battle as it was, byte for byte.
    EXPECT_EQ(saved, engine::ReadFile(options.memory + ".battles/1.battle")) << assets;
  }
  // With the right options the battle is still there.
  PracticeServer(options).Visit([](World& next) { EXPECT_EQ(1u, next.battles.size()); });
}

TEST_F(SavingTest, ABattleThatFailsDoesNotHoldUpTheOthers) {
  const Battle& other = world.BeginBattle(GANNET_STRAIT);
  Unit& rifles = Put(Kind::RIFLEMEN, At(0));
  // Together with the process started next, this makes the fixture's battle fail when it is
  // stepped; the other one must still get its full second.
  rifles.State<Conduct>().command = -1;
  StartProcess(rifles, {.kind = MapObjState::Executing});
  world.Skip(SECOND);
  EXPECT_EQ(other.Elapsed(), SECOND);
}

}  // namespace
}  // namespace server
