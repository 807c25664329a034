#pragma once

#include "engine/ui.hpp"
#include "events/PanelEvents.hpp"

namespace kx {

/// A line in a column of tabs, with a badge and a red point. The piece `EventTab` has all of it.
class EventTab : public Component {
  COMPONENT_CLASS(EventTab);

 public:
  void Show(const std::string& caption, PanelEvents::TabSuperscript superscript = PanelEvents::TabSuperscript::None);
  void SetRed(bool isRed) { _red->SetActive(isRed); }
  void SetChosen(bool isChosen);

 private:
  Ref<Label> _label, _labelTitle;
  Ref<SpriteWidget> _spriteTitle;  ///< the badge
  Ref<Object> _red;
};

}  // namespace kx
