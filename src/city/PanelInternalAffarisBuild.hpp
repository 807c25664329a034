#pragma once

#include <optional>

#include "app/kx.hpp"
#include "protocol/ls/globallist.hpp"

namespace kx {

/// The page of home affairs with the buildings of each city. So far it lists none.
class PanelInternalAffarisBuild : public SceneSingleton<PanelInternalAffarisBuild> {
  COMPONENT_CLASS(PanelInternalAffarisBuild);

 public:
  using CurrBuildInfo = ls::protocol::globallist::CurrBuildInfo;
  using RightData = ls::protocol::globallist::BuildListInfoRes::Data;

  /// An entry of its list: a building that stands, or a kind that can be built.
  struct BuildId {
    bool _isMapObj = false;  ///< it stands on the map already
    std::optional<CurrBuildInfo> _mapInfo;
    std::optional<ls::protocol::army::CreateUnitInfo> _buidInfo;
  };

  /// Goes back to the first centre of its list.
  void LeftSelectFirst() { _selected = 0; }
  /// Forgets the centres that it lists.
  void ClearLeft(bool) { LeftSelectFirst(); }

  // What the commands of buildings read. Pointers are null while there is nothing.
  const BuildId* GetCurRightSelectId() { return _curSelectId ? &*_curSelectId : nullptr; }
  const RightData* GetRightData() const { return _rightData ? &*_rightData : nullptr; }
  void ClearBuildSelect() { _curSelectId.reset(); }

  std::optional<CurrBuildInfo> _curSelectCenterBuildingId;
  std::optional<BuildId> _curSelectId;
  std::optional<RightData> _rightData;

 private:
  size_t _selected = 0;
};

}  // namespace kx
