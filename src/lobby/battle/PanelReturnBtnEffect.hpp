#pragma once

#include <deque>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Lets pictures fly into the cells of a grid, one after the other.
class PanelReturnBtnEffect : public Component {
  COMPONENT_CLASS(PanelReturnBtnEffect);

 public:
  /// `type` is the number of the cell.
  void Add(TexturePtr picture, int type) { _flights.push_back({std::move(picture), type}); }
  /// Does nothing while they fly.
  void PlayAnimationAll();

 private:
  void Wake() override;
  void OnMoveComplete();

  float _duration = 0.5f;  ///< seconds
  Ref<Grid> _grid;

  struct Flight {
    TexturePtr picture;
    int type;
  };
  std::deque<Flight> _flights;
  bool isMoving = false;
  Vec3 _myLoacalPos;
};

}  // namespace kx
