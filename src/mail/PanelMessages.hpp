#pragma once

#include "app/kx.hpp"

namespace kx {

/// The message centre: pushes, past battles, mail and announcements. So far its pages are empty.
class PanelMessages : public Component {
  COMPONENT_CLASS(PanelMessages);

 public:
  enum class Tab : int32_t { PushMsg, BattleHistory, Mail, PanelAnnouncement };

  static Ref<PanelMessages> Open();

  void SelectTab(Tab tab) { _tab = tab; }

 private:
  Tab _tab = Tab::PushMsg;
};

}  // namespace kx
