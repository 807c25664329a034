/*
 * Turns the configured places of commands into cells and shifts the grid's children there.
 * `Assign` has to run before the layout, because it sets the buttons per line and the cells that
 * measuring and arranging use. Without cells the plain grid remains.
 */
#include "battlefield/command/bar/CommandPlaces.hpp"

#include <algorithm>
#include <set>

#include "base/text.hpp"
#include "config/combat.hpp"

namespace kx {

COMPONENT(CommandPlaces) {
  type.Extends<Grid>();
  type.Field("places", &Self::_places);
}

Vec2 CommandPlaces::Assign(const std::vector<const CommandType*>& commands, float room) {
  const std::vector<int> places = PlacesOf(commands);
  const int count = static_cast<int>(std::ranges::count(_places, ';')) + 1;
  // At least one column even if the room is narrower than a cell, and no more columns than there
  // are places.
  perLine = std::clamp(static_cast<int>(room / cellWidth), 1, count);
  const int lines = places.empty() ? 1 : *std::ranges::max_element(places) / perLine + 1;
  _cells.clear();
  // Places count from the lowest line, cells from the top. With 4 per line and 2 lines, place 0
  // becomes cell 4 and place 5 becomes cell 1.
  for (const int place : places) _cells.push_back((lines - 1 - place / perLine) * perLine + place % perLine);
  return {static_cast<float>(perLine) * cellWidth, static_cast<float>(lines) * cellHeight};
}

/// The last place is only for what destroys. Who has none, or finds it taken, gets the first that is free.
std::vector<int> CommandPlaces::PlacesOf(const std::vector<const CommandType*>& commands) const {
  constexpr int NOWHERE = -1;
  const auto shared = ParseRows(_places, ";", ", ");
  std::vector<int> places;
  std::set<int> taken;
  for (const CommandType* row : commands) {
    const auto own = std::ranges::find_if(shared, [row](auto& ids) { return std::ranges::count(ids, row->id) > 0; });
    const int place = static_cast<int>(own - shared.begin());
    places.push_back(own != shared.end() && taken.insert(place).second ? place : NOWHERE);
  }
  // Reserved only after the configured commands had their turn. Of five places with 0 and 2 taken,
  // the homeless get 1, 3 and then 5, which may open another line.
  taken.insert(static_cast<int>(shared.size()) - 1);
  for (int& place : places) {
    if (place != NOWHERE) continue;
    for (place = 0; !taken.insert(place).second;) ++place;
  }
  return places;
}

Vec2 CommandPlaces::Measure(Vec2 space) const {
  if (_cells.empty()) return Grid::Measure(space);
  const int lines = *std::ranges::max_element(_cells) / perLine + 1;
  return {static_cast<float>(perLine) * cellWidth, static_cast<float>(lines) * cellHeight};
}

/// Moves the buttons on from where they would stand one after the other.
void CommandPlaces::Arrange(const Rect& inner, Pass pass) {
  Grid::Arrange(inner, pass);
  int index = 0;
  GetObject().EachChild([&](Object& child) {
    if (!child.IsActiveSelf() || index >= std::ssize(_cells)) return;
    // With 4 per line, button 1 bound for cell 6 moves one column right and one line down.
    // Inactive children use up no cell.
    const int cell = _cells[index], columns = cell % perLine - index % perLine,
              lines = cell / perLine - index / perLine;
    child.SetPosition(child.Position() +
                      Vec3{static_cast<float>(columns) * cellWidth, -static_cast<float>(lines) * cellHeight, 0});
    ++index;
  });
}

}  // namespace kx
