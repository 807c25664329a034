#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>

#include <fmt/format.h>

namespace base {

enum class LogLevel { Info, Warning, Error, Assert, Exception };

/// The program's one log. Callable from any thread; lines go to standard error and to every sink.
class Log {
 public:
  using Sink = std::function<void(LogLevel level, const std::string& line)>;

  template <class... Args>
  static void Info(fmt::format_string<Args...> format, Args&&... args) {
    Write(LogLevel::Info, fmt::format(format, std::forward<Args>(args)...));
  }
  template <class... Args>
  static void Warning(fmt::format_string<Args...> format, Args&&... args) {
    Write(LogLevel::Warning, fmt::format(format, std::forward<Args>(args)...));
  }
  template <class... Args>
  static void Error(fmt::format_string<Args...> format, Args&&... args) {
    Write(LogLevel::Error, fmt::format(format, std::forward<Args>(args)...));
  }

  static void Write(LogLevel level, const std::string& line);

  /// Calls `sink` with every line from now on, on the thread that writes it, but never on two at once. The result takes
  /// it out again; once that is done no thread calls it any more.
  static int AddSink(Sink sink);
  static void RemoveSink(int id);

  /// Lines below this level stay off standard error; sinks see them all the same.
  static void SetConsoleLevel(LogLevel level);
};

/// What a guarded call is: a name, or a type with its method. Spelled out only when something goes wrong.
class Origin {
 public:
  template <std::convertible_to<std::string_view> T>
  Origin(const T& name) : _name(name) {}
  Origin(const std::type_info& type, std::string_view method = {}) : _type(&type), _name(method) {}

  std::string Print() const;

 private:
  const std::type_info* _type = nullptr;
  std::string_view _name;
};

/// Runs `call`; an exception is logged with its origin and ends `call` alone. Tells whether it went through.
template <class Call>
bool Guard(const Origin& origin, Call&& call) {
  try {
    call();
    return true;
  } catch (const std::exception& error) {
    Log::Write(LogLevel::Exception, fmt::format("{}: {}", origin.Print(), error.what()));
  } catch (...) {
    Log::Write(LogLevel::Exception, fmt::format("{}: unknown exception", origin.Print()));
  }
  return false;
}

}  // namespace base
