/*
 * Turns what a test asks of a player into injected window events, frames and looks at the live
 * labels. Wait, WaitLong and WaitFor share Await, which runs Frame until a condition holds; Frame
 * moves program and servers by the same seconds. A tap on a widget goes through TapWhenStill,
 * which uses Obstacle to find out what is in reach, to Tap at a point, and from there to Send and
 * WaitForLine. Failures are added at the caller's line and don't throw, so the test runs on. A
 * Journal gathers the log meanwhile, and its faults are judged after Quit.
 */
#include "tests/driver/driver.hpp"

#include <fmt/ranges.h>

#include <cstdlib>
#include <mutex>

#include "base/arrival.hpp"
#include "base/random.hpp"
#include "base/text.hpp"
#include "engine/draw/style.hpp"
#include "engine/input/input.hpp"
#include "engine/space/camera.hpp"
#include "engine/ui.hpp"
#include "tests/driver/phrasebook.hpp"

namespace engine {
namespace {

Screen& TheScreen() { return World::Current().Service<Screen>(); }

/// The window counts from the top, the screen from the bottom.
Vec2 Flipped(Vec2 pixels) { return {pixels.x, TheScreen().PixelSize().y - pixels.y}; }

// A clipping panel gives the centre of its clip, another widget the centre of its box, a bare
// object its own origin.
Vec2 MiddleOf(const Object& object) {
  const auto widget = object.Get<Widget>();
  const auto panel = object.Get<Panel>();
  const bool isWindow = panel && panel->clipping != Clipping::None;  // which stays while its object is scrolled
  const Vec2 middle = isWindow ? panel->clipCenter : widget ? widget->Box().Center() : Vec2{};
  const Vec3 place = object.ToWorld({middle.x, middle.y, 0});
  return {place.x, place.y};
}

bool Says(const Label& label, const std::vector<std::string>& readings) {
  const std::string set = label.Text(), read = Replace(StripMarkup(set), VERBATIM_MARK, "");
  return std::ranges::any_of(readings, [&](auto& text) { return text == set || text == read; });
}

/// A player taps a thing once he has seen it there.
bool IsKnown(Vec2 at) { return TheScreen().IsKnown(TheScreen().ToUnits(Flipped(at))); }

/// What the tests are played on.
double LagOfLine() {
  const char* wanted = std::getenv("LAG");
  return wanted ? std::atof(wanted) : 0;
}

/// What keeps a finger from it; empty when nothing does.
std::string Obstacle(const Ref<Object>& object) {
  if (!object) return "it isn't there";
  if (!object->IsActive()) return "it is hidden";
  TheScreen().Settle();
  const Vec2 at = MiddleOf(*object);
  // Units count from the middle of the screen, so half of each side is the limit.
  if (std::abs(at.x) > TheScreen().Width() / 2 || std::abs(at.y) > Screen::HEIGHT / 2) return "it is off the screen";
  const auto hit = TheScreen().At(at);
  if (!hit) return "nothing feels a touch there";
  // The touch counts when it lands on the area that holds the object, as with a label in a button,
  // or on one inside the object.
  if (hit == object->Above<TouchArea>() || hit->GetObject().IsBelow(*object)) return {};
  return "the touch goes to " + hit->GetObject().Path();
}

/// Of several labels that say the same, one on a button goes before a title.
Ref<Object> FindReachable(const std::string& text) {
  const auto readings = Phrasebook::Readings(text);
  Ref<Object> found;
  for (const auto& label : World::Current().All<Label>()) {
    if (!Says(*label, readings)) continue;
    const auto button = label->GetObject().Above<Button>();
    if (Obstacle(&label->GetObject()).empty()) {
      if (button) return &label->GetObject();
      // Kept in reserve, as a label on a button may still come; otherwise the first plain one
      // wins.
      if (!found) found = &label->GetObject();
    } else if (button && !label->IsInFlow() && Obstacle(&button->GetObject()).empty()) {
      return &button->GetObject();  // a caption stands beside its button
    }
  }
  return found;
}

std::string DescribeScreen() { return fmt::format("The screen shows: {}", fmt::join(Driver::ShownTexts(), " | ")); }

// Reported at the line of the test that called, which is why the methods that can fail take a
// Caller and hand it down.
void Fail(Driver::Caller caller, const std::string& what) {
  ADD_FAILURE_AT(caller.file_name(), static_cast<int>(caller.line())) << what << "\n" << DescribeScreen();
}

bool IsFault(LogLevel level, const std::string& line) {
  return level >= LogLevel::Assert || line.starts_with("There is no text") || line.starts_with("Faulty template");
}

}  // namespace

/// The log of one test, from all threads.
class Driver::Journal {
 public:
  struct Excuse {
    std::string words;
    bool isExpected;

    bool Covers(const std::string& fault) const { return fault.find(words) != fault.npos; }
  };

  // The sink writes into this object, so it has to go before the text and the faults do.
  ~Journal() { Log::RemoveSink(_sink); }

  std::string Text() const {
    const std::scoped_lock hold(_lock);
    return _text;
  }
  void Clear() {
    const std::scoped_lock hold(_lock);
    // The faults stay, so clearing the text excuses none of them.
    _text.clear();
  }

  void Judge() const {
    const std::scoped_lock hold(_lock);
    for (const std::string& fault : _faults) {
      if (!IsExcused(fault)) ADD_FAILURE() << "The program logged a fault: " << fault;
    }
    for (const Excuse& excuse : excuses) {
      if (excuse.isExpected && std::ranges::none_of(_faults, [&](auto& fault) { return excuse.Covers(fault); }))
        ADD_FAILURE() << "The expected fault didn't happen: " << excuse.words;
    }
  }
  std::string FirstFault() const {
    const std::scoped_lock hold(_lock);
    const auto found = std::ranges::find_if(_faults, [this](auto& fault) { return !IsExcused(fault); });
    return found == _faults.end() ? std::string() : *found;
  }

  std::vector<Excuse> excuses;

 private:
  // Takes no lock: its callers hold it already, and locking a std::mutex twice in one thread is
  // undefined behaviour.
  bool IsExcused(const std::string& fault) const {
    return std::ranges::any_of(excuses, [&](auto& excuse) { return excuse.Covers(fault); });
  }

  mutable std::mutex _lock;
  std::string _text;
  // Being a set, it reports a line that is logged in every frame once, and gives the faults in
  // alphabetical order.
  std::set<std::string> _faults;
  // Declared last, so that lock, text and faults exist when the first line comes in, perhaps from
  // another thread.
  const int _sink = Log::AddSink([this](LogLevel level, const std::string& line) {
    const std::scoped_lock hold(_lock);
    _text += line + "\n";
    if (IsFault(level, line)) _faults.insert(line);
  });
};

Driver::Driver() : _journal(std::make_unique<Journal>()) {
  // The Journal exists by now and hears what the loading logs. Styles are loaded once per process,
  // yet the count of faults is checked in each test.
  static const int faults = Style::Load("assets");
  EXPECT_EQ(faults, 0);
  Log::SetConsoleLevel(LogLevel::Warning);
  Random::Main().Seed(1);  // so that chance, too, is the same every time
  // Set again for each test, as the one before may have chosen a lag of its own.
  Arrival::lag = LagOfLine();
}

Driver::~Driver() {
  // Quit comes before Judge, so that faults logged while the program shuts down count too.
  // HasFailure is asked last, as Judge may have added failures.
  Quit();
  _journal->Judge();
  if (!HasFailure()) return;
  constexpr size_t TAIL = 3000;
  const std::string log = Logged();
  // The min keeps the unsigned subtraction from wrapping: of 500 characters all are printed, of
  // 10000 those from 7000 on.
  fmt::print("The end of the log:\n{}", log.substr(log.size() - std::min(log.size(), TAIL)));
}

World& Driver::Launch(int width, int height) {
  // Without this line the new program would be built while the old one still lives, as the
  // assignment below frees the old one last.
  program = nullptr;
  program = std::make_unique<Program>(WindowOptions{.width = width, .height = height, .headless = true});
  return program->GetWorld();
}

void Driver::Quit() {
  // DescribeScreen needs the world, so it comes before the program goes. A second call finds no
  // program and does nothing.
  if (program && HasFailure()) fmt::print("At the end of the test. {}\n", DescribeScreen());
  program = nullptr;
}

// Time.

void Driver::Frame(int count, float seconds) {
  for (int i = 0; i < count; ++i) {
    OneTime::Settle();  // what the test has done to a server
    program->Frame(seconds);
    OneTime::Pass(seconds);
  }
}

// Half a second is 15 frames and one more, so 16.
void Driver::Pass(float seconds) { Frame(static_cast<int>(std::ceil(seconds * 30)) + 1); }

// The limit is in game time. The condition is tried before the first frame, so what already holds
// costs none, and once more after the last frame before the wait is given up.
bool Driver::Await(const std::function<bool()>& condition, double longest, float frameSeconds) {
  const double end = World::Current().GameTime() + longest;
  while (!condition()) {
    if (World::Current().GameTime() > end) return false;
    Frame(1, frameSeconds);
  }
  return true;
}

bool Driver::Wait(const std::function<bool()>& condition, Caller caller) {
  const bool isSo = Await(condition, patience);
  if (!isSo) Fail(caller, "Waited in vain.");
  return isSo;
}

bool Driver::WaitLong(const std::function<bool()>& condition, Caller caller) {
  // An hour is some 12000 frames of this length instead of 108000.
  constexpr float LONG_FRAME = 0.3f;
  constexpr double HOUR = 3600;
  const bool isSo = Await(condition, HOUR, LONG_FRAME);
  if (!isSo) Fail(caller, "Waited in vain.");
  return isSo;
}

void Driver::WaitForLine() {
  if (Arrival::lag == 0 || Arrival::lag != LagOfLine()) return;  // a test with a lag of its own has an eager finger
  OneTime::Settle();
  // An answer may lead to another question, and a battle always has news.
  const double end = World::Current().GameTime() + 2 * Arrival::lag + 0.1;
  while (Clock::RealTime() <= Arrival::latest && World::Current().GameTime() < end) Frame();
  Frame();
}

bool Driver::WaitFor(const std::string& text, Caller caller) {
  const bool isSo = Await([&] { return Shows(text); }, patience);
  if (!isSo) Fail(caller, "Waited in vain for \"" + text + "\".");
  return isSo;
}

// Eyes.

bool Driver::Shows(const std::string& text) { return static_cast<bool>(LabelOf(text)); }

Ref<Label> Driver::LabelOf(const std::string& text) {
  const auto readings = Phrasebook::Readings(text);
  for (const auto& label : World::Current().All<Label>()) {
    if (Says(*label, readings)) return label;
  }
  return {};
}

std::vector<std::string> Driver::ShownTexts(const Ref<Object>& root) {
  std::vector<std::string> texts;
  for (const auto& label : root ? root->AllBelow<Label>() : World::Current().All<Label>()) {
    if (!Trim(label->Text()).empty()) texts.push_back(label->Text());
  }
  return texts;
}

bool Driver::CanTap(const std::string& text) { return static_cast<bool>(FindReachable(text)); }
bool Driver::CanTap(const Ref<Object>& object) { return Obstacle(object).empty(); }

Vec2 Driver::PixelsOf(const Object& object) { return Flipped(TheScreen().ToPixels(MiddleOf(object))); }

Vec2 Driver::PixelsOf(const Camera& camera, const Vec3& place) {
  const Vec3 at = camera.WorldToScreen(place);
  return Flipped({at.x, at.y});
}

void Driver::Picture(const std::string& name) {
  // The frames pass even without PICTURES, so a test runs the same with and without them.
  Frame(3);
  if (const char* folder = std::getenv("PICTURES"))
    GetWindow().SaveScreenshot(std::filesystem::path(folder) / (name + ".png"));
}

// Fingers on widgets.

void Driver::TapWhenStill(const std::function<Ref<Object>()>& find, const std::function<std::string()>& whyNot,
                          Caller caller) {
  constexpr float STILL = 2;  // pixels in a frame; a button that throbs is pressed all the same
  std::optional<Vec2> at;
  const auto isStill = [&] {
    const auto object = find();
    // Each frame puts in the new place and compares it with the former one. Two sightings in a row
    // are needed, and a frame in which nothing can be reached starts the count again.
    const auto before = std::exchange(at, object ? std::optional(PixelsOf(*object)) : std::nullopt);
    return before && at && (*at - *before).Length() < STILL && IsKnown(*at);
  };
  if (Await(isStill, patience)) return Tap(*at);
  // A place in hand at the end means that it was in reach but moved or wasn't known yet; without
  // one, whyNot names the obstacle.
  Fail(caller, at ? "What was to be tapped never stood still." : whyNot());
}

void Driver::Tap(const std::string& text, Caller caller) {
  const auto whyNot = [&] {
    const auto label = LabelOf(text);
    return fmt::format("\"{}\" can't be tapped: {}.", text, Obstacle(label ? &label->GetObject() : nullptr));
  };
  TapWhenStill([&] { return FindReachable(text); }, whyNot, caller);
}

void Driver::Tap(const Ref<Object>& object, Caller caller) {
  if (!object) return Fail(caller, "There is nothing to tap.");
  const auto whyNot = [&, path = object->Path()] {
    return fmt::format("{} can't be tapped: {}.", path, Obstacle(object));
  };
  TapWhenStill([&] { return CanTap(object) ? object : nullptr; }, whyNot, caller);
}

void Driver::ScrollTo(const std::string& text, Caller caller) {
  constexpr int MOST_NOTCHES = 200;
  for (int i = 0; i < MOST_NOTCHES && !CanTap(text); ++i) {
    const auto label = LabelOf(text);
    const auto list = label ? label->GetObject().Above<ScrollArea>() : nullptr;
    if (!list) break;
    const Vec2 middle = PixelsOf(list->GetObject()), way = PixelsOf(label->GetObject()) - middle;
    // The longer way decides, so lists in either direction work. A label 300 pixels below the
    // middle gives -1, one above it 1.
    Wheel(middle, (std::abs(way.x) > std::abs(way.y) ? way.x : way.y) > 0 ? -1 : 1);
    Frame(3);
  }
  if (!CanTap(text)) Fail(caller, "No list can be scrolled to \"" + text + "\".");
}

// Fingers on points.

void Driver::Send(WindowEvent event) {
  GetWindow().Inject(std::move(event));
  Frame();
}

void Driver::Down(Vec2 at, int finger) { Send({.kind = WindowEvent::TouchDown, .at = at, .id = finger}); }
void Driver::Move(Vec2 at, int finger) { Send({.kind = WindowEvent::TouchMove, .at = at, .id = finger}); }
void Driver::Up(Vec2 at, int finger) { Send({.kind = WindowEvent::TouchUp, .at = at, .id = finger}); }
void Driver::Wheel(Vec2 at, float notches) { Send({.kind = WindowEvent::Wheel, .at = at, .wheel = notches}); }

// Each of the two events has a frame of its own, so the finger is down in one frame and up in the
// next.
void Driver::TapAtOnce(Vec2 at) {
  Down(at);
  Up(at);
}

void Driver::Tap(Vec2 at) {
  constexpr double LONGEST = 1;  // what never stands still has to take it all the same
  Await([&] { return IsKnown(at); }, LONGEST);
  TapAtOnce(at);
  WaitForLine();
}

void Driver::DoubleTap(Vec2 at) {
  TapAtOnce(at);
  TapAtOnce(at);
}

void Driver::Hold(Vec2 at, float seconds) {
  Down(at);
  Pass(seconds);
  Up(at);
}

void Driver::Drag(Vec2 from, Vec2 to, int frames) {
  Down(from);
  // With 6 frames the finger moves by sixths and has reached the end before it lifts, so Up adds
  // no movement.
  for (int i = 1; i <= frames; ++i) Move(Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames)));
  Up(to);
}

void Driver::Pinch(Vec2 around, float from, float to, int frames) {
  const auto both = [&](WindowEvent::Kind kind, float apart) {
    // The first finger is injected without a frame, so the program sees both together. They are 1
    // and 2, as 0 is the mouse; 100 apart around x = 640 they stand at 590 and 690.
    GetWindow().Inject({.kind = kind, .at = {around.x - apart / 2, around.y}, .id = 1});
    Send({.kind = kind, .at = {around.x + apart / 2, around.y}, .id = 2});
  };
  both(WindowEvent::TouchDown, from);
  for (int i = 1; i <= frames; ++i)
    both(WindowEvent::TouchMove, Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames)));
  both(WindowEvent::TouchUp, to);
}

// Keys.

void Driver::Key(const std::string& keys) {
  constexpr float REACTION = 0.2f;
  if (keys == "Escape" || keys == "Return") Pass(REACTION);
  // All keys go down in their order before the first comes up: for "Left Ctrl+V" Ctrl is still
  // held when V is pressed.
  for (const auto kind : {WindowEvent::KeyDown, WindowEvent::KeyUp}) {
    for (const std::string& key : Split(keys, "+")) GetWindow().Inject({.kind = kind, .key = key});
  }
  Frame(2);
}

void Driver::HoldKey(const std::string& key, float seconds) {
  Send({.kind = WindowEvent::KeyDown, .key = key});
  Pass(seconds);
  Send({.kind = WindowEvent::KeyUp, .key = key});
}

void Driver::Type(const std::string& text) { Send({.kind = WindowEvent::Text, .text = text}); }

// The log.

std::string Driver::Logged() const { return _journal->Text(); }
void Driver::ClearLog() { _journal->Clear(); }
// Excuses are weighed when the test ends, so this also covers a fault that came before the call.
void Driver::ExpectFault(const std::string& words) { _journal->excuses.push_back({words, true}); }
std::string Driver::FirstFault() const { return _journal->FirstFault(); }
void Driver::AllowFault(const std::string& words) { _journal->excuses.push_back({words, false}); }

}  // namespace engine
