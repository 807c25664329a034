/*
 * Lists the announcements that the lobby sends and hands the chosen one to the page beside them.
 * Each reply rebuilds the list and chooses the newest; a click on a title chooses another. The
 * page works on its own copy, so when it reports collected goods, the copy in _notices is emptied
 * as well; otherwise choosing that title again would offer them once more.
 */
#include "events/announcements/PanelAnnouncement.hpp"

#include "app/session/SocketWorker.hpp"
#include "events/EventTab.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelAnnouncement) {
  Bind<&Self::_TitleItemObj, &Self::_ContentObj, &Self::_NothingObj, &Self::_page, &Self::OnClickTitle>(type);
}

void PanelAnnouncement::Start() {
  // Listening starts before the request goes out, so its reply finds the listener in place.
  SocketWorker::AddProtListener<lobby::protocol::battle::LobbyVersionNoticeRes>(this, &Self::OnLobbyVersionNoticeRes);
  _page->OnCollected.Add(this, &Self::OnCollected);
  PanelEvents::SendLobbyVersionNoticeReq(true);
}

/// Every reply takes the place of the one before.
void PanelAnnouncement::OnLobbyVersionNoticeRes(const PanelEvents::Notices& reply) {
  _notices.clear();
  for (const auto& [id, notice] : reply.versionNotices) _notices.push_back(notice);
  // Announcements with the same time keep the order in which the reply held them.
  std::ranges::stable_sort(_notices, std::greater(), &VersionNotice::effectiveTime);
  _ContentObj->SetActive(!_notices.empty());
  _NothingObj->SetActive(_notices.empty());
  if (!_notices.empty()) SelectTitleById(_notices.front().id);
}

void PanelAnnouncement::OnClickTitle(Ref<Object> row) { SelectTitleById(_notices.at(RowOf(row).value()).id); }

void PanelAnnouncement::SelectTitleById(int64_t id) {
  FillRows<EventTab>(_TitleItemObj->Parent(), _TitleItemObj, _notices, [&](EventTab& row, const VersionNotice& notice) {
    row.Show(notice.title);
    row.SetChosen(notice.id == id);
    if (notice.id == id) _page->Init(notice);
  });
}

void PanelAnnouncement::OnCollected(int64_t id) {
  // A newer reply may have dropped the announcement meanwhile, and then there is nothing to empty.
  const auto notice = std::ranges::find(_notices, id, &VersionNotice::id);
  if (notice != _notices.end()) notice->appendix = {};
}

}  // namespace kx
