/*
 * Registers the component, with its lifetime as the one bound field.
 */
#include "battlefield/skirmish/SimParticle.hpp"

namespace kx {

COMPONENT(SimParticle) { Bind<&Self::_duration>(type); }

}  // namespace kx
