/*
 * Tells which bases and base areas on the player's side troops can use. Lists come from OnMySide
 * and are then narrowed, by owner and distance for an area or through Admits for a selection.
 * BaseFor chooses one base for a single troop, and the two masks put selection and bases into the
 * same bits for comparison.
 */
#include "battlefield/command/troops/bases.hpp"

#include "battlefield/actors/ActorManager.hpp"
#include "config/combat.hpp"

namespace kx {
namespace {

using path::eArmyType;

// One bit per branch, shared by both masks: ground troops and ships give 1 | 4 = 5, barracks and
// an airfield 1 | 2 = 3, and 5 & 3 = 1 leaves the ground troops as the common branch.
constexpr int32_t ARMY_BIT = 1, AIR_BIT = 2, NAVY_BIT = 4;

bool IsBarracks(int32_t type) { return type == eArmyType::ArmyBase || type == eArmyType::GangArmyBase; }
bool IsAirfield(int32_t type) { return type == eArmyType::AirBase || type == eArmyType::GangAirBase; }
bool IsNavalBase(int32_t type) { return type == eArmyType::NavalBase; }

bool IsBaseArea(int32_t type) {
  return type == eArmyType::CityArea || type == eArmyType::PortArea || type == eArmyType::FortArea ||
         type == eArmyType::GangCityArea;
}

Actors OnMySide(bool (*isWanted)(int32_t armyType)) {
  Actors found;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    if (isWanted(actor->ArmyType()) && (actor->IsMy() || actor->IsMyGangMember() || actor->IsMyGang())) {
      found.push_back(actor);
    }
  }
  return found;
}

enum class TroopEnterType { none, ArmyType, AirType, TransportAirType, NavyType };

TroopEnterType EnterTypeOf(int32_t armyType) {
  if (Actor::IsArmyTp(armyType)) return TroopEnterType::ArmyType;
  // Asked before IsAirTp: a type that both accept has to get the narrower rule, airfields alone.
  if (Actor::IsTransportAirTp(armyType)) return TroopEnterType::TransportAirType;
  if (Actor::IsAirTp(armyType)) return TroopEnterType::AirType;
  return Actor::IsNavyTp(armyType) ? TroopEnterType::NavyType : TroopEnterType::none;
}

bool Admits(int32_t baseType, TroopEnterType troop) {
  switch (troop) {
    case TroopEnterType::ArmyType:
      return IsTroopBase(baseType) && baseType != eArmyType::AircraftCarrier;
    case TroopEnterType::AirType:
      return IsAirfield(baseType) || IsNavalBase(baseType) || baseType == eArmyType::AircraftCarrier;
    case TroopEnterType::TransportAirType:
      return IsAirfield(baseType);
    case TroopEnterType::NavyType:
      return IsNavalBase(baseType);
    default:
      return false;
  }
}

}  // namespace

bool IsCarrierShip(int32_t armyType) {
  return armyType == eArmyType::AircraftCarrier || armyType == eArmyType::TransportShip;
}

bool IsTroopBase(int32_t armyType) {
  return IsBarracks(armyType) || IsAirfield(armyType) || IsNavalBase(armyType) || IsCarrierShip(armyType);
}

Actors GetMySideTroopBaseList() { return OnMySide(IsTroopBase); }

Actors GetMySideTroopBaseAreaList() { return OnMySide(IsBaseArea); }

Actors GetAffiliatedTroopBaseList(const Actor& area) {
  Actors bases = GetMySideTroopBaseList();
  std::erase_if(bases, [&](const Ref<Actor>& base) {
    const float distance = (base->TransformPosLogic() - area.TransformPosLogic()).Length();
    // The same owner is required, so a gang mate's base within range of the player's own area is
    // dropped; at exactly ScoutRange a base is already outside.
    return base->PlayerId() != area.PlayerId() || distance >= area.ScoutRange();
  });
  return bases;
}

Actors GetClassifyTroopBaseList(const Picks& troops) {
  Actors bases = GetMySideTroopBaseList();
  std::erase_if(bases, [&](const Ref<Actor>& base) {
    // One troop that fits is enough to keep a base, so in a mixed group the others may still not
    // get in. Without troops none_of holds and the list comes out empty.
    return std::ranges::none_of(
        troops, [&](const PickInfo& troop) { return Admits(base->ArmyType(), EnterTypeOf(troop._armyType)); });
  });
  return bases;
}

Ref<Actor> BaseFor(int32_t armyType, const Actors& bases) {
  // Searches from the back, so of two barracks the later one in the list wins.
  const auto last = [&](bool (*isKind)(int32_t)) {
    const auto found = std::find_if(bases.rbegin(), bases.rend(), [&](auto& base) { return isKind(base->ArmyType()); });
    return found == bases.rend() ? nullptr : *found;
  };
  Ref<Actor> base = Actor::IsArmyTp(armyType) ? last(IsBarracks) : nullptr;
  // Ground troops fall back from barracks to airfields and then naval bases; ships go straight to
  // naval bases. The result is null when none fits.
  if (!base && !Actor::IsNavyTp(armyType)) base = last(IsAirfield);
  return base ? base : last(IsNavalBase);
}

int32_t GetSelectTroopMask(const Picks& piList) {
  int32_t mask = 0;
  for (const PickInfo& pick : piList) {
    if (Actor::IsArmyTp(pick._armyType)) mask |= ARMY_BIT;
    if (Actor::IsAirTp(pick._armyType)) mask |= AIR_BIT;
    if (Actor::IsNavyTp(pick._armyType)) mask |= NAVY_BIT;
  }
  return mask;
}

int32_t GetTroopBaseMask(const Actors& baseList) {
  int32_t mask = 0;
  for (const Ref<Actor>& base : baseList) {
    if (IsBarracks(base->ArmyType())) mask |= ARMY_BIT;
    // A carrier counts as a place for aircraft, while a transport ship sets no bit at all.
    if (IsAirfield(base->ArmyType()) || base->ArmyType() == eArmyType::AircraftCarrier) mask |= AIR_BIT;
    if (IsNavalBase(base->ArmyType())) mask |= NAVY_BIT;
  }
  return mask;
}

}  // namespace kx
