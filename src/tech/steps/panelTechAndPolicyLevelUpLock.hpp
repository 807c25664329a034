#pragma once

#include "tech/steps/CardNeeds.hpp"

namespace kx {

/// Tells what is missing for a step that diamonds can't pay for.
class panelTechAndPolicyLevelUpLock : public Component {
  COMPONENT_CLASS(panelTechAndPolicyLevelUpLock);

 public:
  static void OpenUI(const CardState& info);
  void SetData(const CardState& info);

 private:
  void OnCloseClicked();

  Ref<CardNeeds> _needs;
  Ref<Label> _titleLabel, _contentLabel, _btnLabel;
};

}  // namespace kx
