/*
 * Lists the alliances that the role can join, with views, a search and details, and hosts the page
 * that founds one. Each list reply is kept whole in _allData, and Select cuts the views from it
 * locally, so changing the view sends no request. Wake adds the listeners and binds the rows
 * before Start asks for the first list. The window closes once the role has joined or founded an
 * alliance, or when role info reports a membership.
 */
#include "alliance/join/PanelLobbyJoinGang.hpp"

#include "alliance/GangSceneManager.hpp"
#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/join/panelLobbyGangDetail.hpp"
#include "alliance/widgets/JoinRule.hpp"
#include "alliance/widgets/gang_rows.hpp"
#include "analytics/Monitor.hpp"
#include "base/random.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using namespace lobby::protocol::gang;
using lobby::protocol::login::LobbySynRoleInfoRep;

namespace {

// The values are compared with the index that _tabs reports, so they must follow the order of the
// tabs.
enum JoinWindowTab { JoinTab, FoundTab };

void FillGangToJoin(const Ref<Object>& row, const LobbyGangRank& gang) {
  row->Get<GangRow>()->Show({gang.rankId, gang.gangFlagBean, gang.gangName, gang.leaderName, gang.gangersNum,
                             gang.gangersMax, gang.applyStrategy, gang.applyLimitLevel,
                             gang.applyState == GangRow::APPLIED});
  WriteIn(row, "lbGangId", std::to_string(gang.seqId));
  WriteIn(row, "lbGangLevel", std::to_string(gang.gangLevel));
  WriteIn(row, "lbGangAwardLevel", std::to_string(gang.gangAwardLevel));
  WriteIn(row, "lbScore1", std::to_string(gang.gangPowers));
  WriteIn(row, "gangScore", std::to_string(gang.score));
}

}  // namespace

COMPONENT(PanelLobbyJoinGang) {
  Bind<&Self::_tabs, &Self::_views, &Self::_scrollView, &Self::_none, &Self::_more, &Self::_inputSearch,
       &Self::_founding, &Self::OnSearchBtnClick, &Self::OnRecommendClick, &Self::OnGangItemClick, &Self::OnClose>(
      type);
}

// Works on a copy, so the kept reply stays whole for the other views. Applied and All return every
// match in the received order. The rest are cut to SEARCH_MAX_NUM: of 45 alliances, Newest keeps
// the 30 created last and Ranked the first 30 received.
List<LobbyGangRank> PanelLobbyJoinGang::Select(const List<Gang>& gangs, View view) {
  List<Gang> chosen = gangs.Copy();
  if (view == Applied) chosen.RemoveIf([](const Gang& gang) { return gang.applyState != GangRow::APPLIED; });
  if (view == Applied || view == All) return chosen;
  if (view == Newest) std::ranges::stable_sort(chosen, std::greater(), &Gang::createTime);
  if (view == Recommended) chosen.RemoveIf([](const Gang& gang) { return gang.gangersNum == gang.gangersMax; });
  while (chosen.Size() > SEARCH_MAX_NUM) {
    const auto last = static_cast<int32_t>(chosen.Size()) - 1;
    // Recommended loses random entries, so the same reply can yield a different choice each time.
    // The others lose their tail, which is why Newest has to be sorted before this loop.
    chosen.RemoveAt(view == Recommended ? Random::Main().Whole(0, last) : last);
  }
  if (view == Recommended) {
    // The fullest come first, then ranked before unranked, then the lower rankId. With 20 members
    // each, the rankIds 3, 7 and -1 end up in that order.
    std::ranges::stable_sort(
        chosen, {}, [](const Gang& gang) { return std::tuple(-gang.gangersNum, gang.rankId < 0, gang.rankId); });
  }
  return chosen;
}

void PanelLobbyJoinGang::Wake() {
  SocketWorker::AddProtListener<LobbyGangRankRep>(this, &Self::OnLobbyGangRankRep);
  SocketWorker::AddProtListener<LobbyApplyJoinGangRep>(this, &Self::OnLobbyApplyJoinGangRep);
  SocketWorker::AddProtListener<LobbySynRoleInfoRep>(this, &Self::OnLobbySynRoleInfoRep);
  GangSceneManager::OnEnter.Add(this, &Self::OnClose);
  _shown.Bind(_scrollView, FillGangToJoin);
  _founding->onFound = {this, &Self::OnCreatGangClick};
  _tabs->onSelect.Add(this, &Self::OnToggleCatalog);
  _views->onSelect.Add(this, &Self::OnSearchToggle);
}

void PanelLobbyJoinGang::Start() { Request<LobbyGangRankReq, LobbyGangRankRep>(this, {}, {.isRepeated = true}); }

void PanelLobbyJoinGang::InitTab(std::string_view name) { _tabs->Select(name == "Build" ? FoundTab : JoinTab); }

void PanelLobbyJoinGang::OnToggleCatalog(int tab) {
  if (tab == JoinTab) OnSearchToggle(_views->Selected());
}

// Joining.

void PanelLobbyJoinGang::OnLobbyGangRankRep(const Gangs& reply) {
  _allData = reply;
  _founding->ShowTerms(reply.createNeedMoney, reply.createNeedLevel);
  // While the founding page is open the reply is only stored. OnToggleCatalog draws it when the
  // join tab is selected again.
  if (_tabs->Selected() != JoinTab) return;
  const bool isSearch = !_inputSearch->Text().empty();  // he may look for a full one
  // An empty reply doesn't count as full, so a search without results stays on Recommended and
  // shows the empty note.
  const bool areAllFull = !reply.gangRanks.IsEmpty() && Select(reply.gangRanks, Recommended).IsEmpty();
  const View view = isSearch && areAllFull ? All : Recommended;
  // A view that is already selected is redrawn directly, since the new data must appear even when
  // the view doesn't change.
  _views->Selected() == view ? OnSearchToggle(view) : _views->Select(view);
}

void PanelLobbyJoinGang::OnSearchToggle(int view) {
  _more->SetActive(view == Recommended);
  // A view may be chosen before the first reply; OnLobbyGangRankRep draws it once the data is
  // there.
  if (!_allData) return;
  _shown.Show(Select(_allData->gangRanks, static_cast<View>(view)));
  _none->SetActive(_shown.Items().IsEmpty());
}

void PanelLobbyJoinGang::OnSearchBtnClick() {
  if (_inputSearch->Text().empty()) return;
  Request<LobbyGangRankReq, LobbyGangRankRep>(this, {.name = _inputSearch->Text()});
}

void PanelLobbyJoinGang::OnRecommendClick() {
  _inputSearch->SetText("");
  // Sends back the pageNum of the last reply, or 0 if there has been none.
  Request<LobbyGangRankReq, LobbyGangRankRep>(this, {.pageNum = _allData ? _allData->pageNum : 0});
}

void PanelLobbyJoinGang::OnGangItemClick(Ref<Object> row) {
  const Gang& gang = _shown.Of(row);
  const auto detail = OpenPopup<panelLobbyGangDetail>();
  detail->Init(gang.gangId);
  if (gang.applyState == GangRow::APPLIED) detail->ShowApplied();
  // Set when the alliance is open, not yet applied to, and its limit is neither negative nor above
  // the role's level: a limit of 10 passes at level 10 but not at 9. OnLobbyApplyJoinGangRep reads
  // it to choose between closing the window and asking for a new list.
  _canjoinGang |= gang.applyLimitLevel >= 0 && gang.applyState != GangRow::APPLIED &&
                  gang.applyStrategy == JoinRule::OPEN && GameLobbyManager::RoleData.level >= gang.applyLimitLevel;
}

/// The new list has a mark on that alliance.
void PanelLobbyJoinGang::OnLobbyApplyJoinGangRep(const LobbyApplyJoinGangRep::Data& reply) {
  if (reply.retCode != 0) return;
  if (!_canjoinGang) return Tell<LobbyGangRankReq>({});
  GameLobbyManager::RequestSynRoleInfo();
  OnClose();
}

void PanelLobbyJoinGang::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& reply) {
  // Covers a membership that didn't come from a reply to this window, such as an application
  // accepted meanwhile.
  if (reply.retCode == 0 && reply.gangId > 0) OnClose();
}

// Founding.

void PanelLobbyJoinGang::OnCreatGangClick(const GangFounding::Wish& wish) {
  Request<LobbyCreateGangReq, LobbyCreateGangRep>(
      this, {.name = wish.name, .badgeId = wish.badge, .strategy = wish.rule, .strategyLevel = wish.leastHonour})
      .Then([this, wish](const LobbyCreateGangRep::Data& reply) { OnFounded(reply.gangId, wish.name, wish.badge); })
      .Else([this](int32_t) { _founding->OnRefused(); });
}

void PanelLobbyJoinGang::OnFounded(int64_t gangId, const std::string& name, const std::string& badge) {
  Monitor::CreateGang(badge);
  Monitor::Purchase(Monitor::PurchaseType::newLeague, 1, _allData ? _allData->createNeedMoney : 0);
  SetRoleGang(gangId, name, badge);
  // The window may be gone when the callback runs, so it is checked before closing. Role info and
  // the management window follow in either case.
  GangFounding::Congratulate({nullptr, [self = Ref<Self>(this)](int) {
                                if (self) self->OnClose();
                                GameLobbyManager::RequestSynRoleInfo();
                                PanelLobbyManageGang::Open();
                              }});
}

void PanelLobbyJoinGang::OnClose() { ClosePopup(this); }

}  // namespace kx
