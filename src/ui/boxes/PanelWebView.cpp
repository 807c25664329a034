/*
 * Writes an address into a label and asks the device to open it; OnOpen reads it back from that
 * label, so the same page can be opened again.
 */
#include "ui/boxes/PanelWebView.hpp"

#include "engine/device/device.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelWebView) { Bind<&Self::_address, &Self::Open, &Self::OnOpen, &Self::OnClose>(type); }

void PanelWebView::Open(std::string url) {
  _address->SetText(std::move(url));
  OnOpen();
}

void PanelWebView::OnOpen() { World::Current().Service<Device>().OpenUrl(_address->Text()); }

void PanelWebView::OnClose() { ClosePopup(this); }

}  // namespace kx
