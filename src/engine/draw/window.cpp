#include "engine/draw/window.hpp"

#include <SDL2/SDL.h>
#include <fmt/format.h>

#include <deque>
#include <stdexcept>

namespace engine {

struct Window::Shown {
  SDL_Window* window = nullptr;
  SDL_Renderer* renderer = nullptr;
  SDL_Texture* picture = nullptr;
  Vec2 mouse;  // where it was last

  ~Shown() {
    if (picture) SDL_DestroyTexture(picture);
    if (renderer) SDL_DestroyRenderer(renderer);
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

int ButtonOf(int sdlButton) { return sdlButton == SDL_BUTTON_RIGHT ? 2 : sdlButton == SDL_BUTTON_MIDDLE ? 1 : 0; }

std::optional<WindowEvent> Translate(const SDL_Event& event, int width, int height) {
  using E = WindowEvent;
  E result;
  switch (event.type) {
    case SDL_QUIT:
      return result;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      result.kind = event.type == SDL_KEYDOWN ? E::KeyDown : E::KeyUp;
      result.key = SDL_GetKeyName(event.key.keysym.sym);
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
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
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
      result.id = event.tfinger.fingerId + 1;
      result.at = {event.tfinger.x * width, event.tfinger.y * height};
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

Window::Window(const WindowOptions& options)
    : _canvas(std::make_unique<Canvas>(options.width, options.height)), _injected(std::make_unique<Injected>()) {
  if (options.headless) return;
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) FailToOpen(SDL_GetError());
  _shown = std::make_unique<Shown>();
  // Where there is no display, SDL opens a window that nobody sees. Whoever wants that asks for it.
  const bool isUnseen = std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen";
  if (isUnseen && !SDL_getenv("SDL_VIDEODRIVER")) FailToOpen("there is no display");
  const uint32_t flags = SDL_WINDOW_RESIZABLE | (options.fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  _shown->window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                    options.width, options.height, flags);
  if (!_shown->window) FailToOpen(SDL_GetError());
  _shown->renderer = SDL_CreateRenderer(_shown->window, -1, SDL_RENDERER_PRESENTVSYNC);
  if (!_shown->renderer) _shown->renderer = SDL_CreateRenderer(_shown->window, -1, SDL_RENDERER_SOFTWARE);
  if (!_shown->renderer) FailToOpen(SDL_GetError());
  // Bars at the sides where the shapes differ; places of touches are turned back, too.
  SDL_RenderSetLogicalSize(_shown->renderer, options.width, options.height);
  _shown->picture = SDL_CreateTexture(_shown->renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STREAMING,
                                      options.width, options.height);
  if (!_shown->picture) FailToOpen(SDL_GetError());
  SDL_StopTextInput();
}

Window::~Window() = default;

std::optional<WindowEvent> Window::NextEvent() {
  if (!_injected->events.empty()) {
    WindowEvent event = std::move(_injected->events.front());
    _injected->events.pop_front();
    return event;
  }
  SDL_Event event;
  while (_shown && SDL_PollEvent(&event)) {
    auto translated = Translate(event, _canvas->Width(), _canvas->Height());
    if (!translated) continue;
    // SDL turns the places of all events into the canvas's, but for the wheel's.
    const bool isMouse = event.type == SDL_MOUSEMOTION || event.type == SDL_MOUSEBUTTONDOWN;
    if (isMouse) _shown->mouse = translated->at;
    if (event.type == SDL_MOUSEWHEEL) translated->at = _shown->mouse;
    return translated;
  }
  return {};
}

void Window::Inject(WindowEvent event) { _injected->events.push_back(std::move(event)); }

void Window::Present() {
  const auto pixels = _canvas->Surface();
  if (!_shown) return;
  SDL_UpdateTexture(_shown->picture, nullptr, pixels.data(), _canvas->Width() * int(sizeof(uint32_t)));
  SDL_SetRenderDrawColor(_shown->renderer, 0, 0, 0, 255);
  SDL_RenderClear(_shown->renderer);
  SDL_RenderCopy(_shown->renderer, _shown->picture, nullptr, nullptr);
  SDL_RenderPresent(_shown->renderer);
}

void Window::SaveScreenshot(const std::filesystem::path& png) { _canvas->ToImage().SavePng(png); }

void Window::StartTextInput(const Rect& near) {
  if (!_shown) return;
  const SDL_Rect area = {int(near.x), int(near.y), int(near.width), int(near.height)};
  SDL_SetTextInputRect(&area);
  SDL_StartTextInput();
}

void Window::StopTextInput() {
  if (_shown) SDL_StopTextInput();
}

std::string Window::GetClipboard() const {
  if (!_shown) return _clipboard;
  char* text = SDL_GetClipboardText();
  std::string result = text ? text : "";
  SDL_free(text);
  return result;
}

void Window::SetClipboard(const std::string& text) {
  _clipboard = text;
  if (_shown) SDL_SetClipboardText(text.c_str());
}

}  // namespace engine
