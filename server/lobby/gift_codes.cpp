// Every role has a gift code for others, who can each use it once.

#include "base/text.hpp"
#include "protocol/lobby/role.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::role;

constexpr int32_t DIAMONDS = 12;  // the id of these goods
constexpr int32_t REWARD = 50;

std::string GiftCodeOf(int64_t roleId) { return "IRON-" + std::to_string(roleId); }

LobbyCdkeyRep::Data GiveGiftCode(Session& session, const LobbyCdkeyReq::Data&) {
  return {GiftCodeOf(session.role.id), DIAMONDS, REWARD};
}

LobbyUseCdkeyRep::Data UseGiftCode(Session& session, const LobbyUseCdkeyReq::Data& ask) {
  Role& role = session.role;
  for (const auto& [id, giver] : session.world.roles) {
    if (!base::EqualsIgnoringCase(GiftCodeOf(id), ask.cdkey.Stored())) continue;
    if (id == role.id) return {false, OwnGift};
    if (!role.giftCodes.Add(id)) return {false, GiftUsed};
    role.gem += REWARD;
    return {true, GiftReceived};
  }
  return {false, NoSuchGift};
}

const Handlers handlers = {
    On<LobbyCdkeyReq, LobbyCdkeyRep>(GiveGiftCode),
    On<LobbyUseCdkeyReq, LobbyUseCdkeyRep>(UseGiftCode),
};

}  // namespace
}  // namespace server
