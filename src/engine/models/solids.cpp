/*
 * Reads the attributes of a model's element and makes a Solid of them. ReadSolid picks a reader by
 * the element's kind, and the reader passes its numbers on to one of the functions of Solid.
 * Cylinders and rods are made upright along y and then moved to where they belong. Readers of
 * round shapes share ReadSides for the number of corners and Rounded for the smooth flag. The
 * result is still only rings of points; triangles come later, from Cover.
 */
#include "engine/models/solids.hpp"

#include <algorithm>
#include <map>

namespace engine {
namespace {

constexpr int MOST_SIDES = 64;

std::vector<Vec2> ReadOutline(ModelElement& element, size_t least) {
  const std::vector<float> numbers = element.Rows("outline", 2, least);
  std::vector<Vec2> points;
  for (size_t i = 0; i < numbers.size(); i += 2) points.push_back({numbers[i], numbers[i + 1]});
  return points;
}

Solid Rounded(Solid solid, ModelElement& element) {
  // Smooth unless the element says otherwise. Box, Pulled and Profile don't pass through here and
  // keep their flat faces.
  solid.isSmooth = element.Flag("smooth", true);
  return solid;
}

Solid ReadBox(ModelElement& element) {
  const std::vector<float> size = element.Rows("size", 3, 1);
  // Both are divisors further down, the height isn't.
  if (size[0] <= 0 || size[2] <= 0) element.Refuse("a Box has no width or no length");
  const float x = size[0] / 2, z = size[2] / 2, cut = element.Number("cut", 0);
  // Given as lengths like the size and turned into factors below: a 4 by 2 box with a top of 2 by
  // 1 is pulled with 0.5 and 0.5. Without it the factors are 1.
  const Vec2 top = element.Pair("top", {size[0], size[2]});
  std::vector<Vec2> outline = {{-x, -z}, {-x, z}, {x, z}, {x, -z}};
  if (cut > 0) {
    // Two points replace each corner: with x = 2, z = 1 and a cut of 0.5, (-2, -1) becomes (-1.5,
    // -1) and (-2, -0.5).
    outline = {{cut - x, -z}, {-x, cut - z}, {-x, z - cut}, {cut - x, z},
               {x - cut, z},  {x, z - cut},  {x, cut - z},  {x - cut, -z}};
  }
  return Solid::Pulled(outline, size[1], {top.x / size[0], top.y / size[2]}, element.Pair("shift"));
}

Solid ReadCylinder(ModelElement& element) {
  // Length goes before width, and height is asked for when neither is there.
  const char* way = element.Has("length") ? "length" : element.Has("width") ? "width" : "height";
  const float radius = element.Number("radius"), extent = element.Number(way);
  Solid solid = Solid::Turned({{radius, 0}, {element.Number("top", radius), extent}}, ReadSides(element, 8));
  if (element.Has("length")) solid.MoveInto(Axes::Of({}, Quaternion::Euler({90, 0, 0})));
  // Moved back by half, so it is centred across x, whereas length and height start at the origin.
  if (element.Has("width")) solid.MoveInto(Axes::Of({-extent / 2, 0, 0}, Quaternion::Euler({0, 0, -90})));
  return Rounded(std::move(solid), element);
}

Solid ReadBall(ModelElement& element) {
  const float radius = element.Number("radius");
  const int sides = ReadSides(element, 8);
  const bool isHalf = element.Flag("half", false);
  // Keeps the bands about as tall as the sides are wide: 8 sides give 4 bands of 45 degrees, or 2
  // for a half. The minimum keeps a ball of few sides from going flat.
  const int bands = isHalf ? std::max(2, sides / 4) : std::max(3, sides / 2);
  std::vector<Vec2> outline = {{0, radius}};
  for (int band = 1; band <= bands; ++band) {
    const float angle = (isHalf ? Pi / 2 : Pi) * static_cast<float>(band) / static_cast<float>(bands);
    outline.push_back({radius * std::sin(angle), radius * std::cos(angle)});
  }
  // Sine and cosine miss 0 by a little. Exact values let the pole shrink to one point and put the
  // half ball's rim at y = 0.
  outline.back() = isHalf ? Vec2{radius, 0} : Vec2{0, -radius};
  return Rounded(Solid::Turned(outline, sides), element);
}

Solid ReadRod(ModelElement& element) {
  const Vec3 from = element.Triple("from"), way = element.Triple("to") - from;
  if (way.Length() == 0) element.Refuse("a Rod has no length");
  const float radius = element.Number("radius");
  Solid solid = Solid::Turned({{radius, 0}, {element.Number("top", radius), way.Length()}}, ReadSides(element, 4));
  const Vec3 along = way.Normalized();
  // Near the vertical the cross product with the y axis shrinks towards nothing and gives no
  // usable direction, so x is taken instead.
  const Vec3 across = std::abs(along.y) > 0.999f ? Vec3{1, 0, 0} : Cross({0, 1, 0}, along).Normalized();
  // The solid was made along y, so the rod's direction takes the place of that axis.
  solid.MoveInto({from, across, along, Cross(across, along)});
  return Rounded(std::move(solid), element);
}

Solid ReadPulled(ModelElement& element) {
  const bool isSymmetric = element.Flag("symmetric", false);
  std::vector<Vec2> outline = ReadOutline(element, isSymmetric ? 2 : 3);
  // Mirrors the points in reverse order so that the outline runs on around. (0, 2), (1, 1), (0,
  // -2) gains just (-1, 1), as points on the axis would be doubled. The count is taken before the
  // outline grows.
  for (size_t i = isSymmetric ? outline.size() : 0; i-- > 0;) {
    if (outline[i].x != 0) outline.push_back({-outline[i].x, outline[i].y});
  }
  return Solid::Pulled(outline, element.Number("height"), element.Pair("taper", {1, 1}), element.Pair("shift"));
}

Solid ReadProfile(ModelElement& element) {
  const float width = element.Number("width");
  return Solid::Profile(ReadOutline(element, 3), width, element.Number("top", width));
}

Solid ReadTurned(ModelElement& element) {
  return Rounded(Solid::Turned(ReadOutline(element, 2), ReadSides(element, 8)), element);
}

Solid ReadBody(ModelElement& element) {
  const std::vector<float> numbers = element.Rows("sections", 4, 2);
  std::vector<Solid::Section> sections;
  for (size_t i = 0; i < numbers.size(); i += 4) {
    sections.push_back({numbers[i], numbers[i + 1], numbers[i + 2], numbers[i + 3]});
  }
  return Rounded(Solid::Body(sections, ReadSides(element, 8)), element);
}

}  // namespace

int ReadSides(ModelElement& element, int otherwise) { return element.Count("sides", otherwise, 3, MOST_SIDES); }

std::optional<Solid> ReadSolid(ModelElement& element) {
  static const std::map<std::string_view, Solid (*)(ModelElement&)> readers = {
      {"Box", ReadBox},       {"Cylinder", ReadCylinder}, {"Ball", ReadBall},     {"Rod", ReadRod},
      {"Pulled", ReadPulled}, {"Profile", ReadProfile},   {"Turned", ReadTurned}, {"Body", ReadBody}};
  const auto reader = readers.find(element.Kind());
  // Another kind isn't an error here; the caller gets none.
  return reader == readers.end() ? std::nullopt : std::optional(reader->second(element));
}

}  // namespace engine
