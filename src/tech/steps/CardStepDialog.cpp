/*
 * Carries a card step from question to answer. SetData stores the state and lets a subclass draw
 * it through Fresh, for which ShowStep does the common work. The button tells the subclass, then
 * sends the request that fits the card's kind; OnReply passes on the outcome and closes the
 * dialog. _info keeps the level from before the step, against which the outcome is measured.
 */
#include "tech/steps/CardStepDialog.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/session/SocketWorker.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/policy.hpp"
#include "protocol/result.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(CardStepDialog) {
  Bind<&Self::_title, &Self::_desc, &Self::_buildingNeeds, &Self::_commonPriceLabel, &Self::_commonPriceObj,
       &Self::_heading, &Self::_needs, &Self::_freeNow, &Self::_bottomDesc, &Self::_bottomBtn, &Self::OnUnlockCliced,
       &Self::OnCloseClicked>(type);
}

template <class Reply>
void CardStepDialog::OnReply(const Reply& reply) {
  // A result of 0 isn't enough: the level must also stand one higher, as 4 after 3. This counts on
  // TechAndPolicyManager having taken up the answer by now.
  OnAnswered(*ResultIn(reply) == 0 && TechAndPolicyManager::GetTechAndPolicyLevel(_info.card.id) == _info.level + 1);
  ClosePopup(this);
}

void CardStepDialog::Wake() {
  using lobby::protocol::gang::LobbyTechInfoLevelUpRep;
  using lobby::protocol::policy::LobbyLearnPolicyRep;
  SocketWorker::AddProtListener<LobbyLearnPolicyRep>(this, &Self::OnReply<LobbyLearnPolicyRep::Data>);
  SocketWorker::AddProtListener<LobbyTechInfoLevelUpRep>(this, &Self::OnReply<LobbyTechInfoLevelUpRep::Data>);
}

void CardStepDialog::SetData(const CardState& info) {
  _info = info;
  Fresh();
}

void CardStepDialog::ShowStep(std::string_view titles) {
  const Shortfall missing = _info.Missing();
  // With something missing, the stem gets 1 for a technology and 2 for a policy; with nothing
  // missing, 3 and 4.
  _title->SetKey(Format("{0}{1}", titles, (_info.card.kind == CardKind::Tech ? 1 : 2) + (missing.IsAny() ? 0 : 2)));
  _heading->Show(_info, _info.level);
  _desc->SetText(_info.GetDesc());
  _buildingNeeds->SetText(_info.GetBuildingNeeds());
  GameUtils::SetActive(_buildingNeeds, !_buildingNeeds->Text().empty());
  _freeNow->SetActive(_info.IsFree());
  _needs->Show(_info);
  _commonPriceObj->SetActive(missing.IsAny());
  _commonPriceLabel->SetText(std::to_string(missing.Price()));
  _bottomDesc->SetActive(missing.IsAny());
  _bottomBtn->SetSkin(missing.IsAny() ? "button.diamond" : "button.primary");
}

void CardStepDialog::ReportBought(std::string_view pattern, const CardState& step, double share) {
  const auto report = [&](const char* what, int32_t count, float price) {
    // A price of 1.23456 at a share of 0.5 is 0.61728 and is reported as 0.617.
    const double toThreeDecimals = std::round(price * share * 1000) / 1000;
    if (count > 0) Monitor::Purchase(Format(pattern, std::to_string(step.card.itemId) + what), count, toThreeDecimals);
  };
  const Shortfall missing = step.Missing();
  report("card", missing.cards, missing.cardPrice);
  report("money", missing.money, missing.moneyPrice);
}

void CardStepDialog::OnUnlockCliced() {
  // Runs before the request, while _info still tells what is missing.
  OnConfirmed();
  const auto send = _info.card.kind == CardKind::Tech ? &PanelTechAndPolicy::SendLobbyTechInfoLevelUpReq
                                                      : &PanelTechAndPolicy::SendLobbyLearnPolicyReq;
  // When this callback runs, the step counts as not done and the dialog closes without a reply.
  send(_info.card.id, {this, [this] {
                         OnAnswered(false);
                         ClosePopup(this);
                       }});
}

void CardStepDialog::OnCloseClicked() { ClosePopup(this); }

}  // namespace kx
