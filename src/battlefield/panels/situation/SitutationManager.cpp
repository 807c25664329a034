/*
 * Opens the situation panel as a popup, without needing an instance.
 */
#include "battlefield/panels/situation/SitutationManager.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(SitutationManager) {}

void SitutationManager::ShowPanel() { OpenPopup("panelSituation"); }

}  // namespace kx
