/*
 * Keeps one handler for each request number. Features fill the table through On and AddHandler,
 * Desk::Read searches it with FindHandler, and MakeResult builds the general reply for the service
 * that a number belongs to.
 */
#include "server/handlers.hpp"

#include <unordered_map>

#include "protocol/client/common.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/ls/common.hpp"

namespace server {

/// Source files add to it before the program begins.
static std::unordered_map<int32_t, Handler>& All() {
  // Made at the first call, since features in other files may enlist before this file's own
  // statics are set up.
  static std::unordered_map<int32_t, Handler> all;
  return all;
}

void AddHandler(Handler handler) {
  const int32_t request = handler.request;
  if (!All().emplace(request, std::move(handler)).second) {
    throw std::logic_error("two answers to request " + std::to_string(request));
  }
}

const Handler* FindHandler(int32_t request) {
  const auto found = All().find(request);
  return found == All().end() ? nullptr : &found->second;
}

template <class Result>
static kxio::Frame Fill(int32_t request, int32_t code) {
  typename Result::Data result;
  result.reqType = request;
  result.ret = code;
  return MakeFrame<Result>(result);
}

kxio::Frame MakeResult(int32_t request, int32_t code) {
  // The upper 16 bits choose the service: 0xB0005 gives 11 and so a RequestRes.
  switch (request >> 16) {
    case 11:
      return Fill<kx::ls::protocol::common::RequestRes>(request, code);
    case 12:
      return Fill<kx::client::protocol::common::RequestPosRes>(request, code);
    default:
      return Fill<kx::lobby::protocol::common::LobbyRequestRes>(request, code);
  }
}

}  // namespace server
