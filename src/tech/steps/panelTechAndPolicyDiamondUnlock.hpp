#pragma once

#include "tech/steps/CardStepDialog.hpp"

namespace kx {

/// An unlock as the player has agreed to it.
struct TechAndPolicyDiamondUnlockTDInfo {
  CardState step;
  bool isSale = false;
  int64_t leftSaleTime = 0;  ///< seconds
};

/// Unlocks a card, at its sale price while a sale runs.
class panelTechAndPolicyDiamondUnlock : public CardStepDialog {
  COMPONENT_CLASS(panelTechAndPolicyDiamondUnlock);

 public:
  static Ref<panelTechAndPolicyDiamondUnlock> OpenUI(const CardState& info);

  /// Waits for the lobby's answer.
  static inline auto& _tdInfo = PerWorld<std::optional<TechAndPolicyDiamondUnlockTDInfo>>();
  /// It has come about: tells analytics, once.
  static void UnlockSaveTD();

 private:
  void Fresh() override;
  void OnConfirmed() override;
  void OnAnswered(bool isDone) override;

  Ref<Object> _saleItems;
  Ref<Label> _saleTime, _salePrice, _slaeJiaobiao, _originalPrice, _saleBtnLabel;
};

}  // namespace kx
