#pragma once

#include "battlefield/overhead/FloatingWidget.hpp"

namespace kx {

/// A text and a number that pop up over an object or a place. The number may be empty.
///
///     UIManager::AddSceneUI("Panels", "panelHUDText")->Get<PanelHudText>()->Add("+20", unit, "", 0);
class PanelHudText : public PoppingWidget {
  COMPONENT_CLASS(PanelHudText);

 public:
  void Add(const std::string& text, const Ref<Object>& target, const std::string& number, float delay);
  void Add(const std::string& text, const Vec3& position, const std::string& number, float delay);

 private:
  void Write(const std::string& text, const std::string& number, float delay);
  void Animate(float age) override;

  Ref<Object> _line;
  Ref<Label> _label, _lbl_num;
  float _delay = 0;
};

}  // namespace kx
