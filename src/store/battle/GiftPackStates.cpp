/*
 * Asks for the state of a pack, keeps it by the pack's id and tells the listeners.
 */
#include "store/battle/GiftPackStates.hpp"

#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

using namespace ls::protocol::bubble;

COMPONENT(GiftPackStates) {}

GiftPackStates& GiftPackStates::OfScene() { return *UIManager::Instance()->GetObject().GetOrAdd<GiftPackStates>(); }

void GiftPackStates::RequestGiftPackageRecieveList(int32_t giftId) {
  Request<GiftPackageRecieveListReq, GiftPackageRecieveListRep>(this, {giftId}, {.isRepeated = true})
      .Then([this, giftId](const State& state) {
        // Stored before the event, because listeners read the state back through Find.
        _states.Set(giftId, state);
        OnChange(giftId);
      });
}

}  // namespace kx
