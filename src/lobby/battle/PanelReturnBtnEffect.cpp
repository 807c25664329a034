/*
 * Plays queued flights one at a time on a single reused widget. The front flight lends it its
 * picture, then it shrinks and moves to its cell; landing resets the widget, drops the flight and
 * starts the next. Waking must come first, as it stores the place where flights start.
 */
#include "lobby/battle/PanelReturnBtnEffect.hpp"

#include "engine/motion/motions.hpp"

namespace kx {

constexpr Vec3 WAITING_SCALE{1.5f, 1.5f, 1}, LANDED_SCALE{0.3f, 0.3f, 1};

COMPONENT(PanelReturnBtnEffect) { Bind<&Self::_duration, &Self::_grid>(type); }

void PanelReturnBtnEffect::Wake() {
  _myLoacalPos = GetObject().Position();
  GetObject().SetScale(WAITING_SCALE);
  GetObject().Get<TextureWidget>()->SetEnabled(false);
}

void PanelReturnBtnEffect::PlayAnimationAll() {
  if (isMoving || _flights.empty()) return;
  isMoving = true;
  const Ref<Object> self = &GetObject();
  const auto& [picture, type] = _flights.front();
  const Object& grid = _grid->GetObject();
  // With a cellWidth of 100, type 2 lies 200 to the right of the grid's own position.
  const Vec3 cell =
      grid.Parent()->Position() + grid.Position() + Vec3{static_cast<float>(type) * _grid->cellWidth, 0, 0};
  self->SetPosition(_myLoacalPos);
  self->Get<TextureWidget>()->SetTexture(picture);
  self->Get<TextureWidget>()->SetEnabled(true);
  constexpr float DELAY = 0.2f;
  ScaleTo(self, LANDED_SCALE, {.seconds = _duration, .curve = Curve::BackOut, .delay = DELAY});
  MoveTo(self, cell,
         {.seconds = _duration, .curve = Curve::QuadIn, .delay = DELAY, .done = [this] { OnMoveComplete(); }});
}

void PanelReturnBtnEffect::OnMoveComplete() {
  StopMotions(&GetObject());
  GetObject().Get<TextureWidget>()->SetEnabled(false);
  GetObject().SetScale(WAITING_SCALE);
  GetObject().SetPosition(_myLoacalPos);
  // The flight leaves the queue only now, and isMoving must be cleared before PlayAnimationAll,
  // which would otherwise return at once.
  _flights.pop_front();
  isMoving = false;
  PlayAnimationAll();
}

}  // namespace kx
