/*
 * Keeps a typed count between two bounds and gives it to the owner's actions. Typing and the step
 * buttons both change the text of the field, and that change leads to OnChange_Input, which
 * corrects the count or reports it.
 */
#include "store/boxes/PanelCountInputBox.hpp"

#include "resources/Localization.hpp"
#include "store/boxes/count_input.hpp"

namespace kx {

COMPONENT(PanelCountInputBox) {
  Bind<&Self::_input_number, &Self::_btn1, &Self::_btn2, &Self::OnBtn1, &Self::OnBtn2, &Self::OnLess, &Self::OnAdd,
       &Self::OnMax>(type);
}

void PanelCountInputBox::Init(Action Action1, std::string_view btn1Name, int32_t maxNumber) {
  // Without a second action the other Init hides the second button and doesn't look up its empty
  // name.
  Init(std::move(Action1), btn1Name, {}, {}, maxNumber, 0, {});
}

void PanelCountInputBox::Init(Action Action1, std::string_view btn1Name, Action Action2, std::string_view btn2Name,
                              int32_t maxNumber, int32_t minNumber, Action OnChange) {
  _btn1->Find("Label")->Get<Label>()->SetText(Localization::Get(btn1Name));
  _btn2->SetActive(static_cast<bool>(Action2));
  if (Action2) _btn2->Find("Label")->Get<Label>()->SetText(Localization::Get(btn2Name));
  _Action1 = std::move(Action1);
  _Action2 = std::move(Action2);
  _OnChange = std::move(OnChange);
  // The bounds must stand before Write below, whose change is checked against them.
  MaxNumber = maxNumber;
  MinNumber = minNumber;

  _input_number->onChange.Set(this, &Self::OnChange_Input);
  _input_number->ClearValidators();
  _input_number->AddValidator(ValidateCount);
  _input_number->SetText("");  // so that the owner is told also when the count stays the same
  Write(MinNumber);
}

void PanelCountInputBox::OnChange_Input() {
  const auto typed = CountIn(*_input_number);
  // An empty field is left alone, so that the player can delete all digits and type new ones.
  if (!typed) return;
  // The bounds are applied in 64 bits, before the count is narrowed: with a maximum of 20, a typed
  // 5000000000 becomes 20.
  const int64_t count = std::max<int64_t>(std::min<int64_t>(*typed, MaxNumber), MinNumber);
  if (count != *typed) return Write(count);  // which comes back here
  _OnChange(static_cast<int32_t>(count));
}

void PanelCountInputBox::Act(Action action) {
  // The action is a copy, so it survives even if it calls Init and replaces the members. An empty
  // field does nothing.
  if (const auto count = CountIn(*_input_number)) action(static_cast<int32_t>(*count));
}

void PanelCountInputBox::OnLess() {
  if (const auto count = CountIn(*_input_number); count && *count > MinNumber) Write(*count - 1);
}

void PanelCountInputBox::OnAdd() {
  if (const auto count = CountIn(*_input_number); count && *count < MaxNumber) Write(*count + 1);
}

}  // namespace kx
