#pragma once

#include <vector>

#include "alliance/tech/GangTechFacts.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// The lines to a card of the tree from the cards that it builds on. It lies on the card, and draws beyond it.
class GangTechLinks : public Widget {
  COMPONENT_CLASS(GangTechLinks);

 public:
  struct Link {
    Vec2 from;  ///< the other card's middle as seen from this one's, with y down
    bool isStudied = false;
  };
  std::vector<Link> links;

  void Draw(Canvas& canvas) const override;
  bool IsPicture() const override { return true; }
};

struct GangBuildingInfo;

/// The alliance's technologies as cards in three rows, with lines from what each builds on. Only the columns in view
/// exist.
class PanelGangTechTree : public Component {
  COMPONENT_CLASS(PanelGangTechTree);

 private:
  void Wake() override;
  void Start() override;
  void OnBuildingUpgrade(const GangBuildingInfo& building);
  void RefreshTree();
  void RefreshSoon();
  void OnLobbyGangTechInfoTreeRep(const GangTechTree& reply);
  void SetCardContent(const Ref<Object>& cell, const GangTech* tech);
  void SetCardLine(const Ref<Object>& card, const GangTech& tech) const;
  void OnCardClick(Ref<Object> card);
  void OnInfoClosed(bool modified);
  void OnHelp();
  void OnClose();

  Ref<PanelScrollView> _treeRoot;
  Ref<Label> _lbTechPoint, _lbGold;

  std::vector<const GangTech*> _nodes;  ///< column by column from the top; null for empty places
  GangTechTree _data;
  double _studyEnd = 0;  ///< by `Clock::RealTime`
  Ref<Component> _info;  ///< the window of a technology
  bool _delayRefresh = false;
};

}  // namespace kx
