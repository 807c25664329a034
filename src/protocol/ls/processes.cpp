#include "protocol/ls/processes.hpp"

#include "protocol/common.hpp"

namespace kx::ls::protocol {

namespace {

using State = MapObjState;
using quick::QuickFunction;

bool Has(int32_t state, int32_t number) { return static_cast<uint32_t>(state) >> number & 1; }

}  // namespace

// The two look at the same bits, but not in the same order.

int32_t ProcessToCancel(int32_t state) {
  for (const int32_t process : {State::Occupying, State::Executing2, State::Executing, State::Pacifying,
                                State::RebuildingToDistrict, State::RebuildingToCity, State::Destroying,
                                State::Leveluping, State::Buiding}) {
    if (Has(state, process)) return process;
  }
  return 0;
}

QuickFunction ProcessToFinish(int32_t state) {
  if (Has(state, State::Buiding)) return {QuickFunction::Build};
  if (Has(state, State::Leveluping)) return {QuickFunction::BuildUpLevel};
  if (Has(state, State::RebuildingToCity) || Has(state, State::RebuildingToDistrict)) return {QuickFunction::Rebuild};
  if (Has(state, State::Pacifying)) return {QuickFunction::Pacify};
  if (Has(state, State::Destroying)) return {QuickFunction::Destroy};
  return {};
}

}  // namespace kx::ls::protocol
