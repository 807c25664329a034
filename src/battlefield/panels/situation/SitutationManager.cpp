#include "battlefield/panels/situation/SitutationManager.hpp"

namespace kx {

COMPONENT(SitutationManager) {}

}  // namespace kx
