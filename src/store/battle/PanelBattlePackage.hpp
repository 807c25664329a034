#pragma once

#include <optional>

#include "app/kx.hpp"
#include "config/rewards.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/bubble.hpp"

namespace kx {

/// The events window's page for the package that a capital's level brings on offer for a while. It is unlocked with
/// goods, and diamonds stand in for missing ones.
class PanelBattlePackage : public Component {
  COMPONENT_CLASS(PanelBattlePackage);

 public:
  /// Which capital level the shown package belongs to, seen from the player's.
  enum class ePackageState { None, Past, Curr, Future };

  /// Both in milliseconds.
  static int64_t GetEndTime(int32_t rewardId, int64_t timeBegan);
  /// The package of the level that follows this one in the table.
  static std::optional<int32_t> TryGetNextLevel(int32_t sceneID, int32_t curLevel);
  /// Null, and an error in the log, when there is no such package.
  static const path::BattlefieldGiftpackage* GetRewardConf(int32_t rewardId);

 private:
  using L2CGiftNewRep = ls::protocol::bubble::L2CGiftNewRep;

  void Start() override;
  void Shown() override;
  void OnRecvBattlePackageInfo(const L2CGiftNewRep::Data& info);
  void CheckPackageData();
  void InitUI();
  void ShowUnlockButton();
  void TryRefreshPackageRedUI();
  void TryBeginTimeLeftCountDown();
  void OnClickUnlockBtn();
  int32_t Owned(int32_t goods) const;
  double SecondsLeft() const;

  Ref<Object> _rootNode, _nothing, _objUnlockBtn, _rewardItems, _rewardItem;
  Ref<Label> _lblUnlockBtn, _lblLevel, _lblPriceOrig, _lblPriceNow, _lblCountDown, _lblTip, _lblName;
  Ref<TextureWidget> _unlockIcon;

  int32_t _rewardId = 0;
  double _endTime = 0;  ///< game time
  int32_t _packageCapitalLevel = 0, _myCapitalLv = 0;
  Map<int32_t, int32_t> _ownConsumeInfo;
  bool _isBought = false;
  ePackageState _packageState = ePackageState::None;
};

}  // namespace kx
