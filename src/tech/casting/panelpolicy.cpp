/*
 * Runs the drawer: its slides, its list, the policy points and the countdown to the next claim.
 * CreatePanelPolicy sends a ReceivePolicyReq with type false, and its reply, like the one to a
 * claim, ends in OnRecvUpdateCountDown, which sets the claim time and restarts the countdown.
 * `_bShow` says where the drawer is heading and `_bisRuning` blocks new slides until finshMove.
 * InitData does nothing while `_bShow` is false, so ShowPanel sets the flag before filling the
 * list. Points are kept in the main player's data, which the handlers update before they redraw.
 */
#include "tech/casting/panelpolicy.hpp"

#include "app/device/SystemInfoConfig.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/hud/slide.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/battlefield.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/vip/VipBonus.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "tech/policies/PanelPolicesBarItem.hpp"
#include "tech/policies/PanelPolicyCardUse.hpp"
#include "tech/policies/policy_looks.hpp"
#include "troops/queue/PanelQueue.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

using namespace ls::protocol::policy;

PlayerInfo& PointHolder() { return PlayerManager::Instance()->MainPlayer(); }

int32_t SortNumOf(int32_t policyId) {
  const auto& cards = ResourceLoader::ConfigSets().GetConfig<path::TPolicyInfo>();
  const auto card = std::ranges::find(cards, policyId, &path::PolicyInfo::id);
  // A policy without a card gets 0 and so comes before those of its group with a positive number.
  return card == cards.end() ? 0 : card->sortNum;
}

/// Those that are free for a time come first, those on sale last.
std::pair<int, int32_t> PlaceInPanel(const PolicyNewInfo& policy) {
  const PolicyType type = policy.GetType();
  // Pairs compare by group first: a FreeLimit policy with sortNum 9 gives {0, 9} and precedes an
  // owned one with {1, 1}.
  return {type == PolicyType::FreeLimit ? 0 : type == PolicyType::Have ? 1 : 2, SortNumOf(policy.GetId())};
}

Vec3 DrawerAtRest() { return {-SystemInfoConfig::GetiPhoneXBangsSize().x, 0, 0}; }

}  // namespace

COMPONENT(panelpolicy) {
  Bind<&Self::_popUpMenuPosition, &Self::_distance, &Self::_gridPolicies, &Self::_protoItem, &Self::_nothing,
       &Self::_lbPolicyPoint, &Self::_spSlider, &Self::_vipBonus, &Self::_objLearnBtn, &Self::_lblLearnBtn,
       &Self::_objCountDown, &Self::_lblCountDown, &Self::_objRed, &Self::HidePanel, &Self::OnClickGetPolicyBtn,
       &Self::OnResetPPClick, &Self::OnlearnPolicy>(type);
}

Ref<panelpolicy> panelpolicy::CreatePanelPolicy() {
  const auto root = UIManager::AddFlatPanel(UIManager::Instance()->_anchorRight, "Panels", "panelpolicy");
  UIManager::SetDepth(root, DRAWER_DEPTH);
  // The shared flag starts out as true, and ShowPanel would refuse the first opening if it stayed
  // so.
  _bShow = false;
  SocketWorker::Send<ReceivePolicyReq>({.type = false});
  return root->Get<panelpolicy>();
}

void panelpolicy::Wake() {
  // This override hides the base's Wake, which must still run to listen for refused casts and for
  // Applied.
  PolicyCaster::Wake();
  _popUpMenuPosition->onFinished.Add(this, &Self::finshMove);
  SocketWorker::AddProtListener<NotifyCurrPolicyPoint>(this, &Self::OnNotifyCurrPolicyPoint);
  SocketWorker::AddProtListener<ResetPolicyInfoRep>(this, &Self::OnResetPolicyInfoRep);
  SocketWorker::AddProtListener<CheckPolicyItemRep>(this, &Self::OnRecvUpdateUserData);
  SocketWorker::AddProtListener<ReceivePolicyRep>(this, &Self::OnRecvUpdateCountDown);
  if (const auto players = PlayerManager::Instance()) players->OnSynMainPlayer.Add(this, &Self::OnPlayerChange);
}

// Sliding. Off the screen the drawer is inactive, and it is filled as it comes in.

void panelpolicy::ShowPanel() {
  if (IsChoosing() || _bShow || _bisRuning) return;
  // Both flags come first, since RefreshTimeCountDown and InitData below leave a hidden drawer's
  // contents alone.
  _bShow = _bisRuning = true;
  _popUpMenuPosition->GetObject().SetActive(true);
  SetTween(*_popUpMenuPosition, {_distance, 0, 0}, DrawerAtRest());
  RefreshTimeCountDown();
  _vipBonus->Show(VipPrivileges().policyPlusNum);
  InitData(true);
}

void panelpolicy::HidePanel() {
  if (!_bShow || _bisRuning) return;
  _bShow = false;
  _bisRuning = true;
  SetTween(*_popUpMenuPosition, DrawerAtRest(), {_distance, 0, 0});
}

void panelpolicy::finshMove() {
  _bisRuning = false;
  // `_bShow` was set when the slide began, so here it tells which way the slide went.
  _popUpMenuPosition->GetObject().SetActive(_bShow);
}

// The list.

void panelpolicy::InitData(bool foreUpdate) {
  if (!_bShow || !PlayerManager::Instance()) return;
  ShowPoints();
  std::vector<PolicyNewInfo> policies = GetAllPolicyInfos(PointHolder());
  const auto isListed = [this](const PolicyNewInfo& policy) {
    return HasEntry(policy.GetId(), policy.GetLevel(), policy.GetType());
  };
  // A rebuild destroys the entries and makes new ones, so a player sync that changes nothing for
  // them stops here.
  if (!foreUpdate && std::ranges::all_of(policies, isListed)) return;
  ClearEntries();
  // Entries are added in this order. Policies with equal places keep the order in which
  // GetAllPolicyInfos gave them.
  std::ranges::stable_sort(policies, {}, PlaceInPanel);
  for (const PolicyNewInfo& policy : policies) {
    const path::Policy* row = ResourceLoader::ConfigSets()._configPolicy.Get(policy.GetId(), policy.GetLevel());
    // A policy whose id and level have no row in the configuration is left out.
    if (row) AddEntry(*row, policy.GetLastUseTime(), policy.GetType());
  }
  ArrangeEntries();
}

void panelpolicy::RefreshPolicy(const Map<int32_t, int64_t>& pp) {
  ClearEntries();
  PolicyRows rows = ListedPolicies();
  // Being stable matters here: rows of one policy share a number, and AddEntry takes the first of
  // them and ignores the rest.
  std::ranges::stable_sort(rows, {}, [](const path::Policy* row) { return SortNumOf(row->id); });
  for (const path::Policy* row : rows) {
    // Rows whose id isn't in `pp` are skipped; a time of 0 still lists the policy.
    if (const int64_t* timeLeft = pp.Find(row->id)) AddEntry(*row, *timeLeft, PolicyType::Have);
  }
  ArrangeEntries();
}

void panelpolicy::ArrangeEntries() {
  ArrangeRows(_gridPolicies);
  _nothing->SetActive(!_gridPolicies->Below<PanelPolicesBarItem>());
}

void panelpolicy::OnShowConfirmDialog(const path::Policy& p, Entry t) {
  // The drawer starts to leave before the dialog or the choice opens, which clears the view of the
  // map.
  HidePanel();
  PolicyCaster::OnShowConfirmDialog(p, t);
}

void panelpolicy::OnChoosing(bool isChoosing) { PanelCharacterHead::Instance()->ShowSelectBtn(!isChoosing); }

void panelpolicy::OnlearnPolicy() {
  PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btPolicy, {this, [this] { InitData(true); }});
}

// The points.

void panelpolicy::ShowPoints() {
  const int32_t points = PointHolder()._curPolicyPoint, most = PointHolder()._maxPolicyPoint;
  // At or above the maximum the slider is full. With 0 of 0 this also avoids taking a share of
  // zero.
  _spSlider->SetValue(points < most ? ShareOf(points, most) : 1);
  // Points above the maximum are coloured, as with 130 of 100, and the maximum is coloured when
  // the VIP level adds to it.
  _lbPolicyPoint->SetText(Format("{0}/{1}", Format(points > most ? "[00ccff]{0}[-]" : "{0}", points),
                                 Format(VipPrivileges().policyPlusNum >= 1 ? "[00ff00]{0}[-]" : "{0}", most)));
}

void panelpolicy::OnNotifyCurrPolicyPoint(const NotifyCurrPolicyPoint::Data& news) {
  if (!PlayerManager::Instance()) return;
  PointHolder()._curPolicyPoint = news.currPolicyPoint;
  ShowPoints();
}

void panelpolicy::OnRecvUpdateUserData(const CheckPolicyItemRep::Data& reply) {
  PointHolder()._curPolicyPoint = reply.policyNum;
  PointHolder()._maxPolicyPoint = reply.maxPolicyNum;
  PlayerManager::Instance()->SynMainPlayer();
  ShowPoints();
}

void panelpolicy::OnResetPPClick() { PanelPolicyCardUse::Open(); }

void panelpolicy::OnResetPolicyInfoRep(const ResetPolicyInfoRep::Data& offer) {
  // The reply brings a price. The reset itself is requested from the box's callback.
  UIManager::ShowDiamondCostBox(Localization::Get("POLICY_POINT_RESET"), offer.needGem,
                                {this, [] { SocketWorker::Send<ResetPolicyReq>({PointHolder()._id}); }});
}

// Claiming more.

void panelpolicy::OnRecvUpdateCountDown(const ReceivePolicyRep::Data& reply) {
  // The wait is in milliseconds and is cut to whole seconds: 61,999 becomes 61,000.
  _policyRefreshTime = GameLobbyManager::ServerTime() + reply.policyTime / 1000 * 1000;
  PointHolder()._curPolicyPoint = reply.policyNum;
  const auto* field =
      ResourceLoader::ConfigSets().GetConfig<path::TBattlefield>().Get(GameLobbyManager::CurrentBattlefield());
  // A battlefield without a row in the configuration shows 0 points to claim.
  _lblLearnBtn->SetText(Format(Localization::Get("PANELPOLICY_STUDY"), field ? field->policyNum : 0));
  RefreshTimeCountDown();
  InitData(true);
}

int32_t panelpolicy::SecondsToClaim() const {
  // A time that has passed counts as 0. The rest is rounded down: 2,500 ms give 2, and 999 ms give
  // 0, which already counts as ready.
  return static_cast<int32_t>(std::max<int64_t>(0, _policyRefreshTime - GameLobbyManager::ServerTime()) / 1000);
}

/// Goes on while the drawer is out, for the red point on its button.
void panelpolicy::RefreshTimeCountDown() {
  const int32_t seconds = SecondsToClaim();
  const bool isReady = seconds == 0;
  // ShowPanel and the server's reply call this as well, so a pending call is cancelled first;
  // otherwise several countdowns would run side by side. The chain stops once the claim is ready,
  // and the next reply starts it again.
  CancelCalls(&Self::RefreshTimeCountDown);
  if (!isReady) CallLater(&Self::RefreshTimeCountDown, 1);
  // Raised before the check of `_bShow`, so listeners hear of the state while the drawer is away.
  OnPolicyAcceptStateChange(isReady);
  if (!_bShow) return;
  _lblCountDown->SetText(PanelQueue::GetDurationStr(seconds));
  _objLearnBtn->SetSkin(isReady ? "button.primary" : "button.idle");
  _objCountDown->SetActive(!isReady);
  _objRed->SetActive(isReady);
}

void panelpolicy::OnClickGetPolicyBtn() {
  if (SecondsToClaim() > 0) return UIManager::ShowErrorMessage(Localization::Get("PanelPolicy_CountingDown"));
  // No handler is attached here, because the reply reaches the listener that Wake added for
  // ReceivePolicyRep.
  Request<ReceivePolicyReq, ReceivePolicyRep>(this, {.type = true});
}

}  // namespace kx
