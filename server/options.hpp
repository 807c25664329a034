#pragma once

#include <chrono>
#include <cstdint>
#include <stdexcept>
#include <string>

namespace server {

/// The folder "data" where the running program lies, or nothing when there is none.
std::string DataBesideProgram();

/// Some other program listens there.
struct PortTaken : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// What a practice server is started with.
struct Options {
  /// Of the gateway and the files. 0: any free one. Clients keep downloaded maps by their address, so who wants to find
  /// them again takes the same port. One that is taken throws `PortTaken`.
  uint16_t port = 0;
  /// What clients can download: see Downloads. The build puts it beside the programs; empty: nothing.
  std::string assets = DataBesideProgram();
  /// The file where accounts and roles are kept from one start to the next, with the battles in the folder
  /// FILE.battles beside it; empty: nowhere. One that another server uses throws.
  std::string memory;
  /// The pages that clients open in a browser.
  std::string pages = "server/pages";
  /// What the gateway passes on as the game's settings, a JSON object. "PAGES" in it stands for their address.
  std::string settings =
      R"({"pauseTime": 15.0, "supportUrl": "PAGES/help.html", "outboxUrl": "PAGES/outbox.html",
 "buildConfig_urlSocialPage": "PAGES/news.html", "buildConfig_urlTwitter": "PAGES/news.html#latest"})";
  /// How much faster than the clock on the wall everything goes.
  double speed = 1;
};

/// What a client can be made to suffer, one kind of request at a time.
struct Trouble {
  /// What gets lost on its way, before or after the server has acted.
  enum class Loss { None, Request, Answer };

  int32_t code = 0;                    ///< refused with this result
  bool isSilent = false;               ///< taken and never answered
  bool isCut = false;                  ///< the connection ends in the middle of the reply
  std::chrono::milliseconds delay{0};  ///< answered late; in a battle later answers wait behind it
  Loss loss = Loss::None;              ///< over HTTP the connection ends with it, and that to a battle goes on
};

}  // namespace server
