#pragma once

#include <array>
#include <map>
#include <optional>

#include "app/kx.hpp"
#include "battlefield/map/frontiers/outlines.hpp"
#include "engine/space/material.hpp"
#include "protocol/client.hpp"
#include "protocol/diplomacy_type.hpp"

namespace kx {

class DiplomacyManager;

/// Draws the borders of what each player holds, in the colour of his relation, and on request those of all territories.
/// It is the last stage of the `FrameUpdateManager`.
class FrontierLoader : public SceneSingleton<FrontierLoader> {
  COMPONENT_CLASS(FrontierLoader);

 public:
  // The player's switches; they take effect at once.
  static bool ShowNation();
  static void ShowNation(bool isShown);
  static bool ShowKeyPoint();
  static void ShowKeyPoint(bool isShown);

  /// Where the borders of those with this relation run, as far as they are drawn yet.
  std::vector<std::vector<Vec3>> DrawnCourses(DiplomacyType relation) const;
  /// The name of the place where a commander may still begin, if this point lies on its plots; else empty.
  std::string FreeStartAt(const Vec3& logicPos) const;

 private:
  using SynTerritoryInfo = client::protocol::SynTerritoryInfo;
  using TerritoryChanged = client::protocol::TerritoryChanged;
  using NotifyRoleGangChange = client::protocol::NotifyRoleGangChange;

  struct GangCamp {
    int64_t _gang = 0;
    int32_t _camp = 0;
  };
  /// All that makes a border look as it does. Those of territories have the relation `COUNT`.
  struct FrontierID {
    DiplomacyType relation;
    bool isClosed = false;
    std::vector<Outline::Corner> corners;

    auto operator<=>(const FrontierID&) const = default;
  };
  struct Frontier {
    std::vector<Vec3> course;
    Ref<Object> object;  ///< none while it waits for its turn
    int32_t layer = -1;  ///< the zoom layer that its width is made for
  };
  using Frontiers = std::map<FrontierID, Frontier>;

  void Start() override;
  void Frame() override;
  void OnSynTerritoryInfo(const SynTerritoryInfo::Data& territories);
  void OnTerritoryChanged(const TerritoryChanged::Data& change);
  void OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change);
  void OnDiplomacyChange(DiplomacyManager&) { _isStale = true; }
  void OnLayerChange(int32_t, int32_t) { _working = true; }

  void UpdateFrontier();
  void AddKeyPointsToBuild(Frontiers& frontiers) const;
  void AddNationsToBuild(Frontiers& frontiers) const;
  void BuildList();
  void CreateOneBoundary(const FrontierID& id, Frontier& frontier);
  void FitWidth(DiplomacyType relation, Frontier& frontier);

  std::optional<Map<int32_t, int64_t>> _lords;  ///< by territory; none until the server has told them
  std::map<int64_t, GangCamp> _gangs;           ///< by player
  Frontiers _frontierObjs;
  std::array<MaterialPtr, static_cast<size_t>(DiplomacyType::COUNT) + 1> _materials;  ///< by relation
  bool _isStale = false;  ///< something has changed in this frame
  bool _working = false;
};

}  // namespace kx
