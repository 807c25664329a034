#pragma once

#include <array>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/globallist.hpp"

namespace kx {

/// The line of a centre in the list of areas.
class AffarisBuildCityDetailItem : public Component {
  COMPONENT_CLASS(AffarisBuildCityDetailItem);

 public:
  using CityAreaCenter = ls::protocol::globallist::CityAreaCenter;
  /// Those for buildings, weapons and troops.
  using Queues = std::array<ls::protocol::globallist::QueueState, 3>;

  static Queues QueuesOf(const CityAreaCenter& centre) {
    return {centre.buildQueue, centre.armamentQueue, centre.armyQueue};
  }
  /// Shows their free places in the piece `IdleQueues`.
  static void ShowQueues(const Ref<Object>& indicators, const Queues& queues);

  void SetData(const CityAreaCenter& info, bool isSelected);
  const protocol::common::MapObjId& Id() const { return _info.id; }

 private:
  void OnItemClicked();
  void OnFindClicked();

  Ref<Label> _name;
  Ref<Object> _centerObj, _maxLevelObj, _selectBg, _padObj, _grid;
  CityAreaCenter _info;
};

}  // namespace kx
