/*
 * Runs the alliance's window: it opens or finds the window, switches tabs, keeps the red points up
 * to date and feeds the overview. Selecting the first tab asks for the record, which UpdateView
 * then hands to the overview together with the callbacks for member taps and the notice. The
 * diplomacy panel reports news through a callback, while the mark for applications is read from
 * PanelOtherFunc in every frame.
 */
#include "alliance/field/manage/PanelManageGang.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/field/panelGangDetail_battle.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "battlefield/hud/PanelOtherFunc.hpp"
#include "battlefield/news/PanelBattleRankInfo.hpp"
#include "battlefield/session/GameManager.hpp"
#include "diplomacy/PanelWarNewsDiplomacy.hpp"
#include "friends/PlayerMenu.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

COMPONENT(PanelManageGang) {
  Bind<&Self::_tabs, &Self::_panelGangDetail_battle, &Self::_newDip, &Self::_newApply, &Self::_gangDiplomacyPanel,
       &Self::OnLeaveGangClick, &Self::OnClose>(type);
}

Ref<PanelManageGang> PanelManageGang::Open() {
  const auto opened = World::Current().First<PanelManageGang>();
  return opened ? opened : OpenPopup<PanelManageGang>();
}

void PanelManageGang::Wake() {
  FieldGangPage::Wake();
  _tabs->onSelect.Add(this, &Self::OnToggleCatalog);
  const auto menu = PanelOtherFunc::Instance();
  // Only the starting state comes from the menu; after that the diplomacy panel's callback sets
  // the mark.
  _newDip->SetActive(menu && menu->HaveNewDip);
  _gangDiplomacyPanel->Get<PanelWarNewsDiplomacy>()->Init(
      {this, [this](bool haveNew) { _newDip->SetActive(haveNew); }});
  if (const auto game = GameManager::Instance()) game->RequestLogicRank();
}

// SelectType counts from 1 and the tabs from 0, so Diplomacy, which is 3, selects tab 2.
void PanelManageGang::InitTab(int index) { _tabs->Select(index - MyGang); }

void PanelManageGang::OnToggleCatalog(int tab) {
  if (tab + MyGang == MyGang) RequestInfo();
}

void PanelManageGang::UpdateNewAppleRed() {
  const auto menu = PanelOtherFunc::Instance();
  _newApply->SetActive(menu && menu->HaveNewGangApply);
}

void PanelManageGang::UpdateView() {
  // The flag and the rank panel are updated before the check of the tab, so they follow each
  // record whichever page is open.
  GameLobbyManager::RoleData.honorInfo.gangFlagBean = {
      .gangIcon = _data->gangIcon, .scoreLevel = _data->gangScoreLevevl, .flagLevel = _data->gangLevel};
  if (const auto ranks = PanelBattleRankInfo::Instance()) ranks->UpdatePanel();
  // Nothing is lost by skipping the overview here: returning to its tab asks for the record again.
  if (_tabs->Selected() + MyGang != MyGang) return;
  _panelGangDetail_battle->SetData(*_data, {this, &Self::OnItemClick}, {this, &Self::OnChangeAfficheClick});
}

void PanelManageGang::OnItemClick(const FieldMember& member, Ref<Object> row) {
  // Another member gets the shared menu, with a kick that must be confirmed. The player's own row
  // offers the Comander duty instead.
  if (!IsMainPlayer(member)) return ShowMemberMenu(member, row, {this, [this, member] { ConfirmKick(member); }});
  PlayerMenu(member.roleId, member.name.Stored())
      .Add("GANG_DUTY_COMMOD", {this, [this, id = member.roleId] { SendDuty(id, PositionType::Comander); }})
      .Show(row->WorldPosition());
}

void PanelManageGang::ConfirmKick(const FieldMember& member) {
  const auto answer = [this, id = member.roleId](int button) {
    // Buttons are numbered in the order given below, so 0 is OK and 1 is Cancel. After the kick
    // the record is fetched again to redraw the members.
    if (button == 0) SendKick(id, {this, [this] { RequestInfo(); }});
  };
  UIManager::ShowMessageBox({.title = Localization::Get("WARNING"),
                             .text = Format(Localization::Get("Kick_Gang_Member_Tip"), member.name.Verbatim(),
                                            PanelWarNewsDiplomacy::HostileDelay(false)),
                             .buttons = {Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel")}},
                            {this, answer});
}

void PanelManageGang::OnLeaveGangClick() {
  OnClose();
  PanelLobbyManageGang::Open();
}

void PanelManageGang::OnClose() { ClosePopup(this); }

}  // namespace kx
