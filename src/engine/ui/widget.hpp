#pragma once

#include <array>
#include <optional>

#include "engine/core.hpp"
#include "engine/core/tinted.hpp"
#include "engine/draw/geometry.hpp"

namespace engine {

class Canvas;
class Layout;
struct TextStyle;

/// The point of a widget that stands on its object's place.
enum class Pivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

std::array<std::pair<std::string_view, Pivot>, 9> NamesOf(Pivot);
/// From 0 to 1, from the left and from the bottom.
Vec2 PartOf(Pivot pivot);

/// Where a widget stands in the space that it gets, when it doesn't fill it. Auto leaves it to the row or column.
enum class Place { Auto, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight, Fill };

std::array<std::pair<std::string_view, Place>, 11> NamesOf(Place);

/// A side as a template gives it: "240" units, "50%" of the space, or as long as the contents.
struct Extent {
  enum Kind { Natural, Units, Share };

  Kind kind = Natural;
  float value = 0;

  /// None when the contents decide.
  std::optional<float> In(float space) const;
  bool operator==(const Extent&) const = default;
};
void ReadValue(Extent& value, std::string_view text);
void ReadValue(Rect& value, std::string_view text);     ///< "x,y,width,height"
void ReadValue(Borders& value, std::string_view text);  ///< "all", "sides,top and bottom" or "left,top,right,bottom"

/// A colour that a template or code gave; white where nobody did.
struct Tint {
  Color color;
  bool isGiven = false;
};
void ReadValue(Tint& value, std::string_view text);

/// A side without limit.
constexpr float Unlimited = 1e6f;

/// How thoroughly widgets are arranged.
enum class Pass {
  Changes,  ///< what changed; who was moved by code stays where he is
  Place,    ///< this one is put into its place, and below it what changed
  Shape,    ///< everything for a screen of another shape; who was moved by code moves along with his place
  Whole     ///< everything anew, grids and tables too
};

/// A box on the screen, in units with y up. Alone it shows nothing and holds others. Templates give it its size and
/// place; code may set both at any time.
class Widget : public Component, public Tinted {
  COMPONENT_CLASS(Widget);

 public:
  Widget() = default;
  explicit Widget(Pivot pivot) : _pivot(pivot) {}

  int depth = 0;  ///< within its panel; higher ones are on top, equal ones stand in tree order

  virtual Vec2 Size() const { return _size; }
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSize({width, Height()}); }
  void SetHeight(float height) { SetSize({Width(), height}); }
  /// Around its object's place.
  Rect Box() const;

  Pivot GetPivot() const { return _pivot; }
  /// The box stays where it is.
  void SetPivot(Pivot pivot);

  Color GetColor() const override;
  void SetColor(const Color& color) override;
  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha) { _alpha = alpha; }

  /// As large as its contents want to be.
  void MakeNatural();
  /// Lays out everything below again, grids and tables too.
  void Arrange();

  /// Draws itself. The canvas counts in units from the object's place, with y down.
  virtual void Draw(Canvas&) const {}
  /// Whether it is there to show something; only such widgets count for bounds.
  virtual bool IsPicture() const { return false; }

  /// Takes over the looks of the button that it belongs to: how texts are written, and how far contents move.
  virtual void Wear(const TextStyle&, Vec2 shift) { _shift = shift; }
  Vec2 Shift() const { return _shift; }

  // For what arranges widgets.

  /// The size it wants in `space`, where a side may be Unlimited.
  Vec2 Measure(Vec2 space) const;
  /// Puts it into `slot`, given around its parent's place, by its own size and place; `usual` is for who has none.
  void PutInto(const Rect& slot, Pass pass, Place usual = Place::Auto);
  /// Puts a panel into the middle of the screen. One that is too large becomes smaller as a whole.
  void FitScreen(Pass pass);
  /// Makes it exactly that box.
  void SetBox(const Rect& box, Pass pass);
  /// How much of the free space along an axis (0 for x) it takes; `isMain` when its parent spreads along that axis.
  float Greed(int axis, bool isMain) const;
  /// How readily it becomes smaller than it wants along an axis; 0 never.
  virtual float Softness(int axis) const;
  /// How much of a length in `room` it gives up before others have to.
  virtual float Spare(int axis, float length, float room) const;
  bool IsInFlow() const { return !_isFree; }
  Place GetPlace() const { return _place; }
  bool WasPlaced() const { return _arranged.isPlaced; }

  /// What it wants changed: whatever holds it is arranged anew before the next frame is drawn.
  void Changed();
  /// Arranges what changed below.
  void Settle();

 protected:
  /// What it fills by itself, without what it holds.
  virtual Vec2 OwnSize(Vec2 space, bool hasContents) const;
  virtual Borders Padding() const { return {}; }
  bool IsTinted() const { return _tint.isGiven; }
  bool IsNatural() const { return _width.kind == Extent::Natural && _height.kind == Extent::Natural; }
  bool IsFixed(int axis) const { return (axis == 0 ? _width : _height).kind == Extent::Units; }
  bool IsStale() const { return _arranged.isStale; }
  void Shown() override { NoticePresence(); }
  void Hidden() override { NoticePresence(); }

 private:
  /// What the latest arrangement did.
  struct Arranged {
    Rect slot;
    Place usual = Place::Auto;
    Vec2 place;
    bool isPlaced = false;
    bool wasPresent = true;
    bool isStale = true;
  };
  struct Measured {
    Vec2 space, size;
  };

  Vec2 MeasureAnew(Vec2 space) const;
  Vec2 MeasureContents(Vec2 space, bool& hasContents) const;
  Borders PaddingWithLayout() const;
  void ArrangeContents(Pass pass);
  void Follow(Vec2 place);
  void NoticePresence();

  Vec2 _size{100, 100};
  Extent _width, _height;
  Vec2 _least;
  Pivot _pivot = Pivot::Center;
  Tint _tint;
  float _alpha = 1;

  float _grow = -1;  // as its contents want
  Place _place = Place::Auto;
  Vec2 _offset;
  bool _isFree = false;

  Arranged _arranged;
  Vec2 _shift;
  mutable std::array<Measured, 2> _measured;
  mutable int _measuredCount = 0;
};

/// The box around all visible widgets at and below `root`, as seen from `space`.
std::optional<Rect> BoundsOf(const Object& root, const Object& space, bool inactiveToo = true);

}  // namespace engine
