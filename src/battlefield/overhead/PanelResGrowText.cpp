/*
 * Shows a sprite that follows its target, and animates the line around it with twice the sprite's
 * height as a measure.
 */
#include "battlefield/overhead/PanelResGrowText.hpp"

namespace kx {

COMPONENT(PanelResGrowText) { Bind<&Self::_line, &Self::_spOfficer>(type); }

void PanelResGrowText::Add(const std::string& spriteName, const Ref<Object>& target) {
  constexpr float HEADUP = 30;
  _lift = HEADUP;
  _spOfficer->SetSprite(spriteName);
  Follow(target);
}

void PanelResGrowText::Animate(float age) { Pop(*_line, age, 1, 1.5f, 2 * _spOfficer->Height()); }

}  // namespace kx
