/*
 * Declares a card that SetData fills as a whole and that the menu afterwards asks for its type and
 * price.
 */
#pragma once

#include "battlefield/actors/ActorKinds.hpp"
#include "city/construction/building_texts.hpp"

namespace kx {

/// The card of a kind of building in the construction menu.
class PanelConstructItem : public Component {
  COMPONENT_CLASS(PanelConstructItem);

 public:
  void SetData(const ls::protocol::army::CreateUnitInfo& info, const Stocks& held);
  void SetToggle(bool flag) { _bg->SetEnabled(flag); }
  int32_t Type() const { return _type; }
  const Stocks& Price() const { return _price; }

 private:
  void ShowPrice(const std::vector<CostLine>& costs);
  void SetCanBuild(bool canBuild);
  void OnShowDetail();

  Ref<Label> _lbName, _lbCondition, _lbTime, _lbHad;
  Ref<TextureWidget> _texIcon;
  Ref<SpriteWidget> _bg;
  Ref<Object> _go_res;
  // ShowPrice uses the first two as its lines, so the template has to provide at least two.
  std::vector<Ref<Object>> _priceLines;
  int32_t _type = 0;
  // Price() hands out a reference to this, so the next SetData changes what its holder sees.
  Stocks _price;
};

}  // namespace kx
