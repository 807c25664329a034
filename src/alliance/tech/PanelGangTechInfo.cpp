/*
 * Shows one technology and sends the order to begin or stop its study. Init must come first, since
 * it stores the technology, the mode of the button and the callback. Beginning is sent at once,
 * while stopping goes through a confirmation. Each way out ends in Finish, which closes the popup
 * and tells the callback whether to expect a change.
 */
#include "alliance/tech/PanelGangTechInfo.hpp"

#include "alliance/membership.hpp"
#include "analytics/Monitor.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::gang;

COMPONENT(PanelGangTechInfo) {
  Bind<&Self::_facts, &Self::_lbInfo, &Self::_btStudy, &Self::_confirm, &Self::OnStudy, &Self::OnStopYes,
       &Self::OnStopNo, &Self::OnClose>(type);
}

void PanelGangTechInfo::Init(const GangTechTree& data, const GangTech& info, bool canStudy, bool canStop,
                             Callback<bool> onClosed) {
  _info = info;
  _canStudy = canStudy;
  _onClosed = std::move(onClosed);
  _facts->Show(data, info);
  _lbInfo->SetText(info.description.Get());
  // One button serves both actions and is hidden when neither is possible. If both flags are set,
  // study wins here as in OnStudy.
  _btStudy->SetActive(canStudy || canStop);
  _btStudy->Get<Button>()->SetSkin(canStudy ? "button.primary" : "button");
  _btStudy->Below<Label>(true)->SetText(Localization::Get(canStudy ? "GANG_TECH_STUDY" : "GANG_TECH_STOP"));
}

void PanelGangTechInfo::OnStudy() {
  if (_canStudy) return SendOpration(Study);
  // The confirmation and the button replace each other; OnStopNo swaps them back.
  _confirm->SetActive(true);
  _btStudy->SetActive(false);
}

void PanelGangTechInfo::OnStopNo() {
  _confirm->SetActive(false);
  _btStudy->SetActive(true);
}

void PanelGangTechInfo::SendOpration(Operation type) {
  Request<LobbyGangTechInfoOpReq, LobbyGangTechInfoOpRep>(
      this, {.gangId = GameLobbyManager::EnterBattleData.gangId, .opType = type, .techId = _info.id})
      .Then([this](const LobbyGangTechInfoOpRep::Data& reply) {
        // Only a study that the lobby has accepted is reported, not a stop.
        if (reply.opType == Study) Monitor::UpgradeGangTech(_info.name.Stored(), 1);
        Finish(true);
      })
      .Else([this](int32_t code) {
        FollowGangRefusal(code);
        Finish(true);  // another officer may have begun or stopped one
      });
}

void PanelGangTechInfo::Finish(bool modified) {
  ClosePopup(this);
  _onClosed(modified);
}

}  // namespace kx
