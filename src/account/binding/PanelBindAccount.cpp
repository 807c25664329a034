/*
 * Shows another account's role on a card and passes the player's choice to the callback given to
 * Init, after asking for the window to close.
 */
#include "account/binding/PanelBindAccount.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelBindAccount) {
  Bind<&Self::_card, &Self::_bt1, &Self::_bt2, &Self::_bt3, &Self::OnSwitch, &Self::OnStay>(type);
}

void PanelBindAccount::Init(bool isCover, const lobby::protocol::accountBind::BindAccount& account,
                            Callback<bool> callback) {
  _callback = std::move(callback);
  _bt1->SetActive(isCover);
  _bt2->SetActive(isCover);
  _bt3->SetActive(!isCover);
  // The card takes the experience that is still missing, not the maximum: 300 of 1000 gives a
  // needExp of 700.
  _card->Show({.roleName = account.accountName,
               .headId = account.accountCoin,
               .level = account.accountTitle,
               .curExp = account.accountExp,
               .needExp = account.accountMaxExp - account.accountExp});
}

void PanelBindAccount::Answer(bool switches) {
  ClosePopup(this);
  _callback(switches);
}

}  // namespace kx
