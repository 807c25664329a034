#pragma once

#include "tech/CardFace.hpp"
#include "tech/CardState.hpp"

namespace kx {

/// A card in the list of the card window: its picture, and how many of the cards for its next step are there.
class TechAndPolicyItem : public Component {
  COMPONENT_CLASS(TechAndPolicyItem);

 public:
  void Init(const CardState& state, bool isNew);
  void SetSelected(bool isSelected) { _spSelected->SetActive(isSelected); }
  int32_t Id() const { return _state.card.id; }

 private:
  void ShowFace();
  void ShowProcess();

  Ref<CardFace> _face;
  Ref<Label> _name, _processLb, _freeTime;
  Ref<Slider> _process;
  Ref<Object> _spSelected, _freeObj, _saleObj, _max, _canUpdate;
  CardState _state;
};

}  // namespace kx
