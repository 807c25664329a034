/*
 * Keeps the point where the drag began, stretches a box between it and the point given last, and
 * at the end turns the box back into pixels for the `Selector` to pick by.
 */
#include "battlefield/command/bar/PanelPickBox.hpp"

#include "battlefield/command/Selector.hpp"
#include "battlefield/map/Common.hpp"
#include "engine/input/input.hpp"
#include "engine/motion/tween.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelPickBox) { Bind<&Self::_blink, &Self::_box, &Self::OnBlinkEnd>(type); }

void PanelPickBox::Wake() { GetObject().GetOrAdd<Panel>()->depth = Common::DP_PICKBOX; }

void PanelPickBox::Show(Vec2 screenPos) {
  _p1 = screenPos * UIManager::VexoScale();
  GetObject().SetActive(true);
  _blink->SetActive(true);
  _blink->SetPosition({_p1.x, _p1.y, 0});
  for (const auto& tween : _blink->GetAll<Tween>()) tween->Restart();
  SetBox(screenPos);
}

void PanelPickBox::SetBox(Vec2 screenP2) {
  const Vec2 p2 = screenP2 * UIManager::VexoScale();
  // Either point may lead: from x = 100 to x = 40 the width is 60, and the box sits at 40.
  _box->SetSize({std::trunc(std::abs(p2.x - _p1.x)), std::trunc(std::abs(p2.y - _p1.y))});
  World::Current().Service<Screen>().Settle();  // or the new size would put it back to where the template has it
  _box->GetObject().SetPosition({std::min(_p1.x, p2.x), std::min(_p1.y, p2.y), 0});
}

void PanelPickBox::Hide(bool select) {
  GetObject().SetActive(false);
  if (!select) return;
  const Vec3& corner = _box->GetObject().Position();
  const Vec2 bl = Vec2{corner.x, corner.y} / UIManager::VexoScale();
  Selector::Instance()->BoxPickTroops(bl, bl + _box->Size() / UIManager::VexoScale(), false, false);
}

// Once no finger is down the box goes without picking, so a pick needs a call of `Hide(true)`
// before that.
void PanelPickBox::Frame() {
  if (World::Current().Service<Input>().TouchCount() == 0) Hide(false);
}

}  // namespace kx
