#pragma once

#include "alliance/season/CupRankRow.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// How a cup of a past season has ended: the first page of its ranking.
class PanelTournamentFinalsRank : public Component {
  COMPONENT_CLASS(PanelTournamentFinalsRank);

 public:
  void Init(int32_t season, int32_t battleId);

 private:
  void OnBtnClose();

  Ref<PanelScrollView> _scrollview;
  Ref<Object> _none;
  ShownList<CupRankRow::Standing> _rows;
};

}  // namespace kx
