#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "engine/draw/canvas.hpp"

namespace engine {

/// What the window tells, as it comes. Places are pixels of the canvas.
struct WindowEvent {
  enum Kind {
    Quit,
    KeyDown,
    KeyUp,      ///< `key`, `isRepeat`
    Text,       ///< `text` was typed
    Composing,  ///< `text` is being put together by an input method
    TouchDown,
    TouchMove,
    TouchUp,  ///< `id`, `at`, `button`; the mouse is id 0
    Wheel,    ///< `at`, `wheel`
    Resized,  ///< the window, not the canvas, whose places stay
    FocusGained,
    FocusLost,
    Hidden,
    Shown,
  };

  Kind kind = Quit;
  Vec2 at;
  int64_t id = 0;
  int button = 0;        ///< 0 left or finger, 1 middle, 2 right
  float wheel = 0;       ///< notches, positive away from the player
  std::string key = {};  ///< "A", "Escape", "Left", "F5"
  std::string text = {};
  bool isRepeat = false;
};

struct WindowOptions {
  std::string title = "Client";
  int width = 1280;
  int height = 720;
  bool headless = false;  ///< no window at all; the same drawing, into memory
  bool fullscreen = false;
  bool fitsDisplay = false;         ///< the window opens as large as suits the display, in the shape of the size above
  std::filesystem::path icon = {};  ///< an SVG
};

/// The window, or without a display the surface in its place. The canvas keeps its size for the layout and is drawn at
/// the window's real pixels; a window that gets another shape shows it with bars until `TakeShape`. F11 fills the
/// screen.
class Window {
 public:
  /// Throws with advice when there is no display to open a window on, or nothing to draw with.
  explicit Window(const WindowOptions& options);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  Canvas& GetCanvas() { return *_canvas; }
  bool IsHeadless() const { return !_shown; }
  /// False without a display and while it is minimised: then there is no need to draw.
  bool IsSeen() const;

  /// What the bars leave of a window of this size, which it gets when layouts don't fit its shape.
  static Vec2 PartForLayout(Vec2 size);
  /// Gives the canvas the shape that the window has by now, as far as layouts fit it. True if that is another one, and
  /// with it all places on the canvas.
  bool TakeShape();

  /// The next event, in order of arrival; none when all are read.
  std::optional<WindowEvent> NextEvent();
  /// Hands an event in as if the player had made it.
  void Inject(WindowEvent event);

  /// Shows what was drawn, if it is seen.
  void Present();
  void SaveScreenshot(const std::filesystem::path& png);

  /// Starts and ends typing; an input method shows its list beside `near`.
  void StartTextInput(const Rect& near);
  void StopTextInput();
  std::string GetClipboard() const;
  void SetClipboard(const std::string& text);
  /// Otherwise the screen sleeps as the system has it.
  void KeepScreenOn(bool isKept);

 private:
  struct Shown;

  void FitCanvas();

  std::unique_ptr<Canvas> _canvas;
  std::unique_ptr<Shown> _shown;
  struct Injected;
  std::unique_ptr<Injected> _injected;
  std::string _clipboard;
};

}  // namespace engine
