/*
 * Hands its clip and its object to PlayBattleSound each time the effect starts.
 */
#include "battlefield/effects/EffectAudio.hpp"

#include "battlefield/effects/audience.hpp"

namespace kx {

COMPONENT(EffectAudio) { Bind<&Self::clip>(type); }

void EffectAudio::Play() { PlayBattleSound(clip, GetObject()); }

}  // namespace kx
