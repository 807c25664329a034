/*
 * Keeps, for each alliance, how far every group of units has been refitted, and lets members push
 * it further with materials. Progress is read as a copy through FindRefit, raised in GiveForRefit
 * and stored only once the gift has been accepted. The level table decides which groups exist and
 * what each level costs, while the alliance's own level sets the ceiling. RefitLevelOf gives the
 * stored level to the rest of the server, and GroupRefitted announces a rise.
 */
#include "server/lobby/alliances/refits.hpp"

#include "config/alliance.hpp"
#include "protocol/lobby/gang.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/rules.hpp"
#include "server/lobby/deeds.hpp"
#include "server/saved.hpp"

namespace server {

using kx::lobby::protocol::gang::GangTechBean;

/// Of the world.
struct GangRefits {
  kxio::Map<int64_t, kxio::Map<int32_t, GangTechBean>> byGang;  ///< alliance → group of units
};

namespace {

using namespace kx::lobby::protocol::gang;

/// The experience that completes the next level; 0 at the highest.
int32_t ExpOfNextRefit(const World& world, const GangTechBean& refit) {
  const auto* row = world.tables.GetConfig<kx::path::TLobbyTechLevel>().Get(refit.techId, refit.curlevel + 1);
  return row ? row->exp : 0;
}

// A group that nobody has given for has no entry and is answered with a fresh one. The result is a
// copy: changing it leaves the stored refit alone.
GangTechBean FindRefit(const World& world, int64_t gangId, int32_t armyGroup) {
  const auto* refits = world.State<GangRefits>().byGang.Find(gangId);
  const GangTechBean* refit = refits ? refits->Find(armyGroup) : nullptr;
  return refit ? *refit : GangTechBean{.techId = armyGroup};
}

TechCenterInfoRes::Data ListRefits(Session& session, const TechCenterInfoReq::Data&) {
  auto& [world, role] = session;
  const Alliance& alliance = OwnAlliance(world, role);
  TechCenterInfoRes::Data reply{role.State<Membership>().materials};
  for (const auto& [key, row] : world.tables.GetConfig<kx::path::TLobbyTechLevel>().techLevel) {
    // The table has a row for each level of a group; taking only those of level 1 lists each group
    // once.
    if (key.level == 1) reply.techlist.Add(FindRefit(world, alliance.id, key.id));
  }
  return reply;
}

/// What the highest level leaves over, the giver keeps. No group gets ahead of the alliance's own level.
LobbyGangTechDonateRes::Data GiveForRefit(Session& session, const LobbyGangTechDonateReq::Data& ask) {
  auto& [world, role] = session;
  Alliance& alliance = OwnAlliance(world, role);
  if (!world.tables.GetConfig<kx::path::TLobbyTechLevel>().Get(ask.techId, 1))
    throw Refusal(AllianceCode::RefitAtLimit);
  GangTechBean refit = FindRefit(world, alliance.id, ask.techId);
  CheckMaterials(role, ask.materials);
  int32_t left = ask.materials;
  // Fills one level at a time. If the levels cost 100 and 200, a gift of 250 to a fresh group
  // completes level 1 with 100 and leaves 150 of 200 towards level 2. Were level 1 the highest
  // allowed, 150 would be left over.
  while (left > 0 && refit.curlevel < alliance.level && ExpOfNextRefit(world, refit) > 0) {
    const int32_t given = std::min(left, ExpOfNextRefit(world, refit) - refit.exp);
    left -= given;
    refit.exp += given;
    if (refit.exp < ExpOfNextRefit(world, refit)) break;
    refit = {refit.techId, refit.curlevel + 1, 0};
  }
  const int32_t used = ask.materials - left;
  // Refused before anything is taken or stored.
  if (used == 0) throw Refusal(AllianceCode::RefitAtLimit);
  TakeMaterials(world, alliance, role, used);
  // Has to be read before the new refit is stored, or both levels would be the same and the rise
  // would go unannounced.
  const int32_t formerLevel = RefitLevelOf(world, alliance, refit.techId);
  world.State<GangRefits>().byGang.GetOrAdd(alliance.id).Set(refit.techId, refit);
  // Announced once, even when one gift completes several levels.
  if (refit.curlevel > formerLevel) GroupRefitted(world, alliance);
  Count(world, role, Deed::WeaponModify);
  return {};
}

const Feature refits = {
    Saved<GangRefits>("gangRefits"),
    On<TechCenterInfoReq, TechCenterInfoRes>(ListRefits),
    On<LobbyGangTechDonateReq, LobbyGangTechDonateRes>(GiveForRefit),
};

}  // namespace

int32_t RefitLevelOf(const World& world, const Alliance& alliance, int32_t armyGroup) {
  return FindRefit(world, alliance.id, armyGroup).curlevel;
}

}  // namespace server
