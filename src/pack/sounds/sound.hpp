#pragma once

#include <string>
#include <vector>

#include "pack/sounds/score.hpp"

namespace pack {

constexpr int SOUND_RATE = 22050;

/// What is heard, from −1 to 1.
struct Sound {
  std::vector<float> left, right;
};

/// Plays a score.
Sound PlayScore(const Score& score);

/// An Ogg file of it, with one channel when both are alike.
std::string ToOgg(const Sound& sound);

}  // namespace pack
