/*
 * Runs the column of buttons at the right: it opens the windows behind them, slides the column in
 * and out, and keeps flags for news. Server messages set the flags for diplomacy and alliance
 * applications, and the log manager switches the log's mark. The slide's direction is held in
 * _isMoveRight, which changes only when a slide has finished, so the column's state is that of its
 * last completed move.
 */
#include "battlefield/hud/PanelOtherFunc.hpp"

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "alliance/field/manage/PanelManageGang.hpp"
#include "analytics/Monitor.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/hud/slide.hpp"
#include "battlefield/logs/LogManager.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "diplomacy/PanelDiplomacy.hpp"
#include "engine/ui/meaning.hpp"
#include "mission/battle/PanelBattleMissions.hpp"
#include "officer/staff/PanelOfficerFrame.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/mission.hpp"
#include "store/baggage/PanelBaggageWindow.hpp"
#include "tech/tree/panelTechnologyTree.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelOtherFunc) {
  Bind<&Self::_buttons, &Self::_btMore, &Self::_moreBtnBg, &Self::_logTip, &Self::ShowBtnList, &Self::OnDiplomacyClick,
       &Self::OnTechnology, &Self::OnRankClick, &Self::OnOfficerClick, &Self::OnBagClick, &Self::OnGangClick,
       &Self::OnMissionClick, &Self::OnWarNewsClick>(type);
  // These names are bound to a handler that does nothing, so a template's button that uses one
  // still finds its handler.
  for (const char* name : {"OnLogClick", "OnOptionClick", "OnArmyGroupClick", "OnPress", "OnRelease"}) {
    type.Handler(name, &Self::Ignore);
  }
}

void PanelOtherFunc::Wake() {
  _buttons->onFinished.Add(this, &Self::OnTweenPosFinish);
  // Some guides look for it at the right anchor.
  for (const std::string part : {"", "/butttons/0apanelPolicies", "/butttons/0apanelPolicies/root/grid"}) {
    World::Current().AddPathAlias("UI Root (2D)/UI Camera/AnchorRight/panelOtherFunc(Clone)" + part,
                                  GetObject().Path() + part);
  }
  if (!GameLobbyManager::IsTeachBattle) return;
  // In the tutorial a button stays only if its object's name contains a 0, so renaming one can
  // make it vanish there. The switch for the column goes too, so it can't be put away by that.
  for (const auto& button : _buttons->GetObject().Children()) {
    button->SetActive(button->name.find('0') != std::string::npos);
  }
  _btMore->SetActive(false);
}

void PanelOtherFunc::Start() {
  using ls::protocol::battlearrange::LogicDipHaveNew;
  using ls::protocol::gang::LogicJoinGangApply;
  using ls::protocol::mission::LogicMissionCanSubmitRep;
  LogManager::updateBtLog.Add(this, &Self::UpdateBtLog);
  SocketWorker::AddProtListener<LogicMissionCanSubmitRep>(this,
                                                          &Self::OnMissionCanSubmit<LogicMissionCanSubmitRep::Data>);
  SocketWorker::AddProtListener<LogicDipHaveNew>(this, &Self::OnDipHaveNew<LogicDipHaveNew::Data>);
  SocketWorker::AddProtListener<LogicJoinGangApply>(this, &Self::OnJoinGangApply<LogicJoinGangApply::Data>);
}

// Both ends are fixed, whatever the column's present place: in is the origin, and out is 145 plus
// the notch, so 175 for a notch of 30. The flag isn't touched here; OnTweenPosFinish does that.
void PanelOtherFunc::MoveMenu(bool isMoveRight) {
  constexpr float MOVE_WIDTH = 145;
  const Vec3 in, out{MOVE_WIDTH + SystemInfoConfig::GetiPhoneXBangsSize().x, 0, 0};
  SetTween(*_buttons, isMoveRight ? out : in, isMoveRight ? in : out);
}

void PanelOtherFunc::OnTweenPosFinish() {
  // True now means that the column is out, so the next ShowBtnList brings it in and the arrow
  // points accordingly.
  _isMoveRight = !_isMoveRight;
  ActOnce(*_btMore);
  PointArrow(*_moreBtnBg, _isMoveRight);
}

void PanelOtherFunc::OnDiplomacyClick() { OpenPopup<PanelDiplomacy>(); }
void PanelOtherFunc::OnTechnology() { OpenPopup<panelTechnologyTree>(); }
// Opens the same window as the war news button, then turns to the commanders' ranking.
void PanelOtherFunc::OnRankClick() { PanelWarNews::Open()->JumpToTab(PanelWarNews::PanelWarNews_Rank_Commander); }
void PanelOtherFunc::OnOfficerClick() { PanelOfficerFrame::Open(); }
void PanelOtherFunc::OnBagClick() { PanelBaggageWindow::Open(); }
void PanelOtherFunc::OnMissionClick() { OpenPopup<PanelBattleMissions>(); }

void PanelOtherFunc::OnGangClick() {
  // Either source is enough: the battle's player or the data with which the battle was entered.
  // Only when neither has an id above 0 is the player offered to join.
  if (PlayerManager::Instance()->MainPlayer()._ganId > 0 || GameLobbyManager::EnterBattleData.gangId > 0) {
    PanelManageGang::Open();
  } else {
    PanelJoinGangMessageBox::Open();
  }
}

void PanelOtherFunc::OnWarNewsClick() {
  PanelWarNews::Open();
  Monitor::ClickZhanKuang();
}

}  // namespace kx
