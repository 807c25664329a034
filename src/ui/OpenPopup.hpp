#pragma once

#include <string>

#include "ui/UIManager.hpp"

namespace kx {

/// How a popup opens, where it isn't as usual.
struct PopupOptions {
  std::string panel = {};   ///< the template; named like the class unless given
  bool isDimming = true;    ///< darkens what is behind it
  int depth = 0;            ///< its own, until popups are arranged again; 0 for its place among them
  Ref<Object> anchor = {};  ///< the middle of the screen unless given
};

/// Opens a panel over all others and gives its class, to be filled at once. None when the panel closed itself because
/// it had nothing to show.
///
///     if (const auto panel = OpenPopup<panelCreatRoleName>()) panel->Init({this, &Self::OnNamed});
///     OpenPopup<PanelGiftCode>({.isDimming = false});
template <class T>
Ref<T> OpenPopup(const PopupOptions& options = {}) {
  const auto anchor = options.anchor ? options.anchor : UIManager::Instance()->_anchorCenter;
  const std::string name = options.panel.empty() ? TypeName<T>() : options.panel;
  const auto root = UIManager::AddPopupPanel(anchor, "Panels", name, options.isDimming);
  if (!root) return {};
  if (options.depth) UIManager::SetDepth(root, options.depth);
  return root->GetOrAdd<T>();
}

/// The same by its template alone, for panels that bring their class along.
inline Ref<Object> OpenPopup(std::string_view panel, bool isDimming = true) {
  return UIManager::AddPopupPanel(UIManager::Instance()->_anchorCenter, "Panels", panel, isDimming);
}

/// Closes the popup that a component stands on or in. A second call does nothing.
///
///     void PanelGiftCode::OnClose() { ClosePopup(this); }
void ClosePopup(const Ref<Component>& inside);

}  // namespace kx
