/*
 * Runs a practice server and the game client in one process and leads the client into the lobby.
 * EnterLobby calls Start, which brings up a server if there is none yet, launches the world and
 * loads the first scene; WaitForLobby then gets past the name window and the day's events. OnRole
 * and Owned look at the server's own data, while WaitForAnswers and WaitForBox hold a test until
 * the client has caught up.
 */
#include "tests/app/client.hpp"

#include <fmt/ranges.h>

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "app/CommonConfig.hpp"
#include "app/scenes/Scenes.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/text.hpp"
#include "engine/data/storage.hpp"
#include "events/PanelEvents.hpp"
#include "lobby/role/panelCreatRoleName.hpp"
#include "resources/Localization.hpp"
#include "server/lobby/goods.hpp"
#include "server/missions/guidance.hpp"
#include "server/world.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "tests/app/newcomer.hpp"
#include "tests/driver/phrasebook.hpp"
#include "tests/server/late.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

// Ends the client while the members of the test still exist.
ClientTest::~ClientTest() { Quit(); }

bool ClientTest::EnterLobby(Caller caller) {
  Start();
  return WaitForLobby(caller);
}

void ClientTest::OnRole(const std::function<void(server::World&, server::Role&)>& visit) {
  const int64_t id = GameLobbyManager::EnterBattleData.roleId;
  const OneTime::Standstill standstill;
  server->Visit([&](server::World& world) { visit(world, world.GetRole(id)); });
}

int32_t ClientTest::Owned(int32_t goods) {
  int32_t count = 0;
  // Relies on Visit having run the function by the time it returns, since count is read right
  // after.
  OnRole([&](server::World&, server::Role& role) { count = server::Owned(role, goods); });
  return count;
}

void ClientTest::WaitForAnswers(Caller caller) {
  // Lets the request of the last tap go out first; otherwise IsWaiting could still be false and
  // the wait would end too early.
  Frame(2);
  Wait([] { return !UIManager::IsWaiting(); }, caller);
  Frame(2);
  WaitForLine();
}

void ClientTest::StartServer(std::string settings) {
  // The old server must be gone before the new one is built, because both use the same port and
  // memory folder. Assigning alone would build the new one first.
  server = nullptr;
  server = std::make_unique<server::PracticeServer>(server::Options{
      .port = _port, .assets = assets, .memory = disk / "server", .settings = std::move(settings), .speed = speed});
  server->Visit([this](server::World& world) {
    world.hasFirstBattles = hasFirstBattles;
    world.State<server::Guidance>().isGiven = Newcomer::IsPlaying;
  });
  gateway = server->GatewayUrl();
  _port = static_cast<uint16_t>(Parse(Split(gateway, ":/")[4]));  // "http://127.0.0.1:8600/gateway"
}

void ClientTest::Start(const std::string& gateways) {
  // A test that has already called StartServer with its own settings keeps that server.
  if (gateway.empty()) StartServer();
  World& world = Launch(width, height);
  world.Service<Storage>().Open(disk / "client");
  Localization::LanguageOfThisRun = LanguageNamed(language.empty() ? Phrasebook::Language() : language);
  CommonConfig::Instance().Set("gateServerPath", gateways.empty() ? gateway : gateways);
  Scenes::Install(world);
  world.LoadScene(Scenes::Start);
}

bool ClientTest::WaitForLobby(Caller caller) {
  const auto nameWindow = [] { return World::Current().First<panelCreatRoleName>(); };
  // A role without a name gets the name window instead of the lobby, so either one ends the wait.
  if (!Wait([&] { return GameLobbyManager::IsOpen() || nameWindow(); }, caller)) return false;
  if (nameWindow()) {
    Type("Player" + std::to_string(GameLobbyManager::EnterBattleData.roleId));
    Tap(Localization::Get("NAME_TAKE_COMMAND"), caller);
  }
  // The home screen is masked until it knows the offers of cards, and these decide where its gift button leads.
  const auto isReady = [] { return GameLobbyManager::IsOpen() && !TechAndPolicyManager::GetTechSales().empty(); };
  if (!Wait(isReady, caller) || !CloseTodaysEvents(caller)) return false;
  WaitForLine();
  return true;
}

bool ClientTest::CloseTodaysEvents(Caller caller) {
  const auto offer = [] { return World::Current().First<PanelJoinGangMessageBox>(); };
  // Without an events window there is nothing to wait for, and that counts as success.
  if (PanelEvents::Instance()) {
    Frame();
    if (!Wait([] { return !UIManager::IsWaiting(); }, caller)) return false;
    PanelEvents::Instance()->OnBtnClose();
  }
  // In a battle the offer of an alliance follows.
  if (offer() && !offersAlliance) ClosePopup(offer().Get());
  return true;
}

std::string ClientTest::WaitForBox(Caller caller) {
  const auto box = [] { return World::Current().First<KXMessageBox>(); };
  // When no box appears in time the result is empty text; otherwise its texts are joined by
  // spaces, so one search covers them all.
  if (!WaitLong([&] { return static_cast<bool>(box()); }, caller)) return {};
  return fmt::to_string(fmt::join(ShownTexts(&box()->GetObject()), " "));
}

}  // namespace kx
