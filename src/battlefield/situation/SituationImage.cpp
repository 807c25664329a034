/*
 * Paints territories into one square image and keeps beside it the holders which that image shows.
 * `FindChanges` compares these with new holders, and `Paint` brings image and record up to date
 * together, so the two must not be changed apart. The constructor starts from a stored picture or,
 * failing that, from a blank one in which it paints every cut as nobody's. Highlighting and
 * finding a territory use the same cuts but leave the image alone.
 */
#include "battlefield/situation/SituationImage.hpp"

#include "battlefield/map/data/KeyPoint.hpp"
#include "battlefield/situation/battle_map.hpp"
#include "protocol/ls/situation.hpp"

namespace kx {
namespace {

using ls::protocol::situation::TerritoryOwner;

constexpr int32_t BORDER_TYPE_DEEP = 1, BORDER_TYPE_LIGHT = 2;
constexpr Color COLOR_BORDER{0.2f, 0.2f, 0.2f, 1}, COLOR_BORDER_HIGHT{1, 1, 1, 0.5f};

// Takes parts from 0 to 1 and rounds them: 0.2 becomes 51, and 0.5 becomes 128.
Pixel PixelOf(const Color& color) {
  const auto byte = [](float part) { return static_cast<uint8_t>(std::lround(part * 255)); };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

// Each entry packs a kind of pixel with its row and column. The deep border is dark whatever
// colours are given; `edge` and `interior` colour the rest.
void PaintCut(Image& image, const path::SubAreaCut& cut, const Color& edge, const Color& interior) {
  const Pixel deep = PixelOf(COLOR_BORDER), light = PixelOf(edge), inner = PixelOf(interior);
  const std::span<Pixel> pixels = image.Pixels();
  for (const int32_t entry : cut.terList) {
    const auto [kind, row, column] = path::KeyPoint::FromCode(entry);
    // A column beyond the side would spill into the next line of the image, and a row beyond it
    // would fall outside the pixels.
    if (row >= CUT_PICTURE_SIDE || column >= CUT_PICTURE_SIDE) continue;
    // Cuts count rows from the south, images from the top.
    pixels[(CUT_PICTURE_SIDE - 1 - row) * CUT_PICTURE_SIDE + column] = kind == BORDER_TYPE_DEEP    ? deep
                                                                       : kind == BORDER_TYPE_LIGHT ? light
                                                                                                   : inner;
  }
}

int32_t ColorTypeOf(int32_t terId, const SituationImage::Holders& holders) {
  const uint8_t* holder = holders.Find(terId);
  return holder ? TerritoryOwner::Of(*holder).relation : SituationImage::TYPE_NOBODY;
}

/// Empty when it is no picture of the right size.
Image ReadSnapshot(const Bytes& png) try {
  if (png.IsEmpty()) return {};
  Image image = Image::Decode(AsText({png.begin(), png.Size()}));
  // `PaintCut` reckons with this side and not with the image's own, so a picture of another size
  // can't be painted on.
  return image.Width() == CUT_PICTURE_SIDE && image.Height() == CUT_PICTURE_SIDE ? image : Image();
} catch (const std::exception&) {
  // A picture that can't be decoded counts as none, and the constructor then paints anew.
  return {};
}

}  // namespace

// Two types share the red, and types without a case of their own get the grey.
Color SituationImage::GetColorByType(int32_t iColor) {
  switch (iColor) {
    case TerritoryOwner::TYPE_ARMY:
    case TerritoryOwner::TYPE_NEWBIE_SYRRENDERS:
      return Rgb(0xFF0000);
    case TerritoryOwner::TYPE_FRIEND:
      return Rgb(0x00FF00);
    case TerritoryOwner::TYPE_MYSELF:
      return Rgb(0x0000FF);
    case TerritoryOwner::TYPE_NATURE:
      return Rgb(0xFFEB04);
    case TerritoryOwner::TYPE_HOSTILENPC:
      return Rgb(0xFF346E);
    case TerritoryOwner::TYPE_FRIENDNPC:
      return Rgb(0x8CB682);
    case TerritoryOwner::TYPE_FRIENDARMYGROUP:
      return Rgb(0x33CCFF);
    case TerritoryOwner::TYPE_SYRRENDERS:
      return Rgb(0xFFFFFF);
    default:
      return Rgb(0x87898F);
  }
}

SituationImage::SituationImage(Cuts cuts, const client::SituationDatas& snapshot)
    : _cuts(std::move(cuts)), _shown(snapshot.situationMap.Copy()), _image(ReadSnapshot(snapshot.colorArray)) {
  if (!_image.IsEmpty()) return;
  _image = Image(CUT_PICTURE_SIDE, CUT_PICTURE_SIDE);
  // Painting without holders also removes these territories from `_shown`. Otherwise the
  // snapshot's holders would count as shown although their colours were never painted.
  for (const auto& [terId, cut] : _cuts) Paint(terId, {});
}

// Goes through the cuts and not the holders, so a territory that has dropped out of the list is
// found, too. Colour types are compared, not the raw values: a new holder with the same relation
// needs no painting.
std::vector<int32_t> SituationImage::FindChanges(const Holders& holders) const {
  std::vector<int32_t> changes;
  for (const auto& [terId, cut] : _cuts) {
    if (ColorTypeOf(terId, holders) != ColorTypeOf(terId, _shown)) changes.push_back(terId);
  }
  return changes;
}

// The territory must have a cut. Edge and interior get the same colour, so only the deep border
// stands out.
void SituationImage::Paint(int32_t terId, const Holders& holders) {
  const Color color = GetColorByType(ColorTypeOf(terId, holders));
  PaintCut(_image, _cuts.At(terId), color, color);
  if (const uint8_t* holder = holders.Find(terId)) {
    _shown.Set(terId, *holder);
  } else {
    _shown.Remove(terId);
  }
}

// The interior is fully transparent, so the colours of the map beneath remain visible.
Image SituationImage::Highlight(int32_t terId) const {
  Image border(CUT_PICTURE_SIDE, CUT_PICTURE_SIDE);
  PaintCut(border, _cuts.At(terId), COLOR_BORDER_HIGHT, {0, 0, 0, 0});
  return border;
}

std::optional<int32_t> SituationImage::FindTerritory(Vec2 share, int32_t mapCells) const {
  constexpr float REACH = 50;  // cells; no territory goes further from its centre
  if (std::min(share.x, share.y) < 0) return {};
  // Two scales are in use: centres are compared in map cells, the cut's entries in pixels of the
  // picture. With a share of 0.5 and 1000 cells the centre must lie within 50 of cell 500. Entries
  // count from the south as the share does, so no row is flipped here.
  const Vec2 cell = share * static_cast<float>(mapCells);
  const auto isTapped = [x = ToInt(share.x * CUT_PICTURE_SIDE), y = ToInt(share.y * CUT_PICTURE_SIDE)](int32_t entry) {
    const auto pixel = path::KeyPoint::FromCode(entry);
    return pixel.column == x && pixel.row == y;
  };
  for (const auto& [terId, cut] : _cuts) {
    const auto centre = path::KeyPoint::FromCode(terId);
    const bool isNear = std::hypot(centre.column - cell.x, centre.row - cell.y) <= REACH;
    // The cheap test of distance comes first and spares a search through the pixels of far
    // territories.
    if (isNear && std::ranges::any_of(cut.terList, isTapped)) return terId;
  }
  return {};
}

}  // namespace kx
