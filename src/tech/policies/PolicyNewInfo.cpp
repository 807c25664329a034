/*
 * Brings owned policies, sales and free periods into one form and collects them for the lists of a
 * battle. The constructor chosen, and for a record its end time, decides the type on which
 * `GetIsFinished` depends.
 */
#include "tech/policies/PolicyNewInfo.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "tech/TechAndPolicyManager.hpp"

namespace kx {

// A record with an end time of 0 or less is kept for good; a later end makes it a free period.
PolicyNewInfo::PolicyNewInfo(const ls::protocol::login::PolicyInfo& record, int32_t id)
    : _type(record.endTime <= 0 ? PolicyType::Have : PolicyType::FreeLimit),
      _id(id),
      _level(record.level),
      _lastUseTime(record.lastUseTime),
      _endTime(record.endTime) {}

// A sale at level 0 is shown as level 1.
PolicyNewInfo::PolicyNewInfo(const SaleInfo& sale)
    : _type(PolicyType::Sale), _id(sale._id), _level(std::max(1, sale._level)) {}

PolicyNewInfo::PolicyNewInfo(const FreeLimitInfo& period)
    : _type(PolicyType::FreeLimit), _id(period._id), _level(period._level), _endTime(period._endTime) {}

bool PolicyNewInfo::GetIsFinished() const {
  return _type == PolicyType::FreeLimit && _endTime < GameLobbyManager::ServerTime();
}

std::vector<PolicyNewInfo> GetAllPolicyInfos(const PlayerInfo& player) {
  std::vector<PolicyNewInfo> policies;
  for (const auto& [id, record] : player.PolicyInfos) {
    if (const PolicyNewInfo policy(record, id); !policy.GetIsFinished()) policies.push_back(policy);
  }
  for (const SaleInfo& sale : TechAndPolicyManager::GetPolicySales()) {
    // A policy already in the list keeps its sale out, and a second sale of the same id is dropped
    // too. An ended free period was left out above, so its sale may appear.
    const bool isTaken = std::ranges::count(policies, sale._id, &PolicyNewInfo::GetId) > 0;
    if (!isTaken && !sale.GetIsFinished()) policies.emplace_back(sale);
  }
  return policies;
}

std::optional<PolicyNewInfo> GetNewPolicyById(const PlayerInfo& player, int32_t id) {
  // A record wins even when its free period is over, and then hides a sale that
  // `GetAllPolicyInfos` would list.
  if (const auto* record = player.PolicyInfos.Find(id)) return PolicyNewInfo(*record, id);
  const auto& sales = TechAndPolicyManager::GetPolicySales();
  const auto sale = std::ranges::find(sales, id, &SaleInfo::_id);
  if (sale == sales.end() || sale->GetIsFinished()) return {};
  return PolicyNewInfo(*sale);
}

}  // namespace kx
