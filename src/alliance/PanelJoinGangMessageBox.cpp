/*
 * Runs the box that offers to join or found an alliance. On Start it gives way to the guide, then
 * looks whether the role has been taken in meanwhile, and asks how long it must still wait. The
 * wait sets showJoinGang, which CalmPrompt reads for labels elsewhere. Both buttons lead through
 * OpenList, which prefers the window of an alliance the player already has.
 */
#include "alliance/PanelJoinGangMessageBox.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/field/join/PanelJoinGang.hpp"
#include "alliance/field/manage/PanelManageGang.hpp"
#include "alliance/join/PanelLobbyJoinGang.hpp"
#include "alliance/membership.hpp"
#include "app/GameUtils.hpp"
#include "app/Preference.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "battlefield/news/PanelBattleRankInfo.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/mission.hpp"
#include "engine/motion/tween.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelJoinGangMessageBox) {
  Bind<&Self::_tip, &Self::_lbl_gem, &Self::_join, &Self::_found, &Self::OnConfirm, &Self::OpenCreatGang,
       &Self::OnClose>(type);
}

void PanelJoinGangMessageBox::Open() { OpenPopup<PanelJoinGangMessageBox>({.isDimming = false}); }

void PanelJoinGangMessageBox::OfferInBattle() {
  if (LobbyGuideManager::IsBeginner() || !GameUtils::IsInBattle()) return;
  // IsHeldBackByGuide comes last because it counts a try, which a player with an alliance
  // shouldn't use up. Letting the box through counts nothing, so Start can ask again.
  if (GameLobbyManager::EnterBattleData.gangId < 1 && !IsHeldBackByGuide()) Open();
}

void PanelJoinGangMessageBox::Wake() {
  constexpr int32_t JOINING_TASK = 100001;
  // The config sets may not be loaded yet; the box then opens without a reward.
  const auto* task = ResourceLoader::HasConfigSets()
                         ? ResourceLoader::ConfigSets().GetConfig<path::TActivityTask>().Get(JOINING_TASK)
                         : nullptr;
  const auto rewards = ParseRows(task ? task->reward.Stored() : "", "|", ",");
  // Only the first row is shown, and its second number is the amount: "5,200|7,1" shows 200. The
  // label's parent is hidden along with it when there is none.
  const bool hasReward = !rewards.empty() && rewards[0].size() >= 2;
  _lbl_gem->GetObject().Parent()->SetActive(hasReward);
  if (hasReward) _lbl_gem->SetText(std::to_string(rewards[0][1]));
}

/// In a battle the box stays closed until the guide has come far enough. A player who tries three times ends the guide.
bool PanelJoinGangMessageBox::IsHeldBackByGuide() {
  constexpr int32_t PATIENCE = 3;
  if (!GameUtils::IsInBattle()) return false;
  const auto guide = LobbyGuideManager::Instance();
  if (!LobbyGuideManager::CanSituationGuide() && (guide->IsDone(GuideStepEnum::Step4) || _clickNum >= PATIENCE))
    return false;
  // The first two tries bring the count to 1 and 2. The third reaches 3, stores the preference and
  // saves Step13, but is still turned down; a later one passes once CanSituationGuide is false.
  if (++_clickNum >= PATIENCE) {
    Preference<int32_t>("CanSituationGuide_{0}").For(GameLobbyManager::EnterBattleData.userId) = 1;
    guide->RequestSaveStep(GuideStepEnum::Step13);
  }
  return true;
}

void PanelJoinGangMessageBox::Start() {
  using namespace lobby::protocol::gang;
  using namespace lobby::protocol::login;
  if (IsHeldBackByGuide()) {
    UIManager::ShowErrorMessage(Localization::Get("GANG_AFTER_GUIDE"));
    // Closes directly and not by OnClose, as nothing has changed that the other screens would have
    // to show.
    return ClosePopup(this);
  }
  // The alliance may have accepted the role without the game having heard of it.
  if (GameLobbyManager::EnterBattleData.gangId <= 0) {
    Request<LobbySynRoleInfoReq, LobbySynRoleInfoRep>(this, {}, {.isMasked = false, .isRepeated = true})
        .Then([this](const LobbySynRoleInfoRep::Data& role) {
          // Comes first, since LeadToOwnGang goes by the game's own record and gets nothing from
          // this reply.
          SetRoleGang(role.gangId, role.gangName, role.gangBadge);
          // The home screen tells of a new alliance itself, and leads to its window.
          if (role.state == 1 && role.gangId > 0 && PanelGameLobby::Instance()) return OnClose();
          LeadToOwnGang();
        });
  }
  // The time comes in milliseconds: 4500 gives 4 seconds, and anything below 1000 counts as no
  // wait.
  Request<LobbyGangLimitTimeReq, LobbyGangLimitTimeRep>(this, {}, {.isMasked = false, .isRepeated = true})
      .Then([this](const LobbyGangLimitTimeRep::Data& reply) { ShowCoolDown(reply.time / 1000); });
}

void PanelJoinGangMessageBox::CalmPrompt(const Ref<Label>& prompt) {
  if (showJoinGang) return;
  const auto blinking = prompt->GetObject().Get<TweenColor>();
  // The tween keeps running, but from white to white. The label must carry a TweenColor.
  blinking->from = blinking->to = {1, 1, 1, 1};
}

bool PanelJoinGangMessageBox::LeadToOwnGang() {
  // Membership is kept apart: the battle's player has one alliance id, the lobby's data another.
  if (GameUtils::IsInBattle()) {
    if (PlayerManager::Instance()->MainPlayer()._ganId <= 0) return false;
    PanelManageGang::Open();
  } else {
    if (GameLobbyManager::EnterBattleData.gangId <= 0) return false;
    PanelLobbyManageGang::Open();
  }
  OnClose();
  return true;
}

void PanelJoinGangMessageBox::ShowCoolDown(int64_t seconds) {
  showJoinGang = seconds <= 0;
  _tip->GetObject().SetActive(!showJoinGang);
  _join->SetEnabled(showJoinGang);
  _found->SetEnabled(showJoinGang);
  if (showJoinGang) return;
  // When the time is up the method calls itself with 0, which hides the tip, enables both buttons
  // and sets showJoinGang again.
  Countdown::Start(_tip, static_cast<double>(seconds), {this, [this] { ShowCoolDown(0); }}, [](int64_t left) {
    return Format(Localization::Get("QuiteGangTip"), UtilityTools::SetTimeText(left / 1000));
  });
}

void PanelJoinGangMessageBox::OpenList(std::string_view tab) {
  // The player may have been accepted while the box was open. The callback isn't called then, as
  // no list opens.
  if (LeadToOwnGang()) return;
  OnClose();
  if (GameUtils::IsInBattle()) {
    OpenPopup<PanelJoinGang>()->InitTab(tab);
  } else {
    OpenPopup<PanelLobbyJoinGang>()->InitTab(tab);
  }
  // A member used after OnClose, so closing must not free the box before this call has ended.
  _callback();
}

void PanelJoinGangMessageBox::OnClose() {
  ClosePopup(this);
  if (const auto ranks = PanelBattleRankInfo::Instance()) ranks->UpdatePanel();
  PanelGameLobby::UpdateRoleInfo();
}

}  // namespace kx
