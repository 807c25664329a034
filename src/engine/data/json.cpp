#include "engine/data/json.hpp"

#include <stdexcept>

namespace engine {

Json ParseJson(std::string_view text) {
  try {
    return Json::parse(text);
  } catch (const Json::exception& error) {
    // Without the library's own number in front: "[json.exception.parse_error.101] parse error at …".
    const std::string_view message = error.what();
    throw std::invalid_argument("not JSON: " + std::string(message.substr(message.find("] ") + 2)));
  }
}

std::string WriteJson(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

}  // namespace engine
