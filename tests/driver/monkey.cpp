/*
 * Picks random input for a running game and carries it out, with one line of text as the only link
 * between the two halves. Choose rolls dice made from the seed and the step, looks at the current
 * screen and returns such a line; Do parses it and calls the driver. As they share nothing else
 * but the world, Do can also play a line that was written down before. Do remembers the typed
 * texts, and HasTyped compares them with a text found later.
 */
#include "tests/driver/monkey.hpp"

#include <algorithm>
#include <sstream>

#include "base/text.hpp"
#include "engine/ui.hpp"

namespace engine {
namespace {

/// What players type, by mistake or on purpose.
constexpr const char* TEXTS[] = {"7",   "0",           "-1",          "99999999999",      "Ashford",
                                 " ",   "[ff0000",     "[b]bold[/b]", "##OK##",           "@@{\"a\":1}",
                                 "{0}", "a\\nb|c,d;e", "鐵血指揮官",  "Ünïcödé 🎖", "<a href=\"http://x\">"};
constexpr const char* KEYS[] = {"Return", "Tab",   "Backspace", "Delete",      "Left",
                                "Home",   "Space", "Pause",     "Left Ctrl+A", "Left Ctrl+V"};

// A button decides alone: a disabled one is no control, even if its area has a click handler.
bool IsControl(const TouchArea& area) {
  const Object& object = area.GetObject();
  const auto button = object.Get<Button>();
  return button ? button->IsEnabled() : !area.onClick.IsEmpty() || !area.onPress.IsEmpty() || object.Get<TextInput>();
}

/// The same on every machine.
uint64_t Mix(uint64_t value, std::string_view text) {
  // Without the cast, bytes above 127 would be negative where char is signed, and the result would
  // differ between machines.
  for (const char letter : text) value = (value ^ static_cast<uint8_t>(letter)) * 0x100000001b3;
  return value ^ value >> 29;
}

}  // namespace

std::vector<Ref<Object>> Monkey::Reachable() {
  std::vector<Ref<Object>> found;
  for (const auto& area : World::Current().All<TouchArea>()) {
    if (area->IsRunning() && IsControl(*area) && Driver::CanTap(&area->GetObject()))
      found.push_back(&area->GetObject());
  }
  return found;
}

// Each control gets a rank from its path, its number among equal paths and one random salt; the
// lowest rank that can be tapped wins. A control with a new path leaves the ranks of the others as
// they are.
Ref<Object> Monkey::ChooseControl(base::Random& dice) const {
  struct Candidate {
    uint64_t rank;
    Ref<Object> object;
  };
  std::vector<Candidate> candidates;
  std::map<std::string, int> twins;
  const uint64_t salt = static_cast<uint64_t>(dice.Whole(0, INT32_MAX)) * 0x9e3779b97f4a7c15;
  for (const auto& area : World::Current().All<TouchArea>()) {
    if (!area->IsRunning() || !IsControl(*area)) continue;
    const std::string path = area->GetObject().Path();
    candidates.push_back({Mix(salt + ++twins[path], path), &area->GetObject()});
  }
  std::ranges::sort(candidates, {}, &Candidate::rank);
  const auto found = std::ranges::find_if(candidates, [](auto& each) { return Driver::CanTap(each.object); });
  return found == candidates.end() ? nullptr : found->object;
}

Vec2 Monkey::ChoosePlace(base::Random& dice) const {
  const Vec2 size = World::Current().Service<Screen>().PixelSize();
  // With a width of 1280, a roll of 0.5 gives floor(639.5), the pixel 639.
  return {std::floor(dice.Value() * (size.x - 1)), std::floor(dice.Value() * (size.y - 1))};
}

std::string Monkey::Choose() {
  // Fresh dice for each step keep a choice independent of how many rolls the earlier ones took.
  base::Random dice(Mix(_seed, std::to_string(_step++)));
  const auto at = [](Vec2 place) { return fmt::format("{:.0f} {:.0f}", place.x, place.y); };
  const auto one = [&](const auto& list) { return list[dice.Whole(0, static_cast<int32_t>(std::size(list)) - 1)]; };
  // This rolls once however many controls there are, so the chance below doesn't shift with the
  // screen.
  const auto control = ChooseControl(dice);
  const auto onControl = [&] { return control ? at(Driver::PixelsOf(*control)) : at(ChoosePlace(dice)); };
  const bool isTyping = static_cast<bool>(World::Current().Service<Screen>().Focus());
  const int32_t chance = dice.Whole(1, 100);
  // With the focus in a text, 1 to 35 types and 36 to 50 presses a key; from 51 on the controls
  // get their turn as usual.
  if (isTyping && chance <= 50)
    return chance <= 35 ? std::string("type ") + one(TEXTS) : std::string("key ") + one(KEYS);
  if (chance <= 6) return "key Escape";
  if (chance <= 7) return std::string("key ") + one(KEYS);
  if (chance <= 12) return "tap " + at(ChoosePlace(dice));
  if (chance <= 14) return "twice " + at(ChoosePlace(dice));
  if (chance <= 16) return "hold " + at(ChoosePlace(dice));
  if (chance <= 19) return "drag " + at(ChoosePlace(dice)) + " " + at(ChoosePlace(dice));
  if (chance <= 22) return "drag " + onControl() + " " + at(ChoosePlace(dice));
  if (chance <= 25) return "both " + onControl() + " " + at(ChoosePlace(dice));
  if (chance <= 28) return "wheel " + onControl() + " " + std::to_string(dice.Whole(-3, 3));
  if (chance <= 30) return "pinch " + at(ChoosePlace(dice)) + (dice.Value() < 0.5f ? " 300 50" : " 50 300");
  if (chance <= 31) return "pass 3";
  if (chance <= 50 && findTargets) {
    if (const auto targets = findTargets(); !targets.empty()) return "tap " + at(one(targets));
  }
  if (!control) return "pass 1";
  // 54 and 55 hold, and more than that taps. The path at the end lets Do find the control again.
  const char* how = chance <= 53 ? "twice " : chance <= 55 ? "hold " : "tap ";
  return how + onControl() + " " + control->Path();
}

void Monkey::Do(const std::string& line) {
  std::istringstream words(line);
  std::string verb;
  words >> verb;
  const auto rest = [&] {
    std::string text;
    std::getline(words >> std::ws, text);
    return text;
  };
  if (verb == "key") return _driver.Key(rest());
  if (verb == "type") {
    // Not rest(), which skips leading blanks: the text " " has to arrive as one blank.
    const std::string text = line.substr(line.find(' ') + 1);
    _typed.insert(text);
    return _driver.Type(text);
  }
  Vec2 at, to;
  words >> at.x;
  if (verb == "pass") return _driver.Pass(at.x);
  words >> at.y;
  // All numbers have to be read before rest() takes what remains as a path.
  if (verb == "drag" || verb == "pinch" || verb == "both") words >> to.x >> to.y;
  if (verb == "wheel") words >> to.x;
  // Shortened, the game may have put it elsewhere.
  const std::string path = rest();
  const auto control = path.empty() ? nullptr : World::Current().FindShown(path);
  // A control found by its path replaces the pixels in the line. Among siblings of the same name
  // the path could mean another one, so there the pixels stay.
  if (control && Driver::CanTap(control)) {
    const auto there = Driver::PixelsOf(*control);
    const auto hasTwins = control->Parent() && std::ranges::count(control->Parent()->Children(), control->name,
                                                                  [](auto& child) { return child->name; }) > 1;
    if (!hasTwins) at = there;
  }
  if (verb == "tap") return _driver.Tap(at);
  if (verb == "twice") return _driver.DoubleTap(at);
  if (verb == "hold") return _driver.Hold(at, 0.6f);
  if (verb == "drag") return _driver.Drag(at, to);
  if (verb == "both") {
    // Both fingers are down before either is lifted.
    for (const auto touch : {&Driver::Down, &Driver::Up}) {
      (_driver.*touch)(at, 1);
      (_driver.*touch)(to, 2);
    }
    return;
  }
  if (verb == "wheel") return _driver.Wheel(at, to.x);
  if (verb == "pinch") return _driver.Pinch(at, to.x, to.y);
  ADD_FAILURE() << "No monkey does this: " << line;
}

bool Monkey::HasTyped(const std::string& text) const {
  // Searches the given text for typed ones: once "7" was typed, "Level 17" counts.
  return std::ranges::any_of(_typed, [&](auto& typed) { return text.find(typed) != text.npos; });
}

}  // namespace engine
