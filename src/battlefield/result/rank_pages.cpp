/*
 * Starts a page's rank list on demand, for the tab that its Tab returns.
 */
#include "battlefield/result/rank_pages.hpp"

namespace kx {

COMPONENT(ResultRankPage) { Bind<&Self::_rankScr>(type); }
COMPONENT(PanelNewBattlefieldResult_Page3) { type.Extends<ResultRankPage>(); }
COMPONENT(PanelNewBattlefieldResult_Page4) { type.Extends<ResultRankPage>(); }

void ResultRankPage::Activate() {
  // An active list was started before, so turning back does not start it again.
  if (_rankScr->GetObject().IsActive()) return;
  _rankScr->Init(Tab(), true);
  _rankScr->GetObject().SetActive(true);
}

}  // namespace kx
