/*
 * Slides a drawer in and out and keeps the page it shows up to date. Show flips _show at the start
 * of a slide and holds _isMoving until OnSlideFinished, so a call in between is dropped. While the
 * drawer is open, server notices and tab changes lead to a request for the current page alone.
 * What that page missed while hidden is fetched as the drawer slides in.
 */
#include "battlefield/hud/lists/PanelCityAndTroopList.hpp"

#include "app/device/SystemInfoConfig.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/numbers.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/hud/lists/PanelCityListCity.hpp"
#include "battlefield/hud/lists/PanelCityListTroop.hpp"
#include "battlefield/hud/slide.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelCityAndTroopList) {
  Bind<&Self::_btn1, &Self::_btn2, &Self::_panelCityList, &Self::_panelCityListTroop, &Self::_quickGroups, &Self::_tp,
       &Self::OnToggleCheck, &Self::QuickSelectGroup>(type);
  // Show is overloaded, so the cast picks the one without parameters.
  type.Handler("Show", static_cast<void (Self::*)()>(&Self::Show));
}

void PanelCityAndTroopList::Wake() {
  // Only the open position takes the notch into account: with a notch of 40 it moves from 182.5 to
  // 222.5, and the closed one stays at -262.5.
  constexpr float HIDDEN = -262.5f, SHOWN = 182.5f;
  if (GameLobbyManager::IsTeachBattle) return GetObject().SetActive(false);
  const float notch = SystemInfoConfig::GetiPhoneXBangsSize().x;
  UIManager::SetDepth(&GetObject(), DRAWER_DEPTH);
  _quickGroups->SetPosition(_quickGroups->Position() + Vec3{notch, 0, 0});
  _tp->from = {HIDDEN, 0, 0};
  _tp->to = {SHOWN + notch, 0, 0};
  _tp->SetFactor(0);
  // Without this _isMoving would stay true after the first slide, and Show would do nothing from
  // then on.
  _tp->onFinished.Add(this, &Self::OnSlideFinished);
}

/// The page of troops has woken by now, and goes on listening while it is hidden.
void PanelCityAndTroopList::Start() {
  _panelCityListTroop->GetObject().SetActive(_curTab == MapObjListType::Troop);
  // Added before the request below, so that the first answer already colours the quick buttons.
  _panelCityListTroop->OnGroupsChange.Add(this, &Self::ShowQuickGroups);
  SocketWorker::AddProtListener<client::protocol::DelMapObject>(this, &Self::OnDelMapObject);
  SocketWorker::AddProtListener<client::protocol::MoveToEnter>(this, &Self::OnMoveToEnter);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
  PanelCityListTroop::RequestArmyListGroupList();
}

/// What has fallen can't be selected any more.
void PanelCityAndTroopList::OnDelMapObject(const client::protocol::DelMapObject::Data& message) {
  if (std::ranges::none_of(message.leaveList, [](const MapObjId& id) { return Actor::IsMyId(id.owner); })) return;
  // Even a hidden drawer needs the group list, since the quick buttons take their pennants from
  // it.
  _show ? RefreshPage() : PanelCityListTroop::RequestArmyListGroupList();
}

/// Who has come out of a base, or off a ship, can be selected now.
void PanelCityAndTroopList::OnMoveToEnter(const client::protocol::MoveToEnter::Data& message) {
  const auto isOwn = [](const auto& object) { return Actor::IsMyId(object.id.owner); };
  if (_show && std::ranges::any_of(message.enterList, isOwn)) RefreshPage();
}

/// A city was won or lost, or something in it has changed.
void PanelCityAndTroopList::OnSynCityList(const client::protocol::SynCityList::Data&) {
  if (_show && _curTab == MapObjListType::City) _panelCityList->Refresh();
}

void PanelCityAndTroopList::Frame() {
  // Show toggles, so the callback that hides the drawer may be handed over only while it is open.
  if (!_show || _panelCityListTroop->IsChoosingGroup()) return;
  PanelCharacterHead::Instance()->AutoHidePanel(_tp->GetObject(), {this, [this] { Show(); }});
}

void PanelCityAndTroopList::Show(MapObjListType type) {
  // The tab goes first: with the drawer hidden this sends nothing yet, and Show then asks once for
  // the right page.
  OnToggleCheck(&(type == MapObjListType::City ? _btn1 : _btn2)->GetObject());
  Show();
}

void PanelCityAndTroopList::Show() {
  if (std::exchange(_isMoving, true)) return;
  _show = !_show;
  _tp->Play(_show);
  _show ? RefreshPage() : _panelCityListTroop->ShowGroup(true);
}

void PanelCityAndTroopList::OnSlideFinished() {
  _isMoving = false;
  _panelCityListTroop->NotifyIsShow(_show);
}

void PanelCityAndTroopList::OnToggleCheck(Ref<Object> tab) {
  const bool isCity = tab->Get<Toggle>() == _btn1;
  const auto page = isCity ? MapObjListType::City : MapObjListType::Troop;
  // _curTab is already the new page when Set(true) runs below, so a repeated call for the same tab
  // ends here.
  if (std::exchange(_curTab, page) == page) return;
  tab->Get<Toggle>()->Set(true);
  _panelCityList->GetObject().SetActive(isCity);
  _panelCityListTroop->GetObject().SetActive(!isCity);
  if (_show) RefreshPage();
}

void PanelCityAndTroopList::RefreshPage() {
  if (_curTab == MapObjListType::City) return _panelCityList->Refresh();
  _panelCityListTroop->Refresh();
}

void PanelCityAndTroopList::QuickSelectGroup(Ref<Object> button) {
  _panelCityListTroop->QuickSelectGroup(ParseOr(button->name, 0));
}

void PanelCityAndTroopList::ShowQuickGroups() { _panelCityListTroop->ShowPennants(*_quickGroups); }

}  // namespace kx
