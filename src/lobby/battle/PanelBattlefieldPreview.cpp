#include "lobby/battle/PanelBattlefieldPreview.hpp"

#include "app/Game.hpp"
#include "app/GameLobbyManager.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "config/battlefield.hpp"
#include "protocol/coordinates.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

COMPONENT(PanelBattlefieldPreview) {
  type.Field("_name", &Self::_name);
  type.Field("_role", &Self::_role);
  type.Field("_city", &Self::_city);
  type.Field("_place", &Self::_place);
  type.Field("_map", &Self::_map);
  type.Field("_pin", &Self::_pin);
  type.Handler("OnReturnClick", &Self::OnReturnClick);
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
  if (side > 0)
    _pin->SetPosition({(target.x / side - 0.5f) * _map->Width(), (target.y / side - 0.5f) * _map->Height(), 0});
}

void PanelBattlefieldPreview::OnReturnClick() { Game::ReturnLobby(); }

}  // namespace kx
