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
  /// Raised by each `Reload`, so that objects that live across scenes can drop the state of the session.
  static inline auto& OnReload = PerWorld<Event<>>();

  /// The address of the players' forum, as the gateway gave it.
  static inline auto& ForumUrl = PerWorld<std::string>();

 private:
  struct Message {
    std::string title, msg, btnName;
  };

  /// The outcome of asking a gateway. Both are empty when it lets the player in.
  struct Answer {
    std::string error;   ///< why it failed, for the player
    std::string notice;  ///< what the operators say instead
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
