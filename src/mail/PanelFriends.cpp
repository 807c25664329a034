/*
 * Shows and hides the friends panel, which is created at the first Toggle and only deactivated
 * afterwards, so later calls find the same instance.
 */
#include "mail/PanelFriends.hpp"

#include "ui/UIManager.hpp"

namespace kx {
namespace {

constexpr int DP_FRIEND = 14;

}  // namespace

COMPONENT(PanelFriends) { Bind<&Self::OnClose>(type); }

bool PanelFriends::Toggle(Callback<> onHide) {
  // Worked out before the panel is created, since a missing panel counts as hidden.
  const bool isShown = !Instance() || !Instance()->GetObject().IsActiveSelf();
  if (!Instance()) {
    const auto panel = UIManager::AddFlatPanel(UIManager::Instance()->_anchorRight, "Panels", "panelFriends");
    UIManager::SetDepth(panel, DP_FRIEND);
  }
  Instance()->GetObject().SetActive(isShown);
  Instance()->_onHide = std::move(onHide);
  return isShown;
}

void PanelFriends::OnClose() {
  GetObject().SetActive(false);
  _onHide();
}

}  // namespace kx
