#pragma once

#include "app/kx.hpp"
#include "protocol/lobby/accountBind.hpp"

namespace kx {

/// Lets the companion app act for the player's role. It opens the game by a link, and once the player is in the lobby
/// and agrees, it gets a token from there.
class DeepLinkManager : public KeptSingleton<DeepLinkManager> {
  COMPONENT_CLASS(DeepLinkManager);

 public:
  /// Called by name when the platform opens the game by a link.
  void _DeepLinkCallback(const std::string& url);
  /// Whether the companion app waits for an answer.
  bool HaveRequest() const { return _isAsked; }

 private:
  using Token = lobby::protocol::accountBind::LobbyCommunityAppBindGameRep::Data;

  void Wake() override;
  void AskPlayer();
  void ResponseAppAuth(const Token& token);

  bool _isAsked = false;
};

}  // namespace kx
