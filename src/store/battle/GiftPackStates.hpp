#pragma once

#include "app/kx.hpp"
#include "protocol/ls/bubble.hpp"

namespace kx {

/// What the battle's server has told of each gift pack: whether it is bought, and which levels are collected. Its
/// replies name no pack, so all questions go through here.
class GiftPackStates : public Component {
  COMPONENT_CLASS(GiftPackStates);

 public:
  using State = ls::protocol::bubble::GiftPackageRecieveListRep::Data;

  static GiftPackStates& OfScene();

  void RequestGiftPackageRecieveList(int32_t giftId);
  /// Null until the server has told it.
  const State* Find(int32_t giftId) const { return _states.Find(giftId); }

  Event<int32_t> OnChange;  ///< brings the pack

 private:
  Map<int32_t, State> _states;
};

}  // namespace kx
