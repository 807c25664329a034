/*
 * Shows the month's sign-in rewards, signs the role in and keeps the red marks up to date. Asking
 * for the state and signing in bring the same kind of reply, and OnRecvShowCheckIn redraws
 * everything from it. A click leaves the reward window waiting in OnCheckInSucc, which runs once a
 * reply turns the day from unsigned to signed. A timer asks for the state again whenever a new day
 * begins.
 */
#include "events/check_in/PanelDailyCheckIn.hpp"

#include "app/GameUtils.hpp"
#include "base/clock.hpp"
#include "config/goods.hpp"
#include "events/PanelEvents.hpp"
#include "events/check_in/PanelDailyCheckIn_Item.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/battle/PanelDailyReward.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/time/server_day.hpp"

namespace kx {

using lobby::protocol::login::LobbyDailySignReq;

COMPONENT(PanelDailyCheckIn) {
  Bind<&Self::_gridItems, &Self::_templateItems, &Self::_lblResetTime, &Self::_lblSignedTimes, &Self::_hint,
       &Self::OnDailyGift>(type);
}

// Takes the day just before the first of next month, which gets leap years right. In December, 12
// / 12 adds a year and 12 % 12 + 1 gives January; in February, 2 / 12 adds nothing and 2 % 12 + 1
// gives March.
int32_t PanelDailyCheckIn::GetDaysInMonth() {
  const Date today(Clock::LocalNow());
  const Date firstOfNext(today.year + today.month / 12, today.month % 12 + 1, 1);
  return Date(firstOfNext.Ticks() - 1).day;
}

void PanelDailyCheckIn::Start() {
  SocketWorker::AddProtListener<LobbyDailySignRes>(this, &Self::OnRecvShowCheckIn);
  CallLater(&Self::BeginNextDay, SecondsToNextDay());
  RequestState();
}

void PanelDailyCheckIn::BeginNextDay() {
  // The timer is set again on each run, before the request, so the next day is awaited whatever
  // becomes of this one's reply.
  CallLater(&Self::BeginNextDay, SecondsToNextDay());
  Request<LobbyDailySignReq, LobbyDailySignRes>(this, {.sign = false}, {.isMasked = false, .isRepeated = true});
}

void PanelDailyCheckIn::RequestState() {
  Request<LobbyDailySignReq, LobbyDailySignRes>(this, {.sign = false}, {.isRepeated = true});
}

void PanelDailyCheckIn::TryRequestGetReward(const path::DailySign& day) {
  // After a failure the state is asked for, since the sign-in may have counted all the same.
  // OnCheckInSucc stays in place, so the reward is still shown if that reply says so.
  Request<LobbyDailySignReq, LobbyDailySignRes>(this, {.sign = true}).Else([this](int32_t) { RequestState(); });
  OnCheckInSucc = {nullptr, [day] {
                     const ShowInfo reward{day.goodsId, day.CountFor(GameLobbyManager::RoleData.vipLevel)};
                     PanelGoodsResultShow::ShowSinglePageGetGoods({reward}, {}, "dailyLoginReward");
                   }};
}

void PanelDailyCheckIn::OnRecvShowCheckIn(const LobbyDailySignRes::Data& reply) {
  // The exchange stores the new state and yields the old, so a second reply for a day already
  // signed doesn't count as signing in. An unsigned reply on the next day makes the change
  // possible again.
  const bool hasJustSigned = !std::exchange(_signedToday, reply.isSign) && reply.isSign;
  GameUtils::SynPlayerGem();
  UpdateCheckInUI(reply.signNum, reply.isSign);
  TryRefreshRed();
  // The callback is taken out before it runs, so it can't show the same reward twice.
  if (hasJustSigned) std::exchange(OnCheckInSucc, {})();
}

void PanelDailyCheckIn::UpdateCheckInUI(int32_t signedNum, bool signedToday) {
  using Tile = PanelDailyCheckIn_Item;
  const int32_t dayCount = GetDaysInMonth();
  std::vector<path::DailySign> days;
  for (int32_t day = 1; day <= dayCount; ++day) {
    // A day without a row in the table gets no tile.
    if (const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TDailySign>().Get(day)) days.push_back(*row);
  }
  FillRows<Tile>(_gridItems, _templateItems, days, [&](Tile& tile, const path::DailySign& day) {
    // Tiles follow the number of sign-ins, not the calendar. With 4 sign-ins and today still open,
    // tiles 1 to 4 are signed, 5 can be signed and the rest can't; once today is signed the count
    // is 5, and tile 6 has to wait.
    const bool isDue = !signedToday && day.id - 1 == signedNum;
    // The day is captured by value, because the list it comes from is gone when the tile is
    // clicked.
    tile.InitItem(day, {this, [this, day] { TryRequestGetReward(day); }});
    tile.UpdateItem(isDue ? Tile::CanSign : day.id <= signedNum ? Tile::Signed : Tile::CannotSign);
  });
  // Today isn't counted: on the 30th of a month with 31 days this is 1, and on the last day 0.
  const int32_t daysLeft = dayCount - Date(Clock::LocalNow()).day;
  _lblResetTime->SetText(UtilityTools::CountOf(daysLeft, "PanelDailyCheckIn_ResetTime"));
  _lblSignedTimes->SetText(std::to_string(signedNum));
  _hint->SetKey(signedToday ? "PanelDailyCheckIn_HintDone" : "PanelDailyCheckIn_Hint");
}

void PanelDailyCheckIn::OnDailyGift() { OpenPopup<PanelDailyReward>(); }

void PanelDailyCheckIn::TryRefreshRed() {
  PanelEvents::TryUpdateRedOnMainUI(PanelEvents::DailyCheckIn, !_signedToday);
  // The events window need not exist at this moment, so its mark is set only if there is an
  // instance; the main screen's is set either way.
  if (const auto events = PanelEvents::Instance()) events->UpdateRed(PanelEvents::DailyCheckIn, !_signedToday);
}

}  // namespace kx
