/*
 * Two popups that each send an alliance setting to the lobby and, once it has agreed, hand the new
 * value to the callback from `Init` and close. A refusal leaves the callback uncalled. The join
 * rule takes two requests: the present values are fetched and merged with the player's choice,
 * then saved.
 */
#include "alliance/manage/gang_options.hpp"

#include "alliance/membership.hpp"
#include "alliance/widgets/JoinRule.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::gang;

COMPONENT(PanelGangApplyOption) { Bind<&Self::_rule, &Self::OnConfirm, &Self::OnClose>(type); }

void PanelGangApplyOption::Init(int32_t index, int32_t level, Callback<int32_t, int32_t> callback) {
  _rule->Show(_formerRule = index, _formerLevel = level);
  _callback = std::move(callback);
}

/// Both values are sent. The one that the player hasn't changed is to stay as another officer may have set it
/// meanwhile.
void PanelGangApplyOption::OnConfirm() {
  Request<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(this, {}).Always([this](const LobbySelfGangInfoRep::Data& now) {
    if (now.retCode != 0) return;  // the alliance's window takes that
    // Opened with rule 1 and level 10, the player picks level 20 while another officer sets rule
    // 2: rule 2 and level 20 are sent.
    _rule->Show(_rule->Rule() == _formerRule ? now.applyStrategy : _rule->Rule(),
                _rule->Level() == _formerLevel ? now.applyStrategyLevel : _rule->Level());
    // The fetched values become the new starting point. If saving fails, the next attempt would
    // otherwise take a merged value for the player's own choice.
    _formerRule = now.applyStrategy;
    _formerLevel = now.applyStrategyLevel;
    Save();
  });
}

void PanelGangApplyOption::Save() {
  Request<LobbyGangSetApplyStrategy>(this, {.strategy = _rule->Rule(), .strategyLevel = _rule->Level()})
      .Then([this] {
        // The callback belongs to the popup, so it is called before closing.
        _callback(_rule->Rule(), _rule->Level());
        OnClose();
      })
      .Else(FollowGangRefusal);
}

void PanelGangApplyOption::OnClose() { ClosePopup(this); }

COMPONENT(PanelGangAnonymousOption) { Bind<&Self::_named, &Self::_anonymous, &Self::OnConfirm, &Self::OnClose>(type); }

void PanelGangAnonymousOption::Init(bool isSelfAnonymous, Callback<bool> callback) {
  (isSelfAnonymous ? _anonymous : _named)->Set(true);
  _callback = std::move(callback);
}

void PanelGangAnonymousOption::OnConfirm() {
  Request<LobbySetGangAnonymousReq>(this, {.trend = _anonymous->IsOn() ? 1 : 0})
      .Then([this] {
        _callback(_anonymous->IsOn());
        OnClose();
      })
      .Else(FollowGangRefusal);
}

void PanelGangAnonymousOption::OnClose() { ClosePopup(this); }

}  // namespace kx
