#pragma once

#include <string>
#include <string_view>

#include "app/kx.hpp"
#include "base/delegate.hpp"

namespace kx {

/// The start of the game: asks the gateways for the lobby's server. Whatever goes wrong later leads back here, where
/// the player reads what it was and tries again.
class Logo : public Component {
  COMPONENT_CLASS(Logo);

 public:
  /// Starts the client anew, after a box if there are texts for one.
  static void Reload();
  static void Reload(const std::string& title, const std::string& msg, const std::string& btnName);
  /// Told at each `Reload`. Who lives across scenes forgets here what belongs to the session.
  static inline auto& OnReload = PerWorld<Event<>>();

  /// Where players meet, as the gateway said.
  static inline auto& ForumUrl = PerWorld<std::string>();

 private:
  struct Message {
    std::string title, msg, btnName;
  };

  /// What became of a query.
  struct Answer {
    std::string error;   ///< for the player; empty when the server let him through or told something
    std::string notice;  ///< told instead
  };

  void Wake() override;
  void Start() override;
  Task Begin();
  Task ProcessLogin();
  Task ConnectGateway(std::string gateway);
  static Answer Read(const std::string& reply);
  static void EnterLobby();
  void ShowNotice(std::string notice);

  static inline auto& _message = PerWorld<Message>();
  static inline auto& _gateway_redirect = PerWorld<bool>();  ///< the build's own store channel is asked for

  Answer _answer;
};

}  // namespace kx
