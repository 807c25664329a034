/*
 * Serves the lobby's requests to rename a role, propose a name, hand out name parts and save a
 * language, and holds the rules that a name has to meet. A rename is checked first, then paid for
 * and counted, then stored; last, the battles in which the role commands get its former name. The
 * check looks the name up among the world's roles, so a name that another role bears is refused.
 * Proposed names are drawn from the same two word lists that clients can ask for.
 */
#include "server/lobby/names.hpp"

#include "base/utf.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/role.hpp"
#include "server/battle/battle.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::role;

const char* const FIRST_WORDS[] = {"Iron",  "Grey",  "Silent", "Northern", "Steel", "Winter", "Quiet", "Red",
                                   "Stone", "Storm", "Brave",  "Amber",    "Night", "River",  "Old",   "Swift"};
const char* const LAST_WORDS[] = {"Fox",   "Wolf",   "Heron", "Lion",  "Anvil", "Lancer", "Badger", "Falcon",
                                  "Major", "Hammer", "Otter", "Raven", "Oak",   "Scout",  "Bear",   "Marshal"};

constexpr int MAX_WIDTH = 16;  ///< an ideograph counts two

bool IsIdeograph(char32_t letter) { return letter >= 0x4E00 && letter <= 0x9FA5; }
// The range test has to come first: `isalnum` then sees nothing above 127, and the cast to
// `unsigned char` loses nothing.
bool IsLetterOrDigit(char32_t letter) { return letter < 0x80 && std::isalnum(static_cast<unsigned char>(letter)); }

/// The first name is free.
GoodsCounts PriceOfRenaming(const Role& role) {
  constexpr int32_t DIAMONDS = 500;
  if (Owned(role, Good::RENAME) > 0) return {{Good::RENAME, 1}};
  return {{Good::DIAMONDS, DIAMONDS}};
}

/// Others read there whose troops they see, and reach him by that name. His cities are called after him.
void NameInBattles(World& world, const Role& role, const kxio::Text& former) {
  for (auto& [id, battle] : world.battles) {
    if (Commander* commander = battle->FindCommander(role.id)) commander->TakeName(former);
  }
}

LobbySaveNameRep::Data SaveName(Session& session, const LobbySaveNameReq::Data& ask) {
  Role& role = session.role;
  CheckName(session.world, ask.name.Stored(), role.id);
  // A role without a name pays nothing, nor does one that sends the name it has. Spending comes
  // before the change, so if it throws, the old name stays.
  if (role.isNamed && role.name != ask.name) Spend(session.world, role, PriceOfRenaming(role));
  // A role's first naming counts as well, even when it costs nothing.
  if (!role.isNamed || role.name != ask.name) Count(session.world, role, Deed::ChangeName);
  const kxio::Text former = std::exchange(role.name, ask.name);
  role.isNamed = true;
  if (role.name != former) NameInBattles(session.world, role, former);
  if (ask.changeType == LobbySaveNameReq::ARMY) {
    role.armyNumber = ask.tNumber;
    role.armyType = ask.armyType;
    role.armyGrade = ask.armyGrade;
  }
  return {.name = role.name, .changeType = ask.changeType};
}

LobbyRoleRandomNameRep::Data ProposeName(Session& session, const LobbyRoleRandomNameReq::Data&) {
  return {InventName(session.world)};
}

LobbyRandNameRep::Data GiveNameParts(World&, const LobbyRandNameReq::Data&) {
  return {{std::begin(FIRST_WORDS), std::end(FIRST_WORDS)}, {std::begin(LAST_WORDS), std::end(LAST_WORDS)}, {}};
}

Code SaveLanguage(Session& session, const LobbySaveLanguageReq::Data& ask) {
  session.role.language = ask.language;
  return Success;
}

const Feature names = {
    On<LobbySaveNameReq, LobbySaveNameRep>(SaveName),
    On<LobbyRoleRandomNameReq, LobbyRoleRandomNameRep>(ProposeName),
    On<LobbyRandNameReq, LobbyRandNameRep>(GiveNameParts),
    On<LobbySaveLanguageReq>(SaveLanguage),
};

}  // namespace

void CheckLetters(const std::string& name, int maxWidth) {
  int width = 0;
  for (size_t at = 0; at < name.size();) {
    const char32_t letter = base::NextCharacter(name, at);
    if (!IsIdeograph(letter) && !IsLetterOrDigit(letter)) throw Refusal(BadName);
    // With a limit of 16, seven ideographs and two digits just fit (14 + 2), while eight and one
    // digit make 17 and are refused.
    width += IsIdeograph(letter) ? 2 : 1;
  }
  if (width == 0 || width > maxWidth) throw Refusal(BadName);
}

void CheckName(World& world, const std::string& name, int64_t roleId) {
  CheckLetters(name, MAX_WIDTH);
  const Role* bearer = world.FindRole(name);
  // A role that finds itself as the bearer may keep its name.
  if (bearer && bearer->id != roleId) throw Refusal(NameTaken);
}

std::string InventName(World& world) {
  const auto pick = [&](const auto& names) { return names[world.random.Whole(0, std::size(names) - 1)]; };
  // The longest pair, Northern and Marshal, has 15 letters, and a last word with six digits has at
  // most 13, so both forms stay within MAX_WIDTH.
  std::string name = std::string(pick(FIRST_WORDS)) + pick(LAST_WORDS);
  while (world.FindRole(name)) name = pick(LAST_WORDS) + std::to_string(world.random.Whole(1000, 999'999));
  return name;
}

}  // namespace server
