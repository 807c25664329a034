#pragma once

#include "battlefield/map/data/MapDataSet.hpp"

namespace kx {

/// The behaviour of a decoration that does something. It is a component of its model.
class IActiveDeco {
 public:
  virtual void InitActiveDeco(const kxio::Map<kxio::Text, kxio::Text>& attributes, const path::Vec3& scale) = 0;

 protected:
  ~IActiveDeco() = default;
};

}  // namespace kx
