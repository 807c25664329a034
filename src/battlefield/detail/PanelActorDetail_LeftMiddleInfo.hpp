#pragma once

#include "battlefield/detail/PanelActorDetail_Info.hpp"

namespace kx {

/// Whose a building is and was, and how long a city is protected.
class PanelActorDetail_LeftMiddleInfo : public Component {
  COMPONENT_CLASS(PanelActorDetail_LeftMiddleInfo);

 public:
  void SetData(const ObjectDetail& data);

 private:
  Ref<Label> _attributionNameLabel, _centerLabel, _oldAttributionNameLabel, _protectTimeLabel;
  Ref<Object> _oldAttributionObj, _protectObj;
};

}  // namespace kx
