#pragma once

#include "app/Callback.hpp"
#include "engine/ui.hpp"
#include "tech/policies/policy_looks.hpp"

namespace kx {

/// Up to three policies to choose one from, beside the rank that the first of them asks for.
class PanelLearnPolicyGroupItem : public Component {
  COMPONENT_CLASS(PanelLearnPolicyGroupItem);

 public:
  /// `level` is the role's. All are grey until `ResetData` tells what is learnt.
  void InitData(int32_t level, PolicyRows ps);
  /// For each policy, whether it is learnt.
  void ResetData(std::vector<bool> isCheckArray);
  void SetDetailCallBack(Callback<int32_t> a) { _onLearnAction = std::move(a); }
  const PolicyRows& Policies() const { return _policies; }

 private:
  bool IsAnyLearnt() const { return std::ranges::count(_isCheckArray, true) > 0; }
  void ShowCards();
  void OnShowPolicyDetail(Ref<Object> card);

  Ref<Label> _lbLevel;
  Ref<SpriteWidget> _militaryRank;
  Ref<Object> _objLock, _policyProto;
  int32_t _level = 0;
  PolicyRows _policies;
  std::vector<bool> _isCheckArray;
  Callback<int32_t> _onLearnAction;
};

}  // namespace kx
