/*
 * Folds the Meaning of an object and of those above it into one hash, outermost first; counting a
 * deed changes it.
 */
#include "engine/ui/meaning.hpp"

namespace engine {

COMPONENT(Meaning) {}

size_t Meaning::Of(const Object& object) {
  const auto parent = object.Parent();
  const size_t outer = parent ? Of(*parent) : 0;
  const auto own = object.Get<Meaning>();
  return own ? Join(outer, own->Whole()) : outer;
}

void ActOnce(Object& button) { ++button.GetOrAdd<Meaning>()->deeds; }

}  // namespace engine
