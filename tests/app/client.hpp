#pragma once

#include <chrono>
#include <fstream>
#include <mutex>
#include <thread>

#include <gmock/gmock.h>

#include "account/AccountManager.hpp"
#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/scenes/Scenes.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "engine/data/storage.hpp"
#include "engine/draw/style.hpp"
#include "engine/program/program.hpp"
#include "engine/ui.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "pack/pack.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/practice_server.hpp"
#include "server/world.hpp"
#include "tests/engine/data/temp_folder.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// The whole client on a disk of its own, started again and again, and a practice server that comes and goes.
struct ClientTest : testing::Test {
  ClientTest() {
    static const int faults = Style::Load("assets");
    EXPECT_EQ(faults, 0);
    sink = Log::AddSink([this](LogLevel, const std::string& line) {
      std::lock_guard hold(lock);
      log += line + "\n";
    });
    StartServer();
  }
  ~ClientTest() override {
    program = nullptr;
    Log::RemoveSink(sink);
    GameUtils::SetGameJson("null");
    UIManager::Reload = nullptr;
    SocketWorker::ShowConnectionError = nullptr;
    ResourceLoader::StartOver = nullptr;
  }

  /// On the same address each time.
  void StartServer(std::string settings = R"({"pauseTime": 15.0})") {
    server = nullptr;
    server =
        std::make_unique<server::PracticeServer>(server::Options{.port = port,
                                                                 .assets = assets.empty() ? Content().string() : assets,
                                                                 .memory = disk / "server",
                                                                 .settings = std::move(settings)});
    server->Visit([this](server::World& world) { world.hasFirstBattles = hasFirstBattles; });
    gateway = server->GatewayUrl();
    port = static_cast<uint16_t>(Parse(Split(gateway, ":/")[4]));  // "http://127.0.0.1:8600/gateway"
  }

  /// As after a double click: nothing is left of the time before but the disk.
  void Start(const std::string& gateways = {}) {
    program = nullptr;
    GameLobbyManager::RoleData = {};
    GameLobbyManager::EnterBattleData = {};
    GameLobbyManager::SessionId.clear();
    GameLobbyManager::IsChangeAccountLogin = GameLobbyManager::BackFromeBattle = false;
    program = std::make_unique<Program>(WindowOptions{.width = 1280, .height = 720, .headless = true});
    World& world = program->GetWorld();
    world.Service<Storage>().Open(disk / "client");
    CommonConfig::Instance().Set("gateServerPath", gateways.empty() ? gateway : gateways);
    Scenes::Install(world);
    world.LoadScene(Scenes::Start);
  }

  /// Lets time pass until it is so; servers have ten seconds, the client all the time that it wants.
  bool Wait(const std::function<bool()>& condition, float frame = 1 / 30.f) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition() && std::chrono::steady_clock::now() < end) {
      program->Frame(frame);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
  }
  /// New players say who they are on the way.
  bool WaitForLobby() {
    const auto isAsked = [] { return static_cast<bool>(World::Current().First<panelCreatRoleName>()); };
    Wait([&] { return GameLobbyManager::IsOpen() || isAsked(); });
    if (isAsked()) {
      Type("Player" + std::to_string(GameLobbyManager::EnterBattleData.roleId));
      Tap("Take command");
    }
    return Wait(&GameLobbyManager::IsOpen);
  }
  /// For a box, also one that comes only when all patience is at its end. Gives what it says.
  std::string WaitForBox() {
    const auto box = [] { return World::Current().First<KXMessageBox>(); };
    Wait([&] { return static_cast<bool>(box()); }, 0.3f);
    std::string texts = "box:";
    if (box()) {
      for (const auto& label : box()->GetObject().AllBelow<Label>()) texts += " " + label->Text();
    }
    return texts;
  }

  static bool Shows(const std::string& text) {
    return std::ranges::any_of(World::Current().All<Label>(), [&](auto& label) { return label->Text() == text; });
  }
  static Ref<Object> FindButton(const std::string& text) {
    for (auto& label : World::Current().All<Label>()) {
      const auto button = label->Text() == text ? label->GetObject().Above<Button>() : nullptr;
      if (button) return &button->GetObject();
    }
    return {};
  }
  void Tap(const std::string& text) {
    ASSERT_TRUE(Wait([&] { return static_cast<bool>(FindButton(text)); })) << "no button says " << text;
    program->Frame(0.1f);
    Tap(FindButton(text));
  }
  void Tap(const Ref<Object>& object) {
    const Vec3& place = object->WorldPosition();
    const Screen& screen = program->GetWorld().Service<Screen>();
    const Vec2 pixels = screen.ToPixels({place.x, place.y});
    const float height = screen.PixelSize().y;
    for (const auto kind : {WindowEvent::TouchDown, WindowEvent::TouchUp}) {
      program->GetWindow().Inject({.kind = kind, .at = {pixels.x, height - pixels.y}});
      program->Frame(1 / 30.f);
    }
  }
  void Type(const std::string& text) {
    program->GetWindow().Inject({.kind = WindowEvent::Text, .text = text});
    program->Frame(1 / 30.f);
  }
  void Key(const std::string& key) {
    for (const auto kind : {WindowEvent::KeyDown, WindowEvent::KeyUp}) {
      program->GetWindow().Inject({.kind = kind, .key = key});
      program->Frame(1 / 30.f);
    }
  }

  std::string Logged() {
    std::lock_guard hold(lock);
    return log;
  }

  /// The project's own texts, and a few rows of tables: quickly packed and loaded.
  static const std::filesystem::path& Content() {
    static const TempFolder folder;
    static const std::filesystem::path packed = [] {
      const auto assets = folder / "assets";
      std::filesystem::create_directories(assets / "tables");
      std::filesystem::copy("assets/texts", assets / "texts");
      std::ofstream(assets / "tables/tbattlefield.json")
          << R"([{"id": 11, "missiongoalisOpen": 1, "missionGuide": 1}, {"id": 12, "missiongoalisOpen": 2}])";
      std::ofstream(assets / "tables/tinit_g_config.json")
          << R"([{"battlefieldId": 11, "eNPCStrengthShow": 1, "eNPCStrengthNum": "0.3|0.6"},)"
          << R"({"battlefieldId": 12, "eNPCStrengthNum": "0.3"}])";
      pack::PackAssets(assets, folder / "packed");
      return folder / "packed";
    }();
    return packed;
  }

  bool hasFirstBattles = false;  ///< otherwise new players come straight to the lobby
  std::string assets;            ///< what the server hands out; `Content` unless named
  TempFolder disk;
  uint16_t port = 0;
  std::string gateway;
  std::unique_ptr<server::PracticeServer> server;
  std::unique_ptr<Program> program;
  std::mutex lock;
  std::string log;
  int sink = 0;
};

}  // namespace kx
