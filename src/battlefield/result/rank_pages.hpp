#pragma once

#include "battlefield/news/PanelWarNewsRank.hpp"

/// The pages of a battle's result with the final rank lists.
namespace kx {

/// A list that asks the server only when the player comes near it.
class ResultRankPage : public Component {
  COMPONENT_CLASS(ResultRankPage);

 public:
  virtual PanelWarNews::TabName Tab() const { return PanelWarNews::PanelWarNews_Rank_Commander; }
  void Activate();

 private:
  Ref<PanelWarNewsRank> _rankScr;
};

/// The commanders.
class PanelNewBattlefieldResult_Page3 : public ResultRankPage {
  COMPONENT_CLASS(PanelNewBattlefieldResult_Page3);
};

/// The alliances.
class PanelNewBattlefieldResult_Page4 : public ResultRankPage {
  COMPONENT_CLASS(PanelNewBattlefieldResult_Page4);

 public:
  PanelWarNews::TabName Tab() const override { return PanelWarNews::PanelWarNews_Rank_Gang; }
};

}  // namespace kx
