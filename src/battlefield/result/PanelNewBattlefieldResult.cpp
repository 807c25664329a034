/*
 * Shows a result that comes either from the lobby's history or from the notice that closes a
 * battle. Both are turned into the same data by Data::Of and meet in Show, which stores it,
 * chooses the pages and fills them, in that order, since the later steps read _data. The two rank
 * pages get nothing there: OnSwitchPage starts them as the player turns the pages. A collected
 * reward ends in ShowCollected, whether the reply itself or a second look at the history confirmed
 * it.
 */
#include "battlefield/result/PanelNewBattlefieldResult.hpp"

#include "app/GameUtils.hpp"
#include "app/device/AudioManager.hpp"
#include "app/scenes/Game.hpp"
#include "battlefield/result/figure_pages.hpp"
#include "battlefield/result/first_pages.hpp"
#include "battlefield/result/rank_pages.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/PanelPageView.hpp"

namespace kx {

using namespace lobby::protocol::battle;

COMPONENT(PanelNewBattlefieldResult) {
  Bind<&Self::_page1, &Self::_page1_gang, &Self::_page2, &Self::_page3, &Self::_page4, &Self::_page5, &Self::_pageView,
       &Self::_closeBtn, &Self::OnClose>(type);
}

Ref<PanelNewBattlefieldResult> PanelNewBattlefieldResult::Open() {
  return OpenPopup<PanelNewBattlefieldResult>({.panel = "panelNewBattlefieldResult"});
}

// The id taken here serves the results that come without one; the Init that is given a battleID
// overwrites it.
void PanelNewBattlefieldResult::Wake() {
  SocketWorker::AddProtListener<LobbyCollectBattlefiledRewardRes>(this, &Self::OnReceiveRewardRes);
  _pageView->OnPageIndexChange.Add(this, &Self::OnSwitchPage);
  _battleID = GameLobbyManager::CurrentBattlefield();
}

// The frame stays meanwhile, so that the window can be closed when no answer comes.
void PanelNewBattlefieldResult::Init(int32_t instanceId, int32_t battleID) {
  _battleID = battleID;
  _pageView->GetObject().SetActive(false);
  // If the request fails before a result was shown, _data still has its initial _isInLobby, so
  // OnClose just closes the popup and does not leave for the lobby.
  Request<LobbyBattlefieldHistoryDetailReq, LobbyBattlefieldHistoryDetailRes>(this, {.id = instanceId})
      .Then([this](const LobbyBattlefieldHistoryDetailRes::Data& detail) { Init(detail); })
      .Else([this](int32_t) { OnClose(); });
}

void PanelNewBattlefieldResult::Init(const LobbyBattlefieldHistoryDetailRes::Data& data) { Show(Data::Of(data)); }

void PanelNewBattlefieldResult::Init(const ls::protocol::battlefield::NotifyBattlefieldClose::Data& data) {
  Requests::ForgetBattle();
  Show(Data::Of(data));
}

void PanelNewBattlefieldResult::Show(Data data) {
  _data = std::move(data);
  _shownAt = World::Current().GameTime();
  if (const auto audio = AudioManager::Instance()) audio->PlayMusic_WarEnd();
  _pageView->GetObject().SetActive(true);
  ChoosePages();
  Refresh();
  AddGuide();
}

bool PanelNewBattlefieldResult::HasRankLists() const {
  return !_data._isInLobby && !GameLobbyManager::IsTeachBattle && !GameLobbyManager::IsCheckServer;
}

// A page that is not offered is switched off and left out of the list, so the pages after it move
// up. A result opened in the lobby has four pages, without the rank lists; on a check server only
// the first two remain.
void PanelNewBattlefieldResult::ChoosePages() {
  std::vector<Ref<Object>> pages;
  const auto offer = [&](Component& page, bool isShown) {
    page.GetObject().SetActive(isShown);
    if (isShown) pages.emplace_back(&page.GetObject());
  };
  offer(*_page1, true);
  offer(*_page1_gang, true);
  offer(*_page2, !GameLobbyManager::IsCheckServer);
  offer(*_page3, HasRankLists());
  offer(*_page4, HasRankLists());
  offer(*_page5, !GameLobbyManager::IsCheckServer);
  _pageView->Init(pages);
}

void PanelNewBattlefieldResult::Refresh() {
  // The first page keeps a pointer to _data, so later changes to the flags in it are seen there
  // without another SetData.
  _page1->SetData(_data, HasRankLists());
  _page1_gang->SetData(_data);
  _page2->SetData(_data);
  _page5->SetData(_data);
}

void PanelNewBattlefieldResult::AddGuide() {
  const bool isFirstReward = GameLobbyManager::IsNewbieBattlefield(_battleID) && _data._result == BattleResult::Win;
  if (isFirstReward && !_data._hasReceived && !GameLobbyManager::IsTeachBattle) {  // that has a guide of its own
    LobbyGuideManager::ResultGuide(&GetObject(), _page1->ReceiveButton(), _closeBtn);
  }
}

// Each list starts one page before it comes into view.
void PanelNewBattlefieldResult::OnSwitchPage(int curPageIdx) {
  // These positions hold because HasRankLists also rules out a check server: then all six pages
  // are in the list, with _page2 at 2 and _page3 at 3.
  constexpr int INCOMES = 2, COMMANDERS = 3;
  if (!HasRankLists()) return;
  if (curPageIdx == INCOMES) _page3->Activate();
  if (curPageIdx == COMMANDERS) _page4->Activate();
}

void PanelNewBattlefieldResult::CollectReward() {
  // Only failure is handled here. The reply goes to OnReceiveRewardRes, which Wake has registered.
  Request<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(
      this, {.instanceId = _data._id, .battlefieldPrototypeId = _data._battlefieldId})
      .Else([this](int32_t) { CheckReward(); });
}

/// It may have been collected all the same, and the answer was lost. A card that went on offering it would keep the
/// player from his next battle.
void PanelNewBattlefieldResult::CheckReward() {
  GameLobbyManager::RequestDoingBattleCopy();
  Request<LobbyBattlefieldHistoryDetailReq, LobbyBattlefieldHistoryDetailRes>(this, {.id = _data._id})
      .Then([this](const LobbyBattlefieldHistoryDetailRes::Data& detail) {
        // When the reward is still waiting, nothing changes and the button stays for another try.
        if (detail.reward.state) ShowCollected();
      });
}

void PanelNewBattlefieldResult::OnReceiveRewardRes(const LobbyCollectBattlefiledRewardRes::Data& reply) {
  if (reply.retCode == 0) ShowCollected();
  GameUtils::SynPlayerGem(true);  // of gold, only the lobby knows
}

void PanelNewBattlefieldResult::ShowCollected() {
  // The flag has to be set first, because RefreshReceiveState reads it through the page's pointer.
  _data._hasReceived = true;
  _page1->RefreshReceiveState();
  onCollectReward(_data._id);
}

/// The end of a battle comes in the middle of the player's taps, which are not about this window yet.
void PanelNewBattlefieldResult::OnClose() {
  constexpr double SECONDS_TO_SEE_IT = 1;
  if (_data._isInLobby) return ClosePopup(this);
  // Shown at 100, the window ignores a tap at 100.6 and leaves at 101.2.
  if (World::Current().GameTime() - _shownAt > SECONDS_TO_SEE_IT) Game::ReturnLobby();
}

}  // namespace kx
