/*
 * Answers what is special about this build's store by lookups in two tables, which Instance()
 * reads from text once, at its first use. The store's name from CommonConfig is the key into the
 * first table, and the pay channel named in that row is the key into the second. Under quicksdk
 * some of the pay lookups start from the current pay channel instead. A missing row gives null, an
 * empty list or "unknown", so callers have to expect these.
 */
#include "account/ChannelManager.hpp"

#include <algorithm>
#include <array>
#include <set>

#include "app/CommonConfig.hpp"
#include "base/log.hpp"
#include "base/text.hpp"
#include "resources/BuiltIn.hpp"
#include "store/pay/PayManager.hpp"

namespace kx {
namespace {

/// Calls `add` with the cells of each line that has enough of them. Of several for one key the first counts.
template <size_t COLUMNS, class Add>
void ReadTable(std::string_view text, const Add& add) {
  // Only a line that is long enough enters its key here, so a line dropped as too short doesn't
  // keep a later, complete one with the same key from counting.
  std::set<std::string> keys;
  for (const std::string& line : base::SplitFilled(text, "\r\n")) {
    if (line.starts_with('#')) continue;
    const auto cells = base::Split(line, ",");
    if (cells.size() < COLUMNS) {
      base::Log::Error("too few columns: {}", line);
      continue;
    }
    std::array<std::string, COLUMNS> row;
    // Cells past the last column are ignored. Trimming comes before the key is compared, so "
    // vivo" and "vivo" are one key.
    std::transform(cells.begin(), cells.begin() + COLUMNS, row.begin(), [](auto& cell) { return base::Trim(cell); });
    if (keys.insert(row[0]).second) add(row);
  }
}

std::string BuildsStore() { return CommonConfig::Instance().StoreChannel(); }

}  // namespace

const ChannelManager& ChannelManager::Instance() {
  static const ChannelManager instance(BuiltIn::Read("channelConfig.csv").value_or(""),
                                       BuiltIn::Read("paychannelConfig.csv").value_or(""));
  return instance;
}

ChannelManager::ChannelManager(std::string_view channels, std::string_view payChannels) {
  // The cells fill the fields of AppChannel by position, so the order of the columns and that of
  // the fields must change together.
  ReadTable<7>(channels, [&](const auto& row) {
    _mapChannel.Set(row[0], {row[0], row[1], row[2], row[3], row[4], row[5], row[6]});
  });
  ReadTable<4>(payChannels, [&](const auto& row) { _mapPayChannel.Set(row[0], {row[0], row[1], row[2], row[3]}); });
}

const AppChannel* ChannelManager::GetAppChannel() const {
  const AppChannel* channel = _mapChannel.Find(BuildsStore());
  if (!channel) base::Log::Warning("Unkown channel store: {}", BuildsStore());
  return channel;
}

std::string ChannelManager::GetStoreChannel() const {
  if (!GetIsQuickSDK()) return BuildsStore();
  const auto channel = PayManager::Instance()->CurPayChannel();
  return channel ? channel->GetPayChannel() : BuildsStore();
}

std::string ChannelManager::GetPayChannel() const {
  const AppChannel* channel = _mapChannel.Find(GetStoreChannel());
  return channel ? channel->payChannel : "unknown";
}

std::vector<PayChannel> ChannelManager::GetPayChannels() const {
  std::vector<PayChannel> channels;
  const AppChannel* store = GetAppChannel();
  // A cell "a|b" gives the row of a and then that of b. A name without a row is left out, and
  // without a store the list is empty.
  for (const std::string& name : base::SplitFilled(store ? store->payChannel : "", "|")) {
    if (const PayChannel* channel = _mapPayChannel.Find(name)) channels.push_back(*channel);
  }
  return channels;
}

std::string ChannelManager::GetPayAppID() const {
  const PayChannel* channel = _mapPayChannel.Find(GetPayChannel());
  return channel ? channel->appId : "unknown";
}

std::string ChannelManager::GetBundleIdentifier() const {
  const AppChannel* channel = GetAppChannel();
  return channel ? channel->bundleIdentifier : "unknown";
}

bool ChannelManager::GetIsUcStoreOrQuickSDK() const {
  static constexpr std::string_view STORES[] = {"ucstore", "quicksdk", "vivo", "shoumeng", "nb", "qiyu"};
  // Here felnorax counts anywhere in the store's name, while the names in the list must match as a
  // whole.
  return GetIsFelnoraxSDK() || std::ranges::find(STORES, BuildsStore()) != std::end(STORES);
}

bool ChannelManager::GetIsQuickSDK() const { return BuildsStore() == "quicksdk"; }
bool ChannelManager::GetIsFelnoraxSDK() const { return BuildsStore().find("felnorax") != std::string::npos; }

bool ChannelManager::GetIsOfficialLogin() const {
  const AppChannel* channel = _mapChannel.Find(BuildsStore());
  return channel && channel->accountClassName == "OfficialAccountChannel";
}

bool ChannelManager::GetIsOfficialPay() const { return GetStoreChannel() == "quorvantis"; }

}  // namespace kx
