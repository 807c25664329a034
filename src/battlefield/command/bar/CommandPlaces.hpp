#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "battlefield/command/CommandSet.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A grid of commands in which each keeps its place whatever else is offered, so that nothing else comes to lie under
/// the finger.
class CommandPlaces : public Grid {
  COMPONENT_CLASS(CommandPlaces);

 public:
  /// Where the buttons belong that are about to be shown for these. `room` is the width for them. Returns the size that
  /// they need.
  Vec2 Assign(const std::vector<const CommandType*>& commands, float room);

  Vec2 Measure(Vec2 space) const override;
  void Arrange(const Rect& inner, Pass pass) override;

 private:
  std::vector<int> PlacesOf(const std::vector<const CommandType*>& commands) const;

  std::string _places;  ///< the ids of the commands that share a place, place by place from the left of the lowest line
  std::vector<int> _cells;  ///< one for each button
};

}  // namespace kx
