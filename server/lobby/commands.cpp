// The testers' commands that belong to no feature.

#include <fmt/format.h>

#include "protocol/lobby/gametest.hpp"
#include "server/handlers.hpp"
#include "server/testers.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::gametest;

/// Sets one of the role's own figures.
Addition FigureCommand(const char* name, int32_t RoleRecord::*figure) {
  // The handler outlives this call, so it copies `name` and `figure`. Only the pointer to the name
  // is copied, which suits the literals passed below. The number replaces the old figure: "gem
  // 500" leaves 500, whatever was there.
  return Command(name, "N", [=](Session& session, Arguments& words) {
    session.role.*figure = words.Number();
    return fmt::format("{} is {} now", name, session.role.*figure);
  });
}

std::string ForceRedPoint(Session& session, Arguments& words) {
  const int32_t key = words.Number();
  // Words are taken in order, the key first. Anything but "on" switches the red point off.
  const bool isOn = words.Word() == "on";
  // Kept by role and then by key, so only the tester's own role is touched.
  session.world.reminders[session.role.id][key] = isOn;
  return fmt::format("red point {} is {} now", key, isOn ? "on" : "off");
}

std::string PostNotice(Session& session, Arguments& words) {
  session.world.versionNotice = words.Rest();
  return "everybody reads it now";
}

/// Clients learn the server's time when they sign in.
std::string SkipAndTell(World& world, int64_t time) {
  // The clock moves first, so that the text below tells the new time.
  world.Skip(time);
  return fmt::format("it is {} now; your countdowns follow when you sign in again",
                     base::FormatDate(world.clock.DateOf(world.clock.Now()), "yyyy-MM-dd HH:mm"));
}

std::string LetTimePass(Session& session, Arguments& words) {
  constexpr int64_t LONGEST = 31 * DAY;
  const int64_t time = words.Duration();
  // Checked before the clock moves, so a wait that is too long changes nothing. Exactly 31 days
  // still pass.
  if (time > LONGEST) throw Arguments::Misfit();
  return SkipAndTell(session.world, time);
}

std::string LetDayEnd(Session& session, Arguments&) {
  const Clock& clock = session.world.clock;
  // Skips just what is left of the day: at 22:30, with days starting at midnight, that is 90
  // minutes.
  return SkipAndTell(session.world, clock.StartOf(clock.Today() + 1) - clock.Now());
}

LobbyTestCommandRes::Data DoLobbyCommand(Session& session, const LobbyTestCommand::Data& ask) {
  return {Obey(session, ask.command.Stored())};
}

const Feature lobbyCommands = {
    On<LobbyTestCommand, LobbyTestCommandRes>(DoLobbyCommand),
    FigureCommand("gem", &Role::gem),
    FigureCommand("money", &Role::money),
    FigureCommand("crystal", &Role::crystal),
    FigureCommand("exp", &Role::exp),
    FigureCommand("level", &Role::level),
    FigureCommand("vip", &Role::vip),
    FigureCommand("score", &Role::battleScore),
    Command("remind", "KEY on|off", ForceRedPoint),
    Command("notice", "TEXT", PostNotice),
    Command("wait", "90s|15m|8h|31d", LetTimePass),
    Command("tomorrow", "", LetDayEnd),
};

}  // namespace
}  // namespace server
