#pragma once

#include <optional>
#include <vector>

#include "battlefield/session/PlayerInfo.hpp"
#include "tech/card_offers.hpp"

namespace kx {

enum class PolicyType { FreeLimit, Sale, Have };

/// A policy in the lists of a battle: one that the player has, may use for a time, or could buy in a sale.
class PolicyNewInfo {
 public:
  PolicyNewInfo(const ls::protocol::login::PolicyInfo& record, int32_t id);
  explicit PolicyNewInfo(const SaleInfo& sale);
  explicit PolicyNewInfo(const FreeLimitInfo& period);

  PolicyType GetType() const { return _type; }
  int32_t GetId() const { return _id; }
  int32_t GetLevel() const { return _level; }
  /// What is left of its cool-down, in seconds.
  int64_t GetLastUseTime() const { return _lastUseTime; }
  /// Only a free period ever is.
  bool GetIsFinished() const;

 private:
  PolicyType _type;
  int32_t _id, _level;
  int64_t _lastUseTime = 0;
  int64_t _endTime = 0;
};

/// Those that the player can use, then those on sale.
std::vector<PolicyNewInfo> GetAllPolicyInfos(const PlayerInfo& player);
/// Also gives one whose free period has ended.
std::optional<PolicyNewInfo> GetNewPolicyById(const PlayerInfo& player, int32_t id);

}  // namespace kx
