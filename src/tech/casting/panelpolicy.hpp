#pragma once

#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"
#include "tech/casting/PolicyCaster.hpp"

namespace kx {

class VipBonus;

/// The drawer at the right of a battle's screen: the player's policy points, the button that claims more, and the
/// policies that he has, may try or could buy.
class panelpolicy : public PolicyCaster {
  COMPONENT_CLASS(panelpolicy);

 public:
  /// It is on the screen, or on its way there.
  static inline auto& _bShow = PerWorld<bool>(true);
  /// Tells whether policy points can be claimed.
  static inline auto& OnPolicyAcceptStateChange = PerWorld<Event<bool>>();

  static Ref<panelpolicy> CreatePanelPolicy();
  /// Neither does anything during a slide, and it doesn't come in while a target is chosen.
  void ShowPanel();
  void HidePanel();
  /// Shows the points, and builds the list anew when forced, or when a policy isn't in it as what it is now.
  void InitData(bool foreUpdate);
  /// Lists the policies of this map as owned ones, each with the seconds of its cool-down.
  void RefreshPolicy(const Map<int32_t, int64_t>& pp);

 private:
  void Wake() override;
  void finshMove();
  void OnShowConfirmDialog(const path::Policy& p, Entry t) override;
  void OnChoosing(bool isChoosing) override;
  void OnPlayerChange() { InitData(false); }
  void ArrangeEntries();

  void ShowPoints();
  void OnNotifyCurrPolicyPoint(const ls::protocol::policy::NotifyCurrPolicyPoint::Data& news);
  void OnRecvUpdateUserData(const ls::protocol::policy::CheckPolicyItemRep::Data& reply);
  void OnResetPolicyInfoRep(const ls::protocol::policy::ResetPolicyInfoRep::Data& offer);

  void OnRecvUpdateCountDown(const ls::protocol::policy::ReceivePolicyRep::Data& reply);
  int32_t SecondsToClaim() const;
  void RefreshTimeCountDown();
  void OnClickGetPolicyBtn();

  void OnResetPPClick();
  void OnlearnPolicy();

  Ref<TweenPosition> _popUpMenuPosition;
  Ref<Label> _lbPolicyPoint, _lblCountDown, _lblLearnBtn;
  Ref<Slider> _spSlider;
  Ref<Button> _objLearnBtn;
  Ref<VipBonus> _vipBonus;
  Ref<Object> _objCountDown, _objRed, _nothing;
  float _distance = 0;  ///< of a slide
  bool _bisRuning = false;
  int64_t _policyRefreshTime = 0;  ///< of the next claim, by the server's clock
};

}  // namespace kx
