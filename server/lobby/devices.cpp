// The devices that roles play on.

#include "protocol/lobby/push.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using kx::lobby::protocol::push::DeviceIsReceiveOfflinePush;

const Feature devices = {
    On<DeviceIsReceiveOfflinePush>([](World& world, const DeviceIsReceiveOfflinePush::Data& ask) {
      world.GetRole(ask.roleId).pushToken = ask.token;
    }),
};

}  // namespace
}  // namespace server
