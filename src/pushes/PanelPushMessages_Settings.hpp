#pragma once

#include <map>

#include "app/kx.hpp"
#include "protocol/lobby/push.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// The page of the settings where kinds of push messages are switched, for inside the game and for while it is off.
class PanelPushMessages_Settings : public Component {
  COMPONENT_CLASS(PanelPushMessages_Settings);

 private:
  using LobbyPushSetting = lobby::protocol::push::LobbyPushSetting;
  using Settings = std::map<int32_t, bool>;  ///< by kind

  void Wake() override;
  void Shown() override;
  void Hidden() override;
  void OnPushSettingsRes(const lobby::protocol::push::LobbyPushSettingsRep::Data& reply);
  Settings& Current();
  void OnTypeToggleChanged(int) { RefreshToggles(); }
  void RefreshToggles();
  void OnSettingToggleChanged(Ref<Object> toggle);
  void SendSettingsChangeReq() const;

  Ref<TabStrip> _tabs;
  Ref<PanelScrollView> _settingTable;

  ShownList<LobbyPushSetting> _toggles;
  Settings _innerSettings, _outSettings;
  bool _hasInited = false, _hasChanged = false;
};

}  // namespace kx
