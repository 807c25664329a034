#pragma once

#include <array>
#include <string_view>
#include <utility>

namespace engine {

/// How a motion spreads over its time.
enum class Curve { Linear, QuadIn, QuadOut, QuadInOut, QuartInOut, BackOut };

inline auto NamesOf(Curve) {
  return std::array{std::pair{std::string_view("linear"), Curve::Linear},
                    std::pair{std::string_view("quadIn"), Curve::QuadIn},
                    std::pair{std::string_view("quadOut"), Curve::QuadOut},
                    std::pair{std::string_view("quadInOut"), Curve::QuadInOut},
                    std::pair{std::string_view("quartInOut"), Curve::QuartInOut},
                    std::pair{std::string_view("backOut"), Curve::BackOut}};
}

/// The part of the way that is done after the part `time` of the time. BackOut shoots over before it settles.
float Ease(Curve curve, float time);

}  // namespace engine
