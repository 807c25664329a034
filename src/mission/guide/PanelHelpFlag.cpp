#include "analytics/HelpManager.hpp"
#include "app/kx.hpp"

namespace kx {

/// For a button that opens the questions and answers of the support.
class PanelHelpFlag : public Component {
  COMPONENT_CLASS(PanelHelpFlag);

  void OnClick() { HelpManager::ShowFAQs(); }
};

COMPONENT(PanelHelpFlag) { Bind<&Self::OnClick>(type); }

}  // namespace kx
