#pragma once

#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/globallist.hpp"

namespace kx {

/// An area on the page of buildings: a header that sums up its centres, and their lines, which fold out below it.
class AffarisBuildCityItem : public Component {
  COMPONENT_CLASS(AffarisBuildCityItem);

 public:
  void SetData(const ls::protocol::globallist::CityList& info, bool showDetail,
               const std::optional<protocol::common::MapObjId>& selected);

 private:
  Ref<Label> _name;
  Ref<SpriteWidget> _arrow;
  Ref<Object> _gangItem, _centerObj, _padObj, _grid, _detailObj, _item;
};

}  // namespace kx
