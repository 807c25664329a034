/*
 * Lets the player type two coordinates with on-screen keys, where the toggles choose which one is
 * being typed, and hands the place to the callback given by SetAction.
 */
#include "battlefield/hud/position/PanelPointInput.hpp"

#include "analytics/Monitor.hpp"
#include "base/numbers.hpp"
#include "base/text.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelPointInput) {
  Bind<&Self::_xLabel, &Self::_yLabel, &Self::_xToggle, &Self::_yToggle, &Self::OnGoBtnClick, &Self::OnClose>(type);
}
COMPONENT(PanelPointInput_Key) { Bind<&Self::_key, &Self::OnClick>(type); }

void PanelPointInput::OnKeyboardClick(InputKeyboardKey key) {
  constexpr size_t MAX_LENGTH = 3;
  constexpr std::string_view DIGITS = "1234567890";  // in the order of the keys
  if (key == InputKeyboardKey::Switch) return SwitchInputTarget();
  const auto input = CurInput();
  if (!input) return;
  std::string text(Trim(input->Text()));
  if (key == InputKeyboardKey::Delete) {
    if (!text.empty()) text.pop_back();
  } else if (text.size() < MAX_LENGTH) {
    // Delete and Switch have been dealt with above, so a digit key is left: Key1 is 0 and picks
    // '1', Key0 is 9 and picks '0'.
    text += DIGITS.at(static_cast<size_t>(key));
  }
  input->SetText(text);
}

void PanelPointInput::OnGoBtnClick() {
  const int32_t x = ParseOr(_xLabel->Text(), -1), y = ParseOr(_yLabel->Text(), -1);
  // A field without a number has become -1 and ends here, with the window still open.
  if (x < 0 || y < 0) return UIManager::ShowErrorMessage(Localization::Get("POSITION_INPUT_ERR_EMPTY"));
  OnClose();
  _gotoAction(UIManager::UIPosToLogicPos(x), UIManager::UIPosToLogicPos(y));
  Monitor::DirectToCoords();
}

void PanelPointInput::OnClose() { ClosePopup(this); }

}  // namespace kx
