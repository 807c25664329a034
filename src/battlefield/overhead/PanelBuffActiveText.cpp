/*
 * Writes a text into a label that follows its target, and animates that label with twice its font
 * size as a measure.
 */
#include "battlefield/overhead/PanelBuffActiveText.hpp"

namespace kx {

COMPONENT(PanelBuffActiveText) { Bind<&Self::_label>(type); }

void PanelBuffActiveText::Add(const std::string& text, const Ref<Object>& target) {
  constexpr float HEADUP = 30;
  _lift = HEADUP;
  _label->SetText(text);
  Follow(target);
}

void PanelBuffActiveText::Animate(float age) { Pop(_label->GetObject(), age, 1, 1.5f, 2 * _label->FontSize()); }

}  // namespace kx
