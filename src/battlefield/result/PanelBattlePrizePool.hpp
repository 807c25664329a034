#pragma once

#include "protocol/ls/prizepool.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The prize pool of a battle between alliances: how full it is, the phases through which it grows, and what the player
/// and his alliance would get of it.
class PanelBattlePrizePool : public Component {
  COMPONENT_CLASS(PanelBattlePrizePool);

 private:
  using PhaseInfo = ls::protocol::prizepool::PhaseInfo;
  using PrizePoolInfoRes = ls::protocol::prizepool::PrizePoolInfoRes;

  void Start() override;
  void OnPrizePoolInfoRes(const PrizePoolInfoRes::Data& data);
  void ShowBar(const List<PhaseInfo>& phases);
  void OnFillData(const Ref<Object>& row, const PhaseInfo& phase) const;
  void OnInfo();
  void OnLookRank();
  void OnClose();

  int64_t _total = 0;
  ShownList<PhaseInfo> _phases;

  Ref<PanelScrollView> _scrollView;
  Ref<Label> _totalPrize, _gangRank, _gangPrize, _myRank, _myPrize;
  Ref<Slider> _bar;
  Ref<Grid> _steps;
  Ref<Object> _step, _none;
};

/// On the button that opens it, which single commanders have no use for.
class PrizePoolButton : public Component {
  COMPONENT_CLASS(PrizePoolButton);

 private:
  void Start() override;
};

}  // namespace kx
