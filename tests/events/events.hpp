#pragma once

#include "app/session/SocketWorker.hpp"
#include "events/EventTab.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "tests/driver/driver.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// Adds to a fixture what tests of events and their rewards look for.
template <class Base>
struct WithEvents : Base {
  /// Whether the tab with this caption has a red point.
  static bool IsRed(const std::string& caption) {
    for (const auto& tab : UIManager::TopPopup()->AllBelow<EventTab>()) {
      if (tab->GetObject().Find("Label")->template Get<Label>()->Text() == caption)
        return tab->GetObject().Find("red")->IsActiveSelf();
    }
    throw std::runtime_error("there is no tab " + caption);
  }

  /// Waits for the window of what was received, confirms it, and gives what it showed.
  std::vector<ShowInfo> TakeReceived() {
    const auto window = [] { return World::Current().First<PanelGoodsResultShow>(); };
    if (!this->Wait([&] { return bool(window()); })) return {};
    const auto entries = window()->Entries();
    this->Tap(&window()->GetObject().template AllBelow<Button>().back()->GetObject());
    return entries;
  }

  void CloseWindow() { this->Tap(UIManager::TopPopup()->FindDeep("Close")); }
  void Settle() {
    this->Frame(2);
    this->Wait([] { return !UIManager::IsWaiting(); });
    this->Frame(2);
  }

  template <class Message>
  static void Hear(const typename Message::Data& data) {
    SocketWorker::ProcessProtocol(Encode(data).Used(), Message::PROTOCOL_TYPE);
  }
};

}  // namespace kx
