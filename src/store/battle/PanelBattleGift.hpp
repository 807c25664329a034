#pragma once

#include "config/rewards.hpp"
#include "store/pay/IPayChannel.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// A battlefield's gift pack: bought once, for diamonds or money, it pays a prize at each of several levels.
///
///     OpenPopup<PanelBattleGift>({.isDimming = false})->Init(pack.id);
class PanelBattleGift : public Component {
  COMPONENT_CLASS(PanelBattleGift);

 public:
  void Init(int32_t giftId);

 private:
  void OnProducts(const PayFinishedEventArgs& ea);
  /// Also when the window was closed meanwhile.
  static void OnPayFinished(int32_t giftId, const PayFinishedEventArgs& ea);
  void RequestGiftPackageRecieveList();
  void OnPackChange(int32_t giftId);
  void UpdatePanel();
  void OnFillData(const Ref<Object>& line, const path::BattlefieldGiftpackageInfo& prize) const;
  void OnBtnBuy();
  void BuyWithDiamonds();
  void OnBtnGet(Ref<Object> button);
  void OnBtnClose();

  Ref<Label> _title, _content, _price;
  Ref<Object> _partBuy, _diamond, _payNote;
  Ref<PanelScrollView> _scrollView;
  path::BattlefieldGiftpackage _pack;
  ShownList<path::BattlefieldGiftpackageInfo> _data;
};

}  // namespace kx
