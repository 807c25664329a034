#pragma once

#include "protocol/lobby/tournament.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The past seasons, the newest first: who won each, and where the own alliance stood.
class PanelTournamentHistoryInfo : public Component {
  COMPONENT_CLASS(PanelTournamentHistoryInfo);

 private:
  using Tournament = lobby::protocol::tournament::TournamentHistoryInfo;

  void Start() override;
  static void OnFillData(const Ref<Object>& row, const Tournament& tournament);
  void OnBtnClose();

  Ref<PanelScrollView> _scrollview;
  Ref<Object> _lbl_tip;
  ShownList<Tournament> _tournaments;
};

}  // namespace kx
