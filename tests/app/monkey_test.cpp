// The whole game, played at random against a server that refuses, delays, drops requests and cuts connections.
//
// MONKEY=17 plays that seed for long, MONKEY=1-50 one seed after the other, and MONKEY=FILE does the lines of a file,
// such as those that a failure has printed.

#include "tests/driver/monkey.hpp"

#include <cstdlib>
#include <fstream>

#include "app/session/AutoEnterBattle.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "engine/device/device.hpp"
#include "resources/Localization.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/codes.hpp"
#include "server/world.hpp"
#include "tests/app/newcomer.hpp"
#include "tests/app/roaming.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace std::chrono_literals;
using engine::Monkey;

/// What happens to requests, by chance. The same kind of request fares alike in every run with a seed.
class Troublemaker {
 public:
  explicit Troublemaker(uint64_t seed) : _seed(seed) {}

  server::Trouble operator()(const std::string& request) {
    uint64_t salt = _seed + ++_counts[request];
    for (const char letter : request) salt = salt * 31 + static_cast<uint8_t>(letter);
    Random dice(salt);
    const uint64_t badness = _seed % 10 == 9 ? 20 : 1 + _seed % 4;  // some servers are worse than others
    const float chance = dice.Value() / static_cast<float>(badness);
    if (chance < 0.002f) return {.isCut = true};
    if (chance < 0.004f) return {.isSilent = true};
    if (chance < 0.02f && !request.starts_with("Pay")) return {.code = CODES[dice.Whole(0, std::size(CODES) - 1)]};
    if (chance < 0.05f) return {.delay = std::chrono::milliseconds(dice.Whole(20, 700))};
    return {};
  }

 private:
  static constexpr int32_t CODES[] = {server::NotEnoughGems, server::NotEnoughMoney, server::NotPossible,
                                      server::NoTarget,      server::Busy,           server::NoBattle};

  const uint64_t _seed;
  std::map<std::string, int> _counts;
};

struct MonkeyTest : RoamingTest {
  using Self = MonkeyTest;
  static constexpr int SHORT_RUN = 60, LONG_RUN = 1000;

  MonkeyTest() {
    const char* wish = std::getenv("MONKEY");
    const std::string order = wish ? wish : "1";
    if (order.find_first_not_of("0123456789-") != order.npos) {
      std::ifstream file(order);
      EXPECT_TRUE(file) << order;
      for (std::string line; std::getline(file, line);) script.push_back(line);
      if (!script.empty() && script[0].starts_with("seed ")) firstSeed = lastSeed = Parse(script[0].substr(5));
    } else {
      const auto ends = Split(order, "-");
      firstSeed = Parse(ends.front());
      lastSeed = Parse(ends.back());
    }
    count = !script.empty() ? static_cast<int>(script.size()) : wish ? LONG_RUN : SHORT_RUN;
  }

  /// Plays each seed from where `begin` leads.
  void PlayAll(const std::function<void()>& begin) {
    for (int seed = firstSeed; seed <= lastSeed && !HasFailure(); ++seed) {
      SCOPED_TRACE(fmt::format("MONKEY={}", seed));
      Say(fmt::format("seed {}", seed));
      constexpr std::pair<int, int> SIZES[] = {{1280, 720}, {800, 600}, {1920, 1080}, {1024, 768}};
      std::tie(width, height) = SIZES[seed % std::size(SIZES)];
      language = seed % 3 == 2 ? "tc" : "";
      Random::Main().Seed(seed);
      BeginAnew();
      server->Visit([&](server::World& world) { world.random.Seed(seed); });
      begin();
      if (!HasFailure()) Play(seed);
    }
  }

  void Play(uint64_t seed) {
    Monkey monkey(*this, seed);
    monkey.findTargets = &Self::FindTargets;
    server->BreakByChance(Troublemaker(seed));
    KeepBrowserShut();
    Random dice(seed);
    for (int step = 0; step < count && !HasFailure(); ++step) {
      const std::string line = !script.empty()        ? script[step]
                               : dice.Value() < 0.01f ? ChooseTurn(dice)
                                                      : monkey.Choose();
      if (line.starts_with("seed ")) continue;
      Say(line);
      if (!TakeTurn(line, seed)) monkey.Do(line);
      Frame(dice.Whole(1, 20));
      if (World::Current().Service<Device>().IsQuitting()) Restart();
      if (dice.Value() < 0.8f) AwaitAnswers();
      if (dice.Value() < 0.05f) GetWindow().SaveScreenshot(disk / "look.png");  // what is drawn can throw, too
      Judge([&](auto& text) { return monkey.HasTyped(text); });
      if (battlefield != 0 && step % 50 == 49) GoBackToWar();
      if (place != Place()) {
        place = Place();
        stepsHere = 0;
      } else if (++stepsHere % MOST_STEPS_HERE == 0) {
        EXPECT_TRUE(HasWayOn()) << "There is no way on from " << place;
      }
    }
  }

  // What a player has no hand in.
  static std::string ChooseTurn(Random& dice) {
    constexpr const char* TURNS[] = {"restart", "sign out", "server restarts", "hours pass", "day ends"};
    return TURNS[dice.Whole(0, std::size(TURNS) - 1)];
  }
  bool TakeTurn(const std::string& line, uint64_t seed) {
    const auto skip = [this](int64_t time) { server->Visit([=](server::World& world) { world.Skip(time); }); };
    if (line == "restart") {
      Restart();
    } else if (line == "sign out") {
      server->EndSessions();
    } else if (line == "server restarts") {
      StartServer();
      server->BreakByChance(Troublemaker(seed));
    } else if (line == "hours pass") {
      skip(3 * server::HOUR);
    } else if (line == "day ends") {
      skip(server::DAY);
    } else {
      return false;
    }
    return true;
  }

  /// With fresh troops around the camera.
  void GoBackToWar() {
    if (ActorManager::Instance()) return server->Visit(&StageFight);
    if (!GameLobbyManager::IsOpen() || World::Current().First<AutoEnterBattle>()) return;
    const auto entry = Object::Create("Entry")->Add<AutoEnterBattle>();
    entry->Init(battlefield, false);
    entry->EnterBattle();
  }

  static std::vector<Vec2> FindTargets() {
    std::vector<Vec2> places;
    for (const auto& actor : FindActors()) places.push_back(PixelsOf(actor->TransformPosLogic()));
    return places;
  }

  /// Whether Escape or one of the controls leads to another place.
  bool HasWayOn() {
    const std::string before = Place();
    const auto hasLedOn = [&] {
      Frame(10);
      AwaitAnswers();
      return Place() != before;
    };
    for (const auto& control : Monkey::Reachable()) {
      if (!control || !CanTap(control)) continue;
      Say("tap " + control->Path());
      Tap(PixelsOf(*control));
      if (hasLedOn()) return true;
    }
    Key("Escape");
    if (hasLedOn()) return true;
    const auto box = [] { return World::Current().First<KXMessageBox>(); };
    if (box()) Key("Escape");  // it asked whether to leave the game
    // Some places are left by themselves, and a time-out tells what went wrong.
    return WaitLong([&] { return Place() != before || box(); });
  }

  static constexpr int MOST_STEPS_HERE = 60;

  int firstSeed = 1, lastSeed = 1, count = 0;
  std::vector<std::string> script;  ///< to be done in place of what the monkey chooses
  int32_t battlefield = 0;          ///< where it is led back to
  std::string place;
  int stepsHere = 0;
};

TEST_F(MonkeyTest, PlaysFromTheFirstMoment) {
  const Newcomer newcomer;
  hasFirstBattles = true;
  PlayAll([this] { Start(); });
}

TEST_F(MonkeyTest, PlaysInTheLobbyAsARichChief) {
  PlayAll([this] {
    if (!EnterLobby()) return;
    server->Visit(&MakeRichChief);
    Start();
    WaitForLobby();
  });
}

TEST_F(MonkeyTest, PlaysInABattle) {
  battlefield = GANNET_STRAIT;
  PlayAll([this] {
    server->Visit(server::InviteRivals);
    if (!EnterBattle(battlefield)) return;
    LookAt(Capital() + Vec3{0, 0, -200}, 0);
    server->Visit(&StageFight);
  });
}

TEST_F(MonkeyTest, PlaysTheTutorial) {
  PlayAll([this] {
    if (!EnterLobby()) return;
    Tap(Localization::Get("HOME_TUTORIAL"));
    WaitFor(Localization::Get("BTN_START_GAME"));
  });
}

}  // namespace
}  // namespace kx
