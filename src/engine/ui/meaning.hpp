#pragma once

#include <functional>

#include "engine/core.hpp"

namespace engine {

/// What a tap on an object, or on anything in it, would mean. Where a button stays and comes to mean something else, a
/// tap that was aimed at the former meaning does nothing; see `Sight`.
class Meaning final : public Component {
  COMPONENT_CLASS(Meaning);

 public:
  size_t hash = 0;
  size_t deeds = 0;  ///< that it has done: see `ActOnce`

  size_t Whole() const { return Join(hash, deeds); }
  /// Together with what all above it stand for.
  static size_t Of(const Object& object);
  static size_t Join(size_t outer, size_t inner) { return (outer ^ inner) * 0x9E3779B97F4A7C15 + 1; }
};

/// Tells what an object stands for from now on, such as the record that a row shows.
///
///     StandFor(*row, mail.id);
template <class... Values>
void StandFor(Object& object, const Values&... values) {
  size_t hash = 0;
  ((hash = Meaning::Join(hash, std::hash<Values>()(values))), ...);
  object.GetOrAdd<Meaning>()->hash = hash;
}

/// For a button that has just done its deed: the second click of a double click doesn't do it once more.
void ActOnce(Object& button);

}  // namespace engine
