/*
 * Reads two typed coordinates, hands them to the stored callback and closes the popup; if a field
 * doesn't parse or no callback is set, the popup stays open.
 */
#include "battlefield/hud/position/PanelPositionInput.hpp"

#include "base/numbers.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelPositionInput) { Bind<&Self::_lbX, &Self::_lbY, &Self::OnGotoClick, &Self::OnClose>(type); }

void PanelPositionInput::OnGotoClick() {
  const auto x = TryParse<int32_t>(_lbX->Text()), y = TryParse<int32_t>(_lbY->Text());
  if (!_gotoAction || !x || !y) return;
  _gotoAction(*x, *y);
  OnClose();
}

void PanelPositionInput::OnClose() { ClosePopup(this); }

}  // namespace kx
