#pragma once

#include "app/kx.hpp"

namespace kx {

/// The page of home affairs with the buildings of each city. So far it lists none.
class PanelInternalAffarisBuild : public SceneSingleton<PanelInternalAffarisBuild> {
  COMPONENT_CLASS(PanelInternalAffarisBuild);

 public:
  /// Goes back to the first centre of its list.
  void LeftSelectFirst() { _selected = 0; }

 private:
  size_t _selected = 0;
};

}  // namespace kx
