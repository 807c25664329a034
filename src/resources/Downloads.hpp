#pragma once

#include "engine/core/world.hpp"
#include "web/http.hpp"

namespace kx {

/// Where the game's files are downloaded from the web.
struct Downloads {
  explicit Downloads(engine::World&) {}

  static web::Client& Client() { return engine::World::Current().Service<Downloads>()._client; }

 private:
  web::Client _client;
};

/// The address of a file in a folder.
inline std::string JoinUrl(const std::string& folder, const std::string& file) {
  return folder + (folder.ends_with('/') ? "" : "/") + file;
}

}  // namespace kx
