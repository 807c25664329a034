#include "tech/research/PanelTechnology.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// The frame of a tree that was opened from the overview, which waits behind it and is closed with it.
class TechTreeWindow : public Component {
  COMPONENT_CLASS(TechTreeWindow);

  void OnCloseAll() {
    ClosePopup(this);
    PanelTechnology::Close();
  }
};

COMPONENT(TechTreeWindow) { Bind<&Self::OnCloseAll>(type); }

}  // namespace kx
