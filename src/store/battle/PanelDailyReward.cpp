/*
 * Shows whether today's gift waits or was claimed, and claims it. The replies to GetDailyBoonUIReq
 * drive the window: each one replaces _data and sets the labels and the button. A claim, whether
 * it succeeds or fails, ends in a new query, so the button follows the server's state.
 */
#include "store/battle/PanelDailyReward.hpp"

#include "app/GameUtils.hpp"
#include "engine/motion/motions.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/server_day.hpp"
#include "ui/widgets/RedPoint.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::pay;

constexpr int32_t BOON_WAITS = 1, BOON_CLAIMED = 2;

}  // namespace

COMPONENT(PanelDailyReward) {
  Bind<&Self::_lbl_freeGemNum, &Self::_lbl_freeHornNum, &Self::_btn_freeGet, &Self::_go_freeGot, &Self::_go_gem,
       &Self::OnGet, &Self::OnClose>(type);
}

void PanelDailyReward::Start() {
  // Stays disabled until the first reply, because OnGet reads _data without testing that it is
  // filled.
  GameUtils::SetButtonState(_btn_freeGet, false);
  SocketWorker::AddProtListener<GetDailyBoonUIRep>(this, &Self::OnGetDailyBoonUIRep);
  CallLater(&Self::BeginNextDay, SecondsToNextDay());
  RefreshPanel();
}

void PanelDailyReward::BeginNextDay() {
  // Each run sets the timer for the following midnight, so a window left open keeps up with the
  // days.
  CallLater(&Self::BeginNextDay, SecondsToNextDay());
  Request<GetDailyBoonUIReq, GetDailyBoonUIRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

void PanelDailyReward::RefreshPanel() { Request<GetDailyBoonUIReq, GetDailyBoonUIRep>(this, {}, {.isRepeated = true}); }

void PanelDailyReward::OnGetDailyBoonUIRep(const GetDailyBoonUIRep::Data& reply) {
  _data = reply;
  GameUtils::SetButtonState(_btn_freeGet, true);
  _lbl_freeGemNum->SetText(std::to_string(reply.normalBoonCrystalCnt));
  _lbl_freeHornNum->SetText(std::to_string(reply.normalBoonHornCnt));
  _btn_freeGet->SetActive(reply.normalBoonState == BOON_WAITS);
  _go_freeGot->SetActive(reply.normalBoonState == BOON_CLAIMED);
}

void PanelDailyReward::OnGet() {
  constexpr int32_t FREE_GIFT = 1;
  Request<GainDailyBoonReq, GainDailyBoonRep>(this, {.boonType = FREE_GIFT})
      .Then([this](const GainDailyBoonRep::Data&) {
        PlayGemEffect();
        GameUtils::SynPlayerGem();
        // Takes the amount from the reply that was on show at the claim, so it must run before
        // RefreshPanel brings a new one.
        GameLobbyManager::hornCnt += _data->normalBoonHornCnt;
        RefreshPanel();
      })
      .Else([this](int32_t) { RefreshPanel(); });
}

void PanelDailyReward::PlayGemEffect() {
  constexpr float RISE = 150;
  const auto gem = Object::Copy(_go_gem, &GetObject());
  gem->SetActive(true);
  // RISE is scaled to the window: at a world scale of 0.5 the gem climbs 75 world units, and
  // halfway, at 37.5, its alpha is 0.5.
  const Vec3 from = _btn_freeGet->WorldPosition(), up{0, RISE * GetObject().WorldScale().y, 0};
  const auto rise = [=](float part) {
    gem->SetWorldPosition(from + up * part);
    gem->Get<Widget>()->SetAlpha(1 - part);
  };
  Glide(gem, 0.0f, 1.0f, rise, {.seconds = 1, .done = [gem] { gem->Destroy(); }});
}

void PanelDailyReward::OnClose() {
  using lobby::protocol::common::RemindKey;
  // Without a reply, or with the gift still waiting, the red dot is left as it is.
  if (_data && _data->normalBoonState != BOON_WAITS && GameLobbyManager::Instance())
    RedPoint::Set(RemindKey::DailyReward, false);
  ClosePopup(this);
}

}  // namespace kx
