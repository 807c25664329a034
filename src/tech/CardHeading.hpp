#pragma once

#include "tech/CardFace.hpp"
#include "tech/CardState.hpp"

namespace kx {

/// What a card is, at the top of every window about it: picture, name, quality and type.
class CardHeading : public Component {
  COMPONENT_CLASS(CardHeading);

 public:
  void Show(const CardState& state, int32_t level);
  CardFace& Face() const { return *_face; }

 private:
  Ref<CardFace> _face;
  Ref<Label> _lbName, _lbType, _lbQualityName;
  Ref<SpriteWidget> _spQualityName;
};

}  // namespace kx
