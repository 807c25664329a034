/*
 * Runs the page for founding an alliance: it gathers name, badge and joining rule, checks them and
 * passes them to onFound. Sending the request is left to the owner, who reports back through
 * OnRefused or Congratulate. The owner must also call ShowTerms, which fills in price and honour
 * and enables the button.
 */
#include "alliance/widgets/GangFounding.hpp"

#include "alliance/widgets/BadgeRow.hpp"
#include "alliance/widgets/JoinRule.hpp"
#include "app/GameUtils.hpp"
#include "chat/name_field.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {

static void TellFounder(std::string_view key, Callback<int> onClose = {}) {
  UIManager::ShowMessageBox({.title = Localization::Get("GANG_TIPS"),
                             .text = Localization::Get(key),
                             .buttons = {Localization::Get("MESSAGEBOX_YES")}},
                            std::move(onClose));
}

COMPONENT(GangFounding) {
  Bind<&Self::_inputGangName, &Self::_badges, &Self::_rule, &Self::_myMoney, &Self::_costMoney, &Self::_conditionValue,
       &Self::_levelIcon, &Self::_found, &Self::OnCreatGangClick>(type);
}

void GangFounding::Shown() { _badges->ShowForFounder(); }
// Read anew in each frame, so a change in gems shows without an event.
void GangFounding::Frame() { _myMoney->SetText(std::to_string(GameUtils::GemNum())); }

void GangFounding::ShowTerms(int32_t price, int32_t leastHonour) {
  _costMoney->SetText(std::to_string(price));
  ShowHonourLevel(_levelIcon, _conditionValue, leastHonour);
  _found->SetEnabled(true);
}

void GangFounding::OnCreatGangClick() {
  const std::string name = _inputGangName->Text();
  // The checks run from badge to name, and the first that fails ends the attempt, so the player
  // gets one message at a time.
  if (_badges->IsLocked()) return ErrCodeManager::ShowServerError(BadgeRow::LOCKED_ERROR);
  // The focus goes back to the name when the message closes, not while it is still open.
  if (name.empty()) return TellFounder("GANG_NAME_EMPTY_TIP", {this, [this](int) { _inputGangName->SetFocus(true); }});
  if (!HoldsName(_inputGangName)) return;
  onFound(Wish{name, _badges->Chosen(), _rule->Rule(), _rule->Level()});
}

void GangFounding::OnRefused() { TypeAgain(_inputGangName); }

void GangFounding::Congratulate(Callback<int> onClose) { TellFounder("GANG_SUCESS_CREAT", std::move(onClose)); }

}  // namespace kx
