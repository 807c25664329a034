#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

/// Knows when the situation map was painted last. So far no scene holds it.
class SitutationManager : public SceneSingleton<SitutationManager> {
  COMPONENT_CLASS(SitutationManager);

 public:
  /// Opens the situation map.
  static void ShowPanel();

  /// The map is painted anew the next time that it opens.
  void ResetLastTime() { LastSitutationTime = "0"; }

  std::string LastSitutationTime = "0";  ///< local time, as "yyyyMMddHHmm"
};

}  // namespace kx
