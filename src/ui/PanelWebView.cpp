/*
 * Has the device open a web address. The label is its only store: `Open` writes it there, and
 * `OnOpen` reads it back, so the handler opens whatever the label holds at that moment.
 */
#include "ui/PanelWebView.hpp"

#include "engine/device/device.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelWebView) {
  type.Field("_address", &Self::_address);
  type.Handler("Open", &Self::Open);
  type.Handler("OnOpen", &Self::OnOpen);
  type.Handler("OnClose", &Self::OnClose);
}

void PanelWebView::Open(std::string url) {
  _address->SetText(std::move(url));
  OnOpen();
}

void PanelWebView::OnOpen() { World::Current().Service<Device>().OpenUrl(_address->Text()); }

void PanelWebView::OnClose() { ClosePopup(this); }

}  // namespace kx
