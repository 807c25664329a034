#pragma once

#include "app/kx.hpp"
#include "city/affairs/buildings/build_lists.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A card in the list of a centre's buildings: one that stands or a kind that can be built, with a line that tells what
/// happens to it or what could.
class AffarisBuildBuildItem : public Component {
  COMPONENT_CLASS(AffarisBuildBuildItem);

 public:
  void SetData(const build_lists::BuildId& entry, const build_lists::RightData& data);
  void SetToggle(bool flag) { _bg->SetEnabled(flag); }
  bool GetCanSelect() const { return _canSelect; }

 private:
  void ShowBuilding(const build_lists::CurrBuildInfo& building);
  void ShowKind(const build_lists::CreateUnitInfo& kind);
  void FreshProceIcon(const build_lists::CurrBuildInfo& building);
  void SetCanSelected(bool canBuild);
  void OnShowDetail();

  Ref<Label> _lbName, _lbLv, _lbState, _lbTime, _lbHad;
  Ref<TextureWidget> _texIcon;
  Ref<SpriteWidget> _bg, _product;
  Ref<Slider> _bloodSlider;
  Ref<Object> _repariObj, _maxLevelObj, _kindObj;
  int32_t _type = 0;
  bool _canSelect = true;
};

}  // namespace kx
