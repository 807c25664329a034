#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/tournament.hpp"

namespace kx {

class PanelPart_Rank;
class UIGangFlag;

/// An alliance in the ranking of a cup: the piece `CupRank`.
class CupRankRow : public Component {
  COMPONENT_CLASS(CupRankRow);

 public:
  using Standing = lobby::protocol::tournament::TournamentGangScoreRankInfo;

  /// `battleId` is the cup's battlefield. A rank below 1 says that the alliance hasn't played for it.
  void Show(const Standing& standing, int32_t battleId);

 private:
  Ref<Object> _highlight, _unjoin;
  Ref<PanelPart_Rank> _place;
  Ref<UIGangFlag> _flag;
  Ref<SpriteWidget> _cup;
  Ref<Label> _change, _name, _leader, _championCount, _cityNum, _cupNum;
};

}  // namespace kx
