#include "ui/OpenPopup.hpp"

namespace kx {

/// The window around the bag, where that is no page of the store.
class PanelBaggageWindow : public Component {
  COMPONENT_CLASS(PanelBaggageWindow);

 public:
  void OnCancel() { ClosePopup(this); }
};

COMPONENT(PanelBaggageWindow) { Bind<&Self::OnCancel>(type); }

}  // namespace kx
