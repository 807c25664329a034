/*
 * Runs one dialog with two faces, a text field for a notice and a number field for an amount. The
 * AskFor methods open it, and ShowMessageBox stores the callback, writes the texts and shows the
 * half that is needed. Frame keeps the letter count current, and OnConfirm calls back once the
 * notice field passes its checks. Confirming does not close the box, so the opener has to call
 * OnClose.
 */
#include "alliance/widgets/PanelGangMessageBox.hpp"

#include "alliance/membership.hpp"
#include "base/format.hpp"
#include "base/numbers.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelGangMessageBox) {
  Bind<&Self::_title, &Self::_msg1, &Self::_msg2, &Self::_numText, &Self::_view, &Self::_affiche, &Self::_inputMoney,
       &Self::_inputAffiche, &Self::OnConfirm, &Self::OnClose>(type);
}

Ref<PanelGangMessageBox> PanelGangMessageBox::AskForNotice(const std::string& notice, Callback<> callback) {
  const auto box = OpenPopup<PanelGangMessageBox>({.isDimming = false});
  box->ShowMessageBox(Localization::Get("GANG_AFFICHE"), Localization::Get("GANG_AFFICHE_MESSAGE"), {}, true,
                      std::move(callback));
  box->_inputAffiche->SetText(notice);
  return box;
}

Ref<PanelGangMessageBox> PanelGangMessageBox::AskForMaterials(int32_t held, Callback<int32_t> give) {
  const auto box = OpenPopup<PanelGangMessageBox>({.isDimming = false});
  box->GetObject().Add<MembersOnly>();
  // The amount is read at the moment of confirming, not when the box opens. Text that is no number
  // counts as 0. No upper limit is applied here, so give may get more than held.
  const auto confirm = [box, give] { give(ParseOr<int32_t>(box->InputMoney()->Text(), 0)); };
  box->ShowMessageBox(Localization::Get("GANG_GIVE"), Localization::Get("GANG_GIVE_HOW_MANY"),
                      Format(Localization::Get("GANG_GIVE_YOU_HAVE"), held), false, {box.Get(), confirm});
  box->InputMoney()->SetText(std::to_string(held));
  return box;
}

void PanelGangMessageBox::Wake() {
  _inputMoney->AddValidator([](const std::string&, int position, char32_t letter) -> char32_t {
    // The first place takes 1 to 9 and later ones 0 to 9, so 105 can be typed but 05 cannot.
    // Returning 0 turns the letter down.
    return letter >= (position == 0 ? U'1' : U'0') && letter <= U'9' ? letter : 0;
  });
}

void PanelGangMessageBox::ShowMessageBox(const std::string& title, const std::string& msg1, const std::string& msg2,
                                         bool isAffiche, Callback<> callback) {
  // One callback is kept, so a second call replaces the first one's.
  _callback = std::move(callback);
  _title->SetText(title);
  _msg1->SetText(msg1);
  _msg2->SetText(msg2);
  _view->SetActive(!isAffiche);
  _affiche->SetActive(isAffiche);
  (isAffiche ? _inputAffiche : _inputMoney)->SetFocus(true);
}

void PanelGangMessageBox::Frame() {
  const int length = ForbidenPhaseManager::LenStr(_inputAffiche->Text());
  // The label is rewritten just when the length has changed. _charNum starts at -1, which no
  // length equals, so an empty notice gets its 0/150 as well.
  if (std::exchange(_charNum, length) == length) return;
  // The limit itself is still fine: 150 shows plainly, and from 151 on the number is coloured.
  _numText->SetText(Format(length > LONGEST_NOTICE ? "[c92121]{0}[-]/{1}" : "{0}/{1}", length, LONGEST_NOTICE));
}

void PanelGangMessageBox::OnConfirm() {
  const std::string notice = _inputAffiche->Text();
  // Both failures put a changed text into the field and skip the callback, so the player sees what
  // became of the notice and must confirm again. The forbidden phrases come first; the length is
  // judged on a later attempt, after they are gone.
  if (ForbidenPhaseManager::CheckHasForbidenPhase(notice, false)) {
    _inputAffiche->SetText(ForbidenPhaseManager::RemoveForbidenPhase(notice));
  } else if (ForbidenPhaseManager::LenStr(notice) > LONGEST_NOTICE) {
    UIManager::ShowErrorMessage(Format(Localization::Get("INPUT_ERROR"), LONGEST_NOTICE / 2, LONGEST_NOTICE));
    _inputAffiche->SetText(ForbidenPhaseManager::GetRightString(notice, LONGEST_NOTICE));
  } else {
    _callback();
  }
}

void PanelGangMessageBox::OnClose() { ClosePopup(this); }

}  // namespace kx
