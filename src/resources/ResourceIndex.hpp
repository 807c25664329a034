#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "net/record.hpp"

namespace kx::resouceloader {

/// A package of assets that clients download whole.
struct ResourcePackageInfo {
  Text packageName;
  int32_t version = 0;  ///< the CRC-32 of its file
  List<Text> assetsName;
  List<Text> dependPackage;
};

/// All packages of one version of the game's content.
struct ResourceIndex {
  Text version;
  List<ResourcePackageInfo> packages;
};

struct PackageSizeInfo {
  std::string packageName;
  int64_t size = 0;  ///< bytes
};

/// The packages of "index.txt". Throws std::invalid_argument with the line that makes no sense.
///
///     #Package Panels 3735928559
///     -m panelTip.xml
///     -d Fonts
///     ##
List<ResourcePackageInfo> ParseIndexData(std::string_view text);

/// The sizes of "size_txt.kelbrin". They only feed the progress text, so JSON that is no list names none. Throws
/// std::invalid_argument when it is no JSON.
std::vector<PackageSizeInfo> ParseSizeData(std::string_view json);
std::string WriteSizeData(const std::vector<PackageSizeInfo>& sizes);

}  // namespace kx::resouceloader
