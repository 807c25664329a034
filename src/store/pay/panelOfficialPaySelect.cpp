/*
 * Offers two ways of paying, then a detail page on which the player confirms. Open creates the
 * popup and fills it through Init. A click on a method goes through ShowDetail, which puts the
 * detail page in place of the root, and OnDetailSureClicked hands the chosen method to the
 * callback and closes the popup.
 */
#include "store/pay/panelOfficialPaySelect.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(panelOfficialPaySelect) {
  Bind<&Self::_rootObj, &Self::_detailObj, &Self::_detailWechatObj, &Self::_detailAliObj, &Self::_detailName,
       &Self::_detailMoney, &Self::_detailUser, &Self::OnWechatClicked, &Self::OnAliClicked, &Self::OnMoreCliced,
       &Self::OnDetailSureClicked, &Self::CloseDetail, &Self::ClosePanel>(type);
}

void panelOfficialPaySelect::Open(Choice func, const std::string& itemname, const std::string& money,
                                  const std::string& useId) {
  OpenPopup<panelOfficialPaySelect>({.isDimming = false})->Init(std::move(func), itemname, money, useId);
}

void panelOfficialPaySelect::Init(Choice func, const std::string& itemname, const std::string& money,
                                  const std::string& useId) {
  _callback = std::move(func);
  _detailName->SetText(itemname);
  _detailMoney->SetText(money);
  _detailUser->SetText(useId);
}

void panelOfficialPaySelect::ShowDetail(OfficialPayType choice) {
  _curSelectType = choice;
  _rootObj->SetActive(false);
  _detailObj->SetActive(true);
  _detailWechatObj->SetActive(choice == OfficialPayType::weixin);
  _detailAliObj->SetActive(choice == OfficialPayType::zhifubao);
}

void panelOfficialPaySelect::CloseDetail() {
  _detailObj->SetActive(false);
  _rootObj->SetActive(true);
}

void panelOfficialPaySelect::OnMoreCliced() {
  // Forgets the choice, which CloseDetail alone would keep; OnDetailSureClicked then does nothing.
  _curSelectType = OfficialPayType::none;
  CloseDetail();
}

void panelOfficialPaySelect::OnDetailSureClicked() {
  if (_curSelectType == OfficialPayType::none) return;
  // Called before the popup closes, since the callback is a member of it.
  _callback(_curSelectType == OfficialPayType::weixin ? "weixin" : "zhifubao");
  ClosePanel();
}

void panelOfficialPaySelect::ClosePanel() { ClosePopup(this); }

}  // namespace kx
