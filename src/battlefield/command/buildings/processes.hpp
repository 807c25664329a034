#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/common.hpp"

/// Finishing and cancelling what a building is at, for commands and for the rows of build queues. Boxes and replies
/// that come after `owner` has gone do nothing.
namespace kx {

struct WorkingObject {
  MapObjId id;
  std::string name;  ///< ready for a label
  int32_t armyType = 0;
  int32_t state = 0;
};

/// Asks the server for the price, and the player whether he pays it. `onSent` is called when he has agreed.
void AskToFinish(Component* owner, const WorkingObject& building, Callback<> onSent = {});
/// The same without asking the player.
void FinishUnasked(Component* owner, const WorkingObject& building);

/// The same for a cancellation.
void AskToCancel(Component* owner, const WorkingObject& object, Callback<> onSent = {});

}  // namespace kx
