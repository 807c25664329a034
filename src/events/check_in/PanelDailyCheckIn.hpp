#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/login.hpp"

namespace kx {

namespace path {
struct DailySign;
}

/// The events window's page on which the player checks in once a day: a tile for each day of the month.
class PanelDailyCheckIn : public Component {
  COMPONENT_CLASS(PanelDailyCheckIn);

 public:
  /// By the device's calendar.
  static int32_t GetDaysInMonth();

  /// The other thing that he gets once a day.
  void OnDailyGift();

 private:
  using LobbyDailySignRes = lobby::protocol::login::LobbyDailySignRes;

  void Start() override;
  void BeginNextDay();
  void RequestState();
  void TryRequestGetReward(const path::DailySign& day);
  void OnRecvShowCheckIn(const LobbyDailySignRes::Data& reply);
  void UpdateCheckInUI(int32_t signedNum, bool signedToday);
  void TryRefreshRed();

  Ref<Object> _gridItems, _templateItems;
  Ref<Label> _lblResetTime, _lblSignedTimes, _hint;
  bool _signedToday = false;
  Callback<> OnCheckInSucc;  ///< waits for the reply that tells of the check-in
};

}  // namespace kx
