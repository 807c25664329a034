/*
 * Takes a test from the lobby into a running battle and gives it a hand on both sides of it.
 * EnterBattle first joins the player's role to a battle on the server, then lets the client enter
 * and waits until it has loaded. After that OnServer reaches the same battle through the ids kept
 * in EnterBattleData, and LookAt moves the camera and waits until the view has settled.
 */
#include "tests/battlefield/battle.hpp"

#include "app/session/AutoEnterBattle.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/map/TerrainLoader.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "server/battle/battle.hpp"
#include "server/world.hpp"
#include "ui/UIManager.hpp"

namespace kx {

bool BattleTest::EnterBattle(int32_t battlefield, Caller caller) {
  // A server and program left running only need to come back to the lobby.
  if (!(server && program ? WaitForLobby(caller) : EnterLobby(caller))) return false;
  const int64_t role = GameLobbyManager::EnterBattleData.roleId;
  server->Visit([&](server::World& world) {
    // A role that already has a commander in some battle returns there, and the battlefield asked
    // for counts only if there is none.
    const auto isOwn = [&](const auto& battle) { return battle.second->FindCommander(role) != nullptr; };
    const auto own = std::ranges::find_if(world.battles, isOwn);
    server::Role& player = world.roles.at(role);
    (own == world.battles.end() ? world.BattleFor(player, battlefield) : *own->second).Join(player);
  });
  const auto entry = Object::Create("Entry")->Add<AutoEnterBattle>();
  entry->Init(battlefield, false);
  entry->EnterBattle();
  const auto isThere = [] {
    const auto loadingScreen = World::Current().First<PanelStartGame>();
    EXPECT_FALSE(loadingScreen && UIManager::Popuping()) << "a window lies over the loading screen";
    return !loadingScreen && TerrainLoader::IsIdle();
  };
  if (!Wait(isThere, caller) || !CloseTodaysEvents(caller)) return false;
  Frame();  // takes up what came last
  WaitForLine();
  return true;
}

void BattleTest::OnServer(const std::function<void(server::Commander&)>& visit) {
  const auto& entry = GameLobbyManager::EnterBattleData;
  const OneTime::Standstill standstill;
  // Needs a battle that has been entered: the battle and its commander are used without a check.
  server->Visit([&](server::World& world) { visit(*world.FindBattle(entry.id)->FindCommander(entry.roleId)); });
}

Vec3 BattleTest::Capital() {
  // The map's y is the z of the world.
  const Vector2D& place = PlayerManager::Instance()->GetCapitalCityAttr()->pos;
  return {place.x, 0, place.y};
}

void BattleTest::LookAt(const Vec3& logicPos, int32_t layer, Caller caller) {
  Eye().SetViewParam({.distance = Eye().Layers().at(layer)._disMiddle});
  Eye().LookAtLogicPosImmediate(logicPos);
  // Two frames let the new place take effect before the waits below, which could otherwise be met
  // by the state of the old one.
  Frame(2);
  WaitForLine();
  Wait([] { return TerrainLoader::IsSharp() && !FrameUpdateManager::Instance().GetLevelState(UpdaterLevel::level5); },
       caller);
}

}  // namespace kx
