#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/ordered.hpp"

namespace kx {

/// A store that the game is sold in.
struct AppChannel {
  std::string storeChannel;
  std::string payChannel;  ///< its ways to pay, joined by '|'
  std::string bundleIdentifier;
  std::string suffix;
  std::string accountClassName;  ///< the class that signs players in
  std::string accountType;       ///< what analytics calls them
  std::string preHandlerClassName;
};

/// A way to pay.
struct PayChannel {
  std::string payChannel;
  std::string zulPayChannelId;  ///< what the pay centre calls it
  std::string className;
  std::string appId;
};

/// What is special about the store that this build comes from. The tables of all stores and ways to pay come with the
/// program: assets/builtin/channelConfig.csv and paychannelConfig.csv.
class ChannelManager {
 public:
  static const ChannelManager& Instance();

  ChannelManager(std::string_view channels, std::string_view payChannels);

  /// The row of this build's store; null when the table has none.
  const AppChannel* GetAppChannel() const;
  std::string GetStoreChannel() const;
  /// The ways to pay there that there are rows for.
  std::vector<PayChannel> GetPayChannels() const;
  std::string GetPayChannel() const;  ///< as the table has it: more than one are joined by '|'
  std::string GetPayAppID() const;
  /// The name of the program in that store.
  std::string GetBundleIdentifier() const;

  /// Whether the store's own program signs players in and out.
  bool GetIsUcStoreOrQuickSDK() const;
  bool GetIsQuickSDK() const;
  bool GetIsFelnoraxSDK() const;
  /// Whether players have accounts with the game itself, and pay it directly.
  bool GetIsOfficialLogin() const;
  bool GetIsOfficialPay() const;

 private:
  base::OrderedMap<std::string, AppChannel> _mapChannel;
  base::OrderedMap<std::string, PayChannel> _mapPayChannel;
};

}  // namespace kx
