/*
 * Registers a scroll list whose rows are filled through an event.
 */
#include "ui/lists/KXScrollView.hpp"

namespace kx {

COMPONENT(KXScrollView) { type.Extends<PanelScrollView>(); }

}  // namespace kx
