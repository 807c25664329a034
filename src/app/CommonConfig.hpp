#pragma once

#include <string>
#include <string_view>

#include "base/ordered.hpp"

namespace kx {

/// The settings of this build, from the file "config.txt" that comes with it. The gateway's game settings can replace
/// some of them. Those that the file leaves out are empty or false.
class CommonConfig {
 public:
  /// The settings of the running program.
  static CommonConfig& Instance();

  explicit CommonConfig(std::string_view text) { LoadData(text); }

  std::string Version() const { return Get("bundleVersion"); }
  std::string DisplayVersion() const;
  bool RZ57DEBUG() const { return Is("rZ57DEBUG"); }
  bool BRelease() const;
  /// Gateways, joined by '#'.
  std::string GateServerPath() const { return Get("gateServerPath"); }
  /// Takes uploaded logs and shows them; empty where there is none.
  std::string LogServer() const { return Get("logServer"); }
  std::string URLAssets() const { return Get("urlAssets"); }
  bool AssetLocal() const { return Is("bAssetLocal"); }
  std::string StoreChannel() const { return Get("storeChannel"); }
  /// The id of the game at the pay centre.
  std::string PayAppId() const { return Get("payAppId"); }
  std::string ChatSignInWord() const { return Get("chatSignInWord"); }
  std::string Location() const { return Get("location"); }
  std::string FtpHost() const { return Get("ftpHost"); }
  std::string FtpUser() const { return Get("ftpUser"); }
  std::string FtpPassword() const { return Get("ftpPassword"); }

  // The game's pages on the web. Addresses from the gateway take precedence.
  std::string UrlSocialPage() const { return GetOrSent("urlSocialPage"); }
  std::string UrlTwitter() const { return GetOrSent("urlTwitter"); }

  // The secrets of testers. Without `TesterCode` there is no console.
  int64_t TesterCode() const;  ///< the parts of the screen, from 1 to 9, that the secret stroke passes
  std::string CheatOpenAllView() const { return Get("cheatOpenAllView"); }  ///< digests of commands
  std::string CheatRefreshMap() const { return Get("cheatRefreshMap"); }

  /// Puts something in place of what the file says, for this run.
  void Set(std::string key, std::string value) { _dataMap.Set(std::move(key), std::move(value)); }

 private:
  void LoadData(std::string_view text);
  std::string Get(std::string_view key) const;
  /// The gateway's value, or else the file's.
  std::string GetOrSent(const std::string& key) const;
  bool Is(std::string_view key) const { return Get(key) == "True"; }

  base::OrderedMap<std::string, std::string> _dataMap;
};

}  // namespace kx
