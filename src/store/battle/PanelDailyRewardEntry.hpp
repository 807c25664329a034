#pragma once

#include <vector>

#include "config/rewards.hpp"
#include "store/battle/GiftPackStates.hpp"

namespace kx {

/// The buttons of a battle's screen that lead to gifts: one for each pack of the battlefield, one for the day's events,
/// and those for the store's offer and for binding the account.
class PanelDailyRewardEntry : public Component {
  COMPONENT_CLASS(PanelDailyRewardEntry);

 public:
  // In the order of their tables.
  static std::vector<path::BattlefieldGiftpackage> GetBattleGiftList(int32_t battleId);
  static std::vector<path::BattlefieldGiftpackageInfo> GetBattlefieldGiftpackageInfoList(int32_t giftId);
  /// Whether a prize of the pack waits for a player of this level.
  static bool CanReceiveGift(int32_t giftId, const GiftPackStates::State& data, int32_t level, bool& allReceived);

  void SetAccountBtn(bool isShow) { _btn_account->SetActive(isShow); }

 private:
  void Start() override;
  void AskForNextPack();
  void OnPackChange(int32_t giftId);
  void OnSynMainPlayer();
  void RefreshButtons();

  void OnBtnDailyClick();
  void OnBtnGift(Ref<Object> button);
  void OnBtnAd();
  void OnBtnAccount();

  Ref<Object> _btn_account, _btn_gift, _btn_ad;
  std::vector<path::BattlefieldGiftpackage> _giftList;
  std::vector<Ref<Object>> _giftButtons;  ///< one for each of them
  size_t _giftIndex = 0;                  ///< the pack that is being asked for at the start
  int32_t _playerLevel = 0;
};

}  // namespace kx
