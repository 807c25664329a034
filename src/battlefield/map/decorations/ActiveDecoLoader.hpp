#pragma once

#include "app/kx.hpp"
#include "battlefield/map/data/MapDataSet.hpp"

namespace kx {

/// Puts up all decorations of the map that have a behaviour, once, when the battle begins.
class ActiveDecoLoader : public SceneSingleton<ActiveDecoLoader> {
  COMPONENT_CLASS(ActiveDecoLoader);

 private:
  void Start() override;
  void CreateDecoObject(const path::ActiveDecoration& decoration);
};

}  // namespace kx
