#include "engine/space/line_renderer.hpp"

#include "engine/space/scenery.hpp"

namespace engine {

COMPONENT(LineRenderer) {
  Bind<&Self::startWidth, &Self::endWidth, &Self::startColor, &Self::endColor>(type);
  type.Field("additive", &Self::isAdditive);
  type.Carry(&Self::points);
  type.Carry(&Self::texture);
}

void LineRenderer::Shown() { World::Current().Service<Scenery>().Add(*this); }
void LineRenderer::Hidden() { World::Current().Service<Scenery>().Remove(*this); }

COMPONENT(TrailRenderer) {
  type.Extends<LineRenderer>();
  Bind<&Self::lifetime, &Self::spacing>(type);
  type.Field("emitting", &Self::isEmitting);
}

void TrailRenderer::Clear() {
  points.clear();
  _times.clear();
}

void TrailRenderer::Hidden() {
  LineRenderer::Hidden();
  Clear();
}

void TrailRenderer::Late() {
  if (points.size() != _times.size()) Clear();  // those of the trail that it was copied from
  const double now = World::Current().GameTime(), oldest = now - lifetime;
  if (isEmitting) {
    // The first point goes with the object until it is far enough from the second to stay.
    if (points.size() < 2 || (points[0] - points[1]).Length() >= spacing) {
      points.emplace(points.begin());
      _times.emplace(_times.begin());
    }
    points[0] = GetObject().WorldPosition();
    _times[0] = now;
  }

  while (!points.empty() && _times.back() < oldest) {
    const size_t last = points.size() - 1;
    if (last > 0 && _times[last - 1] > oldest) {  // the end creeps up to the next point
      const auto part = static_cast<float>((oldest - _times[last]) / (_times[last - 1] - _times[last]));
      points[last] = Lerp(points[last], points[last - 1], part);
      _times[last] = oldest;
    } else {
      points.pop_back();
      _times.pop_back();
    }
  }
}

}  // namespace engine
