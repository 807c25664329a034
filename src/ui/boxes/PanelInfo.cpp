/*
 * Opens a popup with one text, and gives labels a button that leads to it. PanelShowInfo hands its
 * key to UIManager::ShowInfo, where SetInfo looks it up or, if there is no such key, shows it as
 * it is.
 */
#include "ui/boxes/PanelInfo.hpp"

#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelInfo) { Bind<&Self::lbl_info, &Self::OnBtnBack>(type); }

void UIManager::ShowInfo(const std::string& info) { OpenPopup<PanelInfo>()->SetInfo(info); }

void PanelInfo::SetInfo(const std::string& info) {
  lbl_info->SetText(Localization::Has(info) ? Localization::Get(info) : info);
}
void PanelInfo::OnBtnBack() { ClosePopup(this); }

COMPONENT(PanelShowInfo) {
  Bind<&Self::_info>(type);
  BindOptional<&Self::_lb>(type);
  Bind<&Self::_fixPos, &Self::ShowInfo>(type);
}

void PanelShowInfo::Start() {
  // A label at x 200 with a width of 80 and the default offset puts the button at 200 - 80 - 3 =
  // 117.
  if (_lb) GetObject().SetPosition(_lb->GetObject().Position() - Vec3{_lb->Width(), 0, 0} + _fixPos);
}

void PanelShowInfo::ShowInfo() { UIManager::ShowInfo(_info); }

}  // namespace kx
