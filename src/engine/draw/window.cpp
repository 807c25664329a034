/*
 * Opens an SDL window with an OpenGL ES context, fits a canvas of fixed proportions into it and
 * turns SDL's events into the engine's own. `FitCanvas` works out the bars and the mapping that
 * both `Present` and `NextEvent` use, so it runs after each change of size. A headless window has
 * no `Shown`: it still draws, takes injected events and keeps a clipboard, while whatever needs
 * the display does nothing.
 */
#include "engine/draw/window.hpp"

#include <SDL2/SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <deque>
#include <stdexcept>

#include "base/log.hpp"
#include "engine/data/files.hpp"
#include "engine/draw/gl/target.hpp"
#include "engine/draw/shapes.hpp"

namespace engine {

// All that exists only with a real window. It is made right after SDL's video has started, so that
// its destructor cleans up even when opening fails halfway; hence the checks for null.
struct Window::Shown {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  Vec2 size;                  // as events count it, which on a dense display is less than its pixels
  int left = 0, bottom = 0;   // the bars beside the canvas, in pixels
  Affine toCanvas;            // from the places of events
  Vec2 mouse;                 // where it was last
  bool wasMaximized = false;  // before it filled the screen

  /// A maximised window comes back as it was.
  void ToggleFullScreen();

  ~Shown() {
    if (context) {
      // The engine's side has to end while the context still exists, and the context goes before
      // its window.
      gl::Context::End();
      SDL_GL_DeleteContext(context);
    }
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};

struct Window::Injected {
  std::deque<WindowEvent> events;
};

namespace {

[[noreturn]] void FailToOpen(const char* reason) {
  throw std::runtime_error(fmt::format(
      "No window can be opened ({}). Start the client from a desktop session, or without a window by --headless.",
      reason));
}

void SetIcon(SDL_Window* window, const std::filesystem::path& file) {
  constexpr int SIDE = 128;
  Image icon = Image::FromSvg(ReadFile(file), SIDE, SIDE);
  // The surface only borrows the pixels of `icon`, which must outlive it. SDL keeps its own copy
  // for the window, so both may go afterwards.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.Pixels().data(), icon.Width(), icon.Height(), 32,
                                                            icon.Width() * int(sizeof(Pixel)), SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

/// How much larger than asked for the window opens. One that is larger than the display would have its title bar out of
/// reach.
float FirstScale(const WindowOptions& options) {
  constexpr float PART_OF_DISPLAY = 5.0f / 6;
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(0, &room) != 0) return 1;
  if (!options.fitsDisplay && options.width <= room.w && options.height <= room.h) return 1;
  // On a display with 1920 by 1040 usable, a window of 1280 by 720 gets 5/6 of the smaller ratio,
  // 1.44, and so opens about 1.2 times as large.
  const float scale = PART_OF_DISPLAY * std::min(float(room.w) / options.width, float(room.h) / options.height);
  return gl::Context::Current().isSoftware ? std::min(scale, 1.0f) : scale;  // without a card every pixel costs
}

void ShowAtFirstSize(SDL_Window* window, const WindowOptions& options) {
  constexpr int LEAST_WIDTH = 640, LEAST_HEIGHT = 360;  // below that nobody can read the texts
  const float scale = FirstScale(options);
  const int width = WholePixel(options.width * scale), height = WholePixel(options.height * scale);
  SDL_SetWindowSize(window, width, height);
  // The minimum never exceeds the first size: a window that opens 500 wide may be 500 wide.
  SDL_SetWindowMinimumSize(window, std::min(width, LEAST_WIDTH), std::min(height, LEAST_HEIGHT));
  SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
  SDL_ShowWindow(window);
  // Comes after the size is set, so that leaving the full screen has a sensible size to return to.
  if (options.fullscreen) SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

bool IsFullScreenKey(const SDL_Event& event) { return event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11; }

/// By what the key types, as Ctrl+A on a French keyboard. Where that is no Latin letter, by its place: on a Russian
/// keyboard Ctrl+V is the same key as on an English one.
std::string NameOf(const SDL_Keysym& key) {
  const std::string name = SDL_GetKeyName(key.sym);
  const bool isLatin = std::ranges::all_of(name, [](unsigned char letter) { return letter < 0x80; });
  return isLatin ? name : SDL_GetScancodeName(key.scancode);
}

// Other buttons, such as those on the side of a mouse, count as the left one.
int ButtonOf(int sdlButton) { return sdlButton == SDL_BUTTON_RIGHT ? 2 : sdlButton == SDL_BUTTON_MIDDLE ? 1 : 0; }

/// Places are still the window's.
std::optional<WindowEvent> Translate(const SDL_Event& event, Vec2 windowSize) {
  using E = WindowEvent;
  E result;
  switch (event.type) {
    case SDL_QUIT:
      // Quitting is what a default `WindowEvent` means here, so nothing is filled in.
      return result;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      result.kind = event.type == SDL_KEYDOWN ? E::KeyDown : E::KeyUp;
      result.key = NameOf(event.key.keysym);
      result.isRepeat = event.key.repeat != 0;
      return result;
    case SDL_TEXTINPUT:
      result.kind = E::Text;
      result.text = event.text.text;
      return result;
    case SDL_TEXTEDITING:
      result.kind = E::Composing;
      result.text = event.edit.text;
      return result;
    case SDL_TEXTEDITING_EXT:
      result.kind = E::Composing;
      result.text = event.editExt.text;
      // SDL hands over this text for the receiver to free, unlike the one in the plain event
      // above.
      SDL_free(event.editExt.text);
      return result;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      // SDL also makes mouse events out of touches. They are left out, or each finger would count
      // twice.
      if (event.button.which == SDL_TOUCH_MOUSEID) return {};
      result.kind = event.type == SDL_MOUSEBUTTONDOWN ? E::TouchDown : E::TouchUp;
      result.at = {float(event.button.x), float(event.button.y)};
      result.button = ButtonOf(event.button.button);
      return result;
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) return {};
      result.kind = E::TouchMove;
      result.at = {float(event.motion.x), float(event.motion.y)};
      return result;
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
    case SDL_FINGERMOTION:
      result.kind = event.type == SDL_FINGERDOWN ? E::TouchDown
                    : event.type == SDL_FINGERUP ? E::TouchUp
                                                 : E::TouchMove;
      // Finger 0 becomes 1 and so on; mouse events leave `id` at its default.
      result.id = event.tfinger.fingerId + 1;
      // SDL gives fingers as parts of the window: 0.5 across one 800 wide is 400.
      result.at = {event.tfinger.x * windowSize.x, event.tfinger.y * windowSize.y};
      return result;
    case SDL_MOUSEWHEEL:
      result.kind = E::Wheel;
      result.wheel = event.wheel.preciseY;
      return result;
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
          result.kind = E::Resized;
          return result;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
          result.kind = E::FocusGained;
          return result;
        case SDL_WINDOWEVENT_FOCUS_LOST:
          result.kind = E::FocusLost;
          return result;
        case SDL_WINDOWEVENT_MINIMIZED:
          result.kind = E::Hidden;
          return result;
        case SDL_WINDOWEVENT_RESTORED:
          result.kind = E::Shown;
          return result;
      }
  }
  return {};
}

}  // namespace

void Window::Shown::ToggleFullScreen() {
  const uint32_t flags = SDL_GetWindowFlags(window);
  if (!(flags & SDL_WINDOW_FULLSCREEN)) {
    // Has to be read before the switch, since it decides what leaving the full screen restores.
    wasMaximized = flags & SDL_WINDOW_MAXIMIZED;
    SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
    return;
  }
  SDL_SetWindowFullscreen(window, 0);
  if (wasMaximized) SDL_MaximizeWindow(window);
}

Window::Window(const WindowOptions& options)
    : _canvas(std::make_unique<Canvas>(options.width, options.height)), _injected(std::make_unique<Injected>()) {
  // Without `_shown` there is no SDL to start, and the other methods test for it.
  if (options.headless) {
    gl::Context::SpareTheProcessor();
    return;
  }
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // otherwise a composed sentence comes in pieces
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) FailToOpen(SDL_GetError());
  _shown = std::make_unique<Shown>();
  // Where there is no display, SDL opens a window that nobody sees. Whoever wants that asks for it.
  const bool isUnseen = std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
  if (isUnseen && !SDL_getenv("SDL_VIDEODRIVER")) FailToOpen("there is no display");

  gl::Context::End();
  // SDL reads these attributes when it creates the window and the context, so they have to be set
  // before.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  for (const auto channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(channel, 8);
  constexpr uint32_t FLAGS = SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  _shown->window = SDL_CreateWindow(options.title.c_str(), 0, 0, options.width, options.height, FLAGS);
  if (_shown->window) _shown->context = SDL_GL_CreateContext(_shown->window);
  // One check covers both failures, as without a window the context was never made.
  if (!_shown->context) gl::FailWithoutGl(SDL_GetError());
  gl::Context::Adopt();
  // Makes each swap wait for the display's refresh.
  SDL_GL_SetSwapInterval(1);

  if (!options.icon.empty()) base::Guard("the window's icon", [&] { SetIcon(_shown->window, options.icon); });
  ShowAtFirstSize(_shown->window, options);
  // SDL may begin with text input switched on; here it waits for `StartTextInput`.
  SDL_StopTextInput();
  FitCanvas();
  _canvas->Flush();  // a shader that doesn't compile ends the start, with its message
}

// Scales the canvas as large as fits and centres it. A canvas of 1280 by 720 in 1920 by 1200
// pixels gets the scale 1.5, fills 1920 by 1080 and leaves bars of 60 above and below.
void Window::FitCanvas() {
  int width, height, pixelsAcross, pixelsDown;
  SDL_GetWindowSize(_shown->window, &width, &height);
  SDL_GL_GetDrawableSize(_shown->window, &pixelsAcross, &pixelsDown);
  // A window without an area keeps its last fit, which also avoids dividing by zero.
  if (std::min({width, height, pixelsAcross, pixelsDown}) <= 0) return;
  const float scale = std::min(float(pixelsAcross) / _canvas->Width(), float(pixelsDown) / _canvas->Height());
  const int across = WholePixel(_canvas->Width() * scale), down = WholePixel(_canvas->Height() * scale);
  _canvas->SetResolution(across, down);
  _shown->size = {float(width), float(height)};
  _shown->left = (pixelsAcross - across) / 2;
  _shown->bottom = (pixelsDown - down) / 2;
  // Read from right to left: from window units to pixels, past the bars, then down to canvas
  // units. In the example above, the place 960, 600 becomes 640, 360. With an odd remainder the
  // top bar is one pixel higher than the bottom one, so its height is worked out apart.
  _shown->toCanvas = Affine::Scale(1 / scale, 1 / scale) *
                     Affine::Move(-_shown->left, -(pixelsDown - down - _shown->bottom)) *
                     Affine::Scale(float(pixelsAcross) / width, float(pixelsDown) / height);
}

// The largest part of a window whose shape lies between 4:3 and 19.5:9. From 2560 by 1080 it takes
// 2340 by 1080, from 1000 by 1000 it takes 1000 by 750.
Vec2 Window::PartForLayout(Vec2 size) {
  constexpr float NARROWEST = 4 / 3.0f, WIDEST = 19.5f / 9;
  return {std::min(size.x, std::round(size.y * WIDEST)), std::min(size.y, std::round(size.x / NARROWEST))};
}

// Gives the canvas the shape of the window, keeping its height: at 720 high, a window of 2560 by
// 1080 makes it 1560 wide. True means that the canvas is a new one, so references to the old one
// no longer hold and everything has to be laid out and drawn again.
bool Window::TakeShape() {
  if (!_shown || _shown->size.y <= 0) return false;
  constexpr int ROUNDED = 4;  // the sides of a small window are whole pixels, too
  const Vec2 part = PartForLayout(_shown->size);
  const int height = _canvas->Height(), width = WholePixel(height * part.x / part.y);
  // Without this margin, rounding alone could replace the canvas again and again while a window is
  // resized.
  if (std::abs(width - _canvas->Width()) < ROUNDED) return false;
  _canvas = std::make_unique<Canvas>(width, height);
  FitCanvas();
  return true;
}

bool Window::IsSeen() const {
  return _shown && !(SDL_GetWindowFlags(_shown->window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN));
}

// Stands here because `Shown` and `Injected` are complete types only in this file.
Window::~Window() = default;

// Gives the next event, or nothing once none is waiting. Injected ones come first and unchanged,
// so their places must already be in canvas units.
std::optional<WindowEvent> Window::NextEvent() {
  if (!_injected->events.empty()) {
    WindowEvent event = std::move(_injected->events.front());
    _injected->events.pop_front();
    return event;
  }
  SDL_Event event;
  while (_shown && SDL_PollEvent(&event)) {
    // The key still goes on to the caller as an event. Repeats are ignored, or holding it down
    // would flicker between both states.
    if (IsFullScreenKey(event) && !event.key.repeat) _shown->ToggleFullScreen();
    auto translated = Translate(event, _shown->size);
    if (!translated) continue;
    // Comes before the mapping below, so that places are counted by the new size.
    if (translated->kind == WindowEvent::Resized) FitCanvas();
    translated->at = _shown->toCanvas(translated->at);
    const bool isMouse = event.type == SDL_MOUSEMOTION || event.type == SDL_MOUSEBUTTONDOWN;
    if (isMouse) _shown->mouse = translated->at;
    // A wheel event is translated without a place, so it takes the last one the mouse had, already
    // in canvas units.
    if (event.type == SDL_MOUSEWHEEL) translated->at = _shown->mouse;
    return translated;
  }
  return {};
}

void Window::Inject(WindowEvent event) { _injected->events.push_back(std::move(event)); }

// Does nothing for a window that is hidden or minimised, so the caller can't count on the swap to
// slow its loop then.
void Window::Present() {
  if (!IsSeen()) return;
  _canvas->Flush();
  _canvas->GetTarget().ShowAt(_shown->left, _shown->bottom);
  SDL_GL_SwapWindow(_shown->window);
}

void Window::SaveScreenshot(const std::filesystem::path& png) { _canvas->ToImage().SavePng(png); }

void Window::StartTextInput(const Rect& near) {
  if (!_shown) return;
  StopTextInput();  // an input method would go on with what it composes for another field
  // SDL wants the field in window units, so the mapping of events is turned round. It only scales
  // and moves, which is why `a` and `d` are enough for the sides.
  const Affine toWindow = Inverse(_shown->toCanvas);
  const Vec2 at = toWindow({near.x, near.y});
  const SDL_Rect area = {int(at.x), int(at.y), int(near.width * toWindow.a), int(near.height * toWindow.d)};
  SDL_SetTextInputRect(&area);
  SDL_StartTextInput();
}

void Window::StopTextInput() {
  if (_shown && SDL_IsTextInputActive()) SDL_StopTextInput();
}

std::string Window::GetClipboard() const {
  if (!_shown) return _clipboard;
  char* text = SDL_GetClipboardText();
  // SDL may give null on failure, which becomes an empty text. What it does give is the caller's
  // to free.
  std::string result = text ? text : "";
  SDL_free(text);
  return result;
}

void Window::KeepScreenOn(bool isKept) {
  if (_shown) isKept ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void Window::SetClipboard(const std::string& text) {
  // Kept in any case, as a headless window has no other clipboard to read from.
  _clipboard = text;
  if (_shown) SDL_SetClipboardText(text.c_str());
}

}  // namespace engine
