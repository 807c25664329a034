/*
 * Fills the preview once, when it starts, from the battle being entered, the role's own data and
 * the loaded terrain. A battle that the tables don't know leaves the name or the map untouched.
 */
#include "lobby/battle/PanelBattlefieldPreview.hpp"

#include "app/scenes/Game.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "config/battlefield.hpp"
#include "protocol/coordinates.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(PanelBattlefieldPreview) {
  Bind<&Self::_name, &Self::_role, &Self::_city, &Self::_place, &Self::_map, &Self::_pin, &Self::OnReturnClick>(type);
}

void PanelBattlefieldPreview::Start() {
  const int32_t battleId = GameLobbyManager::EnterBattleData.battleId;
  const auto& tables = ResourceLoader::ConfigSets();
  if (const auto* battlefield = tables._configBattles.battlefieldMap.Find(battleId)) _name->SetText(battlefield->name);
  if (const auto* rules = tables.GetConfig<path::TBattlefield>().Get(battleId)) {
    _map->SetTexture(ResourceLoader::LoadTexture("SituationMap", rules->mapMorvelName.Stored()));
  }
  const Game& game = *Game::Instance();
  const Vector2D target = game.RoleView().view.target;
  _role->SetText(game.RoleInfo().roleName.Stored());
  _city->SetText(game.RoleInfo().capitalName.Get());
  _place->SetText(ShownPosition(target));

  const auto& map = TerrainDatabase::MapSet();
  const float side = map ? static_cast<float>(map->_map._width * CELL_SIDE) : 0;
  _pin->SetActive(side > 0 && !GameLobbyManager::IsTeachBattle);
  // The place is measured from the map's middle, with one side length for both axes. With a side
  // of 1000, a target.x of 250 and a widget 400 wide, x becomes (0.25 - 0.5) * 400 = -100. Without
  // a loaded map the side is 0 and can't be divided by.
  if (side > 0)
    _pin->SetPosition({(target.x / side - 0.5f) * _map->Width(), (target.y / side - 0.5f) * _map->Height(), 0});
}

void PanelBattlefieldPreview::OnReturnClick() { Game::ReturnLobby(); }

}  // namespace kx
