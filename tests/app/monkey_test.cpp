// The whole game, played at random against a server that refuses, delays, drops requests and cuts connections.
//
// MONKEY=17 plays that seed for long, MONKEY=1-50 one seed after the other, and MONKEY=FILE does the lines of a file,
// such as those that a failure has printed.

#include "tests/driver/monkey.hpp"

#include <cstdlib>
#include <fstream>

#include "app/session/AutoEnterBattle.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "config/goods.hpp"
#include "engine/device/device.hpp"
#include "resources/Localization.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/goods.hpp"
#include "tests/app/newcomer.hpp"
#include "tests/battlefield/battle.hpp"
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

struct MonkeyTest : BattleTest {
  using Self = MonkeyTest;
  static constexpr int SHORT_RUN = 60, LONG_RUN = 1000;

  MonkeyTest() {
    patience = 60s;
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

  ~MonkeyTest() override {
    Quit();
    Log::RemoveSink(_sink);
  }

  /// Plays each seed from where `begin` leads.
  void PlayAll(const std::function<void()>& begin) {
    for (int seed = firstSeed; seed <= lastSeed && !HasFailure(); ++seed) {
      SCOPED_TRACE(fmt::format("MONKEY={}", seed));
      Say(fmt::format("seed {}", seed));
      Quit();
      server = nullptr;
      std::filesystem::remove_all(disk / "client");
      std::filesystem::remove_all(disk / "server");
      std::filesystem::remove_all(disk / "server.battles");
      constexpr std::pair<int, int> SIZES[] = {{1280, 720}, {800, 600}, {1920, 1080}, {1024, 768}};
      std::tie(width, height) = SIZES[seed % std::size(SIZES)];
      language = seed % 3 == 2 ? "tc" : "";
      Random::Main().Seed(seed);
      StartServer();
      server->Visit([&](server::World& world) { world.random.Seed(seed); });
      begin();
      if (!HasFailure()) Play(seed);
    }
  }

  void Play(uint64_t seed) {
    Monkey monkey(*this, seed);
    monkey.findTargets = &Self::FindActors;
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
      for (int frames = dice.Whole(1, 20); frames > 0; --frames) PacedFrame();
      if (World::Current().Service<Device>().IsQuitting()) Restart();
      if (dice.Value() < 0.8f) AwaitAnswers();
      if (dice.Value() < 0.05f) GetWindow().SaveScreenshot(disk / "look.png");  // what is drawn can throw, too
      Judge(monkey);
      if (battlefield != 0 && step % 50 == 49) GoBackToWar();
      if (place != Place()) {
        place = Place();
        stepsHere = 0;
      } else if (++stepsHere % MOST_STEPS_HERE == 0) {
        EXPECT_TRUE(HasWayOn()) << "There is no way on from " << place;
      }
    }
  }

  /// Printed at once, so that a crash has its story, too.
  static void Say(const std::string& line) {
    fmt::print("{}\n", line);
    std::fflush(stdout);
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
  static void StageFight(server::World& world) {
    const auto& entry = GameLobbyManager::EnterBattleData;
    server::Battle* battle = GameLobbyManager::IsTeachBattle ? nullptr : world.FindBattle(entry.id);
    server::Commander* player = battle ? battle->FindCommander(entry.roleId) : nullptr;
    if (!player) return;
    server::ClearStage(*battle);
    for (const int32_t kind : {5402, 5408, 5418, 6003}) {
      server::Stage(*player, {.kind = kind, .troops = 5});
      server::Stage(*player, {.kind = kind, .troops = 3, .side = server::Side::Enemy, .offset = {100, 50}});
    }
  }

  /// What stands on the battlefield before the camera.
  static std::vector<Vec2> FindActors() {
    std::vector<Vec2> places;
    if (!ActorManager::Instance() || !TerrainCamera::Instance()) return places;
    const Vec2 size = World::Current().Service<Screen>().PixelSize();
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      const Vec2 at = PixelsOf(actor->TransformPosLogic());
      if (actor->Exposed() && Rect{0, 0, size.x, size.y}.Contains(at)) places.push_back(at);
    }
    return places;
  }

  void Restart() {
    Start();
    KeepBrowserShut();
  }
  static void KeepBrowserShut() {
    World::Current().Service<Device>().browser = [](const std::string&) {};
  }

  /// Leaves the server time for its answers.
  void PacedFrame(std::chrono::milliseconds pace = 1ms) {
    Frame();
    std::this_thread::sleep_for(pace);
  }

  static bool IsMasked() { return UIManager::Instance() && UIManager::IsWaiting(); }
  static bool CanDoSomething() { return !Monkey::Reachable().empty(); }

  /// The mask goes by itself, or a box above it lets the player go on. Some of it waits for time-outs of the network,
  /// which go by the clock on the wall.
  void AwaitAnswers() {
    constexpr int LOOK_PERIOD = 60, QUICK_FRAMES = 60;
    const double start = Clock::RealTime();
    for (int frames = 1; IsMasked(); ++frames) {
      if (frames % LOOK_PERIOD == 0 && CanDoSomething()) return;
      if (Clock::RealTime() - start > LONGEST_WAIT) {
        ADD_FAILURE() << "The waiting mask never ends.";
        return;
      }
      PacedFrame(frames < QUICK_FRAMES ? 1ms : 5ms);
    }
  }

  void Judge(const Monkey& monkey) {
    if (const std::string fault = FirstFault(); !fault.empty()) ADD_FAILURE() << "It led to a fault: " << fault;
    {
      const std::scoped_lock hold(_lock);
      for (const std::string& error : std::exchange(_errors, {})) ADD_FAILURE() << "It led to an error: " << error;
    }
    for (const std::string& text : ShownTexts()) {
      if (IsRaw(text) && !monkey.HasTyped(text)) ADD_FAILURE() << "Nobody can read this: " << text;
    }
  }

  /// A key that has no text, a stored text that nobody has translated, or a place that nobody has filled.
  static bool IsRaw(const std::string& text) {
    if (text.starts_with("##") || text.starts_with("@@")) return true;
    if (text.find("{0}") != text.npos) return true;
    const bool isKey = text.find('_') != text.npos && text.find_first_of(" .,:/") == text.npos;
    return isKey &&
           (Localization::Has(text) || std::ranges::none_of(text, [](char c) { return c >= 'a' && c <= 'z'; }));
  }

  /// The windows that are open, without boxes.
  static std::string Place() {
    std::string place = World::Current().Scene();
    if (!UIManager::Instance()) return place;
    for (const auto& panel : UIManager::FindAllPanelRoot()) {
      const Object& root = panel->GetObject();
      if (UIManager::PopupAround(root) && !root.Below<KXMessageBox>()) place += " " + root.name;
    }
    return place;
  }

  /// Whether Escape or one of the controls leads to another place.
  bool HasWayOn() {
    const std::string before = Place();
    const auto hasLedOn = [&] {
      for (int i = 0; i < 10; ++i) PacedFrame();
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

  /// What the network says when a server behaves badly.
  static bool IsServersFault(const std::string& error) {
    constexpr const char* WORDS[] = {" code:",
                                     "ConnectError",
                                     "Error_",
                                     " is wanted",
                                     "retCode:",
                                     "connect to",
                                     "transfer closed",
                                     "timed out",
                                     "Send www protocol error",
                                     "Waiting request products",
                                     "Waiting GetDailyBoonUIRep"};
    return std::ranges::any_of(WORDS, [&](auto words) { return error.find(words) != error.npos; });
  }

  static constexpr int MOST_STEPS_HERE = 60;
  static constexpr double LONGEST_WAIT = 60;  ///< seconds, of any time-out

  int firstSeed = 1, lastSeed = 1, count = 0;
  std::vector<std::string> script;  ///< to be done in place of what the monkey chooses
  int32_t battlefield = 0;          ///< where it is led back to
  std::string place;
  int stepsHere = 0;

 private:
  std::mutex _lock;
  std::vector<std::string> _errors;  ///< guarded by the lock
  const int _sink = Log::AddSink([this](LogLevel level, const std::string& line) {
    if (level != LogLevel::Error || IsServersFault(line)) return;
    const std::scoped_lock hold(_lock);
    _errors.push_back(line);
  });
};

TEST_F(MonkeyTest, PlaysFromTheFirstMoment) {
  const Newcomer newcomer;
  hasFirstBattles = true;
  PlayAll([this] { Start(); });
}

TEST_F(MonkeyTest, PlaysInTheLobbyAsARichChief) {
  PlayAll([this] {
    if (!EnterLobby()) return;
    server->Visit([](server::World& world) {
      server::Role& role = world.roles.begin()->second;
      role.guideStep = INT32_MAX;
      role.level = 10;
      role.vip = 5;
      role.battleScore = 5000;
      role.money = role.gem = role.crystal = 1'000'000;
      for (const auto& goods : world.tables.GetConfig<path::TGoods>()) Grant(world, role, {{goods.id, 20}});
      server::FoundAlliance(world, role, "Otters", "gang_Badge_1002");
    });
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
