#pragma once

#include "app/Callback.hpp"
#include "engine/ui.hpp"
#include "mission/guide/UIGuide.hpp"

namespace kx {

/// Shows one entry of a guide over the whole screen, whatever object it is attached to: the adjutant's tip, a frame
/// around an area, the hand, and for a forced guide a shade that covers everything but the hand's target.
class PanelGuideNew : public LatestInstance<PanelGuideNew> {
  COMPONENT_CLASS(PanelGuideNew);

 public:
  static Ref<PanelGuideNew> Create(const Ref<Object>& host);

  /// `onTipRead` is called when the player taps the tip.
  void InitGuide(const UIGuideData& data, bool isForce, Callback<> onTipRead = {});
  /// As a tap on the tip does. False when no tip waits for one.
  bool DismissTip();

 private:
  void Late() override { UpdatePosition(); }
  void UpdatePosition();
  void ShowTip();
  void HideTip();
  void FAQClick();

  Ref<Object> _screen;          ///< holds all the rest, in the middle of the screen
  Ref<Object> m_BackTransform;  ///< stands on the hand's target
  Ref<Widget> _focus;           ///< frames that
  Ref<panel_HandMotion> m_panel_HandMotion;
  Ref<Object> m_CoverLayer;          ///< holds the covers
  std::vector<Ref<Widget>> _covers;  ///< four squares
  Ref<Object> _tip, _tipHint;
  Ref<Label> _tipLabel, _faqLabel;
  Ref<Widget> _area;
  Ref<Object> _arrow;

  UIGuideData _data;
  Callback<> _onTipRead;
};

}  // namespace kx
