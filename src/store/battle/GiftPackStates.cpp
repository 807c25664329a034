#include "store/battle/GiftPackStates.hpp"

#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

using namespace ls::protocol::bubble;

COMPONENT(GiftPackStates) {}

GiftPackStates& GiftPackStates::OfScene() { return *UIManager::Instance()->GetObject().GetOrAdd<GiftPackStates>(); }

void GiftPackStates::Wake() {
  SocketWorker::AddProtListener<GiftPackageRecieveListRep>(this, &Self::OnGiftPackageRecieveListRep);
}

void GiftPackStates::RequestGiftPackageRecieveList(int32_t giftId) {
  _asked.push_back(giftId);
  Request<GiftPackageRecieveListReq, GiftPackageRecieveListRep>(this, {giftId}).Else([this](int32_t) {
    if (!_asked.empty()) _asked.pop_front();
  });
}

void GiftPackStates::OnGiftPackageRecieveListRep(const State& state) {
  if (!_asked.empty()) {
    _lastAnswered = _asked.front();
    _asked.pop_front();
  }
  _states.Set(_lastAnswered, state);
  OnChange(_lastAnswered);
}

}  // namespace kx
