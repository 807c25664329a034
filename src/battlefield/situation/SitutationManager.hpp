#pragma once

#include <optional>
#include <string>

#include "app/kx.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "battlefield/situation/SituationDatas.hpp"

namespace kx {

/// Keeps the situation map as it was painted last in a file, so that the next opening paints only what has changed.
class SitutationManager : public SceneSingleton<SitutationManager> {
  COMPONENT_CLASS(SitutationManager);

 public:
  static constexpr const char* FILE_NAME = "situation.k9sd";

  /// Opens the situation map.
  static void ShowPanel();

  /// Fills `SituationData`. A file that is missing, damaged or of another battlefield gives a fresh record.
  void LoadSituationData();
  /// Writes `SituationData` and drops it. A disk that fails costs only the next opening's time.
  void SaveSituationData();
  /// The map is painted anew the next time that it opens.
  void ResetLastTime() { LastSitutationTime = "0"; }

  std::optional<client::SituationDatas> SituationData;
  Map<int32_t, path::SubAreaCut> SubAreaCuts;  ///< the pixels of each territory
  std::string LastSitutationTime = "0";        ///< local time, as "yyyyMMddHHmm"

 private:
  void Start() override { Run(BeginBattle()); }
  Task BeginBattle();
};

}  // namespace kx
