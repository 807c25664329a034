/*
 * Turns the state bits of a map object into the one process that a cancel or a crystal payment
 * applies to. Both functions return on the first match, so the order of their tests is the
 * priority when several bits are set.
 */
#include "protocol/ls/processes.hpp"

#include "protocol/common.hpp"

namespace kx::ls::protocol {

using State = MapObjState;
using quick::QuickFunction;

// The two look at the same bits, but not in the same order.

int32_t ProcessToCancel(int32_t state) {
  // With both Pacifying and Buiding set, this picks Pacifying, while ProcessToFinish picks Build.
  for (const int32_t process :
       {State::Occupying, State::Executing2, State::Executing, State::Pacifying, State::RebuildingToDistrict,
        State::RebuildingToCity, State::Destroying, State::Leveluping, State::Buiding}) {
    if (State::Has(state, process)) return process;
  }
  return 0;
}

// Occupying, Executing and Executing2 are not tested, so an object with only those can be
// cancelled but yields type 0 here.
QuickFunction ProcessToFinish(int32_t state) {
  if (State::Has(state, State::Buiding)) return {QuickFunction::Build};
  if (State::Has(state, State::Leveluping)) return {QuickFunction::BuildUpLevel};
  // Both rebuildings give type 8; the result no longer tells which one runs.
  if (State::Has(state, State::RebuildingToCity)) return {QuickFunction::Rebuild};
  if (State::Has(state, State::RebuildingToDistrict)) return {QuickFunction::Rebuild};
  if (State::Has(state, State::Pacifying)) return {QuickFunction::Pacify};
  if (State::Has(state, State::Destroying)) return {QuickFunction::Destroy};
  return {};
}

}  // namespace kx::ls::protocol
