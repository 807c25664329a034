/*
 * Turns building and army states into readable names, and registers the messages for map marks,
 * city, building and army lists and national affairs. Both Name methods fall back to the decimal
 * number for a state they don't know, so an unexpected value still gives text.
 */
#include "protocol/ls/globallist.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::globallist {

std::string BuildState::Name() const {
  // The table is indexed by the distance from Normal, so it must keep the order of the states
  // without gaps; with 17 names, Fighting has to be Normal + 16.
  static constexpr const char* names[] = {
      "Normal",    "Building",   "Destroying",     "LevelUping",   "Pacifying",    "Abandon",
      "Returning", "Rebuilging", "RebuildMiracle", "Produceing",   "Transporting", "Formationing",
      "Supplying", "Augmenting", "Repairing",      "WasDestroyed", "Fighting",
  };
  // The range is tested before the index is used: Normal + 2 gives Destroying, while a value below
  // Normal or above Fighting gives its digits.
  return state >= Normal && state <= Fighting ? names[state - Normal] : std::to_string(state);
}

std::string ArmyState::Name() const {
  // Cases are matched by constant, so the army states need not be contiguous, unlike those of
  // BuildState.
  switch (state) {
    case Supplying:
      return "Supplying";
    case Augmenting:
      return "Augmenting";
    case Loading:
      return "Loading";
    case Move:
      return "Move";
    case Waiting:
      return "Waiting";
    case Fighting:
      return "Fighting";
    default:
      return std::to_string(state);
  }
}

// BuildState and ArmyState get no row of their own here.
void Register(ProtocolRows& rows) {
  rows.Add<PointMarkReq>();
  rows.Add<PointMarkRes>();
  rows.Add<PointMarkReviseReq>();
  rows.Add<PointMarkReviseRes>();
  rows.Add<PointMarkDeleteReq>();
  rows.Add<PointMarkDeleteRes>();
  rows.Add<PointMarkAddReq>();
  rows.Add<PointMarkAddRes>();
  rows.Add<CityListAreaReq>();
  rows.Add<CityListAreaRes>();
  rows.Add<CityListAnnexeReq>();
  rows.Add<CityListAnnexeRes>();
  rows.Add<ArmyListGroupListReq>();
  rows.Add<ArmyListGroupListRes>();
  rows.Add<ArmyListGroupArmyListReq>();
  rows.Add<ArmyListGroupArmyListRes>();
  rows.Add<ArmyListArmyToGroupReq>();
  rows.Add<ArmyListArmyToGroupRes>();
  rows.Add<BuildCityListReq>();
  rows.Add<BuildCityListRep>();
  rows.Add<BuildListInfoReq>();
  rows.Add<BuildListInfoRes>();
  rows.Add<NationalInfoReq>();
  rows.Add<NationalInfoRes>();
  rows.Add<BuildDelQueueReq>();
  rows.Add<BuildDelQueueRep>();
  rows.Add<CityAndResReq>();
  rows.Add<CityAndResRep>();
  rows.Add<InternalAffairsRequestRes>();
  rows.Add<InternalAffairsRedRes>();
  rows.Add<CityAndResCheckReq>();
  rows.Add<CityAndResCheckRep>();
  rows.Add<BuildingRenamedReq>();
  rows.Add<BuySuccessRes>();
}

}  // namespace kx::ls::protocol::globallist
