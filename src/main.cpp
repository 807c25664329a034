#include <cstdio>
#include <fstream>
#include <set>

#include "app/CommonConfig.hpp"
#include "app/Options.hpp"
#include "app/Preference.hpp"
#include "app/kx.hpp"
#include "app/scenes/Game.hpp"
#include "app/scenes/Scenes.hpp"
#include "app/session/AutoEnterBattle.hpp"
#include "app/session/SocketWorker.hpp"
#include "app/testers/ModelPreview.hpp"
#include "app/testers/PanelPreview.hpp"
#include "base/terminal.hpp"
#include "base/text.hpp"
#include "battlefield/areas/PanelAreaJoinAuto.hpp"
#include "engine/data/folder_lock.hpp"
#include "engine/data/storage.hpp"
#include "engine/draw/style.hpp"
#include "engine/program/milestones.hpp"
#include "engine/program/program.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "resources/Localization.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/practice_server.hpp"

namespace kx {
namespace {

enum ExitCode { Success = 0, Failure = 1, WrongUsage = 2 };

/// A few frames, so that what moves in stands still, unless the client goes on to its next state meanwhile.
void Settle(Program& program) {
  const Milestones& milestones = program.GetWorld().Service<Milestones>();
  const std::string state = milestones.last;
  for (int i = 0; i < 30 && milestones.last == state; ++i) program.Frame(1.0f / 30);
}

/// Serves this client alone, with the content that was packed beside the program. Players find their roles again.
std::unique_ptr<server::PracticeServer> StartPracticeServer(const Options& options) {
  const Preference<int32_t> lastPort{"PracticeServerPort"};  // downloaded maps are kept by their addresses
  server::Options with = {.port = static_cast<uint16_t>(lastPort), .memory = options.data / "practice-server"};
  std::unique_ptr<server::PracticeServer> practice;
  try {
    practice = std::make_unique<server::PracticeServer>(with);
  } catch (const server::PortTaken& taken) {
    Log::Info("{}: another one serves as well", taken.what());
    with.port = 0;
    practice = std::make_unique<server::PracticeServer>(with);
  }
  practice->Visit(server::InviteRivals);
  lastPort = Parse(Split(practice->GatewayUrl(), ":/")[4]);  // "http://127.0.0.1:8600/gateway"
  return practice;
}

/// The terminal tells what went wrong. The whole log of the latest start is a file in the data folder.
void LogInto(const std::filesystem::path& folder) {
  const auto file = std::make_shared<std::ofstream>(folder / "play.log");
  Log::AddSink([file](LogLevel, const std::string& line) { *file << line << std::endl; });
}

/// The way to the state that "--until" names. Without a window nobody can press anything, so it takes each step itself.
class Journey {
 public:
  Journey(World& world, const Options& options) : _world(world), _options(options) {}

  /// To be asked each frame: whether it has arrived, or has taken too long.
  bool IsOver() {
    if (_options.until.empty()) return false;
    if (HasArrived()) return true;
    if (_options.headless) GoOn();
    if (_world.GameTime() < _options.timeout) return false;
    Log::Error("the client did not reach \"{}\" in {} s; it got to {}", _options.until, _options.timeout,
               _milestones.last);
    _hasFailed = true;
    return true;
  }
  bool HasFailed() const { return _hasFailed; }

 private:
  /// Who is asked for the place where he wants to begin hasn't arrived yet.
  bool HasArrived() const {
    return _milestones.HasReached(_options.until) && !(_options.headless && _world.First<PanelAreaJoinAuto>());
  }

  void GoOn() {
    if (const auto overview = _world.First<PanelAreaJoinAuto>(); overview && overview->IsPlaced()) {
      overview->OnConfirm();
    }
    if (IsFirstTimeAt("name")) _world.First<panelCreatRoleName>()->TakeAnyName();
    if (IsFirstTimeAt("battle")) Game::ReturnLobby();
    if (_options.until == "battle" && IsFirstTimeAt("lobby")) {
      const auto entry = Object::Create("Entry")->Add<AutoEnterBattle>();
      entry->Init(GameLobbyManager::RoleData.teachBattle.battleId, true);
      entry->EnterBattle();
    }
  }

  bool IsFirstTimeAt(const std::string& milestone) {
    return _milestones.HasReached(milestone) && _passed.insert(milestone).second;
  }

  World& _world;
  const Options& _options;
  const Milestones& _milestones = _world.Service<Milestones>();
  std::set<std::string> _passed;
  bool _hasFailed = false;
};

/// Shows the client as players know it, until the player leaves it or it has come as far as was asked.
ExitCode PlayGame(Program& program, const Options& options) {
  World& world = program.GetWorld();
  world.Service<Storage>().Open(options.data);
  LogInto(options.data);
  Localization::LanguageOfThisRun = LanguageNamed(options.language);
  const auto practice = options.server.empty() ? StartPracticeServer(options) : nullptr;
  CommonConfig::Instance().Set("gateServerPath", practice ? practice->GatewayUrl() : options.server);
  if (practice) CommonConfig::Instance().Set("logServer", practice->LogUrl());
  if (!options.store.empty()) CommonConfig::Instance().Set("storeChannel", options.store);
  Scenes::Install(world);
  world.LoadScene(Scenes::Start);

  Journey journey(world, options);
  program.Run([&] { return journey.IsOver(); });
  if (options.headless) Settle(program);
  return journey.HasFailed() ? Failure : Success;
}

/// Goes to the folder that holds the assets, wherever the program was started.
void GoToAssets() {
  for (auto folder = std::filesystem::read_symlink("/proc/self/exe"); folder.has_relative_path();) {
    folder = folder.parent_path();
    if (std::filesystem::is_directory(folder / "assets/panels")) return std::filesystem::current_path(folder);
  }
}

/// The panel or the models that are to be shown by themselves. False when there is no such panel.
bool ShowPreview(const Options& options) {
  if (!options.model.empty()) {
    ModelPreview::Show(options.model);
    return true;
  }
  PanelPreview::LoadTexts(options.language);
  PanelPreview::LoadTables();
  return static_cast<bool>(PanelPreview::Show(options.panel));
}

/// Keeps others out of the data folder. Throws when there is somebody in it, or when nothing can be kept there.
void TakeFolder(const std::filesystem::path& folder, std::optional<engine::FolderLock>& lock) {
  try {
    lock.emplace(folder);
    if (lock->IsHeld()) return DataFolder(folder).RequireRoom();
  } catch (const engine::FileError& error) {
    throw std::runtime_error(
        std::string(error.what()) +
        "\nThe game is kept in this folder. Make room there, or name another one with --data FOLDER.");
  }
  throw std::runtime_error("another client is using " + folder.string() +
                           ". Close it, or give this one a folder of its own with --data FOLDER.");
}

ExitCode Play(Options options) {
  for (auto* path : {&options.data, &options.screenshot}) {
    if (!path->empty()) *path = std::filesystem::absolute(*path);
  }
  std::optional<engine::FolderLock> lock;
  if (options.panel.empty()) TakeFolder(options.data, lock);
  GoToAssets();
  if (!options.trace) Log::SetConsoleLevel(LogLevel::Warning);
  Vec2 size{float(options.width), float(options.height)};
  if (options.headless) size = Window::PartForLayout(size);  // pictures have no bars
  Program program({.title = "Iron Meridian",
                   .width = int(size.x),
                   .height = int(size.y),
                   .headless = options.headless,
                   .fullscreen = options.fullscreen,
                   .fitsDisplay = !options.hasSize,
                   .icon = "assets/builtin/icon.svg"});
  Style::Load("assets");
  SocketWorker::IsTracing = options.trace;

  ExitCode code = Success;
  if (options.panel.empty() && options.model.empty()) {
    code = PlayGame(program, options);
  } else {
    if (!ShowPreview(options)) return Failure;
    if (options.headless) {
      Settle(program);
    } else {
      program.Run();
    }
  }
  if (!options.screenshot.empty()) program.GetWindow().SaveScreenshot(options.screenshot);
  return code;
}

}  // namespace
}  // namespace kx

int main(int count, char** arguments) {
  base::EndWithTerminal();
  try {
    const kx::Options options = kx::Options::Parse({arguments + 1, arguments + count});
    if (!options.help) return kx::Play(options);
    std::fputs(kx::Options::Help, stdout);
    return kx::Success;
  } catch (const kx::UsageError& error) {
    std::fprintf(stderr, "play: %s\nplay --help tells the options.\n", error.what());
    return kx::WrongUsage;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "play: %s\n", error.what());
    return kx::Failure;
  }
}
