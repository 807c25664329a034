/*
 * Keeps one loading background in the panel manager, opened at the first ShowLoadingBkg; while it
 * exists, further calls only change its depth and title. PanelLoadingBkg switches the parts of the
 * picture.
 */
#include "ui/manager/PanelLoadingBkg.hpp"

#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelLoadingBkg) { Bind<&Self::_officialTitle, &Self::_needRestObj>(type); }

void UIManager::ShowLoadingBkg(int depth, bool showTitle) {
  UIManager& self = *Instance();
  if (!self._loadingBkg) self._loadingBkg = Open("panelLoadingBkg", self._anchorCenter);
  self._loadingBkg->Get<Panel>()->depth = depth;
  self._loadingBkg->Get<PanelLoadingBkg>()->SetTitileVisible(showTitle);
}

void UIManager::HideLoadingBkg() {
  if (auto& background = Instance()->_loadingBkg) background->Destroy();
}

// Does nothing without a background, so it has to come after ShowLoadingBkg.
void UIManager::SetNeedRestVisible(bool visible) {
  if (const auto& background = Instance()->_loadingBkg) background->Get<PanelLoadingBkg>()->SetNeedRestVisible(visible);
}

bool UIManager::IsLoadingBkg() { return static_cast<bool>(Instance()->_loadingBkg); }

}  // namespace kx
