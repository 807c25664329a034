#pragma once

#include <memory>
#include <vector>

#include "pack/sounds/score.hpp"
#include "pack/sounds/sound.hpp"

// Instruments that people would recognise: those that are bowed, blown or sung go on as long as they are played, those
// that are struck or plucked ring by themselves.
namespace pack {

bool IsOfOrchestra(Instrument::Wave wave);

class Orchestra {
 public:
  Orchestra();
  ~Orchestra();
  /// Adds a note to `out`, which grows with it. The seed tells apart how players differ.
  void Play(const Instrument& instrument, const Note& note, uint32_t seed, Sound& out);

 private:
  struct Cycles;
  std::unique_ptr<Cycles> _cycles;  ///< of the notes that were played already
  std::vector<float> _room;         ///< to work in: a new one for each note would take longer than the note
};

}  // namespace pack
