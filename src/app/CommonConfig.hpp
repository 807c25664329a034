#pragma once

#include <string>
#include <string_view>

#include "base/ordered.hpp"

namespace kx {

/// What this build is, from the file "config" that comes with it. The gateway's game settings can replace some of it.
/// What the file leaves out is empty or false.
class CommonConfig {
 public:
  /// The program's own.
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
  /// What the pay centre knows the game by.
  std::string PayAppId() const { return Get("payAppId"); }
  std::string ChatSignInWord() const { return Get("chatSignInWord"); }
  std::string Location() const { return Get("location"); }
  std::string FtpHost() const { return Get("ftpHost"); }
  std::string FtpUser() const { return Get("ftpUser"); }
  std::string FtpPassword() const { return Get("ftpPassword"); }

  // The game's pages on the web. The gateway knows better where they are.
  std::string UrlSocialPage() const { return GetOrSent("urlSocialPage"); }
  std::string UrlTwitter() const { return GetOrSent("urlTwitter"); }

  // What testers know. Without the first one there is no console.
  int64_t TesterCode() const;  ///< the parts of the screen that a stroke has to pass, from 1 to 9
  std::string CheatOpenAllView() const { return Get("cheatOpenAllView"); }  ///< digests of what they type
  std::string CheatRefreshMap() const { return Get("cheatRefreshMap"); }

  /// Puts something in place of what the file says, for this run.
  void Set(std::string key, std::string value) { _dataMap.Set(std::move(key), std::move(value)); }

 private:
  void LoadData(std::string_view text);
  std::string Get(std::string_view key) const;
  /// What the gateway sent in its place, if it did.
  std::string GetOrSent(const std::string& key) const;
  bool Is(std::string_view key) const { return Get(key) == "True"; }

  base::OrderedMap<std::string, std::string> _dataMap;
};

}  // namespace kx
