#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "app/kx.hpp"
#include "engine/draw/texture.hpp"

namespace kx {

namespace path {
struct Goods;
}

/// The packages that hold icons, by their names.
enum class IconBundleType : int32_t {
  icon_goods,
  icon_weapon,
  icon_policy,
  icon_medal,
  icon_store,
  icon_equips,
  icon_comp,
  icon_task,
  icon_campaign,
  icon_build,
  icon_hero,
  icon_skill,
  icon_mission,
  icon_battle_result_win,
  icon_battle_result_lose,
  icon_battle_result_draw
};

/// Gives the icons of everything that the tables name.
struct IconBundleManager {
  /// The picture of that name in its package or else among the icons of the style, where "_b" and "_s", large and
  /// small, are one drawing. The missing picture when there is none.
  static TexturePtr Get(IconBundleType type, std::string_view iconName);
  /// The large icon of goods.
  static TexturePtr Get(const path::Goods& goods);

  /// Calls `onLoaded` at once: all packages are there since the start.
  static void Load(const std::function<void()>& onLoaded, const std::vector<IconBundleType>&) { onLoaded(); }
  static void Unload(const std::vector<IconBundleType>&) {}
};

}  // namespace kx
