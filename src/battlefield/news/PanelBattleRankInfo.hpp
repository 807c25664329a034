#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class UIGangFlag;

/// The strip with the ranks of the player and his alliance, and the time that is left.
class PanelBattleRankInfo : public LatestInstance<PanelBattleRankInfo> {
  COMPONENT_CLASS(PanelBattleRankInfo);

 public:
  /// Also to be called when the player has joined or left an alliance.
  void UpdatePanel();

 private:
  void Start() override;
  void ShowGangFlag();
  void TimeStopTween();
  void OnBtnMyRank();
  void OnBtnGangRank();
  void OnBtnMap();

  Ref<Label> _lbl_personalRank, _lbl_gangRank, _lbl_time, _lbl_gang;
  Ref<UIGangFlag> _go_gangFlag;
};

}  // namespace kx
