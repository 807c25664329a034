/*
 * Builds the stored form of a translatable text: a bare "##" key, or "@@" and JSON when there are
 * values.
 */
#include "server/words.hpp"

#include "engine/data/json.hpp"

namespace server {

kxio::Text WordsWith(std::string_view key, std::initializer_list<std::string> values) {
  const std::string mainKey = "##" + std::string(key);
  if (values.size() == 0) return mainKey;
  return "@@" + engine::WriteJson({{"mainKey", mainKey}, {"parameters", std::vector(values)}});
}

}  // namespace server
