/*
 * Blends the colours of some renderers between timed keys, counted from when it woke, and switches
 * itself off after the last key.
 */
#include "battlefield/presenters/ColorTweener.hpp"

#include "base/numbers.hpp"

namespace kx {

COMPONENT(ColorTweener) { Bind<&Self::_renders, &Self::_colors>(type); }

void ReadValue(ColorTweener::ColorTweenerData& key, std::string_view text) {
  const size_t comma = text.find(',');
  if (comma == std::string_view::npos) throw std::invalid_argument("is no time with a colour");
  key.time = Parse<float>(text.substr(0, comma));
  engine::ReadValue(key.color, text.substr(comma + 1));
}

void ColorTweener::Frame() {
  const auto time = static_cast<float>(World::Current().GameTime() - _startTime);
  // Finds the first key later than now, which needs keys sorted by time.
  const auto to = std::ranges::upper_bound(_colors, time, {}, &ColorTweenerData::time);
  if (to == _colors.end()) return SetEnabled(false);
  // Before the first key the renderers keep their own colour.
  if (to == _colors.begin()) return;
  const auto from = std::prev(to);
  // The divisor is above zero, as `from` is not later than now and `to` is. Between keys at 0 and
  // 0.5, a time of 0.125 gives a quarter.
  const Color color = Lerp(from->color, to->color, (time - from->time) / (to->time - from->time));
  for (const Ref<MeshRenderer>& renderer : _renders) {
    if (renderer) renderer->SetColor(color);
  }
}

}  // namespace kx
