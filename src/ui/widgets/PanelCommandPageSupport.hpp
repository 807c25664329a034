#pragma once

#include "app/kx.hpp"

namespace kx {

/// Spaces a row of page marks evenly, and centres it on its parent.
class PanelCommandPageSupport : public Component {
  COMPONENT_CLASS(PanelCommandPageSupport);

 public:
  void AddChild(int32_t index, const Ref<Object>& go) const;
  void SetChildrenCount(int32_t count);

 private:
  float _offset = 12;  ///< from one mark to the next
};

}  // namespace kx
