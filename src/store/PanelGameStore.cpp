#include "store/PanelGameStore.hpp"

namespace kx {

COMPONENT(PanelGameStore) {}

}  // namespace kx
