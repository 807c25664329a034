#include "alliance/field/join/PanelJoinGang.hpp"

#include "alliance/GangEntryManager.hpp"
#include "alliance/field/field_gang.hpp"
#include "alliance/field/manage/PanelManageGang.hpp"
#include "alliance/join/PanelLobbyJoinGang.hpp"
#include "alliance/membership.hpp"
#include "alliance/widgets/gang_rows.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "friends/PlayerMenu.hpp"
#include "protocol/coordinates.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using namespace ls::protocol::gang;

namespace {

enum FieldJoinTab { JoinTab, FoundTab };

Vector2D InShownUnits(const Vector2D& logic) {
  return {static_cast<float>(ShownCoordinate(logic.x)), static_cast<float>(ShownCoordinate(logic.y))};
}

Bearing BearingOfGang(const Vector2D& capital, const LogicGangRecommendBean& gang) {
  return Bearing::Between(InShownUnits(capital), InShownUnits(gang.pos));
}

void FillFieldGang(const Ref<Object>& row, const LogicGangRecommendBean& gang) {
  const int32_t place = gang.rank < 0 ? static_cast<int32_t>(RowOf(row).value_or(0)) : gang.rank;
  row->Get<GangRow>()->Show({place, gang.gangFlagBean, gang.gangName, gang.gangLeadername, gang.memberNum,
                             gang.memberLimit, gang.applyStrategy, gang.condition,
                             gang.applyState == GangRow::APPLIED});
  row->FindDeep("Join")->Get<Button>()->SetEnabled(gang.applyState != GangRow::APPLIED);
  WriteIn(row, "lbMember", MemberCountText(gang.memberNum, gang.memberLimit));
  WriteIn(row, "lbGangMember", MemberCountText(gang.lobbyMemberNum, gang.lobbyMemberTop));
  WriteIn(row, "lbScore1", std::to_string(gang.score));
  WriteIn(row, "lBShenglidian", std::to_string(gang.varPoint));
  const auto capital = CapitalToMeasure(gang.pos);
  ShowBearingIn(row, capital ? std::optional(BearingOfGang(*capital, gang)) : std::nullopt);
}

}  // namespace

COMPONENT(PanelJoinGang) {
  Bind<&Self::_tabs, &Self::_views, &Self::_scrollView, &Self::_none, &Self::_more, &Self::_inputSearch,
       &Self::_founding, &Self::OnSearchBtnClick, &Self::OnRecommendClick, &Self::OnGangItemClick, &Self::OnJoinClick,
       &Self::OnClose>(type);
}

void PanelJoinGang::Wake() {
  SocketWorker::AddProtListener<BattlefieldJoinGangApplyRes>(this, &Self::OnBattlefieldJoinGangApplyRes);
  SocketWorker::AddProtListener<BattlefiedlApproveGangRes>(this, &Self::OnAdmitted);
  SocketWorker::AddProtListener<ls::protocol::common::RequestRes>(this, &Self::OnRefused);
  _curData.Bind(_scrollView, FillFieldGang);
  _founding->onFound = {this, &Self::OnCreatGangClick};
  _tabs->onSelect.Add(this, &Self::OnToggleCatalog);
  _views->onSelect.Add(this, &Self::OnSearchToggle);
}

/// He may also be admitted in the lobby, or have founded one without hearing of it.
void PanelJoinGang::Frame() {
  if (OwnFieldGangId() > 0 && !_isFounded && !UIManager::IsWaiting()) OnClose();
}

void PanelJoinGang::InitTab(std::string_view name) { _tabs->Select(name == "Build" ? FoundTab : JoinTab); }

void PanelJoinGang::OnToggleCatalog(int tab) {
  if (tab == JoinTab) return OnSearchToggle(_views->Selected());
  if (_createGangData) return;
  Request<BattleFieldCreateGangInfoReq, BattleFieldCreateGangInfoRes>(this, {}, {.isRepeated = true})
      .Then(&Self::OnBattleFieldCreateGangInfoRes);
}

void PanelJoinGang::OnClose() { ClosePopup(this); }

// The lists.

void PanelJoinGang::OnSearchToggle(int view) {
  if (_tabs->Selected() != JoinTab || view < 0) return;
  _more->SetActive(view == Recommended);
  if (_lists[view]) return ShowList(View(view));
  _curData.Show({});
  _none->SetActive(false);
  if (view == Applied) {
    Request<PlayerApplyGangsReq, PlayerApplyGangsRes>(this, {}, {.isRepeated = true})
        .Then([this](const PlayerApplyGangsRes::Data& reply) { Keep(Applied, reply.gangList); });
  } else if (view == All) {
    Request<BattlefieldAllGangsReq, BattlefieldAllGangsRes>(this, {}, {.isRepeated = true})
        .Then([this](const BattlefieldAllGangsRes::Data& reply) { Keep(All, reply.gangList); });
  } else if (!UIManager::IsWaiting()) {  // while it opens, both strips of tabs lead here
    RequestRecommended(0);
  }
}

void PanelJoinGang::RequestRecommended(int32_t page) {
  Request<GangRecommendReq, GangRecommendRes>(this, {.pageNum = page}, {.isRepeated = true})
      .Then(&Self::OnGangRecommendRes);
}

void PanelJoinGang::OnSearchBtnClick() {
  if (_inputSearch->Text().empty()) return;
  Request<BattlefieldAllGangsReq, BattlefieldAllGangsRes>(this, {.gangName = _inputSearch->Text()})
      .Then([this](const BattlefieldAllGangsRes::Data& reply) {
        Keep(All, reply.gangList);
        _views->Select(All);
      });
}

void PanelJoinGang::OnGangRecommendRes(const GangRecommendRes::Data& reply) {
  if (!reply.gangList.IsEmpty()) {
    _pageNum = reply.pageNum;
    return Keep(Recommended, reply.gangList);
  }
  _none->SetActive(_curData.Items().IsEmpty());
  const auto answer = [this](int button) {
    OnClose();
    if (button == 0) OpenPopup<PanelLobbyJoinGang>()->InitTab("Join");
  };
  UIManager::ShowMessageBox({.title = Localization::Get("MsgBox_Title"),
                             .text = Localization::Get("PanelJoinGang_Tip1"),
                             .buttons = {Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO")}},
                            {this, answer});
}

void PanelJoinGang::Keep(View view, const List<Gang>& gangs) {
  _lists[view] = gangs.Copy();
  if (_views->Selected() == view) ShowList(view);
}

/// The nearest first; without a capital the recommended ones by their size, and the others by their rank.
void PanelJoinGang::ShowList(View view) {
  const CityAttr* capital = PlayerManager::Instance()->GetCapitalCityAttr();
  _curData.Show(*_lists[view], [&](const Gang& gang) {
    if (capital) return std::tuple(BearingOfGang(capital->pos, gang).distance, 0, gang.rank);
    return view == Recommended ? std::tuple(-gang.memberNum, -gang.lobbyMemberNum, gang.rank)
                               : std::tuple(0, 0, gang.rank);
  });
  _none->SetActive(_curData.Items().IsEmpty());
}

// Applying.

void PanelJoinGang::OnGangItemClick(Ref<Object> row) {
  _tappedGangId = _curData.Of(row).gangId;
  GangEntryManager::LookOverGangInfo(_tappedGangId, false);
}

void PanelJoinGang::OnJoinClick(Ref<Object> button) {
  const Gang& gang = _curData.Of(button);
  ConfirmAboutPlayer("FIELD_GANG_JOIN_ASK", gang.gangName.Stored(),
                     {this, [this, id = gang.gangId] { OnConfireJoinGang(id); }}, Localization::Get("GANG_TIPS"));
}

void PanelJoinGang::OnConfireJoinGang(int64_t gangId) {
  _tappedGangId = gangId;
  UIManager::BeginWaiting(this);
  GangEntryManager::ApplyToGang(gangId);
}

void PanelJoinGang::OnBattlefieldJoinGangApplyRes(const BattlefieldJoinGangApplyRes::Data& reply) {
  UIManager::EndWaiting(this);
  if (reply.result != 0) return;  // `GangEntryManager` says why
  if (OwnFieldGangId() > 0) return OnClose();
  _lists[Applied].reset();
  for (auto& list : _lists) {
    if (!list) continue;
    for (Gang& gang : *list) {
      if (gang.gangId == _tappedGangId) gang.applyState = GangRow::APPLIED;
    }
  }
  if (Gang* shown = _curData.Find([this](const Gang& gang) { return gang.gangId == _tappedGangId; }))
    shown->applyState = GangRow::APPLIED;
  _curData.Refresh();
}

void PanelJoinGang::OnAdmitted(const BattlefiedlApproveGangRes::Data& reply) {
  UIManager::EndWaiting(this);
  if (reply.result == 0) OnClose();
}

/// `ErrCodeManager` has said why.
void PanelJoinGang::OnRefused(const ls::protocol::common::RequestRes::Data& result) {
  if (result.reqType == BattlefieldJoinGangApplyReq::PROTOCOL_TYPE) UIManager::EndWaiting(this);
}

// Founding.

void PanelJoinGang::OnBattleFieldCreateGangInfoRes(const Terms& terms) {
  _createGangData = terms;
  _founding->ShowTerms(terms.costMoney, terms.level);
}

void PanelJoinGang::OnCreatGangClick(const GangFounding::Wish& wish) {
  Request<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>(
      this, {.name = wish.name, .badgeId = wish.badge, .strategy = wish.rule, .strategyLevel = wish.leastHonour})
      .Then(
          [this, wish](const LogicPlayerCreateGangRes::Data& reply) { OnFounded(reply.gangId, wish.name, wish.badge); })
      .Else([this](int32_t) { _founding->OnRefused(); });
}

void PanelJoinGang::OnFounded(int64_t gangId, const std::string& name, const std::string& badge) {
  _isFounded = true;
  GameUtils::SynPlayerGem(false);
  Monitor::CreateGang(badge);
  Monitor::Purchase(Monitor::PurchaseType::newLeague, 1, _createGangData ? _createGangData->costMoney : 0);
  GameLobbyManager::EnterBattleData.gangName = name;
  GameLobbyManager::EnterBattleData.badgeId = badge;
  SetFieldGang(gangId);
  GangFounding::Congratulate({this, [this](int) {
                                OnClose();
                                PanelManageGang::Open();
                              }});
}

}  // namespace kx
