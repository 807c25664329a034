#include "city/CommonInfoManager.hpp"

#include "base/numbers.hpp"
#include "config/client.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

bool CommonInfoManager::ShowDrop() {
  const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TClientConfig>().Get("eshowDrop");
  return row && ParseOr(row->value.Stored(), 0) == 1;
}

}  // namespace kx
