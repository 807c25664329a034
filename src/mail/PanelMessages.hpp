#pragma once

#include "app/kx.hpp"

namespace kx {

class PanelLog;
class TabStrip;

/// The message centre: pushes, past battles, mail, announcements and, in a battle, its journals. Its red points begin
/// as the lobby last told them, and are kept up by the pages.
class PanelMessages : public Component {
  COMPONENT_CLASS(PanelMessages);

 public:
  enum class Tab : int32_t { PushMsg, BattleHistory, Mail, PanelAnnouncement, RoleLog, GangLog };

  static Ref<PanelMessages> Open();

  void SelectTab(Tab tab);
  void SetPushPoint(bool enabled) { _pushRedPoint->SetActive(enabled); }
  void SetMailPoint(bool enabled) { _mailRedPoint->SetActive(enabled); }
  void SetHistoryPoint(bool enabled);
  void SetLogPoint(bool enabled) { _logRedPoint->SetActive(enabled); }
  void OnClose();

 private:
  void Wake() override;
  void Start() override;
  void UpdateTabState();
  void OnTab(int tab);
  void OnGangLogClick();

  Ref<TabStrip> _tabs;
  Ref<Object> _pushRedPoint, _mailRedPoint, _historyRedPoint, _logRedPoint;
  Ref<Object> _announcements;
  Ref<PanelLog> _log;
  Ref<Object> _joinGang;  ///< lies on the last tab while there is no alliance to have a journal
};

}  // namespace kx
