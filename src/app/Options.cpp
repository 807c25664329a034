/*
 * Turns the program's arguments into an Options value. Parse begins with the defaults of the
 * struct and the folder from HomeFolder, then walks the arguments from left to right through two
 * tables: switches that stand alone, and settings that take the argument after them. The entries
 * write straight into the result, so of a repeated option the last one counts. Whatever fits
 * neither table, or has an unusable value, ends the parsing with a UsageError.
 */
#include "app/Options.hpp"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <functional>
#include <map>

#include "base/numbers.hpp"

namespace kx {
namespace {

/// Never below the folder that the program was started in: from another one its roles would seem lost.
std::filesystem::path HomeFolder() {
  // An XDG_DATA_HOME that is set but empty counts as not set.
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
    return std::filesystem::path(data) / "iron-meridian";
  std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
  // The user database is asked only when HOME is missing or empty. It may know no such user and
  // return null; home then stays empty and the path begins at the root.
  if (const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr) home = user->pw_dir;
  return std::filesystem::path(home.empty() ? "/" : home) / ".local/share/iron-meridian";
}

}  // namespace

// The defaults told here are written by hand: a new timeout in Options or another folder in
// HomeFolder has to be repeated in this text.
const char* const Options::Help = R"(play: the game's client, with a practice server beside it

  --server ADDRESS     the gateway to ask, such as http://host:port; without it the practice server is started
  --data FOLDER        where the client keeps its files (default: ~/.local/share/iron-meridian)
  --size 1280x720      the size of the window; its shape is that of the layout, from 4:3 to 19.5:9
  --fullscreen         fills the screen, as F11 does
  --language en|tc     the language of this run
  --store NAME         plays the build of another store: quorvantis has accounts by mail and phone, ucstore a store's

To look at screens:
  --headless           no window
  --until STATE        ends when the client has come to STATE: logo, login, name, lobby, battle
  --timeout SECONDS    how long that may take (60)
  --panel NAME         shows one panel by itself
  --model NAME         shows one model, or all with NAME in their name or file; "all" is the sheet of all
  --screenshot FILE    writes the last picture as PNG
  --trace              writes what is sent and received to the log, without what signs the player in
  --help
)";

Options Options::Parse(const std::vector<std::string>& arguments) {
  Options options;
  options.data = HomeFolder();
  const std::map<std::string, std::function<void()>> switches = {
      {"--help", [&] { options.help = true; }},
      {"--headless", [&] { options.headless = true; }},
      {"--fullscreen", [&] { options.fullscreen = true; }},
      {"--trace", [&] { options.trace = true; }},
  };
  // Both tables hold references to the local `options`, so they must not outlive this call.
  const std::map<std::string, std::function<void(const std::string&)>> settings = {
      {"--server", [&](auto& value) { options.server = value; }},
      {"--data", [&](auto& value) { options.data = value; }},
      {"--language", [&](auto& value) { options.language = value; }},
      {"--store", [&](auto& value) { options.store = value; }},
      {"--until", [&](auto& value) { options.until = value; }},
      {"--panel", [&](auto& value) { options.panel = value; }},
      {"--model", [&](auto& value) { options.model = value; }},
      {"--screenshot", [&](auto& value) { options.screenshot = value; }},
      {"--timeout",
       [&](auto& value) {
         const auto seconds = base::TryParse<float>(value);
         if (!seconds) throw UsageError("--timeout wants seconds, not \"" + value + "\"");
         options.timeout = *seconds;
       }},
      {"--size",
       [&](auto& value) {
         options.hasSize = true;
         // "1280x720" is cut at 4 into "1280" and "720". Without an x, find gives npos, and npos +
         // 1 would wrap to 0 and read the whole text as both width and height. The bound makes
         // "1280" into "128" and an empty height instead, which is refused below.
         const size_t x = std::min(value.find('x'), value.size() - 1);
         options.width = base::ParseOr(value.substr(0, x), 0);
         options.height = base::ParseOr(value.substr(x + 1), 0);
         // A half that is no number has become 0 by now, so this one check refuses both bad digits
         // and bad sizes.
         if (options.height < 240 || options.height > 4320 || options.width < options.height || options.width > 7680) {
           throw UsageError("--size wants width and height, the width being larger, such as 1280x720, not \"" + value +
                            "\"");
         }
       }},
  };

  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    if (const auto found = switches.find(name); found != switches.end()) {
      found->second();
    } else if (const auto setting = settings.find(name); setting != settings.end()) {
      // The next argument is the value whatever it looks like: after "--data", even "--trace" is
      // taken as a folder. `name` still refers to the option, as it is bound to the element and
      // not to `i`.
      if (++i == arguments.size()) throw UsageError(name + " wants a value");
      setting->second(arguments[i]);
    } else {
      throw UsageError("there is no option " + name);
    }
  }
  return options;
}

}  // namespace kx
