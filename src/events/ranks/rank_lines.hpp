/*
 * Declares the two kinds of line in the rank lists, which serve both as rows and as the player's
 * own line below; Show may be called again at will to give a line another entry.
 */
#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/ranklist.hpp"

namespace kx {

// Named here because the Ref members need no more; rank_lines.cpp includes the full types.
class PanelPart_Rank;
class UIGangFlag;

/// A role in the rank list.
class RoleRankLine : public Component {
  COMPONENT_CLASS(RoleRankLine);

 public:
  void Show(const lobby::protocol::ranklist::RoleRankListBean& role, int32_t place, bool isMyRank);

 private:
  Ref<PanelPart_Rank> _place;
  Ref<TextureWidget> _head;
  Ref<SpriteWidget> _rankIcon, _scoreIcon;
  // _rank takes the name of the role's level and _honour that of its battle score level, while
  // _exp and _score take plain numbers.
  Ref<Label> _name, _gang, _rank, _exp, _honour, _score, _army;
  Ref<Object> _highlight;
};

/// An alliance in the rank list.
class GangRankLine : public Component {
  COMPONENT_CLASS(GangRankLine);

 public:
  void Show(const lobby::protocol::ranklist::GangRankListBean& gang, int32_t place, bool isMyRank);

 private:
  Ref<PanelPart_Rank> _place;
  Ref<UIGangFlag> _badge;
  Ref<Label> _name, _number, _leader, _members, _level, _exp, _awardLevel, _score;
  Ref<Object> _stars, _highlight;
};

}  // namespace kx
