/*
 * Defines the component with an empty body that binds nothing.
 */
#include "city/PanelInternalAffarisBuild.hpp"

namespace kx {

COMPONENT(PanelInternalAffarisBuild) {}

}  // namespace kx
