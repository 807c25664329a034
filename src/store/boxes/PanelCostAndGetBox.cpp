/*
 * Asks for a yes before one kind of goods is given for another. ShowCostAndGetBox opens the window
 * and passes everything on to Init, which fills the labels and pictures and keeps the callback
 * until a button is pressed.
 */
#include "store/boxes/PanelCostAndGetBox.hpp"

#include "resources/GoodsManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelCostAndGetBox) {
  Bind<&Self::_lbl_title, &Self::_lbl_msg, &Self::_lbl_get, &Self::_lbl_cost, &Self::_spr_get, &Self::_spr_cost,
       &Self::_btn_yes, &Self::OnBtnClick>(type);
}

void UIManager::ShowCostAndGetBox(Callback<> callback, const std::string& title, const std::string& msg, int32_t getId,
                                  int32_t getNum, int32_t costId, int32_t costNum, const std::string& btnName) {
  OpenPopup<PanelCostAndGetBox>({.isDimming = false})
      ->Init(std::move(callback), title, msg, getId, getNum, costId, costNum, btnName);
}

void PanelCostAndGetBox::Init(Callback<> callback, const std::string& title, const std::string& msg, int32_t getId,
                              int32_t getNum, int32_t costId, int32_t costNum, const std::string& btn1Name) {
  _callback = std::move(callback);
  _lbl_title->SetText(title);
  _lbl_msg->SetText(msg);
  _spr_get->SetTexture(GoodsManager::GetGoodsTexture(getId));
  // A count of 3 reads "x3".
  _lbl_get->SetText(Format("x{0}", getNum));
  _spr_cost->SetTexture(GoodsManager::GetGoodsTexture(costId));
  _lbl_cost->SetText(Format("x{0}", costNum));
  _btn_yes->Find("Label")->Get<Label>()->SetText(btn1Name);
}

void PanelCostAndGetBox::OnBtnClick(Ref<Object> button) {
  // The handler gets the pressed button, and any other than _btn_yes just closes the window. The
  // callback runs first, while the window is still open.
  if (button == _btn_yes) _callback();
  ClosePopup(this);
}

}  // namespace kx
