// How a role stands in a battle, for the window about it.

#include "protocol/ls/gang.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using kx::ls::protocol::gang::ShowbattleRoleInfoRep;
using kx::ls::protocol::gang::ShowBattleRoleInfoReq;

/// Who doesn't fight here has nothing to show.
ShowbattleRoleInfoRep::Data TellStanding(Commander& asker, const ShowBattleRoleInfoReq::Data& ask) {
  const auto found = asker.battle.commanders.find(ask.targetId);
  if (found == asker.battle.commanders.end()) return {};
  Commander& commander = found->second;
  RoleInfo info;
  RoleDescribed(commander, info);
  return {{.battleLevel = info.level,
           .battleExp = info.curXp,
           .battleMaxExp = info.maxXp,
           .battleRank = RankOf(commander),
           .killCount = commander.kills,
           .deadCount = commander.losses,
           .score = ScoreOf(commander).Total(),
           .campId = commander.camp}};
}

const Feature battleProfiles = {On<ShowBattleRoleInfoReq, ShowbattleRoleInfoRep>(TellStanding)};

}  // namespace
}  // namespace server
