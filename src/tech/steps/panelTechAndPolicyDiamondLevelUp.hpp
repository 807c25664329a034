/*
 * Declares the dialog that sells one level of a card; _isConfirmed links OnConfirmed, which sets
 * it, to OnAnswered, which reports nothing without it.
 */
#pragma once

#include "tech/steps/CardStepDialog.hpp"

namespace kx {

/// Raises a card by one level.
class panelTechAndPolicyDiamondLevelUp : public CardStepDialog {
  COMPONENT_CLASS(panelTechAndPolicyDiamondLevelUp);

 public:
  static Ref<panelTechAndPolicyDiamondLevelUp> OpenUI(const CardState& info);

 private:
  void Fresh() override;
  void OnConfirmed() override { _isConfirmed = true; }
  void OnAnswered(bool isDone) override;

  Ref<Label> _curLevel, _nextLevel;
  bool _isConfirmed = false;
};

}  // namespace kx
