/*
 * Shows how many officers take part and counts down to the next update. RequestInfo only sends the
 * question; its own handler is empty, and the listener added in Wake deals with the answer, which
 * sets the maximum, the count and a new countdown. The officers' popup reports a saved count
 * straight to OnAdjustOfficer.
 */
#include "battlefield/hud/update/PanelBattleUpdateOptions.hpp"

#include "base/format.hpp"
#include "battlefield/hud/update/PanelBattleUpdateOfficerChoose.hpp"
#include "resources/Localization.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelBattleUpdateOptions) {
  Bind<&Self::_officerNumLabel, &Self::_nextUpdateTimeLabel, &Self::OnOfficerBtnClick, &Self::OnClose>(type);
  type.Handler("OnConfirm", &Self::OnClose);
}

void PanelBattleUpdateOptions::Wake() {
  SocketWorker::AddProtListener<AdjustBattleInfoRep>(this, &Self::OnAdjustBattleInfoRep);
  OnTopAgain.Add(this, &Self::RequestInfo);  // after a change the time to the next one begins anew
}

void PanelBattleUpdateOptions::RequestInfo() {
  Request<ls::protocol::role::AdjustBattleInfoReq, AdjustBattleInfoRep>(
      this, {.sceneId = GameLobbyManager::EnterBattleData.id}, {.isMasked = false, .isRepeated = true})
      .Always([](const AdjustBattleInfoRep::Data&) {});
}

void PanelBattleUpdateOptions::OnAdjustBattleInfoRep(const AdjustBattleInfoRep::Data& reply) {
  if (reply.retCode != 0) return;
  // Has to be set before OnAdjustOfficer, which writes it behind the slash.
  _maxOfficerCount = reply.maxEnterCnt;
  OnAdjustOfficer(reply.curEnterCnt);
  // A countdown from an earlier reply would otherwise go on writing to the same label beside the
  // new one.
  StopTasks();
  // Rounds milliseconds up to whole seconds: 1500 gives 1 + 1 = 2, and 2000 gives 2 + 0 = 2.
  Run(CountDown(reply.leftTime / 1000 + (reply.leftTime % 1000 > 0)));
}

void PanelBattleUpdateOptions::OnAdjustOfficer(int32_t newCount) {
  _officerNumLabel->SetText(Format("{0}/{1}", newCount, _maxOfficerCount));
}

Task PanelBattleUpdateOptions::CountDown(int64_t seconds) {
  const auto show = [this](int64_t left) {
    _nextUpdateTimeLabel->SetText(
        Format(Localization::Get("BATTLE_UPDATE_OPTIONS_NEXT_TIME"), UtilityTools::SetTimeText(left)));
  };
  // A reply of zero leaves the zero time on display, while a countdown that runs out ends with an
  // empty label.
  if (seconds == 0) co_return show(0);
  for (; seconds > 0; --seconds) {
    show(seconds);
    co_await Seconds(1);
  }
  _nextUpdateTimeLabel->SetText("");  // the next change may come at any time
}

void PanelBattleUpdateOptions::OnOfficerBtnClick() {
  const auto choice = OpenPopup<PanelBattleUpdateOfficerChoose>({.panel = "panelBattleUpdateOfficerChoose"});
  choice->onAdjustOfficerSaved = {this, &Self::OnAdjustOfficer};
}

void PanelBattleUpdateOptions::OnClose() {
  ClosePopup(this);
  _onClose();
}

}  // namespace kx
