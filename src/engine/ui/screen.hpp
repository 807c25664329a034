#pragma once

#include <map>
#include <optional>
#include <vector>

#include "engine/core.hpp"
#include "engine/draw/geometry.hpp"
#include "engine/ui/sight.hpp"

namespace engine {

class Canvas;
class Input;
class Panel;
class TextInput;
class Widget;
struct Display;
struct Stroke;
struct Touch;

/// What the player sees of the widgets, and how he reaches them. The screen is always 768 units high, whatever its
/// pixels; its middle is 0, 0 and y goes up.
class Screen {
 public:
  explicit Screen(World& world);
  ~Screen();

  static constexpr float HEIGHT = 768;

  /// In pixels; that of the window from the start. Templates fit it, so without a window set it before they are loaded.
  void SetSize(int width, int height);
  float Width() const { return HEIGHT * static_cast<float>(_width) / static_cast<float>(_height); }
  Vec2 PixelSize() const { return {static_cast<float>(_width), static_cast<float>(_height)}; }
  float UnitsPerPixel() const { return HEIGHT / static_cast<float>(_height); }
  /// From pixels counted from the bottom left corner to units, and back.
  Vec2 ToUnits(Vec2 pixels) const;
  Vec2 ToPixels(Vec2 units) const;

  /// What is drawn below the widgets, such as the battlefield.
  Event<Canvas&> OnDrawWorld;
  void Draw(Canvas& canvas);

  /// Who would feel a touch there.
  Ref<TouchArea> At(Vec2 units);
  /// Whether the player has seen what lies there: only then he can mean it by a tap.
  bool IsKnown(Vec2 units);
  /// The same for a window that a key would act on.
  bool IsKnown(const Object& window);

  /// The touch that a handler is called for, in units.
  struct Current {
    int64_t id = 0;
    Vec2 position;
    Vec2 delta;  ///< in this frame
    Vec2 total;  ///< since it went down
    Ref<Object> pressed;
    bool isTooSoon = false;  ///< for what lies there: it may scroll, and nothing else
  };
  /// None outside of touch events.
  const Current* CurrentTouch() const { return _isHandling ? &_current : nullptr; }

  /// Who gets what is typed.
  Ref<TextInput> Focus() const { return _focus; }
  void SetFocus(Ref<TextInput> input);

  // For widgets.
  void Add(Panel& panel);
  void SettleLater(Widget& widget);
  /// Arranges at once what would be arranged before the next picture.
  void Settle();

 private:
  struct Entry {
    int depth;
    const Object* object;
    Widget* widget;
    TouchArea* area;
    size_t meaning;
  };
  struct Sheet {
    Panel* panel;
    int above;  // index of the sheet that it lies on in the tree, or -1
    float alpha;
    std::vector<Entry> entries;
  };
  struct Press {
    Sight::Target target;
    Ref<Object> dragged;  // who takes the drags
    bool isTooSoon = false;
    bool isDragging = false;
    bool wasClicked = false;  // by another finger, meanwhile
  };

  void FitWindow();
  void Collect();
  void Collect(const Object& object, int sheet, size_t meaning);
  std::optional<Rect> ShownPart(const Sheet& sheet, Rect box) const;
  void Remember();
  void DrawCollected(Canvas& canvas);
  void DrawSheet(Canvas& canvas, const Sheet& sheet);
  int PushClips(Canvas& canvas, const Sheet& sheet) const;
  bool IsClipped(const Sheet& sheet, Vec2 units) const;
  Affine MatrixOf(const Object& object) const;

  Sight::Target Find(Vec2 units, bool isBelowVeils = false);
  void FindTouched();
  void HandleTouches();
  void Handle(const Touch& touch);
  bool IsCovered(const Press& press);
  void HandleHover();
  void HandleWheel();
  void HandleTyping();
  void Type(const Stroke& stroke);
  void MoveFocus(int step);
  template <class Call>
  void Tell(const Ref<Object>& object, const Call& call);
  Ref<Object> FindTaker(Ref<Object> from, bool (TouchListener::*takes)() const);

  World& _world;
  Input& _input;
  Display& _display;
  int _width = 1280, _height = 720;

  std::vector<Ref<Panel>> _panels;
  std::vector<Sheet> _sheets;  // in tree order
  std::vector<int> _order;     // by depth
  std::vector<Ref<Widget>> _unsettled;

  Sight _sight;
  std::map<int64_t, Press> _presses;
  Current _current;
  bool _isHandling = false;
  Ref<TouchArea> _hovered;  // by the mouse
  Vec2 _mouse;
  bool _hasFingers = false;
  Ref<Object> _scrolled;
  float _wheel = 0;
  Ref<TextInput> _focus;
};

}  // namespace engine
