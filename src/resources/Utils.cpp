#include "resources/Utils.hpp"

#include "base/log.hpp"
#include "base/text.hpp"
#include "engine/data/archive.hpp"
#include "engine/data/digest.hpp"

namespace kx {

std::string Utils::MD5Hash(std::string_view bytes) { return base::ToUpper(engine::Md5(bytes)); }

bool Utils::Unzip(std::string_view bytes, const FileHandler& handler) {
  return base::Guard("Unzip", [&] { engine::Unpack(bytes, handler); });
}

}  // namespace kx
