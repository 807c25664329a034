/*
 * Derives a role's battle score level from the number that ends its badge's sprite name.
 */
#include "protocol/lobby/honor_info.hpp"

#include "base/numbers.hpp"

namespace kx::lobby::protocol::role {

int32_t HonorInfoBean::BattleScoreLevel() const {
  const std::string& icon = scoreIcon.Stored();
  // Without a "_", npos + 1 wraps to 0 and the whole name is parsed.
  return base::ParseOr<int32_t>(icon.substr(icon.rfind('_') + 1), 0);
}

}  // namespace kx::lobby::protocol::role
