#pragma once

#include "protocol/common.hpp"

namespace kx {

/// Builds in the tutorial's battle, in place of a server. So far nothing can be begun there, and so nothing finished.
struct CreateCommonBuildingReqHandle {
  static void FinishBuild(const MapObjId&) {}
};

}  // namespace kx
