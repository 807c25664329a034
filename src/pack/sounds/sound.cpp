/*
 * Turns a score into samples and samples into an Ogg Vorbis file. PlayScore has a thread for each
 * instrument, in which PlayPart adds note after note through PlayNote or an Orchestra; the threads
 * share nothing but the score, which they only read. The parts are then mixed in order, with an
 * echo of what goes to the hall. Last come the steps that need the whole mix: rumble goes before
 * the peak is measured, and the scaling comes before the silent end is cut, because that is judged
 * by a fixed threshold.
 */
#include "pack/sounds/sound.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <future>
#include <numbers>

#include <vorbis/vorbisenc.h>

#include "base/noise.hpp"
#include "pack/packed.hpp"
#include "pack/sounds/orchestra.hpp"

namespace pack {

using namespace base::noise;

namespace {

constexpr float RATE = SOUND_RATE;
constexpr float TAU = 2 * std::numbers::pi_v<float>;
constexpr size_t SLOW = 8;  ///< samples between two looks at what changes slowly: pitches and filters

/// Rounds the corner of a wave that jumps, which would whistle otherwise. `step` is the part of a wave in a sample.
float Corner(float phase, float step) {
  // Reaches one sample to either side of the jump, rising from 0 to 1 before it and from -1 to 0
  // after it.
  if (phase < step) {
    const float t = phase / step;
    return t + t - t * t - 1;
  }
  if (phase > 1 - step) {
    const float t = (phase - 1) / step;
    return t * t + t + t + 1;
  }
  return 0;
}

float ValueOf(Instrument::Wave wave, float phase, float step) {
  switch (wave) {
    case Instrument::Sine:
      return std::sin(phase * TAU);
    case Instrument::Triangle:
      return 1 - 4 * std::abs(phase - 0.5f);
    case Instrument::Square: {
      // A square jumps twice: up at 0 and down half a wave later, so the second corner is taken
      // away instead of added.
      const float opposite = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
      return (phase < 0.5f ? 1.0f : -1.0f) + Corner(phase, step) - Corner(opposite, step);
    }
    case Instrument::Saw:
      // At phase 0 the bare wave is -1 and so is Corner, which makes 0, the middle of the jump.
      return 2 * phase - 1 - Corner(phase, step);
    default:
      // PlayNote makes noise by itself, and the remaining waves belong to Orchestra.
      return 0;
  }
}

/// Lets what is below some frequency through, falling by 12 decibels an octave.
class LowPass {
 public:
  explicit LowPass(float hertz) { SetHertz(hertz); }
  // With 0 hertz or less the part is 1, and everything passes unchanged.
  void SetHertz(float hertz) { _part = hertz > 0 ? 1 - std::exp(-TAU * hertz / RATE) : 1; }
  float operator()(float value) {
    _first += (value - _first) * _part;
    _second += (_first - _second) * _part;
    return _second;
  }

 private:
  float _part = 1, _first = 0, _second = 0;
};

/// Adds a note to `out`.
void PlayNote(const Instrument& instrument, const Note& note, uint32_t seed, std::vector<float>& out) {
  const auto start = static_cast<size_t>(note.start * RATE);
  const auto length = static_cast<size_t>((note.length + instrument.release) * RATE);
  if (out.size() < start + length) out.resize(start + length);

  LowPass low(instrument.low), base(instrument.high);
  std::array<float, 9> phases;
  // Several voices start at places of their own, or they would begin as one loud wave.
  for (int i = 0; i < instrument.voices; ++i) phases[i] = instrument.voices == 1 ? 0 : Chance(i, 1, seed);
  const float loudness = note.loudness / std::sqrt(static_cast<float>(instrument.voices));

  std::array<float, 9> steps{};
  for (size_t i = 0; i < length; ++i) {
    // `left` is the time until the note is let go, and is negative during the release.
    const float time = static_cast<float>(i) / RATE, left = static_cast<float>(note.length) - time;
    if (i % SLOW == 0) {
      // A drop of 12 starts an octave above the note and has a third of that left after `fall`
      // seconds.
      float semitones = instrument.drop * std::exp(-time / instrument.fall);
      if (instrument.vibrato > 0) semitones += instrument.vibrato * std::min(1.0f, time) * std::sin(TAU * 5.2f * time);
      for (int voice = 0; voice < instrument.voices; ++voice) {
        const float spread =
            instrument.voices == 1 ? 0 : static_cast<float>(voice) / static_cast<float>(instrument.voices - 1) - 0.5f;
        steps[voice] = note.hertz * std::exp2((semitones + spread * instrument.detune) / 12) / RATE;
      }
      if (instrument.dull > 0) low.SetHertz(instrument.low * std::exp(-time / instrument.dull));
    }

    float value = 0;
    for (int voice = 0; voice < instrument.voices; ++voice) {
      if (instrument.wave == Instrument::Noise) {
        value += 2 * Chance(static_cast<int32_t>(i), voice, seed) - 1;
        continue;
      }
      float& phase = phases[voice];
      value += ValueOf(instrument.wave, phase, steps[voice]);
      phase += steps[voice];
      phase -= std::floor(phase);
    }
    if (instrument.low > 0) value = low(value);
    // Taking away what is deep leaves what is high.
    if (instrument.high > 0) value -= base(value);

    float envelope = std::min(1.0f, time / std::max(instrument.attack, 1e-4f));
    if (instrument.decay > 0) envelope *= std::exp(-time / instrument.decay);
    if (left < 0) {
      // Halfway through the release half is left, squared a quarter.
      const float rest = std::max(0.0f, 1 + left / std::max(instrument.release, 1e-4f));
      envelope *= rest * rest;
    }
    value *= envelope;
    // The envelope comes before this and the loudness after it, so a note gets rougher where it
    // swells, but a softer note keeps its colour.
    if (instrument.drive > 0) value = std::tanh(value * instrument.drive);
    out[start + i] += value * loudness;
  }
}

/// Passes everything on, but blurred: what was one stroke becomes many.
class Blur {
 public:
  explicit Blur(size_t delay) : _line(delay) {}
  float operator()(float value) {
    constexpr float PART = 0.6f;
    // One stroke of 1 comes out as -0.6 at once, then 0.64 and 0.384, each a delay later. The two
    // uses of PART cancel out over all pitches, so none gets louder than others; they must stay
    // the same.
    const float before = _line[_at], kept = value + before * PART;
    _line[_at] = kept;
    if (++_at == _line.size()) _at = 0;
    return before - kept * PART;
  }

 private:
  std::vector<float> _line;
  size_t _at = 0;
};

/// What a hall gives back: eight walls, each of which hears all others, and returns less of what is high.
Sound Echo(const std::vector<float>& sound, float seconds) {
  // The lengths, in samples, have no common divisor, so that echoes of different walls seldom fall
  // together and ring as a tone.
  constexpr std::array<size_t, 8> DELAYS = {677, 797, 907, 1033, 1153, 1283, 1399, 1523};
  constexpr float SOFT = 0.55f, BASE = 110;
  std::array<std::vector<float>, DELAYS.size()> walls;
  std::array<float, DELAYS.size()> kept{}, back{};
  std::array<size_t, DELAYS.size()> at{};
  for (size_t i = 0; i < DELAYS.size(); ++i) {
    walls[i].resize(DELAYS[i]);
    // What is left after one way, so that a thousandth remains after `seconds`: if a wall is
    // passed ten times in that span, each pass keeps 10^-0.3, about a half.
    kept[i] = std::pow(10.0f, -3 * static_cast<float>(DELAYS[i]) / (seconds * RATE));
  }
  Blur first(113), second(277), third(431);
  LowPass base(BASE);
  // A long echo piles up more sound, so less goes in: where 0.8 is kept, the volume is 0.6. The
  // fourth wall stands for all.
  const float volume = std::sqrt(1 - kept[3] * kept[3]);
  Sound result{std::vector<float>(sound.size()), std::vector<float>(sound.size())};
  for (size_t i = 0; i < sound.size(); ++i) {
    const float in = third(second(first(sound[i] - base(sound[i])))) * volume;
    float sum = 0, left = 0, right = 0;
    for (size_t wall = 0; wall < walls.size(); ++wall) {
      // Follows the wall's value by just over half a step a sample, so high tones lose more on
      // each round.
      back[wall] += (walls[wall][at[wall]] * kept[wall] - back[wall]) * SOFT;
      sum += back[wall];
      (wall % 2 == 0 ? left : right) += wall % 4 < 2 ? back[wall] : -back[wall];
    }
    for (size_t wall = 0; wall < walls.size(); ++wall) {
      // A quarter is 2 divided by the eight walls. With that the exchange neither adds nor loses
      // power, and the echo dies by `kept` and SOFT alone; another number of walls needs another
      // divisor. The sum must be complete first, hence the second loop.
      walls[wall][at[wall]] = in + back[wall] - sum / 4;
      if (++at[wall] == DELAYS[wall]) at[wall] = 0;
    }
    result.left[i] = left;
    result.right[i] = right;
  }
  return result;
}

void Add(std::vector<float>& to, const std::vector<float>& sound, float volume) {
  if (to.size() < sound.size()) to.resize(sound.size());
  for (size_t i = 0; i < sound.size(); ++i) to[i] += sound[i] * volume;
}

float Peak(const std::vector<float>& sound) {
  float peak = 0;
  for (const float value : sound) peak = std::max(peak, std::abs(value));
  return peak;
}

/// Takes away what lies too deep to be heard, and would only make everything else softer.
void TakeAwayRumble(std::vector<float>& sound) {
  constexpr float LOWEST = 30;
  // The share of the way that a simple filter goes in one sample. It is used twice below, so deep
  // sound is weakened twice.
  const float part = 1 - std::exp(-TAU * LOWEST / RATE);
  float first = 0, second = 0;
  for (float& value : sound) {
    first += (value - first) * part;
    value -= first;
    second += (value - second) * part;
    value -= second;
  }
}

/// Ends in silence: a sound that is cut off clicks.
void FadeOut(std::vector<float>& sound) {
  const size_t length = std::min<size_t>(sound.size(), SOUND_RATE / 50);
  // Counts from the end: the last sample becomes 0, and the fade reaches back a fiftieth of a
  // second.
  for (size_t i = 0; i < length; ++i) sound[sound.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(length);
}

/// The end of what can be heard.
size_t AudibleLength(const std::vector<float>& sound) {
  // 0 when all is silence.
  size_t length = sound.size();
  while (length > 0 && std::abs(sound[length - 1]) < 0.002f) --length;
  return length;
}

}  // namespace

/// All that one instrument plays. Only an orchestra's sound differs between left and right.
static Sound PlayPart(const Score& score, size_t index) {
  const Instrument& instrument = score.instruments[index];
  // One for each part: its stored waves have no lock, so threads mustn't share it.
  Orchestra orchestra;
  double end = 0;
  // Looks for the latest possible end, with `loose` in full, just to reserve room once.
  for (const Note& note : score.notes) {
    if (note.instrument == index) end = std::max(end, note.start + note.length + instrument.release + instrument.loose);
  }
  Sound part;
  part.left.reserve(static_cast<size_t>(end * RATE) + 1);
  if (IsOfOrchestra(instrument.wave)) part.right.reserve(part.left.capacity());
  uint32_t seed = 0;
  // A copy, as the start is changed below and the score is shared between threads.
  for (Note note : score.notes) {
    if (note.instrument != index) continue;
    // The seed counts this instrument's notes from 1, so a note that is put in changes the seeds
    // of those after it.
    note.start += instrument.loose * Chance(static_cast<int32_t>(++seed), 7, static_cast<uint32_t>(index));
    if (IsOfOrchestra(instrument.wave)) {
      orchestra.Play(instrument, note, seed, part);
    } else {
      PlayNote(instrument, note, seed, part.left);
    }
  }
  return part;
}

Sound PlayScore(const Score& score) {
  std::vector<std::future<Sound>> parts;
  for (size_t i = 0; i < score.instruments.size(); ++i) {
    // std::cref keeps std::async from copying the score for each thread.
    parts.push_back(std::async(std::launch::async, &PlayPart, std::cref(score), i));
  }
  Sound sound;
  std::vector<float> hall;
  for (size_t i = 0; i < parts.size(); ++i) {
    const Instrument& instrument = score.instruments[i];
    // Waits for the part and passes on what its thread threw. Going by index keeps the order of
    // the sums the same, whichever thread is done first.
    const Sound part = parts[i].get();
    const std::vector<float>& right = part.right.empty() ? part.left : part.right;
    // Turns down the far side and leaves the near one: a pan of 0.5 gives 0.5 on the left and 1 on
    // the right.
    Add(sound.left, part.left, instrument.volume * std::min(1.0f, 1 - instrument.pan));
    Add(sound.right, right, instrument.volume * std::min(1.0f, 1 + instrument.pan));
    if (instrument.room > 0) {
      // The hall hears one channel, the mean of both sides, whatever the pan.
      Add(hall, part.left, instrument.volume * instrument.room / 2);
      Add(hall, right, instrument.volume * instrument.room / 2);
    }
  }
  if (!hall.empty()) {
    // Silence at the end gives the echo time to die away.
    hall.resize(std::max(hall.size(), sound.left.size()) + static_cast<size_t>(score.hall * SOUND_RATE));
    const Sound echo = Echo(hall, score.hall);
    Add(sound.left, echo.left, 1);
    Add(sound.right, echo.right, 1);
  }
  for (auto* side : {&sound.left, &sound.right}) TakeAwayRumble(*side);
  const size_t length = std::max(sound.left.size(), sound.right.size());
  // One peak for both sides, or scaling would shift the balance between them.
  const float peak = std::max(Peak(sound.left), Peak(sound.right));
  for (auto* side : {&sound.left, &sound.right}) {
    side->resize(length);
    for (float& value : *side) value *= score.level / std::max(peak, 1e-6f);
  }
  // The longer side decides, so both keep the same length, which ToOgg relies on.
  const size_t audible = std::max(AudibleLength(sound.left), AudibleLength(sound.right));
  for (auto* side : {&sound.left, &sound.right}) {
    side->resize(audible);
    FadeOut(*side);
  }
  return sound;
}

std::string ToOgg(const Sound& sound) {
  constexpr float QUALITY = 0;  // about 32 kilobits a second with two channels
  constexpr size_t BLOCK = 4096;
  // Sides that are equal in every sample are stored once.
  const int channels = sound.left == sound.right ? 1 : 2;

  vorbis_info info;
  vorbis_info_init(&info);
  if (vorbis_encode_init_vbr(&info, channels, SOUND_RATE, QUALITY) != 0) throw PackError("sounds can't be encoded");
  vorbis_comment comment;
  vorbis_comment_init(&comment);
  vorbis_dsp_state state;
  vorbis_analysis_init(&state, &info);
  vorbis_block block;
  vorbis_block_init(&state, &block);
  ogg_stream_state stream;
  // A fixed serial number, so that equal sounds don't differ by it.
  ogg_stream_init(&stream, 1);

  std::string bytes;
  ogg_page page;
  // A page points into memory of the stream, so its bytes must be copied before the next one is
  // fetched.
  const auto write = [&] {
    bytes.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
    bytes.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
  };
  std::array<ogg_packet, 3> headers;
  vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
  // The three headers must come first, and the flush ends their page, as sound has to begin on a
  // new one.
  for (ogg_packet& header : headers) ogg_stream_packetin(&stream, &header);
  while (ogg_stream_flush(&stream, &page)) write();

  // The block after the last one is empty: it ends the stream.
  for (size_t at = 0; at < sound.left.size() + BLOCK; at += BLOCK) {
    // 10000 samples go in as 4096, 4096, 1808 and 0; with no samples at all, the 0 still comes
    // once.
    const size_t count = at < sound.left.size() ? std::min(BLOCK, sound.left.size() - at) : 0;
    if (count > 0) {
      float** buffer = vorbis_analysis_buffer(&state, static_cast<int>(count));
      std::copy_n(sound.left.begin() + static_cast<ptrdiff_t>(at), count, buffer[0]);
      if (channels == 2) std::copy_n(sound.right.begin() + static_cast<ptrdiff_t>(at), count, buffer[1]);
    }
    vorbis_analysis_wrote(&state, static_cast<int>(count));
    // The encoder looks ahead, so one call may make no block ready or several.
    while (vorbis_analysis_blockout(&state, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);) {
        ogg_stream_packetin(&stream, &packet);
        while (ogg_stream_pageout(&stream, &page)) write();
      }
    }
  }
  while (ogg_stream_flush(&stream, &page)) write();

  // Taken down in the reverse order: block and state refer to `info`, which goes last.
  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&state);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  return bytes;
}

}  // namespace pack
