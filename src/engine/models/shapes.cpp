/*
 * Describes solids as rings of points and covers them with triangles. The functions of Solid only
 * place points and don't care which way round the rings run. Cover hands them to a Coverer, which
 * first turns them so that faces look outwards, then closes the ends and fills the bands between
 * neighbouring rings. Flat faces get corners of their own, smooth bands share corners around the
 * ring. The code relies on at least two rings of equal length.
 */
#include "engine/models/shapes.hpp"

#include <algorithm>
#include <numeric>

namespace engine {
namespace {

using Ring = std::vector<Vec3>;

constexpr float TINY = 1e-4f;
constexpr float GENTLE_BEND = 0.8f;  ///< the cosine up to which smooth faces along the rings share their normals

/// Points to the side from which the corners go clockwise, and is twice as long as the area is large.
Vec3 AreaOf(const Ring& polygon) {
  Vec3 area;
  // A fan from the first corner. Triangles across a bay count against the others, so the sum also
  // holds for outlines that aren't convex.
  for (size_t i = 2; i < polygon.size(); ++i) area += Cross(polygon[i - 1] - polygon[0], polygon[i] - polygon[0]);
  return area;
}

/// Cuts ear after ear off a flat polygon, which may have bays.
std::vector<uint32_t> Triangulate(const Ring& polygon, Vec3 normal) {
  std::vector<uint32_t> left(polygon.size()), triangles;
  std::iota(left.begin(), left.end(), 0);
  const auto bend = [&](uint32_t a, uint32_t b, uint32_t c) {
    // Positive when a, b, c turn the way the whole polygon does, negative at a bay, 0 on a
    // straight line.
    return Dot(Cross(polygon[b] - polygon[a], polygon[c] - polygon[a]), normal);
  };
  // Misses counts the corners passed since the last cut. A full round without an ear, as a
  // self-crossing outline may cause, ends the loop with the rest uncovered.
  for (size_t at = 0, misses = 0; left.size() > 2 && misses < left.size(); at %= left.size()) {
    const uint32_t a = left[(at + left.size() - 1) % left.size()], b = left[at], c = left[(at + 1) % left.size()];
    const auto isInside = [&](uint32_t p) {
      // b needs no exception, as bend(a, b, b) is 0. A corner on the line from c to a does block
      // the ear, since the cut would run through it.
      return p != a && p != c && bend(a, b, p) > 0 && bend(b, c, p) > 0 && bend(c, a, p) >= 0;
    };
    if (bend(a, b, c) < 0 || std::ranges::any_of(left, isInside)) {
      ++at, ++misses;
      continue;
    }
    // A corner on a straight line is removed without a triangle.
    if (bend(a, b, c) > 0) triangles.insert(triangles.end(), {a, b, c});
    left.erase(left.begin() + static_cast<ptrdiff_t>(at));
    // The cut gives both neighbours a new angle, so corners that failed before must be tried
    // again.
    misses = 0;
  }
  return triangles;
}

class Coverer {
 public:
  // _sides is read from _rings, which therefore has to be declared first. The rings are copied
  // because they may be reversed.
  explicit Coverer(const Solid& solid) : _rings(solid.rings), _isSmooth(solid.isSmooth), _sides(_rings[0].size()) {
    if (Volume() < 0) {
      for (Ring& ring : _rings) std::ranges::reverse(ring);
    }
  }

  Facets Cover() && {
    if (_rings.front() != _rings.back()) {  // else it is a hoop, and has no ends
      // Both end rings run the same way round, so one is reversed for its face to look away from
      // the other.
      AddFlat({_rings.front().rbegin(), _rings.front().rend()});
      AddFlat(_rings.back());
    }
    for (size_t band = 0; band + 1 < _rings.size(); ++band) {
      if (_isSmooth) {
        AddSmooth(band);
        continue;
      }
      for (size_t side = 0; side < _sides; ++side) AddFlat(Face(band, side));
    }
    return std::move(_facets);
  }

 private:
  Ring Face(size_t band, size_t side) const {
    const size_t next = (side + 1) % _sides;
    return {_rings[band][side], _rings[band][next], _rings[band + 1][next], _rings[band + 1][side]};
  }

  /// Only its sign counts: it is negative when the faces look inwards.
  float Volume() const {
    const Vec3 from = _rings[0][0];
    // Distances are taken from a point on the first ring, so a flat end there would add nothing
    // and is left out. For a hoop the last ring starts at that same point, and this term is 0 too.
    float volume = Dot(AreaOf(_rings.back()), _rings.back()[0] - from);
    for (size_t band = 0; band + 1 < _rings.size(); ++band) {
      for (size_t side = 0; side < _sides; ++side) {
        const Ring face = Face(band, side);
        volume += Dot(AreaOf(face), (face[0] + face[1] + face[2] + face[3]) / 4 - from);
      }
    }
    return volume;
  }

  void AddFlat(Ring polygon) {
    // Where a ring has shrunk to a point, two corners of a face coincide and the quad becomes a
    // triangle. unique compares neighbours only, so the last corner is checked against the first
    // separately.
    polygon.erase(std::unique(polygon.begin(), polygon.end()), polygon.end());
    if (polygon.front() == polygon.back()) polygon.pop_back();
    const Vec3 area = AreaOf(polygon), normal = area.Normalized();
    if (area.Length() < TINY) return;
    // A bottom raised above the ground by more than TINY is kept.
    if (normal.y < 0 && std::ranges::all_of(polygon, [](Vec3 point) { return std::abs(point.y) < TINY; })) return;
    const auto first = static_cast<uint32_t>(_facets.corners.size());
    for (const Vec3& point : polygon) _facets.corners.push_back({point, normal});
    for (const uint32_t corner : Triangulate(polygon, normal)) _facets.triangles.push_back(first + corner);
  }

  /// At the edge between two faces of a band.
  Vec3 EdgeNormal(size_t band, size_t side) const {
    // Adding _sides before subtracting keeps the unsigned index from wrapping at side 0.
    const Vec3 before = AreaOf(Face(band, (side + _sides - 1) % _sides)), after = AreaOf(Face(band, side));
    return (before.Normalized() + after.Normalized()).Normalized();
  }

  Vec3 CornerNormal(size_t band, size_t side, size_t neighbour) const {
    const Vec3 own = EdgeNormal(band, side);
    // For the first band, band - 1 wraps to the largest size_t, so this one comparison catches the
    // missing neighbour at both ends.
    if (neighbour >= _rings.size() - 1) return own;
    const Vec3 other = EdgeNormal(neighbour, side);
    // Both bands reach the same sum from their own side, so the seam between them vanishes. Beyond
    // about 37 degrees each keeps its own normal and the edge stays sharp.
    return Dot(own, other) > GENTLE_BEND ? (own + other).Normalized() : own;
  }

  void AddSmooth(size_t band) {
    const auto first = static_cast<uint32_t>(_facets.corners.size());
    for (size_t side = 0; side < _sides; ++side) {
      // Even places hold the band's first ring and odd ones its second. Bands don't share corners,
      // since their normals may differ. With 8 sides, side 7 has here = first + 14 and next =
      // first.
      _facets.corners.push_back({_rings[band][side], CornerNormal(band, side, band - 1)});
      _facets.corners.push_back({_rings[band + 1][side], CornerNormal(band, side, band + 1)});
    }
    for (uint32_t side = 0; side < _sides; ++side) {
      const uint32_t here = first + 2 * side, next = first + 2 * static_cast<uint32_t>((side + 1) % _sides);
      AddTriangle(here, next, next + 1);
      AddTriangle(here, next + 1, here + 1);
    }
  }

  void AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    const auto& corners = _facets.corners;
    // Next to a ring that is a point, one of the quad's two triangles has no area.
    if (AreaOf({corners[a].place, corners[b].place, corners[c].place}).Length() < TINY) return;
    _facets.triangles.insert(_facets.triangles.end(), {a, b, c});
  }

  std::vector<Ring> _rings;
  const bool _isSmooth;
  const size_t _sides;
  Facets _facets;
};

}  // namespace

Vec2 OnCircle(int side, int sides) {
  // The half step turns the corners off the axes: with 4 sides, side 0 lies at 45 degrees, about
  // (0.71, 0.71).
  const float angle = (static_cast<float>(side) + 0.5f) * 2 * Pi / static_cast<float>(sides);
  return {std::sin(angle), std::cos(angle)};
}

Axes Axes::Of(Vec3 at, const Quaternion& turn, Vec3 scale) {
  return {at, turn * Vec3{scale.x, 0, 0}, turn * Vec3{0, scale.y, 0}, turn * Vec3{0, 0, scale.z}};
}

Solid Solid::Pulled(const std::vector<Vec2>& outline, float height, Vec2 top, Vec2 shift) {
  Solid solid{{{}, {}}};
  for (const Vec2 point : outline) {
    solid.rings[0].push_back({point.x, 0, point.y});
    // Scaled about the origin, not the outline's middle, and shifted afterwards: x = 2 with top
    // 0.5 and shift 1 ends at 2.
    solid.rings[1].push_back({point.x * top.x + shift.x, height, point.y * top.y + shift.y});
  }
  return solid;
}

Solid Solid::Profile(const std::vector<Vec2>& outline, float width, float top) {
  const auto [lowest, highest] = std::ranges::minmax(outline, {}, &Vec2::y);
  Solid solid{{{}, {}}};
  for (const Vec2 point : outline) {
    // From width 2 to top 1 over a height of 4, a point at 1 gets 1.75, so half is 0.875.
    const float half = Lerp(width, top, (point.y - lowest.y) / std::max(highest.y - lowest.y, TINY)) / 2;
    solid.rings[0].push_back({-half, point.y, point.x});
    solid.rings[1].push_back({half, point.y, point.x});
  }
  return solid;
}

Solid Solid::Turned(const std::vector<Vec2>& outline, int sides) {
  Solid solid;
  for (const auto [radius, y] : outline) {
    Ring& ring = solid.rings.emplace_back();
    for (int side = 0; side < sides; ++side) {
      const Vec2 point = OnCircle(side, sides) * radius;
      ring.push_back({point.x, y, point.y});
    }
  }
  return solid;
}

Solid Solid::Body(const std::vector<Section>& sections, int sides) {
  Solid solid;
  for (const Section& section : sections) {
    Ring& ring = solid.rings.emplace_back();
    for (int side = 0; side < sides; ++side) {
      const Vec2 way = OnCircle(side, sides) / 2;
      ring.push_back({way.x * section.width, section.y + way.y * section.height, section.z});
    }
  }
  return solid;
}

void Solid::MoveInto(const Axes& axes) {
  for (Ring& ring : rings) {
    // Mirroring axes turn the faces inside out, which Coverer's constructor puts right.
    for (Vec3& point : ring) point = axes.At(point);
  }
}

Facets Cover(const Solid& solid) { return Coverer(solid).Cover(); }

}  // namespace engine
