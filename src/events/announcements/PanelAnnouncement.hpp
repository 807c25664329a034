#pragma once

#include "events/announcements/PanelEventsAnnouncement.hpp"

namespace kx {

/// All announcements, the newest first, and the chosen one beside them. It asks for them itself and fills the room
/// that it is put into.
class PanelAnnouncement : public Component {
  COMPONENT_CLASS(PanelAnnouncement);

 private:
  void Start() override;
  void OnLobbyVersionNoticeRes(const PanelEvents::Notices& reply);
  void OnClickTitle(Ref<Object> row);
  void SelectTitleById(int64_t id);
  void OnCollected(int64_t id);

  Ref<Object> _TitleItemObj, _ContentObj, _NothingObj;
  Ref<PanelEventsAnnouncement> _page;
  std::vector<VersionNotice> _notices;
};

}  // namespace kx
