#pragma once

#include "app/kx.hpp"

namespace kx {

/// Shows the player step by step how something is done on the battlefield. So far nothing opens it.
class PanelGuide : public SceneSingleton<PanelGuide> {
  COMPONENT_CLASS(PanelGuide);
};

}  // namespace kx
