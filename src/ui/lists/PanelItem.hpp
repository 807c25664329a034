#pragma once

#include "app/kx.hpp"
#include "base/any.hpp"

namespace kx {

/// One of the things that a list or a page shows. Its owner hands over what it shows.
class PanelItem : public Component {
  COMPONENT_CLASS(PanelItem);

 public:
  virtual void SetData(const Any& /*data*/) {}
};

}  // namespace kx
