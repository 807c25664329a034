/*
 * Shows one policy with its cost and a running cool-down, and passes taps on. `InitData` fills the
 * entry and starts the cool-down, which keeps the button off until it ends. The colour of the cost
 * is set at filling and again at each `OnSynMainPlayer`. The entry keeps a pointer to the table
 * row, so the row must outlive it.
 */
#include "tech/policies/PanelPolicesBarItem.hpp"

#include "app/Utility.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "tech/policies/policy_looks.hpp"
#include "ui/UIManager.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(PanelPolicesBarItem) {
  Bind<&Self::_face, &Self::_lbPPoint, &Self::_lbTime, &Self::_spMask, &Self::_freeObj, &Self::_costObj,
       &Self::_saleObj, &Self::OnItemClick>(type);
  BindOptional<&Self::_lpName>(type);
}

void PanelPolicesBarItem::Wake() {
  if (const auto players = PlayerManager::Instance()) players->OnSynMainPlayer.Add(this, &Self::SetPolicyPointColor);
}

void PanelPolicesBarItem::InitData(const path::Policy& p, int64_t timeLeft, ReleaseAction releaseAction,
                                   PolicyType policytype) {
  _policy = &p;
  _curType = policytype;
  _releaseAction = std::move(releaseAction);
  const bool isSale = policytype == PolicyType::Sale;
  _face->Show(PictureOfPolicy(p), QualityOfPolicy(p.id), isSale ? 0 : p.level);
  _lbPPoint->SetText(std::to_string(p.battleCostPoint));
  if (_lpName) _lpName->SetText(p.name);
  _freeObj->SetActive(policytype == PolicyType::FreeLimit);
  _costObj->SetActive(!isSale);
  _saleObj->SetActive(isSale);
  SetPolicyPointColor();
  CoolDown(timeLeft);
}

void PanelPolicesBarItem::ResetTime() { CoolDown(_policy->coolingTime); }

/// By the server's clock, which goes on while the game draws no frames: an entry may stand for hours.
void PanelPolicesBarItem::CoolDown(int64_t seconds) {
  SetTouchable(false);
  // An earlier countdown must not end in the midst of the new one and turn the button on too soon.
  Countdown::Stop(_lbTime);
  const auto show = [this](int64_t milliseconds) {
    // Rounds down to whole seconds: 1999 give 1, and 999 give 0 with an empty text, though the
    // button waits for the real end.
    const auto left = static_cast<int32_t>(milliseconds / 1000);
    _spMask->fillAmount = ShareOf(left, _policy->coolingTime);
    return left > 0 ? Utility::SecondsToTimeLeftString(left) : "";
  };
  // The server's clock counts milliseconds: 30 seconds left put the end at `ServerTime()` + 30000.
  const int64_t end = GameLobbyManager::ServerTime() + seconds * 1000;
  Countdown::Until(_lbTime, end, {this, [this] { SetTouchable(true); }}, show);
}

void PanelPolicesBarItem::SetTouchable(bool isTouchable) { GetObject().Get<Button>()->SetEnabled(isTouchable); }

void PanelPolicesBarItem::SetPolicyPointColor() {
  const auto players = PlayerManager::Instance();
  // The event may come before `InitData` has set a policy.
  if (!players || !_policy) return;
  const bool isLacking = players->MainPlayer()._curPolicyPoint < _policy->battleCostPoint;
  _lbPPoint->SetColor(isLacking ? UIManager::ColorRed() : UIManager::ColorWhite());
}

void PanelPolicesBarItem::OnItemClick() {
  if (_curType != PolicyType::Sale) return _releaseAction(*_policy, this);
  PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btPolicy, {}, _policy->id);
}

}  // namespace kx
