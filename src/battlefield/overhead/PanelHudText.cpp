/*
 * Pops up a text with an optional number, over an object that it follows or at a fixed place. Both
 * forms of `Add` go through `Write` first, so that lift and delay are set before the widget is
 * placed.
 */
#include "battlefield/overhead/PanelHudText.hpp"

namespace kx {

COMPONENT(PanelHudText) { Bind<&Self::_line, &Self::_label, &Self::_lbl_num>(type); }

void PanelHudText::Add(const std::string& text, const Ref<Object>& target, const std::string& number, float delay) {
  Write(text, number, delay);
  Follow(target);
}

void PanelHudText::Add(const std::string& text, const Vec3& position, const std::string& number, float delay) {
  Write(text, number, delay);
  StandAt(position);
}

void PanelHudText::Write(const std::string& text, const std::string& number, float delay) {
  constexpr float HEADUP = 50;
  _lift = HEADUP;
  _isHiddenFromAfar = true;
  _delay = delay;
  _label->SetText(text);
  _label->GetObject().SetActive(!text.empty());
  _lbl_num->SetText(number);
  _lbl_num->GetObject().SetActive(!number.empty());
}

// The age stays negative until the delay is over: at age 0.2 with a delay of 0.5 it is -0.3.
void PanelHudText::Animate(float age) { Pop(*_line, age - _delay, 0.7f, 1, 2 * _label->FontSize()); }

}  // namespace kx
