/*
 * Keeps a building's level and ruin state on record, read once when it starts to listen and again
 * whenever the actor changes.
 */
#include "battlefield/behaviours/BhMiracleChangeEffect.hpp"

#include "battlefield/actors/Actor.hpp"

namespace kx {

void BhMiracleChangeEffect::Listen() {
  CheckBuildingState();
  _actor->OnChanged.Add(this, &BhMiracleChangeEffect::CheckBuildingState);
}

void BhMiracleChangeEffect::CheckBuildingState() {
  _lastLevel = _actor->InstLevel();
  _hasRuin = _actor->HasState(MapObjState::RUIN);
}

}  // namespace kx
