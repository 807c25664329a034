/*
 * Reads scores, plays them and measures the samples that come out. PitchOf and LoudnessOf are the
 * instruments of measure: the first counts zero crossings and suits pure tones, the second looks
 * for one frequency and copes with rich sounds. The last test stops at ReadScore, as its scores
 * are wrong.
 */
#include "pack/sounds/sound.hpp"

#include <cmath>
#include <complex>

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "pack/pack.hpp"

namespace pack {
namespace {

/// The pitch of a pure tone, by how often it crosses zero.
float PitchOf(const std::vector<float>& sound, float from, float to) {
  // A tone crosses zero twice in each period, hence the half below: 440 Hz over 0.3 s gives about
  // 264 crossings, and 264 / 2 / 0.3 is 440.
  int crossings = 0;
  for (auto i = static_cast<size_t>(from * SOUND_RATE); i < static_cast<size_t>(to * SOUND_RATE); ++i) {
    // Zero counts as not negative, so silence has no crossings at all. The look at i + 1 needs a
    // stretch that ends before the sound does.
    crossings += (sound[i] < 0) != (sound[i + 1] < 0);
  }
  return static_cast<float>(crossings) / 2 / (to - from);
}

TEST(Sounds, PlayWhatIsWritten) {
  // A4 for half a second, the octave above twice for a quarter, nothing, and at last both.
  const Sound sound = PlayScore(ReadScore("horn.score", R"(
# A horn.
tempo 120
level 0.5
instrument horn sine release=0 volume=0.3
phrase high A5/0.5
phrase twice ( high )x2 -/1
horn A4 twice
horn A4+A5!0.5)"));
  // At tempo 120 a beat lasts 0.5 s: one beat of A4, two halves of A5, one of rest and one of both
  // make 2 s. ASSERT, because the windows below index into these samples.
  ASSERT_NEAR(static_cast<float>(sound.left.size()) / SOUND_RATE, 2, 0.01);
  // Each window keeps 0.1 s away from where the score moves on.
  EXPECT_NEAR(PitchOf(sound.left, 0.1f, 0.4f), 440, 5);
  EXPECT_NEAR(PitchOf(sound.left, 0.6f, 0.9f), 880, 8);
  EXPECT_EQ(PitchOf(sound.left, 1.1f, 1.4f), 0);
  // The peak follows the score's level of 0.5, not the instrument's volume of 0.3.
  EXPECT_FLOAT_EQ(*std::ranges::max_element(sound.left), 0.5f);
  EXPECT_EQ(sound.left, sound.right);
}

/// How much of a pitch is in it.
float LoudnessOf(float hertz, const std::vector<float>& sound) {
  std::complex<float> sum;
  for (size_t i = 0; i < sound.size(); ++i) {
    // Turns each sample by the phase of the wanted pitch, so that pitch adds up while others
    // cancel out. The fmod keeps the angle within one turn.
    sum += sound[i] * std::polar(1.0f, 6.2831853f * std::fmod(hertz * static_cast<float>(i) / SOUND_RATE, 1.0f));
  }
  // The absolute value makes the result independent of where in its period the tone starts.
  return std::abs(sum) / static_cast<float>(sound.size());
}

TEST(Sounds, AnOrchestraPlaysInTune) {
  for (const char* kind :
       {"bowed voices=5 wide=1", "brass", "reed", "sung voices=3", "piano", "plucked", "kettle", "bell"}) {
    const Sound sound =
        PlayScore(ReadScore("band.score", fmt::format("instrument one {} room=0.1 vibrato=0.1\none A4/4", kind)));
    // 466 Hz is the semitone above A4, so an instrument that is badly out of tune fails.
    EXPECT_GT(LoudnessOf(440, sound.left), 8 * LoudnessOf(466, sound.left)) << kind;
    // A sound that starts or stops far from zero jumps out of silence, which is heard as a click.
    EXPECT_LT(std::abs(sound.left.front()), 0.02f) << "a click: " << kind;
    EXPECT_LT(std::abs(sound.left.back()), 0.001f) << "a click: " << kind;
  }
}

TEST(Sounds, ErrorsNameTheirPlace) {
  const std::pair<const char*, const char*> cases[] = {
      {"", "horn.score:1: nothing is played"},
      {"tempo fast", "horn.score:1: \"fast\" is no number"},
      {"\nhorn A4", "horn.score:2: there is no instrument \"horn\""},
      {"instrument horn tin", "horn.score:1: \"tin\" is no wave"},
      {"instrument horn saw loud=1", "horn.score:1: instruments have no \"loud\""},
      {"instrument horn saw\nhorn H4", "horn.score:2: \"H4\" is no note such as A4, Bb2 or F#3"},
      {"instrument horn saw\nhorn ( A4", "horn.score:2: a repeated part ends in \")x\" and how often, such as )x4"},
  };
  for (const auto& [text, fault] : cases) {
    try {
      ReadScore("horn.score", text);
      // Without this a faulty score that is read without complaint would pass.
      ADD_FAILURE() << text;
    } catch (const PackError& error) {
      EXPECT_STREQ(error.what(), fault);
    }
  }
}

}  // namespace
}  // namespace pack
