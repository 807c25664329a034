#pragma once

#include <cstdint>
#include <string>

namespace kx {

enum class InfoType : int32_t { Goods, Officer, Medal };

/// Something that the player gets.
struct ShowInfo {
  int32_t id = 0;  ///< of goods, an officer or a medal
  int32_t num = 0;
  InfoType type = InfoType::Goods;
  std::string msg = {};  ///< a line that goes with diamonds

  bool operator==(const ShowInfo&) const = default;
};

/// The goods that are currencies.
constexpr int32_t GOODS_EXPERIENCE = 10, GOODS_DIAMONDS = 12, GOODS_MONEY = 13, GOODS_CRYSTALS = 24;
constexpr int32_t GOODS_HORN = 8017;  ///< which the chat counts

}  // namespace kx
