#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

/// Tells the player what a server's result codes mean, also those of replies that no screen handles itself. The lobby
/// and the battle have one each.
class ErrCodeManager : public Component {
  COMPONENT_CLASS(ErrCodeManager);

 public:
  /// Nothing for code 0.
  static void ShowServerError(int32_t code, bool success = false);

 private:
  void Start() override;
  template <class Message, auto Handler>
  void Listen();
  template <class... Messages>
  void ListenForResults();
  template <class Data, auto Handler>
  void Handle(const Data& reply) {
    Handler(reply);
  }
};

}  // namespace kx
