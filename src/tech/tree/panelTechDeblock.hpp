#pragma once

#include "protocol/lobby/gang.hpp"
#include "tech/CardFace.hpp"
#include "tech/steps/CardNeeds.hpp"

namespace kx {

class panelTechnologyTree;

/// One technology of the tree: its power, figure by figure, and the button that unlocks or raises it. It shows no price
/// in diamonds, so the button works only when nothing is missing.
class panelTechDeblock : public Component {
  COMPONENT_CLASS(panelTechDeblock);

 public:
  void Init(const Card& info, Ref<panelTechnologyTree> parentTree);

 private:
  void Wake() override;
  void OnTree(const CardTree& tree);
  void ShowPower(int32_t formerLevel);

  void AskTechPoints();
  void OnTechPoint(const lobby::protocol::gang::LobbysynTechInfoRep::Data& points);
  void OnButtonClick();
  void OnButtonClick1();
  void OnClose();

  Ref<CardFace> _textureIcon;
  Ref<Label> _name, _powerLabel;
  Ref<SpriteWidget> _spPelIcon;
  Ref<Object> _vokSlider;  ///< the sample of a figure's line
  Ref<Object> _sciencePointTransform, _MaxLevelLabel;
  Ref<CardNeeds> _consumeResourceObj;
  Ref<Button> _buttonObj, _button1Obj;  ///< unlocks, raises
  Ref<panelTechnologyTree> _parentTree;
  CardState _state;
};

}  // namespace kx
