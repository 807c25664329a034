#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/ls/bubble.hpp"

namespace kx {

using ls::protocol::bubble::BubbleEvent;

class PanelBubble;

/// The player's timed events in a battle: the tax, affairs of his cities, gold, and the right to move his capital.
/// Those that are ready hover over the map; the others count down.
class BubbleEventManager : public SceneSingleton<BubbleEventManager> {
  COMPONENT_CLASS(BubbleEventManager);

 public:
  struct BubbleEventTimer {
    BubbleEvent bubble;  ///< as the server told it, but for `cd`, which counts down
    int64_t maxCD = 0;
    Task countdown;
    Ref<PanelBubble> goBubble;
  };

  /// Asks for all events.
  void Init();
  /// Null for none. The right to move the capital is a single event, found under any id. The pointer is good until the
  /// server's next message.
  const BubbleEventTimer* GetBubbleEventTimer(int32_t type, const MapObjId& id) const;
  /// The places of the world over which a bubble hovers now.
  std::vector<Vec3> BubblePlaces() const;

  static void RequestBubbleEvent(int32_t type);
  static void RequestBubbleEventOprate(const BubbleEvent& be);
  /// Names the price, and makes this city the capital when the player agrees. Nothing happens while that cools down.
  void AskToMoveCapital(const MapObjId& city, const std::string& name, Callback<> onSent = {});

 private:
  using BubbleEventRes = ls::protocol::bubble::BubbleEventRes;
  using BubbleEventOprateRes = ls::protocol::bubble::BubbleEventOprateRes;

  void Start() override;
  void OnBubbleEventRes(const BubbleEventRes::Data& events);
  void OnBubbleEventOprateRes(const BubbleEventOprateRes::Data& reply);
  void OnLayerChange(int32_t, int32_t);

  BubbleEventTimer* FindTimer(const BubbleEvent& event) const;
  void UpdatePerBubble(BubbleEventTimer& bet);
  void CreateOrUpdateBubble(BubbleEventTimer& bet);
  static void SendOprate(const BubbleEvent& be, bool isMasked);
  static Task CountDownBubbleEventTimer(BubbleEventTimer& bet);
  void ShowDialogue(const BubbleEventOprateRes::Data& reply);
  static void ShowHUDText(const BubbleEventOprateRes::Data& reply);

  std::vector<std::unique_ptr<BubbleEventTimer>> _bubbleList;
};

}  // namespace kx
