#pragma once

#include <string>

#include "battlefield/effects/EffectPool.hpp"

namespace kx {

/// The sound with which an effect appears.
class EffectAudio : public EffectStarter {
  COMPONENT_CLASS(EffectAudio);

 public:
  std::string clip;  ///< empty for a silent one

  void Play() override;
};

}  // namespace kx
