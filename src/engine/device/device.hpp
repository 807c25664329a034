#pragma once

#include <sys/types.h>

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "base/delegate.hpp"

namespace engine {

class World;

/// What the game tells servers and testers about the machine. Tests change it to be on another one.
struct DeviceInfo {
  std::string id;  ///< random, and the same at every start
  std::string model = "Desktop";
  std::string name = "Desktop";
  std::string type = "Desktop";
  std::string operatingSystem;  ///< "Linux 6.1.0"
  std::string language = "en";  ///< the player's, as a code of two letters
  std::string country;          ///< "CN"; empty where the system does not say
  int memoryMegabytes = 0;
  int dpi = 96;
  std::string processor;
  int processorCount = 0;
  int processorMegahertz = 0;
  std::string graphicsName = "software", graphicsVendor, graphicsVersion;
  int graphicsMegabytes = 0;

  /// All but the id.
  static DeviceInfo OfThisMachine();
};

/// The machine and the program's place among its others.
class Device {
 public:
  explicit Device(World& world);

  DeviceInfo info;

  static constexpr int NEVER_SLEEP = -1, SYSTEM_SLEEP = -2;
  /// Seconds without a touch until the screen may sleep, or one of those. On desktops the system counts the seconds.
  int sleepTimeout = SYSTEM_SLEEP;

  /// The push service's name for this device. Empty: there is none here.
  std::string pushToken;

  /// The player leaves the program (true) and comes back (false). Here the key "Pause" does both: a window that
  /// merely loses the focus goes on.
  base::Event<bool> onPause;
  void SetPaused(bool isPaused);
  bool IsPaused() const { return _isPaused; }

  /// The program ends after this frame.
  void Quit();
  base::Event<> onQuit;
  bool IsQuitting() const { return _isQuitting; }

  /// Shows a page of the web. Links come from servers and players: any other kind of address is refused and logged.
  void OpenUrl(const std::string& url);
  /// The same for "market://…", the game's page in its store. Most desktops have nothing to show it with.
  void OpenStorePage(const std::string& url);
  std::function<void(const std::string& url)> browser;
  /// Nothing here could show the page of this address. Not told at once: the desktop may look for a browser first.
  base::Event<std::string> onNoBrowser;

  /// Puts a text on the clipboard.
  void Copy(const std::string& text);

 private:
  void OpenByDesktop(const std::string& url);
  void LookForFailedPages();

  World& _world;
  std::vector<std::pair<pid_t, std::string>> _openers;  ///< processes that still look for a browser, and their address
  bool _isPaused = false;
  bool _isQuitting = false;
};

}  // namespace engine
