#pragma once

#include "app/kx.hpp"

namespace kx {

/// The latest of the chat, as a strip on the home screen. A press opens the chat. So far nobody speaks.
class PanelFlatChat : public Component {
  COMPONENT_CLASS(PanelFlatChat);

 private:
  void OnClick();
};

}  // namespace kx
