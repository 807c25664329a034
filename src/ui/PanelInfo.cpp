/*
 * Shows a text in a popup of its own. A `PanelShowInfo` elsewhere on the screen holds the key of
 * such a text and opens the popup from its handler.
 */
#include "ui/PanelInfo.hpp"

#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelInfo) {
  type.Field("lbl_info", &Self::lbl_info);
  type.Handler("OnBtnBack", &Self::OnBtnBack);
}

void UIManager::ShowInfo(const std::string& info) { OpenPopup<PanelInfo>()->SetInfo(info); }

// An empty key isn't looked up but shown as it is.
void PanelInfo::SetInfo(const std::string& info) { lbl_info->SetText(info.empty() ? info : Localization::Get(info)); }
void PanelInfo::OnBtnBack() { ClosePopup(this); }

COMPONENT(PanelShowInfo) {
  type.Field("_info", &Self::_info);
  type.Optional("_lb", &Self::_lb);
  type.Field("_fixPos", &Self::_fixPos);
  type.Handler("ShowInfo", &Self::ShowInfo);
}

void PanelShowInfo::Start() {
  // Puts the object to the left by the label's width: a label at x = 100, 60 wide, with a
  // `_fixPos` of 5 gives 45. This is done once, so later changes of the text don't move it.
  if (_lb) GetObject().SetPosition(_lb->GetObject().Position() - Vec3{_lb->Width(), 0, 0} + _fixPos);
}

void PanelShowInfo::ShowInfo() { UIManager::ShowInfo(_info); }

}  // namespace kx
