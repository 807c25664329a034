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

}  // namespace kx
