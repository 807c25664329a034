// Every role has a gift code for others, who can each use it once.

#include "base/text.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/role.hpp"
#include "server/handlers.hpp"
#include "server/lobby/goods.hpp"
#include "server/saved.hpp"

namespace server {

struct GiftCodes {
  kxio::Set<int64_t> used;  ///< the roles whose codes this one has used
};

namespace {

using namespace kx::lobby::protocol::role;

constexpr int32_t GIFT_DIAMONDS = 50;  // as the text of GiftReceived says

std::string GiftCodeOf(int64_t roleId) { return "IRON-" + std::to_string(roleId); }

LobbyCdkeyRep::Data GiveGiftCode(Session& session, const LobbyCdkeyReq::Data&) {
  return {GiftCodeOf(session.role.id), Good::DIAMONDS, GIFT_DIAMONDS};
}

LobbyUseCdkeyRep::Data UseGiftCode(Session& session, const LobbyUseCdkeyReq::Data& ask) {
  auto& [world, role] = session;
  auto& used = role.State<GiftCodes>().used;
  const std::string_view code = base::Trim(ask.cdkey.Stored());  // pasted ones bring blanks with them
  for (const auto& [id, giver] : world.roles) {
    if (!base::EqualsIgnoringCase(GiftCodeOf(id), code)) continue;
    if (id == role.id) return {false, OwnGift};
    if (used.Contains(id)) return {false, GiftUsed};
    Grant(world, role, {{Good::DIAMONDS, GIFT_DIAMONDS}});  // first: it may refuse
    used.Add(id);
    return {true, GiftReceived};
  }
  return {false, NoSuchGift};
}

const Feature giftCodes = {
    Saved<GiftCodes>("giftCodes"),
    On<LobbyCdkeyReq, LobbyCdkeyRep>(GiveGiftCode),
    On<LobbyUseCdkeyReq, LobbyUseCdkeyRep>(UseGiftCode),
};

}  // namespace
}  // namespace server
