/*
 * Turns a bubble event into a floating widget over its spot on the map. Show picks the picture,
 * keeps the action for the tap and sets the place, while Animate only moves the lift above it.
 */
#include "city/bubbles/PanelBubble.hpp"

#include "battlefield/camera/TerrainCamera.hpp"

namespace kx {

COMPONENT(PanelBubble) { Bind<&Self::_ring, &Self::_frame, &Self::_head, &Self::OnBubbleClick>(type); }

void PanelBubble::Show(const ls::protocol::bubble::BubbleEvent& event, Callback<> onClick) {
  using ls::protocol::bubble::BubbleEvent;
  if (event.type == BubbleEvent::Type_Tax) {
    _ring->SetActive(false);
    _frame->SetSkin({});
    _frame->GetObject().Get<SpriteWidget>()->SetSkin({});
  }
  _head->SetSprite(event.type == BubbleEvent::Type_Tax    ? "icon_tax"
                   : event.type == BubbleEvent::Type_Gold ? "gGold_s"
                                                          : "question_mark");
  _onClick = std::move(onClick);
  StandAt(PlaceOf(event));
}

Vec3 PanelBubble::PlaceOf(const ls::protocol::bubble::BubbleEvent& event) {
  return TerrainCamera::LogicPosToWorldPos({event.pos.x, 0, event.pos.y});
}

void PanelBubble::Animate(float age) {
  constexpr float BOBBING = 3, SPEED = 3;
  // The sine stays within -1 and 1, so the lift swings between 41 and 47 around a HEIGHT of 44.
  _lift = HEIGHT + BOBBING * std::sin(age * SPEED);
}

}  // namespace kx
