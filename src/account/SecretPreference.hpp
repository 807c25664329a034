#pragma once

#include "app/GameUtils.hpp"
#include "app/Preference.hpp"

namespace kx {

/// A text that outlives the program, encrypted with this installation's key.
class SecretPreference {
 public:
  explicit SecretPreference(const std::string& key) : _stored(key) {}

  /// Empty when there is none, or it can't be decrypted.
  std::string Get() const {
    std::string text;
    if (const std::string stored = _stored; !stored.empty()) {
      Guard("stored sign-in", [&] { text = GameUtils::Decrypt(stored, GameUtils::AesKey()); });
    }
    return text;
  }
  void Set(const std::string& text) const {
    _stored = text.empty() ? "" : GameUtils::Encrypt(text, GameUtils::AesKey());
  }

 private:
  Preference<std::string> _stored;
};

}  // namespace kx
