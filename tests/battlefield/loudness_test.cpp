// Records what the loudspeakers would play, to be measured: RECORD=/tmp … --gtest_filter='Loudness*'

#include <cstdlib>
#include <fstream>

#include "engine/audio/audio.hpp"
#include "protocol/ls/battlefield.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/battle/troops/orders.hpp"
#include "tests/battlefield/battle.hpp"

namespace kx {
namespace {

using server::Side;

// Lets SDL write the sound to a file instead of a device, and cuts a piece out of that growing
// file for each scene.
struct LoudnessTest : BattleTest {
  /// Keeps so much of what is played from now on, as 32-bit floats in stereo.
  void Record(const std::string& name, int seconds) {
    const auto start = std::chrono::steady_clock::now();
    // What is in the file already belongs to earlier scenes; only bytes after this point are kept.
    const size_t from = std::filesystem::file_size(played);
    for (int frame = 0; frame < seconds * 30; ++frame) {
      Frame();
      // Each frame is due at a time counted from the start, so delays don't add up: 20 seconds are
      // 600 frames at about 30 a second.
      std::this_thread::sleep_until(start + frame * std::chrono::microseconds(33'333));
    }
    std::string sound(std::filesystem::file_size(played) - from, '\0');
    std::ifstream file(played, std::ios::binary);
    file.seekg(static_cast<std::streamoff>(from));
    file.read(sound.data(), static_cast<std::streamsize>(sound.size()));
    std::ofstream(played.parent_path() / (name + ".f32"), std::ios::binary) << sound;
  }
  void Fight(int own, int others) {
    OnServer([&](server::Commander& me) {
      for (const int32_t kind : {Kind::SHERMAN, Kind::RIFLEMEN, Kind::FIELD_GUN}) {
        const float row = kind == Kind::SHERMAN ? 0 : kind == Kind::RIFLEMEN ? 24 : -24;
        // Shares the troops among the three kinds without losing any to rounding: 20 become 7, 7
        // and 6, and 4 become 2, 1 and 1.
        const auto count = [&](int all) {
          return (all + (kind == Kind::SHERMAN ? 2 : kind == Kind::RIFLEMEN ? 1 : 0)) / 3;
        };
        server::Stage(me, {.kind = kind, .troops = count(own), .offset = {-20, row}, .isTough = true});
        server::Stage(
            me, {.kind = kind, .troops = count(others), .side = Side::Enemy, .offset = {20, row}, .isTough = true});
      }
    });
  }

  // The file SDL writes to. It must be set before the first Record.
  std::filesystem::path played;
};

TEST_F(LoudnessTest, IsRecordedOnRequest) {
  const char* folder = std::getenv("RECORD");
  if (!folder) GTEST_SKIP() << "takes two minutes; RECORD=FOLDER records them";
  played = std::filesystem::path(folder) / "played.f32";
  // Both variables have to be set before the audio is opened, as SDL reads them then.
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", played.c_str(), 1);
  Start();
  ASSERT_TRUE(World::Current().Service<Audio>().Open());
  ASSERT_TRUE(WaitForLobby());
  Record("lobby", 20);

  ASSERT_TRUE(EnterBattle());
  const auto clear = [&] { OnServer([](server::Commander& me) { ClearStage(me.battle); }); };
  clear();
  LookAt(Capital() + Vec3{0, 0, -150}, 0);
  Record("calm", 20);

  OnServer([&](server::Commander& me) {
    for (server::Unit* tank : server::Stage(me, {.kind = Kind::SHERMAN, .troops = 4, .offset = {-100, 0}})) {
      const auto place = tank->Place();
      // Each tank goes 200 along x and keeps its own y, so they drive side by side.
      GiveOrder(*tank, {.eventType = server::ExecuteListBean::Move, .despos = {place.x + 200, place.y}});
    }
  });
  Record("driving_tanks", 12);
  clear();
  Fight(4, 3);
  // The onset gets a file of its own, and the next call goes on where this one ended.
  Record("fight_begins", 4);
  Record("fight", 15);
  Picture("fight");
  clear();
  Fight(20, 20);
  Record("large_fight_begins", 4);
  Record("large_fight", 15);
  Picture("large_fight");
  // Ends the battle for the client at once, without one being fought out.
  Push<ls::protocol::battlefield::NotifyBattlefieldClose>({.personalRank = 1, .result = 2});
  Record("victory_begins", 3);
  Record("victory", 12);
  Picture("victory");
}

}  // namespace
}  // namespace kx
