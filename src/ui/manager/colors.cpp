// The colours that the panel manager gives to texts and borders. The style's are in assets/style/palette.xml.

#include "ui/UIManager.hpp"
#include "ui/relation_colors.hpp"

namespace kx {
namespace {

// Brings 0 to 255 into the range 0 to 1, so 204 becomes 0.8. The colour is always opaque.
constexpr Color Of255(int red, int green, int blue) {
  return {static_cast<float>(red) / 255, static_cast<float>(green) / 255, static_cast<float>(blue) / 255, 1};
}

}  // namespace

Color UIManager::ColorTabSelect() { return Of255(255, 255, 255); }
Color UIManager::ColorTabNormal() { return Of255(204, 153, 102); }
Color UIManager::ColorTab2Normal() { return Of255(150, 163, 156); }
Color UIManager::ColorYellow() { return Of255(241, 194, 30); }
Color UIManager::ColorWhite() { return Of255(253, 248, 210); }
Color UIManager::ColorGreen() { return Of255(24, 216, 14); }
Color UIManager::ColorRed() { return Of255(201, 33, 33); }
Color UIManager::ColorBrown() { return Of255(41, 27, 26); }
Color UIManager::ColorBlue() { return Of255(0, 204, 255); }
Color UIManager::VipNumColor() { return Of255(102, 204, 0); }

// Qualities count from 1, the table from 0: quality 3 takes the third mark, Marks[2]. Anything
// outside 1 to 5 is white.
std::string UIManager::GetQualityColor(int quality) {
  static constexpr const char* Marks[] = {"[ceba9d]", "[22da0a]", "[01a3ef]", "[de06ea]", "[ffb11e]"};
  return quality >= 1 && quality <= 5 ? Marks[quality - 1] : "[ffffff]";
}

// A table of its own, not derived from the marks above: qualities 3 and 4 have brighter shades
// here. Outside 1 to 5 it returns a default Color.
Color UIManager::GetQualityColorRGB(int quality) {
  static constexpr Color Colors[] = {Of255(206, 186, 157), Of255(34, 218, 10), Of255(24, 189, 238), Of255(242, 21, 254),
                                     Of255(255, 177, 30)};
  return quality >= 1 && quality <= 5 ? Colors[quality - 1] : Color();
}

// Takes the map's border shades, where hostile relations share the enemy's colour.
Color UIManager::GetDiplomacyTypeColor(DiplomacyType type) { return relation_colors::BORDER[type]; }

}  // namespace kx
