#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Stands behind a page of the web that the player reads in his browser. `UIManager::ShowWebView` opens it.
class PanelWebView : public Component {
  COMPONENT_CLASS(PanelWebView);

 public:
  void Open(std::string url);
  void OnOpen();
  void OnClose();

 private:
  Ref<Label> _address;
};

}  // namespace kx
