#pragma once

#include <deque>

#include "app/kx.hpp"
#include "protocol/ls/bubble.hpp"

namespace kx {

/// What the battle's server has told of each gift pack: whether it is bought, and which levels are collected. Its
/// replies name no pack, so all questions go through here, where they are matched by their order.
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
  void Wake() override;
  void OnGiftPackageRecieveListRep(const State& state);

  Map<int32_t, State> _states;
  std::deque<int32_t> _asked;
  int32_t _lastAnswered = 0;  ///< a reply that nobody has asked for is about this one
};

}  // namespace kx
