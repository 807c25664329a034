#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace pack {

/// How a sound is made. Times are in seconds.
struct Instrument {
  enum Wave { Sine, Triangle, Square, Saw, Noise, Bowed, Brass, Reed, Sung, Piano, Plucked, Kettle, Bell };

  std::string name;
  Wave wave = Sine;
  float volume = 0.5f;
  float pan = 0;  ///< −1 left, 1 right
  float attack = 0.005f, release = 0.05f;
  float decay = 0;  ///< until a third is left; 0 holds the note
  int voices = 1;   ///< played together, spread over `detune` semitones
  float detune = 0.1f;
  float wide = 0;   ///< how far apart they sit, up to 1
  float loose = 0;  ///< how many seconds a note may come late
  float drop = 0;   ///< semitones that a note falls at its beginning, within `fall`
  float fall = 0.03f;
  float vibrato = 0;  ///< semitones
  float low = 0;      ///< takes away what is above so many hertz
  float dull = 0;     ///< until a third of `low` is left; 0 keeps it
  float high = 0;     ///< takes away what is below
  float drive = 0;    ///< how hard it is pushed against its limit, which gives deep sounds an edge
  float room = 0;     ///< how much of it the hall gives back
};

struct Note {
  size_t instrument = 0;
  double start = 0, length = 0;  ///< seconds
  float hertz = 0;
  float loudness = 1;
};

/// A piece of music or a noise as people write it, see assets/sounds/README.md.
struct Score {
  std::vector<Instrument> instruments;
  std::vector<Note> notes;
  float level = 0.8f;  ///< its loudest moment; 1 is as loud as can be
  float hall = 1.2f;   ///< seconds until nothing is left of an echo
};

/// Throws a PackError that names file and line.
Score ReadScore(const std::string& file, std::string_view text);

}  // namespace pack
