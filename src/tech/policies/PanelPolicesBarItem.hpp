#pragma once

#include "app/Callback.hpp"
#include "config/tech.hpp"
#include "tech/CardFace.hpp"
#include "tech/policies/PolicyNewInfo.hpp"

namespace kx {

/// A policy in the lists of a battle, with its points and its cool-down; the piece `PolicyEntry`.
///
///     entry.InitData(policy, info.GetLastUseTime(), {this, &Self::OnRelease}, info.GetType());
class PanelPolicesBarItem : public Component {
  COMPONENT_CLASS(PanelPolicesBarItem);

 public:
  using ReleaseAction = Callback<const path::Policy&, Ref<PanelPolicesBarItem>>;

  /// `p` is a row of the table, `timeLeft` in seconds. A tap calls `releaseAction`; on a policy that is only on sale it
  /// leads to its card.
  void InitData(const path::Policy& p, int64_t timeLeft, ReleaseAction releaseAction, PolicyType policytype);
  int32_t PolicyId() const { return _policy ? _policy->id : 0; }
  bool Shows(int32_t level, PolicyType type) const { return _policy && _policy->level == level && _curType == type; }
  /// It was used: its whole cool-down begins.
  void ResetTime();
  void CoolDown(int64_t seconds);
  void SetPolicyPointColor();
  /// Off while it is being cast. The end of a cool-down turns it on as well.
  void SetTouchable(bool isTouchable);

 private:
  void Wake() override;
  void OnItemClick();

  Ref<CardFace> _face;
  Ref<Label> _lbPPoint, _lbTime, _lpName;
  Ref<SpriteWidget> _spMask;
  Ref<Object> _freeObj, _costObj, _saleObj;
  const path::Policy* _policy = nullptr;
  PolicyType _curType = PolicyType::Have;
  ReleaseAction _releaseAction;
};

}  // namespace kx
