#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/ls/globallist.hpp"

/// What the lists on the page of buildings hold, and in which order.
namespace kx::build_lists {

using ls::protocol::army::CreateUnitInfo;
using ls::protocol::globallist::CityList;
using ls::protocol::globallist::CityListArea;
using ls::protocol::globallist::CurrBuildInfo;
using RightData = ls::protocol::globallist::BuildListInfoRes::Data;

/// An entry of the list of buildings: one that stands, or a kind that can be built.
struct BuildId {
  bool _isMapObj = false;  ///< it stands on the map already
  std::optional<CurrBuildInfo> _mapInfo;
  std::optional<CreateUnitInfo> _buidInfo;
  int32_t _mapType = CityListArea::City;  ///< of the area that its centre belongs to

  bool IsSame(const BuildId& other) const;
  /// Tells it from the others at its centre.
  int32_t Id() const { return _isMapObj ? _mapInfo->mapObjId.instance : -_buidInfo->type; }
};

enum class OrderType : int32_t {
  Type = 1,   ///< by kind
  Common = 2  ///< by what needs the player most
};

/// The capital's area comes first, and in each area the city.
void SortCities(List<CityList>& areas);
std::vector<BuildId> ListBuildings(const RightData& data, OrderType order, int32_t mapType);
/// The buildings whose work takes up a build queue, by when it began.
std::vector<CurrBuildInfo> ListWorks(const RightData& data);

bool IsCentreKind(int32_t weapType);
/// Null where there is none among the buildings.
const CurrBuildInfo* FindCentre(const RightData& data);
/// The number of plots around a centre; 0 for none.
int32_t PlotsOf(const CurrBuildInfo* centre);
/// A ruin, or at work on itself in a way that keeps all around it waiting.
bool IsBlocked(const CurrBuildInfo& centre);
/// Whether there is a next level, its conditions are met and its price is at hand.
bool CanLevelUpOrBuild(const RightData& data, const CurrBuildInfo& building);
bool CanLevelUpOrBuild(const RightData& data, const CreateUnitInfo& kind);
/// What a building is at, in words; empty for nothing.
std::string WorkName(const CurrBuildInfo& building);

}  // namespace kx::build_lists
