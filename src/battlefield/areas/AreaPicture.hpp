#pragma once

#include <map>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace path {
struct Subarea;
}

/// The battlefield with its areas, each with its border and number, and a veil that can be given a colour.
class AreaPicture : public Component {
  COMPONENT_CLASS(AreaPicture);

 public:
  /// The area at a point, given as parts of the picture's side from its bottom left corner: 0 for none, −1 outside.
  static int32_t GetMapAreaIndex(const path::Subarea& subarea, Vec2 share);

  /// Draws the current map.
  void Show(TexturePtr country);
  void SetAreaColor(int32_t index, const Color& color);
  /// Greys the number of an area that can't be joined.
  void SetOpen(int32_t index, bool isOpen);

  Event<int32_t> onAreaClick;

 private:
  struct Area {
    Ref<TextureWidget> veil;
    Ref<Object> number;
  };

  void OnBtnClick();

  Ref<TextureWidget> _country, _borders;
  Ref<Object> _veils, _protoVeil, _origin, _protoNumber;
  std::map<int32_t, Area> _areas;
};

}  // namespace kx
