/*
 * Describes the machine and carries out what the game asks of it: pages, clipboard, pause and end.
 * The constructor gathers the facts, takes the id from the preferences and hooks into the input
 * stage, which looks after the processes started for pages and turns the Pause key into SetPaused.
 * An address is tested, goes to `browser` and from there, by default, to xdg-open; if that fails,
 * onNoBrowser is told.
 */
#include "engine/device/device.hpp"

#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <csignal>
#include <fstream>
#include <thread>

#include <SDL.h>
#include <fmt/format.h>

#include "base/log.hpp"
#include "base/numbers.hpp"
#include "base/random.hpp"
#include "base/text.hpp"
#include "engine/core/world.hpp"
#include "engine/data/storage.hpp"
#include "engine/input/input.hpp"
#include "engine/program/program.hpp"

namespace engine {
namespace {

constexpr std::string_view ID_KEY = "DeviceId";
// Devices with less are warned that the game may not run well.
constexpr int ENOUGH_MEGABYTES = 2048;

// Saved as soon as it is made, so that the next start finds the same id.
std::string IdOfThisInstallation(Preferences& preferences) {
  std::string id = preferences.GetText(ID_KEY);
  if (id.empty()) {
    for (int i = 0; i < 32; ++i) id += fmt::format("{:x}", base::Random::Main().Whole(0, 15));
    preferences.SetText(ID_KEY, id);
  }
  return id;
}

void ReadProcessor(DeviceInfo& info) {
  info.processorCount = static_cast<int>(std::thread::hardware_concurrency());
  std::ifstream file("/proc/cpuinfo");
  // Stops once both name and speed are known, so later processors aren't read. Without the file
  // both stay unset.
  for (std::string line; std::getline(file, line) && (info.processor.empty() || !info.processorMegahertz);) {
    const std::vector<std::string> parts = base::Split(line, ":");
    if (parts.size() < 2) continue;
    if (parts[0].starts_with("model name")) info.processor = base::Trim(parts[1]);
    if (parts[0].starts_with("cpu MHz")) info.processorMegahertz = base::ToInt(base::ParseOr(parts[1], 0.f));
  }
}

void ReadLanguage(DeviceInfo& info) {
  SDL_Locale* locales = SDL_GetPreferredLocales();
  // The first locale is the one preferred most. With no list, the language stays "en".
  if (locales && locales[0].language) {
    info.language = locales[0].language;
    if (locales[0].country) info.country = locales[0].country;
  }
  SDL_free(locales);
}

}  // namespace

DeviceInfo DeviceInfo::OfThisMachine() {
  DeviceInfo info;
  utsname system{};
  if (uname(&system) == 0) info.operatingSystem = fmt::format("{} {}", system.sysname, system.release);
  // Never below the bound: 1024 is told as 2048, while 8192 stays.
  info.memoryMegabytes = std::max(SDL_GetSystemRAM(), ENOUGH_MEGABYTES);
  ReadProcessor(info);
  ReadLanguage(info);
  return info;
}

Device::Device(World& world) : info(DeviceInfo::OfThisMachine()), _world(world) {
  info.id = IdOfThisInstallation(world.Service<Storage>().GetPreferences());
  browser = [this](const std::string& url) { OpenByDesktop(url); };
  world.On(Stage::Input, [this] {
    LookForFailedPages();
    if (_world.Service<Input>().WasKeyPressed("Pause")) SetPaused(!_isPaused);
  });
}

// The game ignores SIGPIPE, and programs that it starts would inherit that. They end by it as usual.
static int Start(pid_t& process, char* const words[]) {
  sigset_t signals;
  sigemptyset(&signals);
  sigaddset(&signals, SIGPIPE);
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  posix_spawnattr_setsigdefault(&attributes, &signals);
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGDEF);
  const int fault = posix_spawnp(&process, words[0], nullptr, &attributes, words, environ);
  posix_spawnattr_destroy(&attributes);
  return fault;
}

// The command's exit is all that tells whether there is a browser.
void Device::OpenByDesktop(const std::string& url) {
  std::string command = "xdg-open", address = url;
  // The address is a word of its own, which no shell reads.
  char* const words[] = {command.data(), address.data(), nullptr};
  pid_t opener = 0;
  if (Start(opener, words) != 0) return onNoBrowser(url);
  _openers.emplace_back(opener, url);
}

void Device::LookForFailedPages() {
  std::vector<std::string> failed;
  std::erase_if(_openers, [&](const auto& opener) {
    int status = 0;
    // The call gives 0 while the process runs. A finished one is collected here and leaves the
    // list; a status other than 0, from its exit or from a signal, counts as failed.
    if (waitpid(opener.first, &status, WNOHANG) == 0) return false;
    if (status != 0) failed.push_back(opener.second);
    return true;
  });
  // Told after the loop, since a listener may open another page, which would add to `_openers`
  // while entries are being erased.
  for (const std::string& url : failed) onNoBrowser(url);
}

void Device::SetPaused(bool isPaused) {
  if (_isPaused == isPaused) return;
  // Set before the event, so that listeners get the new state from IsPaused.
  _isPaused = isPaused;
  onPause(isPaused);
}

void Device::Quit() {
  if (_isQuitting) return;
  _isQuitting = true;
  onQuit();
}

static bool IsOneWord(const std::string& url) {
  // As signed characters, the bytes of letters beyond ASCII would be negative and count as control
  // signs.
  return std::ranges::none_of(url, [](unsigned char sign) { return sign <= ' ' || sign == 127; });
}

void Device::OpenStorePage(const std::string& url) {
  if (!url.starts_with("market://") || !IsOneWord(url)) return base::Log::Warning("not a store's address: {}", url);
  browser(url);
}

void Device::OpenUrl(const std::string& url) {
  const std::string start = base::ToLower(url.substr(0, 8));
  const bool isWeb = start.starts_with("http://") || start == "https://";
  if (!isWeb || !IsOneWord(url)) {
    base::Log::Warning("not a web address: {}", url);
    return;
  }
  browser(url);
}

void Device::Copy(const std::string& text) {
  // Without a window nothing is copied.
  if (Window* window = _world.Service<Display>().window) window->SetClipboard(text);
}

}  // namespace engine
