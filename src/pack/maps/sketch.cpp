/*
 * Reads the text of a sketch line by line into a Sketch. Reader cuts comments off, lets the first
 * word of a line choose what reads the rest, and takes that rest apart from the left. Lines build
 * on earlier ones: the size comes first, the drawing before places and views, an area before its
 * places, a trip before what belongs to it. Roads alone wait until the end, when all places are
 * known. A fault ends the reading with an exception that names file and line.
 */
#include "pack/maps/sketch.hpp"

#include <algorithm>
#include <set>

#include <fmt/format.h>

#include "base/numbers.hpp"
#include "base/text.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/map/data/TerrainType.hpp"
#include "config/kinds.hpp"
#include "pack/packed.hpp"

namespace pack {
namespace {

using base::Translation;
using base::Trim;
using kx::Kind;
using kx::path::KeyPoint;
using kx::path::TerrainType;

// Rivers have no sign here, they come from lines of their own. "#" can't be one, as it begins a
// comment.
constexpr std::pair<char, uint8_t> GROUND[] = {
    {'~', TerrainType::SEA},       {'.', TerrainType::OPEN},  {'t', TerrainType::FOREST}, {'n', TerrainType::HILLS},
    {'^', TerrainType::MOUNTAINS}, {'%', TerrainType::MARSH}, {'*', TerrainType::SNOW},
};

constexpr std::pair<std::string_view, int32_t> KINDS[] = {
    {"city", KeyPoint::TYPE_CITY},       {"harbour", KeyPoint::TYPE_HARBOR}, {"mine", KeyPoint::TYPE_MINE},
    {"village", KeyPoint::TYPE_VILLAGE}, {"base", KeyPoint::TYPE_ARMYBASE},
};

/// What makes each resource.
constexpr std::pair<std::string_view, int32_t> WORKS[] = {{"steel", Kind::STEELWORKS},
                                                          {"rare-metal", Kind::RARE_MINE},
                                                          {"rubber", Kind::RUBBER_WORKS},
                                                          {"oil", Kind::OIL_WELL}};

/// The value that belongs to a word, or none.
template <class Row, size_t N, class Word>
auto Find(const Row (&rows)[N], const Word& word) -> decltype(&rows[0].second) {
  // The pointer leads into the table itself, so it stays valid; null means that the word is
  // unknown.
  const auto found = std::ranges::find(rows, word, &Row::first);
  return found == std::end(rows) ? nullptr : &found->second;
}

class Reader {
 public:
  Reader(const std::string& file, const std::string& name) {
    _sketch.file = file;
    _keys = "MAP_" + ToKey(name) + "_";
  }

  Sketch Read(std::string_view text) {
    for (const std::string& line : base::Split(text, "\n")) {
      ++_line;
      // `_rest` only looks into `line`, so it is good for this one turn of the loop; what has to
      // last is copied. Without a "#" the whole line is kept.
      _rest = Trim(std::string_view(line).substr(0, line.find('#')));
      if (!_rest.empty()) ReadLine();
    }
    Finish();
    return std::move(_sketch);
  }

 private:
  static std::string ToKey(std::string_view name) {
    std::string key = base::ToUpper(name);
    for (char& letter : key) {
      // Other signs and each byte of a letter beyond ASCII become "_", so "Ferry town" gives
      // FERRY_TOWN. The cast is needed because isalnum must not get a negative number.
      if (!std::isalnum(static_cast<unsigned char>(letter))) letter = '_';
    }
    return key;
  }

  [[noreturn]] void Fail(const std::string& fault) const { _sketch.Fail(_line, fault); }

  /// The line up to the next of these characters.
  std::string TakeTo(std::string_view ends) {
    // Without such a character the word is all that remains. The second minimum below keeps substr
    // from starting past the end, which would throw.
    const size_t end = std::min(_rest.find_first_of(ends), _rest.size());
    const std::string word(Trim(_rest.substr(0, end)));
    _rest = Trim(_rest.substr(std::min(end + 1, _rest.size())));
    return word;
  }
  std::string TakeWord() { return TakeTo(" "); }

  template <class T = int32_t>
  T ToNumber(const std::string& word) const {
    const auto number = base::TryParse<T>(word);
    if (!number) Fail(fmt::format("\"{}\" is no number", word));
    return *number;
  }

  Point TakePoint() {
    const std::string word = TakeWord();
    const auto numbers = base::ParseNumbers(word, ",");
    // Column first, then row, both from 0 to side - 1. The side is known from the first row of the
    // drawing, so that has to come earlier.
    if (numbers.size() != 2) Fail(fmt::format("\"{}\" is no place such as 12,30", word));
    if (std::min(numbers[0], numbers[1]) < 0 || std::max(numbers[0], numbers[1]) >= _sketch.side) {
      Fail(fmt::format("{} lies outside of the ground", word));
    }
    return {numbers[0], numbers[1]};
  }

  /// "English | 中文", up to the next comma.
  Translation TakeNames(const std::string& key = "") {
    Translation names{key, {}, _line};
    // English must be taken first, as both calls eat from `_rest`. If the "|" is missing, English
    // swallows everything and the empty Chinese name is the fault.
    const std::string english = TakeTo("|"), chinese = TakeTo(",");
    if (english.empty() || chinese.empty()) Fail("here belongs a name such as: Ferry town | 渡口小鎮");
    names.texts.Add("en", english);
    names.texts.Add("tc", chinese);
    if (key.empty()) names.key = _keys + ToKey(english);
    // Keys come from the English names, so areas and places share one set: "Ferry town" and
    // "Ferry-town" would collide, and a place can't be called like an area.
    if (!_known.insert(names.key).second) Fail(english + " is there already");
    return names;
  }

  void ReadLine() {
    // A digit at the start means a row of the drawing, so no other kind of line may begin with
    // one.
    if (std::isdigit(static_cast<unsigned char>(_rest[0]))) return ReadGround();
    const std::string word = TakeWord();
    if (word == "cells") {
      _sketch.cells = ToNumber(TakeWord());
    } else if (_sketch.cells <= 0) {
      Fail("the file begins with the size of the map, such as: cells 96");
    } else if (const int32_t* kind = Find(KINDS, std::string_view(word))) {
      ReadPlace(*kind);
    } else if (word == "area") {
      _sketch.areas.push_back(TakeNames());
    } else if (word == "river" || word == "wide-river") {
      Sketch::River& river = _sketch.rivers.emplace_back();
      river.isWide = word == "wide-river";
      while (!_rest.empty()) river.course.push_back(TakePoint());
      if (river.course.size() < 2) Fail("a river has a spring and a mouth");
    } else if (word == "road") {
      // The names are looked up in Finish, so a road may stand before its places. The braces
      // guarantee that the first name is taken first. A name ends at the first "-".
      _roads.push_back({_line, TakeTo("-"), TakeTo("-")});
    } else if (word == "trip") {
      ReadTrip();
    } else if (word == "view") {
      ReadView();
    } else if (word == "or") {
      while (!_rest.empty()) Trip().otherEnds.push_back(TakePoint());
    } else if (word == "say") {
      ReadSpeech();
    } else {
      Fail(fmt::format("\"{}\" is nothing that a map has", word));
    }
  }

  /// "12 ~~..tt": the rows of the drawing, from the north.
  void ReadGround() {
    const int row = ToNumber(TakeWord());
    // The first row tells the size: rows count down to 0 in the south, so a drawing that begins
    // with row 47 has 48 rows and as many columns. 96 cells then make squares of 2 × 2 cells.
    if (_sketch.ground.empty()) {
      _sketch.side = row + 1;
      _sketch.ground.resize(static_cast<size_t>(_sketch.side) * _sketch.side);
      if (_sketch.cells % _sketch.side != 0) {
        Fail(fmt::format("{} cells can't be drawn with {} rows", _sketch.cells, _sketch.side));
      }
    } else if (row != _row - 1) {
      Fail(fmt::format("here belongs row {}", _row - 1));
    }
    _row = row;
    if (_rest.size() != static_cast<size_t>(_sketch.side)) {
      Fail(fmt::format("{} characters, the map has {}", _rest.size(), _sketch.side));
    }
    for (int column = 0; column < _sketch.side; ++column) {
      const uint8_t* type = Find(GROUND, _rest[column]);
      if (!type) Fail(fmt::format("\"{}\" is no ground", _rest[column]));
      _sketch.ground[column + row * _sketch.side] = *type;
    }
  }

  void ReadPlace(int32_t kind) {
    if (_sketch.areas.empty()) Fail("before the first place belongs its area");
    // The braces fix the order of the calls, the point before the names, as they stand in the
    // line. The place belongs to the area read last.
    Sketch::Place place{kind, TakePoint(), TakeNames()};
    place.area = _sketch.areas.size() - 1;
    place.line = _line;
    while (!_rest.empty()) {
      const std::string option = TakeTo(",");
      const std::vector<std::string> words = base::SplitFilled(option, " ");
      // An empty option, as between two commas, is passed over.
      if (words.empty()) continue;
      // Called only for options with a number. Unless there are exactly two words, such as "level
      // 3", ToNumber gets an empty word.
      const auto number = [&] { return ToNumber(words.size() == 2 ? words[1] : ""); };
      if (option == "start") {
        place.isStart = true;
      } else if (option == "special") {
        place.isSpecial = true;
      } else if (words[0] == "level") {
        place.level = number();
      } else if (words[0] == "points") {
        place.points = number();
      } else if (const int32_t* works = Find(WORKS, std::string_view(words[0]))) {
        place.yields.emplace_back(*works, number());
      } else {
        Fail(fmt::format("\"{}\" is nothing that a place has", option));
      }
    }
    _sketch.places.push_back(std::move(place));
  }

  void ReadTrip() {
    // The trip is added at once, because the lines "view", "or" and "say" that follow go to the
    // last one in the list.
    auto& trip = _sketch.trips.emplace_back();
    trip.id = ToNumber(TakeWord());
    // The key is made of the number and not of the caption, such as TRIP_3 after the prefix of the
    // map.
    if (!_rest.empty()) trip.caption = TakeNames(fmt::format("{}TRIP_{}", _keys, trip.id));
  }

  Sketch::Trip& Trip() {
    if (_sketch.trips.empty()) Fail("this belongs to a trip of the camera");
    return _sketch.trips.back();
  }

  /// "12,30 distance 400, pitch 50, turn 0, seconds 2"
  void ReadView() {
    Sketch::Trip::View view{TakePoint()};
    while (!_rest.empty()) {
      const std::string word = TakeWord();
      // Chooses the field to fill, so one loop reads the values in any order. Those left out keep
      // the defaults of the view.
      float* value = word == "distance"  ? &view.distance
                     : word == "pitch"   ? &view.pitch
                     : word == "turn"    ? &view.turn
                     : word == "seconds" ? &view.seconds
                                         : nullptr;
      if (!value) Fail(fmt::format("\"{}\" is nothing that a view has", word));
      *value = ToNumber<float>(TakeTo(","));
    }
    Trip().views.push_back(view);
  }

  /// "4 What is said for four seconds | 四秒鐘的話"
  void ReadSpeech() {
    const std::string seconds = TakeWord();
    // Called for its check alone; the text keeps the seconds as they were written.
    ToNumber<float>(seconds);
    Translation& lines = Trip().lines;
    // The first "say" of a trip sets key and line, later ones add to the same text.
    if (lines.key.empty()) lines = {fmt::format("{}TRIP_{}_LINES", _keys, Trip().id), {}, _line};
    // The Chinese part is the whole rest of the line, so commas are allowed in speech, unlike in
    // names.
    const std::string english = TakeTo("|"), chinese(_rest);
    for (const auto& [language, words] : {std::pair("en", english), {"tc", chinese}}) {
      if (words.empty()) Fail("here belongs what is said, such as: Hold the bridge. | 守住橋。");
      // Lines of 4 and 2 seconds grow into "@4@First@2@Second", in both languages alike.
      lines.texts.GetOrAdd(language) += "@" + seconds + "@" + words;
    }
  }

  void Finish() {
    if (_sketch.ground.empty()) Fail("the map has no ground");
    // The drawing has to reach row 0. This can't be seen before the end of the text.
    if (_row != 0) Fail(fmt::format("here belongs row {}", _row - 1));
    for (const auto& [line, from, to] : _roads) {
      // A name must match the English one exactly. An unknown one is reported with the line of its
      // road, not with the last line read.
      const auto find = [&, line = line](const std::string& name) -> size_t {
        const auto& places = _sketch.places;
        const auto found = std::ranges::find_if(places, [&](const auto& place) { return place.name.In("en") == name; });
        if (found == places.end()) _sketch.Fail(line, fmt::format("there is no place \"{}\"", name));
        return found - places.begin();
      };
      // Roads hold the indices of their ends, so the order of the places mustn't change
      // afterwards.
      _sketch.roads.emplace_back(find(from), find(to));
    }
  }

  struct Road {
    int line;
    std::string from, to;
  };

  Sketch _sketch;
  std::string _keys;
  std::set<std::string> _known;
  std::vector<Road> _roads;
  int _line = 0;
  std::string_view _rest;
  int _row = 0;
};

}  // namespace

void Sketch::Fail(int line, const std::string& fault) const {
  throw PackError(fmt::format("{}:{}: {}", file, line, fault));
}

std::vector<Translation> Sketch::Texts() const {
  std::vector<Translation> texts = areas;
  for (const Place& place : places) texts.push_back(place.name);
  for (const Trip& trip : trips) {
    for (const Translation* text : {&trip.caption, &trip.lines}) {
      // A trip without caption or speech has an empty key there, and nothing to translate.
      if (!text->key.empty()) texts.push_back(*text);
    }
  }
  return texts;
}

Sketch ReadSketch(const std::string& file, const std::string& name, std::string_view text) {
  return Reader(file, name).Read(text);
}

}  // namespace pack
