#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelWarNewsSituation;
class TabStrip;

/// The window with the rank lists of a battle and the way to its victory. A page asks the server when it is first
/// shown.
///
///     PanelWarNews::Open()->JumpToTab(PanelWarNews::PanelWarNews_Rank_City);
class PanelWarNews : public Component {
  COMPONENT_CLASS(PanelWarNews);

 public:
  enum TabName : int32_t {
    PanelWarNews_Rank_Commander,
    PanelWarNews_Rank_City,
    PanelWarNews_Rank_Fight,
    PanelWarNews_Rank_Gang,
    PanelWarNewsSituation
  };

  static Ref<PanelWarNews> Open();
  void JumpToTab(TabName tabName);
  /// Hides the tabs, or shows them again.
  void SetTabs();
  /// The red point on the second tab.
  void UpdateTip(bool haveNew) { _tip->SetActive(haveNew); }

  /// Colours a bar of victory points by how full it is. On the battle's own screen it is tinted, elsewhere it gets
  /// another picture.
  static void SetProgressColor(const Ref<Slider>& progress, bool isMainUI);
  static void SetProgressColor(const Ref<SpriteWidget>& spr_f, float value, bool isMainUI);

 private:
  void Wake() override;
  void OnBtnClose();

  Ref<TabStrip> _tab;
  Ref<Object> _tip;
  Ref<kx::PanelWarNewsSituation> _situation;
};

}  // namespace kx
