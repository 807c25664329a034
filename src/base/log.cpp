#include "base/log.hpp"

#include <cstdio>
#include <map>
#include <mutex>

#include "base/type_name.hpp"

namespace base {
namespace {

struct State {
  std::recursive_mutex lock;  // sinks are called under it, and may log themselves
  std::map<int, Log::Sink> sinks;
  int lastId = 0;
  LogLevel consoleLevel = LogLevel::Info;
};

// Never destroyed: objects that die at exit may still log.
State& TheState() {
  static State& state = *new State;
  return state;
}

const char* Name(LogLevel level) {
  switch (level) {
    case LogLevel::Info:
      return "info";
    case LogLevel::Warning:
      return "warning";
    case LogLevel::Error:
      return "error";
    case LogLevel::Assert:
      return "assert";
    case LogLevel::Exception:
      return "exception";
  }
  return "";
}

}  // namespace

void Log::Write(LogLevel level, const std::string& line) {
  State& state = TheState();
  std::lock_guard hold(state.lock);
  // Without fmt::print, which throws when nobody can take the line: a full disk, a closed terminal.
  if (level >= state.consoleLevel) std::fputs(fmt::format("{}: {}\n", Name(level), line).c_str(), stderr);
  const auto sinks = state.sinks;  // a sink may remove itself or others
  for (auto& [id, sink] : sinks) {
    if (state.sinks.contains(id)) sink(level, line);
  }
}

int Log::AddSink(Sink sink) {
  State& state = TheState();
  std::lock_guard hold(state.lock);
  state.sinks.emplace(++state.lastId, std::move(sink));
  return state.lastId;
}

void Log::RemoveSink(int id) {
  State& state = TheState();
  std::lock_guard hold(state.lock);
  state.sinks.erase(id);
}

std::string Origin::Print() const {
  if (!_type) return std::string(_name);
  return TypeName(*_type) + (_name.empty() ? "" : ".") + std::string(_name);
}

void Log::SetConsoleLevel(LogLevel level) {
  State& state = TheState();
  std::lock_guard hold(state.lock);
  state.consoleLevel = level;
}

}  // namespace base
