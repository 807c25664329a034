#pragma once

#include "engine/ui/widget.hpp"

namespace engine {

/// Arranges the widgets right below its object.
class Layout : public Component {
 public:
  Borders padding;

  /// What the contents want in `space`, where a side may be Unlimited.
  virtual Vec2 Measure(Vec2 space) const = 0;
  /// Puts the contents into `inner`, given around the object's place.
  virtual void Arrange(const Rect& inner, Pass pass) = 0;
  /// Whether the contents want to fill free space along an axis.
  virtual float Greed(int axis) const = 0;
  virtual float Softness(int axis) const = 0;
  /// Whether it follows every change by itself, or only arranges when it is told to.
  virtual bool IsLive() const { return true; }
  /// Where the object's place lies in the box that it fills, from the top left corner; none where its widget knows.
  virtual std::optional<Vec2> Origin() const { return {}; }
};

/// Where the contents of a row or column stand along it when there is room left.
enum class Spread { Start, Center, End, Between };

inline auto NamesOf(Spread) {
  return std::array{
      std::pair{std::string_view("start"), Spread::Start}, std::pair{std::string_view("center"), Spread::Center},
      std::pair{std::string_view("end"), Spread::End}, std::pair{std::string_view("between"), Spread::Between}};
}

/// Puts widgets side by side, or one below the other. Who has `grow` shares the free space; texts give way when there
/// is too little. Hidden ones leave their place to the others, and so do those that are gone.
class Stack : public Layout {
  COMPONENT_CLASS(Stack);

 public:
  float gap = 8;
  Spread spread = Spread::Start;
  Place align = Place::Auto;  ///< across

  Vec2 Measure(Vec2 space) const override;
  void Arrange(const Rect& inner, Pass pass) override;
  float Greed(int axis) const override;
  float Softness(int axis) const override;

 protected:
  int _axis = 0;  // along which it goes; 0 is x

 private:
  void ChildrenChanged() override;
  struct Item {
    Widget* widget;
    float natural, length, breadth;
  };
  std::vector<Item> GetItems(Vec2 space) const;
  float GiveWay(std::vector<Item>& items, float missing, float room) const;
};

class Row : public Stack {
  COMPONENT_CLASS(Row);
};

class Column : public Stack {
  COMPONENT_CLASS(Column);

 public:
  Column() { _axis = 1; }
};

/// Puts widgets into equal cells, the first one around the object's place. It arranges when told to; hidden ones give
/// up their cell then.
class Grid : public Layout {
  COMPONENT_CLASS(Grid);

 public:
  enum class Arrangement {
    Horizontal,  ///< fills a line from left to right, lines go down
    Vertical     ///< fills a line from the top down, lines go to the right
  };

  Arrangement arrangement = Arrangement::Horizontal;
  int perLine = 0;        ///< 0 for one endless line
  bool isFitted = false;  ///< as many in a line as there is room for
  float cellWidth = 0;    ///< 0 in a template: what the space or the first widget gives, known once arranged
  float cellHeight = 0;
  float gap = 0;          ///< part of a cell that its widget leaves free
  bool isSorted = false;  ///< by name

  /// Lays the children out at once.
  void Reposition();

  Vec2 Measure(Vec2 space) const override;
  void Arrange(const Rect& inner, Pass pass) override;
  float Greed(int axis) const override;
  float Softness(int) const override { return 0; }
  bool IsLive() const override { return false; }
  std::optional<Vec2> Origin() const override { return Vec2{cellWidth / 2, cellHeight / 2}; }

 private:
  Vec2 CellIn(Vec2 space) const;
  int PerLineIn(Vec2 space, Vec2 cell) const;

  Vec2 _found;  // the sides of a cell that nobody gave
};

inline auto NamesOf(Grid::Arrangement) {
  return std::array{std::pair{std::string_view("horizontal"), Grid::Arrangement::Horizontal},
                    std::pair{std::string_view("vertical"), Grid::Arrangement::Vertical}};
}

/// Puts objects side by side in lines by the bounds of what they show, from the object's place to the right and down.
/// It arranges when told to.
class Table : public Layout {
  COMPONENT_CLASS(Table);

 public:
  int perLine = 0;  ///< 0 for one endless line
  Vec2 space;       ///< around each of them
  bool isSorted = false;

  void Reposition();

  Vec2 Measure(Vec2 space) const override;
  void Arrange(const Rect& inner, Pass pass) override;
  float Greed(int) const override { return 0; }
  float Softness(int) const override { return 0; }
  bool IsLive() const override { return false; }
  std::optional<Vec2> Origin() const override { return Vec2{}; }

 private:
  Vec2 Run(bool isForReal) const;
};

}  // namespace engine
