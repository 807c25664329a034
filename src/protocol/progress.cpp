/*
 * Turns an object's reported state into the title and times of a progress bar. ProgressOf picks
 * the activity to show and asks ProcessTitle for its text key. Neither keeps anything between
 * calls, and the titles are string literals, so the returned views stay valid.
 */
#include "protocol/progress.hpp"

namespace kx {

std::string_view ProcessTitle(int32_t process, bool isSubBuilding) {
  switch (process) {
    case MapObjState::Buiding:
      return "PROGRESS_TYPE_BUILDING";
    case MapObjState::BuildingArmy:
      return "PROGRESS_TYPE_BUILDINGARMY";
    case MapObjState::Loading:
      return "PROGRESS_TYPE_LOADING";
    case MapObjState::UnLoading:
      return "PROGRESS_TYPE_UNLOADING";
    case MapObjState::Garrisoning:
      return "PROGRESS_TYPE_GARRISONING";
    case MapObjState::Occupying:
      return "PROGRESS_TYPE_OCCUPYING";
    case MapObjState::Repairing:
      return "PROGRESS_TYPE_REPAIRING";
    case MapObjState::Supplying:
      return "PROGRESS_TYPE_SUPPLYING";
    case MapObjState::Transporting:
      return "PROGRESS_TYPE_TRANSPORTING";
    case MapObjState::Leveluping:
      return "PROGRESS_TYPE_LEVELUPING";
    case MapObjState::Destroying:
      return "PROGRESS_TYPE_DESTROYING";
    case MapObjState::RebuildingToCity:
      return "PROGRESS_TYPE_TOCITY";
    case MapObjState::RebuildingToDistrict:
      return "PROGRESS_TYPE_TOSPECIAL";
    // The one process whose title depends on isSubBuilding; for the others the flag has no effect.
    case MapObjState::Pacifying:
      return isSubBuilding ? "PROGRESS_TYPE_REBUILD" : "PROGRESS_TYPE_PACIFY";
    case MapObjState::STATE_SPLIT:
      return "PROGRESS_TYPE_SPLIT";
    case MapObjState::STATE_MERGE:
      return "PROGRESS_TYPE_MERGE";
    case MapObjState::STATE_DISSOLVE:
      return "PROGRESS_TYPE_DISSOLVE";
    default:
      return "--";
  }
}

std::optional<Progress> ProgressOf(const MapObjAttr& attr, double age, bool isSubBuilding) {
  // Checked first, so a deployment hides any running process. Dividing by 1000.0 keeps the
  // fractions of a second: age 2 with extStartTime 1500 gives a current of 3.5.
  if (attr.extState == 1)
    return Progress{"PROGRESS_TYPE_SPAWN", age + attr.extStartTime / 1000.0, attr.extTime / 1000.0};
  // Returns in its first pass, so the container's order decides which process is shown. Without
  // processes the body never runs and the result is empty.
  for (const auto& [process, state] : attr.curState.processes) {
    return Progress{ProcessTitle(process, isSubBuilding), age + state.curTime, static_cast<double>(state.totalTime)};
  }
  return {};
}

}  // namespace kx
