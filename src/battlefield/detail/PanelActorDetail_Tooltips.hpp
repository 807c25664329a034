#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A framed text beside something that is pressed: on its right, or on its left where the screen ends. The template is
/// the piece `Tooltip`.
class PanelActorDetail_Tooltips : public Component {
  COMPONENT_CLASS(PanelActorDetail_Tooltips);

 public:
  void Show(const Ref<Object>& triggerObj, const std::string& text);
  void Hide() { _background->GetObject().SetActive(false); }

  Vec3 offset;

 private:
  Ref<Widget> _background;
  Ref<Label> _text;
};

}  // namespace kx
