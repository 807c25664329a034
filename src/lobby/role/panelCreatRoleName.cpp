/*
 * Lets a new player type a name or draw one from the lobby, checks it and saves it together with
 * the army through `RoleNaming`. A click and `TakeAnyName` both end in `OnConfirm`. Once the name
 * is saved, `OnClose` swaps the form for a running clock and hands the name to the callback.
 */
#include "lobby/role/panelCreatRoleName.hpp"

#include "app/Utility.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "lobby/role/RoleNaming.hpp"
#include "mission/guide/PanelGuideNew.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

using namespace lobby::protocol::role;

COMPONENT(panelCreatRoleName) {
  Bind<&Self::_root, &Self::_tip, &Self::_head, &Self::_input, &Self::_army, &Self::_confirm, &Self::_time,
       &Self::OnRandomCliced, &Self::OnConfirm>(type);
}

void panelCreatRoleName::Init(Callback<const std::string&> callback) {
  _callBackFunc = std::move(callback);
  _head->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, GameLobbyManager::Avater.Stored()));
  _input->SetFocus(true);
  PanelGuideNew::Create(&GetObject())->InitGuide({}, true);
}

/// Without a mask: who throws the dice again and again means each throw.
void panelCreatRoleName::DrawName(Callback<> then) {
  // Numbers the throws, so that after three quick ones the replies to the first two are ignored.
  const int draw = ++_draws;
  _drawnOver = _input->Text();
  Request<LobbyRoleRandomNameReq, LobbyRoleRandomNameRep>(this, {}, {.isMasked = false})
      .Then([this, then, draw](const LobbyRoleRandomNameRep::Data& reply) {
        if (draw != _draws) return;
        if (IsDrawing()) _input->SetText(reply.name.Stored());
        // Cleared before `then`, because `OnConfirm` turns back during a draw, and a drawn name
        // equal to the old text would still look like one.
        _drawnOver.reset();
        then();
      })
      .Else([this, draw](int32_t) {
        if (draw == _draws) _drawnOver.reset();
      });
}

/// What the player types meanwhile counts more than the dice.
bool panelCreatRoleName::IsDrawing() const { return _drawnOver == _input->Text(); }

void panelCreatRoleName::Frame() { _confirm->SetEnabled(!IsDrawing()); }

void panelCreatRoleName::TakeAnyName() { DrawName({this, &Self::OnConfirm}); }

void panelCreatRoleName::OnConfirm() {
  // The button is only switched in `Frame`, and `TakeAnyName` doesn't go through it at all.
  if (IsDrawing()) return;
  const std::string name = _input->Text();
  std::string error;
  if (name.empty()) return ShowMsg(Localization::Get("Creat_Name_errornull"));
  // A name that is too long stays in the box to be shortened, whereas `AskAgain` clears one that
  // is forbidden or refused.
  if (ForbidenPhaseManager::LenStr(name) > ForbidenPhaseManager::LIMIT_LEN) {
    return ShowMsg(Localization::Get("CREATE_CHARACTER_ERROR"));
  }
  if (ForbidenPhaseManager::CheckHasForbidenPhase(name, error, true)) return AskAgain(error);
  const auto onSaved = [this](const std::string& saved) {
    _finalName = saved;
    OnClose();
  };
  const auto onRefused = [this](int32_t code) {
    // Without an answer the text stays, and the player can confirm again; `RoleNaming` has by then
    // dealt with the first attempt or does so before sending.
    if (code != NO_ANSWER) AskAgain(Localization::GetErrMsg(code));
  };
  RoleNaming::Instance()->Save({.name = name,
                                .tNumber = _army->Number(),
                                .armyType = _army->ArmyType(),
                                .armyGrade = _army->ArmyGrade(),
                                .changeType = LobbySaveNameReq::ARMY},
                               {this, onSaved}, {this, onRefused});
}

void panelCreatRoleName::AskAgain(const std::string& error) {
  _input->SetText("");
  ShowMsg(error);
}

void panelCreatRoleName::ShowMsg(const std::string& text) {
  UIManager::ShowMessageBox({.text = text}, {this, [this](int) { _input->SetFocus(true); }});
}

void panelCreatRoleName::OnClose() {
  _root->SetActive(false);
  _tip->SetActive(true);
  Run(Count());
  _callBackFunc(_finalName);
}

// Counts up from 1 and has no end of its own.
Task panelCreatRoleName::Count() {
  for (int seconds = 1;; ++seconds) {
    _time->SetText(Utility::SecondsToTimeLeftString(seconds));
    co_await Seconds(1);
  }
}

}  // namespace kx
