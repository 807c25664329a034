/*
 * Adds single notes of recognisable instruments to a stereo sound, in one of two ways. Play first
 * lengthens both channels, because what follows writes to them by bare index. Waves from Piano on
 * then go to Ring, which sums dying sine tones; the others go to PlayOn, where a group of players
 * reads a stored wave. MakeCycle works that wave out once for an instrument and a pitch, and it is
 * kept under the instrument's address, so instruments must stay where they are while an Orchestra
 * lives.
 */
#include "pack/sounds/orchestra.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <span>
#include <utility>
#include <vector>

#include "base/noise.hpp"

namespace pack {

using namespace base::noise;

namespace {

constexpr float RATE = SOUND_RATE;
constexpr float TAU = 2 * std::numbers::pi_v<float>;
// Samples carry nothing above half their rate: a higher overtone would come back as a false lower
// tone.
constexpr float HIGHEST = 0.47f * RATE;  ///< hertz; what is above can't be recorded

// What goes on.

/// Where a body resounds.
struct Resonance {
  // `gain` comes on top of 1, and half of it is left at `width` hertz beside the peak.
  float hertz, width, gain;
};

/// The overtones of one kind of instrument.
struct Body {
  float slope;  ///< the n-th overtone has 1 / n ^ slope
  float even;   ///< how much there is of every second one
  float low;    ///< hertz from which on it gets duller
  std::array<Resonance, 4> peaks;
};

const Body& BodyOf(Instrument::Wave wave) {
  static constexpr Body BOWED = {1, 1, 3800, {{{290, 60, 0.6f}, {480, 90, 0.8f}, {750, 200, 0.3f}, {2500, 900, 0.7f}}}};
  static constexpr Body BRASS = {0.8f, 1, 2200, {{{500, 250, 0.8f}, {1250, 400, 0.7f}}}};
  static constexpr Body REED = {0.9f, 0.35f, 2200, {{{1400, 500, 0.7f}, {3000, 600, 0.4f}}}};
  static constexpr Body SUNG = {1.3f, 1, 3500, {{{620, 110, 4}, {1050, 130, 3}, {2650, 250, 2.5f}}}};
  switch (wave) {
    case Instrument::Bowed:
      return BOWED;
    case Instrument::Brass:
      return BRASS;
    case Instrument::Reed:
      return REED;
    default:
      return SUNG;
  }
}

// 2048 steps, a power of two, so that the top 11 bits of a 32-bit phase are the place in the wave.
constexpr int CYCLE_BITS = 11, CYCLE = 1 << CYCLE_BITS;

/// One wave of a tone as it is when played softly and with all force, side by side.
using Cycle = std::array<std::array<float, 2>, CYCLE + 1>;

// Force moves the point where the tone gets duller: for Bowed it lies at 3800 hertz with all force
// and at 40 percent of that, 1520, with none. An instrument's own `low` replaces the body's, and
// at `high` hertz half is left.
float LoudnessOfOvertone(const Instrument& instrument, const Body& body, int number, float hertz, float force) {
  const float low = (instrument.low > 0 ? instrument.low : body.low) * (0.4f + 0.6f * force);
  float loudness = std::pow(static_cast<float>(number), -body.slope) / std::hypot(1.0f, hertz * hertz / (low * low));
  if (number % 2 == 0) loudness *= body.even;
  float resound = 1;
  for (const auto& [at, width, gain] : body.peaks) {
    if (gain > 0) resound += gain / (1 + (hertz - at) * (hertz - at) / (width * width));
  }
  return loudness * resound * hertz * hertz / (hertz * hertz + instrument.high * instrument.high);
}

// Sums the overtones below HIGHEST, then brings the soft and the full wave to the same power, so
// that between them only the colour changes and loudness is left to PlayOn. A pitch above HIGHEST
// has no overtones and gives silence; the lower bound on the power avoids a division by zero then.
Cycle MakeCycle(const Instrument& instrument, float hertz) {
  static const auto sine = [] {
    std::array<float, CYCLE> wave;
    for (int i = 0; i < CYCLE; ++i) wave[i] = std::sin(TAU * static_cast<float>(i) / CYCLE);
    return wave;
  }();
  constexpr float LOUDNESS = 0.4f;
  const Body& body = BodyOf(instrument.wave);
  Cycle cycle{};
  for (const int force : {0, 1}) {
    float power = 0;
    for (int number = 1; static_cast<float>(number) * hertz < HIGHEST; ++number) {
      const float loudness =
          LoudnessOfOvertone(instrument, body, number, static_cast<float>(number) * hertz, static_cast<float>(force));
      power += loudness * loudness / 2;
      // Overtones that begin together make a sharp edge, which only brass has.
      auto at = instrument.wave == Instrument::Brass ? 0 : static_cast<uint32_t>(Chance(number, 3, 1) * CYCLE);
      // The n-th overtone takes every n-th value of the sine and so goes round n times in one
      // cycle.
      for (int i = 0; i < CYCLE; ++i, at += static_cast<uint32_t>(number))
        cycle[i][force] += loudness * sine[at % CYCLE];
    }
    for (auto& value : cycle) value[force] *= LOUDNESS / std::sqrt(std::max(power, 1e-9f));
  }
  // One value more than the cycle has: PlayOn blends each value with its successor, and the last
  // needs one too.
  cycle[CYCLE] = cycle[0];
  return cycle;
}

/// Every voice is a player with a place, a pitch and a vibrato of his own.
void PlayOn(const Cycle& cycle, const Instrument& instrument, const Note& note, uint32_t seed, Sound& out) {
  constexpr int BLOCK = 16;  // samples in which nothing but the wave changes
  constexpr float UNSTEADY = 0.05f, SWELL = 0.18f;
  struct Player {
    // A whole turn is 2^32, so overflow is the start of the next cycle. The top 11 bits choose the
    // value, the 21 below say how far it is to the next.
    uint32_t phase;  ///< goes round with each cycle
    float detune, vibrato, left, right;
  };
  constexpr float ROUND = 4294967296.0f;
  constexpr uint32_t PART_BITS = 32 - CYCLE_BITS, PART = (1u << PART_BITS) - 1;
  std::array<Player, 9> all;
  const std::span players = std::span(all).first(static_cast<size_t>(instrument.voices));
  for (size_t i = 0; i < players.size(); ++i) {
    const auto index = static_cast<int32_t>(i);
    // Players sit evenly from -1 to 1, three of them at -1, 0 and 1. Place sets both detuning and
    // side, and odd seeds swap the sides.
    const float place =
        players.size() == 1 ? 0 : 2 * static_cast<float>(i) / static_cast<float>(players.size() - 1) - 1;
    const float pan = place * instrument.wide * (seed % 2 == 0 ? 1.0f : -1.0f);
    players[i] = {.phase = static_cast<uint32_t>(Chance(index, 1, seed) * 0.99f * ROUND),
                  .detune = place * instrument.detune / 2,
                  .vibrato = Chance(index, 2, seed),
                  .left = std::min(1.0f, 1 - pan),
                  .right = std::min(1.0f, 1 + pan)};
  }

  const auto start = static_cast<size_t>(note.start * RATE);
  const auto length = static_cast<size_t>((note.length + instrument.release) * RATE);
  // Players out of step add up in power, not in height, hence the root: four of them are twice as
  // loud as one.
  const float sum = note.loudness / std::sqrt(static_cast<float>(players.size()));
  const auto held = static_cast<float>(note.length);
  // The release falls as a square. Without `decay` a held note swells from 0.82 to 1 in its middle
  // and back; with it, the note dies away instead.
  const auto envelopeAt = [&](float time) {
    const float rise = Rise(0, std::max(instrument.attack, 1e-3f), time);
    const float fall = std::clamp(1 - (time - held) / std::max(instrument.release, 1e-3f), 0.0f, 1.0f);
    const float swell = 1 - SWELL + SWELL * std::sin(std::numbers::pi_v<float> * std::min(time / held, 1.0f));
    return rise * fall * fall * (instrument.decay > 0 ? std::exp(-time / instrument.decay) : swell);
  };
  // Loudness runs in a straight line from the end of the last block to the end of this one.
  // Starting from 0, and without steps between blocks, the note doesn't click.
  float before = 0;
  for (size_t first = 0; first < length; first += BLOCK) {
    const float time = static_cast<float>(first) / RATE;
    const float envelope = envelopeAt(time + BLOCK / RATE);
    const float force = std::clamp(envelope * (0.25f + 0.75f * note.loudness), 0.0f, 1.0f);
    const float bend = instrument.drop == 0 ? 0 : instrument.drop * std::exp(-time / instrument.fall);
    const size_t count = std::min<size_t>(BLOCK, length - first);
    for (Player& player : players) {
      const float depth = instrument.vibrato * Rise(0.1f, 0.7f, time);
      const float semitones = player.detune + bend +
                              depth * std::sin(TAU * ((4.9f + player.vibrato) * time + player.vibrato)) +
                              UNSTEADY * (Waves(time * 2.5f, player.vibrato * 99, seed) - 0.5f);
      // The part of a turn in one sample, times 2^32: a tone at an eighth of the rate steps by
      // 2^29.
      const auto step = static_cast<uint32_t>(note.hertz * std::exp2(semitones / 12) / RATE * ROUND);
      float* left = &out.left[start + first];
      float* right = &out.right[start + first];
      float loudness = before * sum;
      const float louder = (envelope - before) * sum / BLOCK;
      uint32_t phase = player.phase;
      for (size_t i = 0; i < count; ++i, phase += step, loudness += louder) {
        const float part = static_cast<float>(phase & PART) / (PART + 1.0f);
        const std::array<float, 2>* at = cycle.data() + (phase >> PART_BITS);
        const float soft = Mix(at->data()[0], at[1].data()[0], part), full = Mix(at->data()[1], at[1].data()[1], part);
        const float value = Mix(soft, full, force) * loudness;
        left[i] += value * player.left;
        right[i] += value * player.right;
      }
      player.phase = phase;
    }
    before = envelope;
  }
}

// What rings.

/// One of the tones that something struck is made of.
struct Tone {
  float ratio, loudness, seconds;  ///< `seconds` until a third is left
};

/// Strings, which are a little too stiff for pure overtones.
std::vector<Tone> StringTones(float hertz, float stiffness, float struckAt, float seconds, float damping) {
  std::vector<Tone> tones;
  for (int i = 1; i <= 32; ++i) {
    const auto number = static_cast<float>(i);
    // Stiffness pulls overtones upwards: with 0.0003 the tenth lies at 10.15 times the pitch
    // instead of 10.
    const float ratio = number * std::sqrt(1 + stiffness * number * number);
    if (ratio * hertz > HIGHEST) break;
    // Overtones that rest where the string is struck stay silent: struck at 0.12, the 25th has
    // three whole half-waves up to there.
    const float loudness = std::abs(std::sin(std::numbers::pi_v<float> * number * struckAt)) / number;
    tones.push_back({ratio, loudness, seconds / (1 + damping * (ratio - 1))});
  }
  return tones;
}

std::vector<Tone> TonesOf(Instrument::Wave wave, float hertz) {
  const float higher = std::sqrt(262 / hertz);  // what is higher rings shorter
  switch (wave) {
    case Instrument::Piano: {
      // Two strings for each key, slightly apart: the tone beats, and dies away in two steps.
      std::vector<Tone> tones = StringTones(hertz, 0.0003f * hertz / 262, 0.12f, 1.1f * higher, 0.22f);
      // The count is taken before the loop, since the loop itself lengthens the list. The values
      // are copies, so they outlast a move of the list.
      for (size_t i = 0, count = tones.size(); i < count; ++i) {
        const auto [ratio, loudness, seconds] = tones[i];
        tones.push_back({ratio * 1.0006f, loudness * 0.5f, seconds * 2.2f});
      }
      return tones;
    }
    case Instrument::Plucked:
      return StringTones(hertz, 0.00005f, 0.28f, 0.75f * higher, 0.35f);
    case Instrument::Kettle:
      return {{1, 1, 0.55f}, {1.5f, 0.6f, 0.4f}, {1.99f, 0.35f, 0.3f}, {2.44f, 0.2f, 0.2f}, {2.9f, 0.12f, 0.15f}};
    default:
      return {{0.5f, 0.25f, 1.2f}, {1, 1, 0.8f},         {1.19f, 0.35f, 0.6f}, {1.5f, 0.2f, 0.4f},
              {2, 0.5f, 0.4f},     {2.66f, 0.25f, 0.2f}, {4.07f, 0.15f, 0.1f}, {5.4f, 0.08f, 0.06f}};
  }
}

/// `sound` is room to work in.
void Ring(const Instrument& instrument, const Note& note, std::vector<float>& sound, Sound& out) {
  constexpr float SILENCE = 0.0003f;
  const auto start = static_cast<size_t>(note.start * RATE);
  const auto length = static_cast<size_t>((note.length + instrument.release) * RATE);
  const float low = (instrument.low > 0 ? instrument.low : 3000) * (0.4f + 0.6f * note.loudness);
  sound.assign(length, 0);
  for (const auto& [ratio, loudness, ownSeconds] : TonesOf(instrument.wave, note.hertz)) {
    const float hertz = ratio * note.hertz;
    // No break here: a piano's second strings follow all of the first, so lower tones may still
    // come.
    if (hertz > HIGHEST) continue;
    const float seconds = instrument.decay > 0 ? std::min(ownSeconds, instrument.decay) : ownSeconds;
    const float colour = loudness / std::hypot(1.0f, hertz * hertz / (low * low));
    // Each value follows from the two before it.
    const float left = std::exp(-1 / (seconds * RATE)), turn = 2 * left * std::cos(TAU * hertz / RATE);
    // Chosen so that the first value is 0 and the n-th is colour * left^n * sin(n * angle), with
    // no sine to compute in the loop.
    float now = 0, before = -colour * std::sin(TAU * hertz / RATE) / left;
    // Solves colour * exp(-t / seconds) = SILENCE for t: a colour of 0.3 takes about 6.9 times
    // `seconds`. What starts below SILENCE is left out.
    const float audible = seconds * std::log(std::max(colour / SILENCE, 1.0f));
    const size_t count = std::min(length, static_cast<size_t>(audible * RATE));
    const float fall = left * left;
    float* to = sound.data();
    for (size_t i = 0; i < count; ++i) {
      to[i] += now;
      const float next = turn * now - fall * before;
      before = now;
      now = next;
    }
  }
  const auto held = static_cast<size_t>(note.length * RATE);
  for (size_t i = 0; i < length; ++i) {
    float envelope =
        note.loudness * std::min(1.0f, static_cast<float>(i) / (std::max(instrument.attack, 1e-4f) * RATE));
    if (i > held) {
      const float rest = 1 - static_cast<float>(i - held) / static_cast<float>(length - held);
      envelope *= rest * rest;
    }
    float value = sound[i] * envelope;
    if (instrument.drive > 0) value = std::tanh(value * instrument.drive);
    out.left[start + i] += value;
    out.right[start + i] += value;
  }
}

}  // namespace

// Rests on the order of the enum, as does the split at Piano in Play: a new wave must be put into
// the right group.
bool IsOfOrchestra(Instrument::Wave wave) { return wave >= Instrument::Bowed; }

struct Orchestra::Cycles : std::map<std::pair<const Instrument*, float>, Cycle> {};

Orchestra::Orchestra() : _cycles(std::make_unique<Cycles>()) {}
// Defined here, where Cycles is complete; the header merely declares it, and unique_ptr can't
// delete it there.
Orchestra::~Orchestra() = default;

void Orchestra::Play(const Instrument& instrument, const Note& note, uint32_t seed, Sound& out) {
  // Start and length are cut to whole samples separately, just as in PlayOn and Ring, so their
  // last sample is the one before `end`.
  const auto end =
      static_cast<size_t>(note.start * RATE) + static_cast<size_t>((note.length + instrument.release) * RATE);
  for (auto* side : {&out.left, &out.right}) side->resize(std::max(side->size(), end));
  if (instrument.wave >= Instrument::Piano) return Ring(instrument, note, _room, out);
  // Loudness is no part of the key, since the cycle holds both the soft and the full wave.
  const auto [cycle, isNew] = _cycles->try_emplace({&instrument, note.hertz});
  if (isNew) cycle->second = MakeCycle(instrument, note.hertz);
  PlayOn(cycle->second, instrument, note, seed, out);
}

}  // namespace pack
