#pragma once

namespace server {

/// Of the world. Without guidance the lobby hands out no main missions and battles no goals, whose trips and windows
/// come up by themselves. Daily and minor missions are there all the same.
struct Guidance {
  bool isGiven = true;
};

}  // namespace server
