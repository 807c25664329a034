/*
 * Clamps the wanted index into the list, or to 0 for an empty one, then activates the object there
 * and deactivates the others.
 */
#include "engine/space/lod_group.hpp"

#include <algorithm>

namespace engine {

COMPONENT(LodGroup) {
  BindOptional<&Self::levels>(type);
  type.Carry(&Self::_level);
}

void LodGroup::ForceLevel(int level) {
  _level = std::max(0, std::min(level, static_cast<int>(levels.size()) - 1));
  for (const Ref<Object>& object : levels) {
    if (object) object->SetActive(object == levels[_level]);
  }
}

}  // namespace engine
