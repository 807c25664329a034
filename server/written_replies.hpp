#pragma once

#include <map>
#include <optional>
#include <string>

#include "net/hub/frame.hpp"

namespace server {

/// Replies that are the same for everybody, written down in JSON files:
///
///   {"LobbyFriendListReq": {"LobbyFriendListRes": {"friendsList": []}}}
class WrittenReplies {
 public:
  /// Reads all files of a folder. Throws at the first name or value that makes no sense.
  explicit WrittenReplies(const std::string& folder);

  std::optional<kxio::Frame> Find(int32_t request) const;

 private:
  std::map<int32_t, kxio::Frame> _replies;
};

/// A message's name, or its number when nobody knows it.
std::string NameOf(int32_t message);

}  // namespace server
