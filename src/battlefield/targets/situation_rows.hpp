#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"

/// What the pages of the situation window make their lists of.
namespace kx {

struct BattleRankRewardInfo;
class ExtMission;
class PanelPart_Good;

/// A goal of the battle.
class panelSituationDescItem : public Component {
  COMPONENT_CLASS(panelSituationDescItem);

 public:
  void InitData(const std::string& str) { _label->SetText(str); }

 private:
  Ref<Label> _label;
};

/// A bracket of ranks with what it earns.
class panelSituationRankItem : public Component {
  COMPONENT_CLASS(panelSituationRankItem);

 public:
  /// `index` stripes the list; the player's own bracket stands out.
  void InitData(const BattleRankRewardInfo& info, size_t index, bool isMine);

 private:
  Ref<Label> _title, _wideItem;
  Ref<Grid> _grid;
  Ref<Object> _item;
};

/// A mission of a battlefield for newcomers, and how far it is.
class panelSituationNewbieItem : public Component {
  COMPONENT_CLASS(panelSituationNewbieItem);

 public:
  void InitData(const ExtMission& mission, size_t index);

 private:
  Ref<Label> _missionLabel, _aboutLabel, _percentLabel;
  Ref<SpriteWidget> _mark;
};

/// Goods that the player is to get; a tap tells more about them.
class panelSituationRewardItem : public Component {
  COMPONENT_CLASS(panelSituationRewardItem);

 public:
  /// A slot for each of `goods` that the tables know, with its count in `rewards`.
  static void Fill(const Ref<Object>& row, const Ref<Object>& item, const std::vector<int32_t>& goods,
                   const Map<int32_t, int32_t>& rewards);
  void InitData(int32_t id, int32_t count);

 private:
  Ref<PanelPart_Good> _icon;
  Ref<Label> _num;
};

/// The sign beside the time until a vote is counted anew.
class panelSitiuation_WaitingTime : public Component {
  COMPONENT_CLASS(panelSitiuation_WaitingTime);

 public:
  /// Turns it round once.
  void Play() { Run(Turn()); }

 private:
  Task Turn();

  float fSpeed = 12;  ///< degrees a frame
};

}  // namespace kx
