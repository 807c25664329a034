#pragma once

#include <string>

#include "app/kx.hpp"
#include "protocol/lobby/login.hpp"

namespace kx {

/// Speaks with the lobby about languages: tells it the player's, and asks where the battlefields' own texts are.
class LocalizationAssistant : public KeptSingleton<LocalizationAssistant> {
  COMPONENT_CLASS(LocalizationAssistant);

 public:
  /// After each sign-in; only the first one tells.
  static void OnLoginOk();

  static Task LoadAllMapVersions();
  std::string _errLoadAllMap;  ///< why the latest one failed; empty when it didn't

 private:
  static void SetAllMapVersion(const lobby::protocol::login::AllMapVersionRep::Data& reply);

  bool _hasSynLanguageOnLoginOk = false;
};

}  // namespace kx
