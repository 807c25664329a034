#include "server/words.hpp"

#include <nlohmann/json.hpp>

namespace server {

kxio::Text WordsWith(std::string_view key, std::initializer_list<std::string> values) {
  const std::string mainKey = "##" + std::string(key);
  if (values.size() == 0) return mainKey;
  const nlohmann::json words = {{"mainKey", mainKey}, {"parameters", std::vector(values)}};
  return "@@" + words.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

}  // namespace server
