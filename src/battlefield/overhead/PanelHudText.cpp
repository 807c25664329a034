#include "battlefield/overhead/PanelHudText.hpp"

namespace kx {

COMPONENT(PanelHudText) {}

void PanelHudText::Add(const std::string&, const Ref<Object>&, const std::string&, float) { GetObject().Destroy(); }

}  // namespace kx
