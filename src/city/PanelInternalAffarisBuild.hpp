#pragma once

#include <optional>

#include "app/kx.hpp"
#include "protocol/ls/globallist.hpp"

namespace kx {

/// The page of home affairs with the buildings of each city. So far it lists none.
class PanelInternalAffarisBuild : public SceneSingleton<PanelInternalAffarisBuild> {
  COMPONENT_CLASS(PanelInternalAffarisBuild);

 public:
  /// An entry of the list of buildings.
  struct BuildId {
    bool _isMapObj = false;  ///< it stands on the map already
    std::optional<ls::protocol::globallist::CurrBuildInfo> _mapInfo;
  };

  /// The chosen entry, or null.
  const BuildId* GetCurRightSelectId() { return _rightSelected ? &*_rightSelected : nullptr; }
  /// Goes back to the first centre of its list.
  void LeftSelectFirst() { _selected = 0; }

 private:
  size_t _selected = 0;
  std::optional<BuildId> _rightSelected;
};

}  // namespace kx
