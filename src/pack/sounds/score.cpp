/*
 * Reads the text of a score into instruments and timed notes. Reader goes line by line: the first
 * word sets something, defines a phrase or an instrument, or names the instrument that plays the
 * rest of the line. Each instrument has its own clock, so its lines follow one another while
 * different instruments sound together. A line counts from where it stands: tempo, phrases and
 * instruments must come before the notes that use them. Faults end the reading with a PackError.
 */
#include "pack/sounds/score.hpp"

#include <algorithm>
#include <cmath>
#include <map>

#include <fmt/format.h>

#include "base/text.hpp"
#include "pack/packed.hpp"

namespace pack {
namespace {

constexpr std::pair<std::string_view, Instrument::Wave> WAVES[] = {
    {"sine", Instrument::Sine},   {"triangle", Instrument::Triangle}, {"square", Instrument::Square},
    {"saw", Instrument::Saw},     {"noise", Instrument::Noise},       {"bowed", Instrument::Bowed},
    {"brass", Instrument::Brass}, {"reed", Instrument::Reed},         {"sung", Instrument::Sung},
    {"piano", Instrument::Piano}, {"plucked", Instrument::Plucked},   {"kettle", Instrument::Kettle},
    {"bell", Instrument::Bell}};

// The names allowed before "=" on an instrument line. A new float setting needs just an entry
// here; `voices` is an int and is handled in ReadInstrument.
constexpr std::pair<std::string_view, float Instrument::*> SETTINGS[] = {
    {"volume", &Instrument::volume},   {"pan", &Instrument::pan},     {"attack", &Instrument::attack},
    {"release", &Instrument::release}, {"decay", &Instrument::decay}, {"detune", &Instrument::detune},
    {"drop", &Instrument::drop},       {"fall", &Instrument::fall},   {"vibrato", &Instrument::vibrato},
    {"low", &Instrument::low},         {"dull", &Instrument::dull},   {"high", &Instrument::high},
    {"drive", &Instrument::drive},     {"room", &Instrument::room},   {"wide", &Instrument::wide},
    {"loose", &Instrument::loose}};

/// "F#3" and "Bb2" in hertz; 0 when it is no note.
float ToHertz(std::string_view name) {
  static constexpr int STEPS[] = {9, 11, 0, 2, 4, 5, 7};  // from a to g, above c
  // At least two characters, so one is left to look at once the letter is gone.
  if (name.size() < 2 || name[0] < 'A' || name[0] > 'G') return 0;
  int step = STEPS[name[0] - 'A'];
  name.remove_prefix(1);
  if (name[0] == '#' || name[0] == 'b') {
    step += name[0] == '#' ? 1 : -1;
    name.remove_prefix(1);
  }
  const auto octave = base::TryParse<int32_t>(name);
  // Half-tones are counted from A4: F#3 is 5 + 1 - 9 - 12 = -15, which gives 440 * 2^(-15/12),
  // about 185 hertz.
  return octave ? 440 * std::exp2(static_cast<float>(step - 9 + 12 * (*octave - 4)) / 12) : 0;
}

// Good for one text, as Read moves the score out at its end.
class Reader {
 public:
  explicit Reader(const std::string& file) : _file(file) {}

  Score Read(std::string_view text) {
    for (const std::string& line : base::Split(text, "\n")) {
      ++_line;
      const auto words = base::SplitFilled(line, " \t\r");
      // "#" begins a comment at the start of a line alone; further on it is a sharp.
      if (!words.empty() && words[0][0] != '#') ReadLine(words);
    }
    if (_score.notes.empty()) Fail("nothing is played");
    return std::move(_score);
  }

 private:
  [[noreturn]] void Fail(const std::string& fault) const {
    throw PackError(fmt::format("{}:{}: {}", _file, _line, fault));
  }
  float ToNumber(const std::string& word) const {
    const auto number = base::TryParse<float>(word);
    if (!number) Fail(fmt::format("\"{}\" is no number", word));
    return *number;
  }

  void ReadLine(const std::vector<std::string>& line) {
    const std::vector<std::string> words = WithPhrases(line);
    // A line whose number of words doesn't fit falls through to Play, which takes its first word
    // for an instrument.
    if (words[0] == "phrase" && words.size() > 2) {
      _phrases[words[1]].assign(words.begin() + 2, words.end());
    } else if (words[0] == "tempo" && words.size() == 2) {
      // Seconds for a beat: 120 beats a minute give 0.5. The lower bound keeps 0 and negative
      // tempos out of the division.
      _beat = 60 / std::max(1.0f, ToNumber(words[1]));
    } else if (words[0] == "level" && words.size() == 2) {
      _score.level = std::clamp(ToNumber(words[1]), 0.0f, 1.0f);
    } else if (words[0] == "hall" && words.size() == 2) {
      // Echo divides by this, so it must stay above 0.
      _score.hall = std::max(0.1f, ToNumber(words[1]));
    } else if (words[0] == "instrument" && words.size() > 2) {
      ReadInstrument(words);
    } else {
      Play(words);
    }
  }

  /// Names of phrases give way to what is in them.
  std::vector<std::string> WithPhrases(const std::vector<std::string>& line) const {
    if (line[0] == "instrument") return line;
    std::vector<std::string> words;
    for (const std::string& word : line) {
      // The first word stays as it is, and so does the name after "phrase", or a phrase couldn't
      // be defined anew. Names must stand alone: "theme/2" isn't looked up.
      const auto phrase = words.size() < (line[0] == "phrase" ? 2 : 1) ? _phrases.end() : _phrases.find(word);
      if (phrase == _phrases.end()) {
        words.push_back(word);
      } else {
        // What is inserted was itself replaced when its phrase was defined, so a phrase that names
        // itself gets its former content and nothing runs in circles.
        words.insert(words.end(), phrase->second.begin(), phrase->second.end());
      }
    }
    return words;
  }

  void ReadInstrument(const std::vector<std::string>& words) {
    Instrument instrument;
    instrument.name = words[1];
    const auto wave =
        std::ranges::find(WAVES, std::string_view(words[2]), &std::pair<std::string_view, Instrument::Wave>::first);
    if (wave == std::end(WAVES)) Fail(fmt::format("\"{}\" is no wave", words[2]));
    instrument.wave = wave->second;
    for (size_t i = 3; i < words.size(); ++i) {
      // Without "=" the split falls on the last letter and leaves an empty value. With npos,
      // `equals + 1` would be 0 and the whole word would count as the value.
      const size_t equals = std::min(words[i].find('='), words[i].size() - 1);
      const std::string_view name = std::string_view(words[i]).substr(0, equals);
      const float value = ToNumber(words[i].substr(equals + 1));
      const auto* setting = std::ranges::find_if(SETTINGS, [&](auto& known) { return known.first == name; });
      if (name == "voices") {
        // The players and phases of a note lie in arrays of nine, and one voice is the least that
        // can be divided by.
        instrument.voices = std::clamp(static_cast<int>(value), 1, 9);
      } else if (setting != std::end(SETTINGS)) {
        instrument.*setting->second = value;
      } else {
        Fail(fmt::format("instruments have no \"{}\"", name));
      }
    }
    _score.instruments.push_back(instrument);
    // Grows together with the instruments, as both are reached by the same index.
    _time.push_back(0);
  }

  /// "strings D3+F3+A3/4 -/2 ( C3 E3 )x3"
  void Play(const std::vector<std::string>& words) {
    // The first of that name is found; a later instrument with the same name is never played.
    const auto known = std::ranges::find(_score.instruments, words[0], &Instrument::name);
    if (known == _score.instruments.end()) Fail(fmt::format("there is no instrument \"{}\"", words[0]));
    PlayPart(static_cast<size_t>(known - _score.instruments.begin()), words, 1, words.size());
  }

  // Plays the words from `first` up to but without `end`, and calls itself for what is in
  // brackets.
  void PlayPart(size_t instrument, const std::vector<std::string>& words, size_t first, size_t end) {
    for (size_t at = first; at < end; ++at) {
      if (words[at] == "|") continue;
      if (words[at] != "(") {
        PlayChord(instrument, words[at]);
        continue;
      }
      size_t close = at + 1;
      // Finds the bracket that belongs to this one: in "( C3 ( E3 )x2 )x3" the depth goes 1, 2, 2,
      // 1, 0, so the last word closes. That makes nine notes.
      for (int depth = 1; close < end; ++close) {
        depth += words[close] == "(" ? 1 : words[close][0] == ')' ? -1 : 0;
        if (depth == 0) break;
      }
      if (close == end || !words[close].starts_with(")x"))
        Fail("a repeated part ends in \")x\" and how often, such as )x4");
      const int times = std::clamp(static_cast<int>(ToNumber(words[close].substr(2))), 0, 1000);
      for (int i = 0; i < times; ++i) PlayPart(instrument, words, at + 1, close);
      at = close;
    }
  }

  /// "A4", "D3+F3/2" for two beats, "A4!0.5" at half the volume, "-" for silence, "x" for what has no pitch.
  void PlayChord(size_t instrument, const std::string& word) {
    // Length and volume may come in either order, and each counts as 1 when it is missing. At 120
    // beats a minute "D3+F3/2!0.5" is two notes of one second at half the volume.
    const size_t slash = word.find('/'), mark = word.find('!');
    const size_t end = std::min({slash, mark, word.size()});
    const auto number = [&](size_t from) {
      return from == word.npos ? 1.0f : ToNumber(word.substr(from + 1, word.find_first_of("/!", from + 1) - from - 1));
    };
    const double length = number(slash) * _beat;
    for (const std::string& name : base::Split(std::string_view(word).substr(0, end), "+")) {
      if (name == "-") continue;
      const float hertz = name == "x" ? 440 : ToHertz(name);
      if (hertz == 0) Fail(fmt::format("\"{}\" is no note such as A4, Bb2 or F#3", name));
      _score.notes.push_back({instrument, _time[instrument], length, hertz, number(mark)});
    }
    // Moves on once for the whole word, so the notes of a chord begin together and "-" leaves a
    // gap.
    _time[instrument] += length;
  }

  // A reference: the name must outlive the reader.
  const std::string& _file;
  int _line = 0;
  float _beat = 0.5f;
  std::vector<double> _time;  ///< where each instrument is
  std::map<std::string, std::vector<std::string>> _phrases;
  Score _score;
};

}  // namespace

Score ReadScore(const std::string& file, std::string_view text) { return Reader(file).Read(text); }

}  // namespace pack
