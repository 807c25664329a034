/*
 * Closes the popup; its rows are filled by InitData in the header.
 */
#include "city/construction/PanelTranfterCity.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelTranfterCity) { Bind<&Self::_costItem, &Self::OnClose>(type); }

void PanelTranfterCity::OnClose() { ClosePopup(this); }

}  // namespace kx
