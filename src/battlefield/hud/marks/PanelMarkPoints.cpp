/*
 * Slides a drawer in and out and keeps its two sections of bookmarks in step with the server. Show
 * empties both sections and asks for the whole list; a push about the alliance's bookmarks asks
 * again while the drawer is open. The detail window reports single confirmed changes through
 * AddPoint, UpdatePoint and DeletePoint. A change goes into a section's points first and is then
 * drawn by that section's Refresh.
 */
#include "battlefield/hud/marks/PanelMarkPoints.hpp"

#include "app/device/SystemInfoConfig.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/hud/marks/PanelMarkPointDetail.hpp"
#include "battlefield/hud/slide.hpp"
#include "pushes/push_kinds.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelMarkPoints) {
  Bind<&Self::_tweenPos, &Self::_drawer, &Self::_personal, &Self::_gang>(type);
  type.Handler("OnFoldBtnClick", &Self::Hide);
}

void PanelMarkPoints::Wake() {
  constexpr float HIDDEN = -400;
  UIManager::SetDepth(&GetObject(), DRAWER_DEPTH + 1);  // over the buttons of the groups
  _tweenPos->from = {HIDDEN, 0, 0};
  _tweenPos->to = {SystemInfoConfig::GetiPhoneXBangsSize().x, 0, 0};
  _tweenPos->onFinished.Add(this, &Self::OnTweenFinished);
  SocketWorker::AddProtListener<PointMarkRes>(this, &Self::OnSynPointsRes);
  SocketWorker::AddProtListener<LobbyNewPushInfoRep>(this, &Self::OnNewPushes);
}

// The slide.

void PanelMarkPoints::Show() {
  // The state becomes Tween in the same step that tests it, and stays so until OnTweenFinished, so
  // a second call during the slide starts nothing.
  if (std::exchange(_panelState, PanelState::Tween) == PanelState::Tween) return;
  Refresh();
  _tweenPos->PlayForward();
}

void PanelMarkPoints::Hide() {
  if (std::exchange(_panelState, PanelState::Tween) != PanelState::Tween) _tweenPos->PlayReverse();
}

void PanelMarkPoints::OnTweenFinished() {
  // The factor is 0 after the slide back and above 0 after the slide in.
  _panelState = _tweenPos->Factor() > 0 ? PanelState::Unfold : PanelState::Fold;
}

void PanelMarkPoints::Frame() {
  if (_panelState == PanelState::Unfold) PanelCharacterHead::Instance()->AutoHidePanel(*_drawer, {this, &Self::Hide});
}

void PanelMarkPoints::ResizePanel(int32_t downHeight) {
  // Only the difference is added, so the layout's own padding survives: heights of 100 and then 30
  // add 100 and then -70.
  _drawer->Get<Column>()->padding.bottom += static_cast<float>(downHeight - std::exchange(lastDownHeight, downHeight));
  _drawer->Get<Widget>()->Changed();
}

// The bookmarks.

void PanelMarkPoints::Refresh() {
  for (const auto& section : {_personal, _gang}) {
    section->points.clear();
    section->Refresh();
  }
  RequestMarks();
}

void PanelMarkPoints::RequestMarks() {
  Request<ls::protocol::globallist::PointMarkReq, PointMarkRes>(this, {}, {.isMasked = false, .isRepeated = true});
}

void PanelMarkPoints::OnNewPushes(const LobbyNewPushInfoRep::Data& news) {
  using enum PushMsgType;
  // A folded drawer can skip the news, as Show asks for the whole list.
  if (IsShown() && TellOf(news.lobbyPushInfoList, {GangAddPoint, GangUpdatePoint, GangDeletePoint})) RequestMarks();
}

/// All that there are. Until they come, a list that others have changed stays as it is.
void PanelMarkPoints::OnSynPointsRes(const PointMarkRes::Data& reply) {
  // Both are emptied first, so that bookmarks missing from the reply vanish.
  for (const auto& section : {_personal, _gang}) section->points.clear();
  for (const PointMark& point : reply.marks) Section(point.isGangMark).points[point.id] = point;
  _personal->Refresh();
  _gang->Refresh();
}

void PanelMarkPoints::AddPoint(const PointMark& point) {
  Section(point.isGangMark).points[point.id] = point;
  Section(point.isGangMark).Refresh();
}

void PanelMarkPoints::UpdatePoint(int32_t id, const Text& name, int32_t tag, const Text& desc, bool isGang) {
  const auto& points = Section(isGang).points;
  // The id is checked before the call of at, which would throw for one that isn't there. The place
  // is carried over because a change doesn't bring one.
  if (points.contains(id)) AddPoint({id, name, tag, points.at(id).pos, desc, isGang});
}

void PanelMarkPoints::DeletePoint(int32_t id, bool isGang) {
  if (Section(isGang).points.erase(id) > 0) Section(isGang).Refresh();
}

void PanelMarkPoints::OnAddPointBtnClick(bool isGang) {
  if (isGang && GameLobbyManager::EnterBattleData.gangId < 1) {
    return UIManager::ShowErrorMessage(Localization::Get("GANG_CITY_MIRACLE_BACK"));
  }
  PanelMarkPointDetail::Open()->SetData(this, isGang, {});
}

}  // namespace kx
