#include "resources/client_settings.hpp"

#include "config/client.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

std::optional<std::string> ClientSetting(std::string_view key) {
  const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TClientConfig>().Get(key);
  return row ? std::optional(row->value.Stored()) : std::nullopt;
}

}  // namespace kx
