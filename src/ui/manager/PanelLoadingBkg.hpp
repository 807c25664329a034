#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The picture behind everything while a scene is loaded.
class PanelLoadingBkg : public Component {
  COMPONENT_CLASS(PanelLoadingBkg);

 public:
  /// The game's name.
  void SetTitileVisible(bool visible) { _officialTitle->SetActive(visible); }
  /// The advice to take a rest now and then.
  void SetNeedRestVisible(bool visible) { _needRestObj->SetActive(visible); }

 private:
  Ref<Object> _officialTitle, _needRestObj;
};

}  // namespace kx
