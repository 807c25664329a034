#pragma once

#include <string>

namespace kx {

/// Shows models by themselves on a sand table, straight from the assets.
struct ModelPreview {
  /// One model from four sides in the colours of the four relations, or side by side all those whose name or file
  /// contains `wanted`; "all" is the sheet of all. Throws when there is none, and ModelError for a fault in one.
  static void Show(const std::string& wanted);
};

}  // namespace kx
