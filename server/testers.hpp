#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>

#include "server/feature.hpp"

/// What testers can tell the server in their console. A feature lists its commands with its answers:
///
///   std::string Give(Session& session, Arguments& words) { … words.Number() … return "given"; }
///
///   Command("give", "GOODS COUNT", Give),
///
/// The first argument is a `Session&` for the lobby's commands, a `Commander&` for those of a battle.
namespace server {

/// What follows a command's name, taken word by word. Where it does not fit, the tester is told how it is used.
class Arguments {
 public:
  struct Misfit : std::exception {};

  explicit Arguments(std::string line) : _rest(std::move(line)) {}

  bool IsEmpty() const { return _rest.find_first_not_of(' ') == _rest.npos; }
  std::string Word();
  /// Not below zero.
  int32_t Number();
  /// "90", "90s", "15m", "8h" or "2d", in milliseconds.
  int64_t Duration();
  std::string Rest();

 private:
  std::string _rest;
};

template <class Who>
struct TestersCommand {
  std::string usage;
  std::function<std::string(Who&, Arguments&)> obey;

  /// By name.
  static std::map<std::string, TestersCommand>& All() {
    static std::map<std::string, TestersCommand> all;
    return all;
  }
};

template <class Who>
Addition MakeCommand(std::string name, std::string arguments, std::function<std::string(Who&, Arguments&)> obey) {
  return {[=] {
    const TestersCommand<Who> command{arguments.empty() ? name : name + " " + arguments, obey};
    if (!TestersCommand<Who>::All().emplace(name, command).second) throw std::logic_error("two commands " + name);
  }};
}

/// `obey` returns what the tester reads.
template <class Call>
Addition Command(std::string name, std::string arguments, Call obey) {
  return MakeCommand(std::move(name), std::move(arguments), std::function(std::move(obey)));
}

/// Does what a line says. The answer to one that names no command lists them all.
template <class Who>
std::string Obey(Who& who, std::string line) {
  const auto& commands = TestersCommand<Who>::All();
  Arguments words(std::move(line));
  const auto command = commands.find(words.IsEmpty() ? "" : words.Word());
  if (command == commands.end()) {
    std::string help;
    for (const auto& [name, each] : commands) help += (help.empty() ? "" : "; ") + each.usage;
    return help;
  }
  try {
    return command->second.obey(who, words);
  } catch (const Arguments::Misfit&) {
    return command->second.usage;
  }
}

}  // namespace server
