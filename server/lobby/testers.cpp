// What testers tell the lobby to do with their own role, and the reward for a visit to the game's page.

#include <fmt/format.h>

#include "base/text.hpp"
#include "protocol/lobby/accountBind.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/gametest.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::gametest;
using kx::lobby::protocol::accountBind::LobbyAccountBindRep;
using kx::lobby::protocol::accountBind::LobbyAccountBindReq;

constexpr const char* HELP =
    "gem, money, crystal, exp, level, vip, score and a number; remind KEY on; remind KEY off; notice TEXT";

// Pointers to members let one branch of Obey set whichever figure is named. A new row should be
// named in HELP too.
constexpr std::pair<std::string_view, int32_t Role::*> FIGURES[] = {
    {"gem", &Role::gem},     {"money", &Role::money}, {"crystal", &Role::crystal},  {"exp", &Role::exp},
    {"level", &Role::level}, {"vip", &Role::vip},     {"score", &Role::battleScore}};

// Tries a figure, then a reminder, then a notice; what fits none of them gets the help text. A
// figure is replaced and not added to: "gem 500" leaves 500 gems whatever there was.
std::string Obey(Session& session, const std::string& command) {
  const auto words = base::SplitFilled(command, " ");
  // Stays empty when the second word is missing or no number, so "gem abc" ends in the help text
  // and doesn't set 0.
  const auto parsed = words.size() > 1 ? base::TryParse<int32_t>(words[1]) : std::nullopt;
  const int32_t number = parsed.value_or(0);
  const auto figure =
      std::ranges::find_if(FIGURES, [&](auto& known) { return !words.empty() && known.first == words[0]; });
  if (figure != std::end(FIGURES) && parsed) {
    session.role.*figure->second = number;
    return fmt::format("{} is {} now", words[0], number);
  }
  if (words.size() == 3 && words[0] == "remind" && parsed) {
    // Only the exact word "on" switches the reminder on; any other third word switches it off.
    session.world.reminders[session.role.id][number] = words[2] == "on";
    return fmt::format("red point {} is {} now", number, words[2]);
  }
  if (words.size() > 1 && words[0] == "notice") {
    session.world.versionNotice = command.substr(command.find(words[1]));
    return "everybody reads it now";
  }
  return HELP;
}

LobbyTestCommandRes::Data DoCommand(Session& session, const LobbyTestCommand::Data& ask) {
  return {Obey(session, ask.command.Stored())};
}

LobbyAccountBindRep::Data BindAccount(Session& session, const LobbyAccountBindReq::Data& ask) {
  constexpr int32_t VISIT = 10, REWARD = 50;
  if (ask.type != VISIT) throw Refusal(NotBuiltYet);
  // Sets the flag and reads its old value in one step, so the second visit is refused. The type is
  // checked first, or a request of another type would use up the reward.
  if (std::exchange(session.role.hasVisitedPage, true)) throw Refusal(GiftUsed);
  session.role.gem += REWARD;
  return {};
}

const Handlers handlers = {
    On<LobbyTestCommand, LobbyTestCommandRes>(DoCommand),
    On<LobbyAccountBindReq, LobbyAccountBindRep>(BindAccount),
};

}  // namespace
}  // namespace server
