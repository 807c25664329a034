/*
 * Paints the areas of a battle map as textures and turns taps into area numbers. Show builds a
 * raster of pixels from the map's cuts, draws the borders and one veil for each area from it, and
 * puts a clickable number in the middle of each. It also fills _areas, so SetAreaColor and SetOpen
 * do nothing for an area that Show has not made. A tap reaches onAreaClick either through a
 * number's button or through OnBtnClick, which looks the point up in the grid `cutarea` instead of
 * the pixels.
 */
#include "battlefield/areas/AreaPicture.hpp"

#include "app/GameUtils.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/situation/battle_map.hpp"

namespace kx {
namespace {

/// Which area each pixel of the picture lies in, row by row from the top; 0 for none.
class AreaPixels {
 public:
  static constexpr int SIDE = CUT_PICTURE_SIDE / 2;

  explicit AreaPixels(const path::Subarea& subarea) : _areas(SIDE * SIDE) {
    for (const auto& [terId, cut] : subarea.cuts) {
      const uint8_t* area = subarea.subarea.Find(terId);
      if (!area) continue;
      for (const int32_t entry : cut.terList) {
        const auto pixel = path::KeyPoint::FromCode(entry);
        // Two columns and two rows share a pixel, and the entry read last wins. Rows count from
        // the bottom but the raster starts at the top: column 7 in row 0 lands at x = 3, y = SIDE
        // - 1.
        const int x = pixel.column / 2, y = SIDE - 1 - pixel.row / 2;
        if (x < SIDE && y >= 0) _areas[y * SIDE + x] = *area;
      }
    }
  }

  /// White where `test` holds for the index of a pixel, clear elsewhere.
  template <class Test>
  TexturePtr Draw(Test test) const {
    Image image(SIDE, SIDE);
    const std::span<Pixel> pixels = image.Pixels();
    for (int i = 0; i < SIDE * SIDE; ++i) {
      if (test(i)) pixels[i] = {255, 255, 255, 255};
    }
    return Texture::Make(image);
  }
  TexturePtr Shape(int32_t area) const {
    return Draw([&](int i) { return _areas[i] == area; });
  }
  TexturePtr Borders() const {
    return Draw([&](int i) {
      // Neighbours without an area don't count, but a pixel without one is painted beside an area.
      // So a line between two areas is two pixels wide, and the outer edge is one pixel wide and
      // lies outside the area.
      const auto isOther = [&](int x, int y) {
        // Has to be tested before the lookup: x = -1 would otherwise read the end of the row
        // above.
        const bool isInside = std::min(x, y) >= 0 && std::max(x, y) < SIDE;
        return isInside && _areas[y * SIDE + x] != 0 && _areas[y * SIDE + x] != _areas[i];
      };
      const int x = i % SIDE, y = i / SIDE;
      return isOther(x - 1, y) || isOther(x + 1, y) || isOther(x, y - 1) || isOther(x, y + 1);
    });
  }
  /// As parts of the side, from the bottom left corner.
  Vec3 MiddleOf(int32_t area) const {
    double x = 0, y = 0, count = 0;
    for (int i = 0; i < SIDE * SIDE; ++i) {
      if (_areas[i] == area) x += i % SIDE, y += SIDE - i / SIDE, ++count;
    }
    // An area without pixels gives the corner 0, 0 instead of a division by zero. With a SIDE of
    // 4, a single pixel at x = 1 in the lowest row gives 0.25, 0.25.
    const double scale = std::max(count, 1.0) * SIDE;
    return {static_cast<float>(x / scale), static_cast<float>(y / scale), 0};
  }

 private:
  std::vector<uint8_t> _areas;
};

}  // namespace

COMPONENT(AreaPicture) {
  Bind<&Self::_country, &Self::_borders, &Self::_veils, &Self::_protoVeil, &Self::_origin, &Self::_protoNumber,
       &Self::OnBtnClick>(type);
}

void AreaPicture::Show(TexturePtr country) {
  // The texture doubles as the mark that the areas are made; a second run would copy all veils and
  // numbers again.
  if (_country->GetTexture()) return;  // the map of a battle never changes
  _country->SetTexture(std::move(country));
  const path::Subarea& subarea = TerrainDatabase::SubAreaDis();
  const AreaPixels pixels(subarea);
  _borders->SetTexture(pixels.Borders());
  for (const auto& [index, about] : subarea.areaDepictInfo) {
    if (index < 1) continue;
    const auto veil = Object::Copy(_protoVeil, _veils), number = Object::Copy(_protoNumber, _origin);
    veil->name = std::to_string(index);
    veil->SetActive(true);
    veil->Get<TextureWidget>()->SetTexture(pixels.Shape(index));
    number->name = "UISubArea_" + veil->name;
    number->SetActive(true);
    number->SetPosition(pixels.MiddleOf(index) * _country->Width());
    number->Below<Label>()->SetText(veil->name);
    GameUtils::AddClick(number->Get<Button>(), this, [this, area = index] { onAreaClick(area); });
    _areas[index] = {veil->Get<TextureWidget>(), number};
  }
}

void AreaPicture::SetAreaColor(int32_t index, const Color& color) {
  // Asks first, since the brackets would add an entry with an empty veil for an unknown index.
  if (_areas.contains(index)) _areas[index].veil->SetColor(color);
}

void AreaPicture::SetOpen(int32_t index, bool isOpen) {
  if (_areas.contains(index)) _areas[index].number->Below<Label>()->SetColor(Rgb(isOpen ? 0xFFFFFF : 0x808080));
}

int32_t AreaPicture::GetMapAreaIndex(const path::Subarea& subarea, Vec2 share) {
  // The grid is taken as square, so 100 cells give a side of 10. The share 0.25, 0.5 then falls in
  // column 2 of row 5, which is cell 52.
  const auto side = static_cast<size_t>(std::sqrt(subarea.cutarea.Size()));
  // A share of exactly 1 counts as outside, because it would give a cell one past the end of the
  // row.
  if (side == 0 || std::min(share.x, share.y) < 0 || std::max(share.x, share.y) >= 1) return -1;
  const auto cell = [side](float part) { return static_cast<size_t>(static_cast<double>(part) * side); };
  return subarea.cutarea[cell(share.y) * side + cell(share.x)];
}

void AreaPicture::OnBtnClick() {
  const Vec2 touch = World::Current().Service<Screen>().CurrentTouch()->position;
  const Vec3 share = _origin->ToLocal({touch.x, touch.y, 0}) / _country->Width();
  const int32_t index = GetMapAreaIndex(TerrainDatabase::SubAreaDis(), {share.x, share.y});
  if (index > 0) onAreaClick(index);
}

}  // namespace kx
