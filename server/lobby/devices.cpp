// The devices that roles play on.

#include "protocol/lobby/push.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using kx::lobby::protocol::push::DeviceIsReceiveOfflinePush;

const Handlers handlers = {
    On<DeviceIsReceiveOfflinePush>([](World& world, const DeviceIsReceiveOfflinePush::Data& ask) {
      const auto role = world.roles.find(ask.roleId);
      if (role == world.roles.end()) throw Refusal(NoRole);
      role->second.pushToken = ask.token;
    }),
};

}  // namespace
}  // namespace server
