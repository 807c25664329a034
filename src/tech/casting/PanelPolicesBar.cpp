/*
 * Keeps a row of the player's owned policies in step with the player's data and slides it in and
 * out. Start hooks up the slide's end, the point notices and the player syncs, then fills the row
 * once. Later syncs run InitData again, which rebuilds the row when a held policy isn't listed at
 * its current level. ToogleShow and HideView start a slide through MoveTo, and OnMoved settles
 * `_bShow` and the root's activity when it ends.
 */
#include "tech/casting/PanelPolicesBar.hpp"

#include "app/session/SocketWorker.hpp"
#include "battlefield/hud/slide.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/casting/PanelPolicyAnim.hpp"
#include "tech/policies/policy_looks.hpp"
#include "ui/UIManager.hpp"

namespace kx {

constexpr float BAR_START_X = 110, BAR_END_X = -110, BAR_CELL_WIDTH = 62;

COMPONENT(PanelPolicesBar) {
  Bind<&Self::_rootObj, &Self::_gridPolicies, &Self::_protoItem, &Self::_lbPolicyPoint, &Self::ToogleShow>(type);
}

void PanelPolicesBar::Start() {
  _rootObj->onFinished.Add(this, &Self::OnMoved);
  SocketWorker::AddProtListener<ls::protocol::policy::NotifyCurrPolicyPoint>(this, &Self::OnNotifyCurrPolicyPoint);
  if (const auto players = PlayerManager::Instance()) players->OnSynMainPlayer.Add(this, &Self::InitData);
  InitData();
}

void PanelPolicesBar::InitData() {
  const auto players = PlayerManager::Instance();
  if (!players) return;
  const PlayerInfo& player = players->MainPlayer();
  ShowPoints(player._curPolicyPoint);
  bool isComplete = true;
  for (const auto& [id, record] : player.PolicyInfos) isComplete &= HasEntry(id, record.level, PolicyType::Have);
  if (isComplete) return;
  ClearEntries();
  for (const path::Policy* policy : ListedPolicies()) {
    const auto* record = player.PolicyInfos.Find(policy->id);
    const auto* held = record ? ResourceLoader::ConfigSets()._configPolicy.Get(policy->id, record->level) : nullptr;
    if (held) AddEntry(*held, record->lastUseTime, PolicyType::Have);
  }
}

void PanelPolicesBar::OnNotifyCurrPolicyPoint(const ls::protocol::policy::NotifyCurrPolicyPoint::Data& news) {
  ShowPoints(news.currPolicyPoint);
}

void PanelPolicesBar::ShowPoints(int32_t points) {
  _lbPolicyPoint->SetText(Format("{0}/{1}", points, PlayerManager::Instance()->MainPlayer()._maxPolicyPoint));
}

float PanelPolicesBar::HiddenX() const {
  // The fuller the row, the farther out it rests: five children give 110 + 5 * 62 = 420.
  return BAR_START_X + static_cast<float>(_gridPolicies->ChildCount()) * BAR_CELL_WIDTH;
}

void PanelPolicesBar::ToogleShow() { _bShow ? HideView() : MoveTo(BAR_END_X); }

void PanelPolicesBar::HideView() {
  _bShow = false;
  MoveTo(HiddenX());
}

/// Off the screen the row is inactive.
void PanelPolicesBar::MoveTo(float x) {
  Object& root = _rootObj->GetObject();
  // A slide that is reversed halfway goes on from where the row stands. The activity must be read
  // before SetActive, which would make a hidden row look visible.
  const Vec3 from = root.IsActiveSelf() ? root.Position() : Vec3{HiddenX(), 0, 0};
  root.SetActive(true);
  SetTween(*_rootObj, from, {x, 0, 0});
}

void PanelPolicesBar::OnMoved() {
  // Exact comparison works because MoveTo passes on this very constant, while HiddenX is at least
  // 110.
  _bShow = _rootObj->to.x == BAR_END_X;
  _rootObj->GetObject().SetActive(_bShow);
}

void PanelPolicesBar::ShowCast(const path::Policy& policy) {
  const auto card = UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelPolicyAnim");
  card->Get<PanelPolicyAnim>()->Set(policy);
  // A circle policy with a nonzero effectFlag gets its card but no effect on the map.
  if (RangeTypeOf(policy) != RANGE_TYPE_CIRCLE || policy.effectFlag == 0) PlaceEffect(policy);
}

}  // namespace kx
