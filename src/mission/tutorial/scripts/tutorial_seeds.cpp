/*
 * Builds the tutorial's starting state from tutorial.json. Seeds::Load turns each object into a
 * full record and a row of the script table, and collects scripts and missions in lists that the
 * rows refer to by position. LoadFromResource answers with encoded messages instead, made from the
 * same file, which is parsed anew for each call. Positions follow from the order in the file, so
 * that order matters to saved tables too.
 */
#include "mission/tutorial/scripts/tutorial_seeds.hpp"

#include "battlefield/actors/ActorKinds.hpp"
#include "config/combat.hpp"
#include "mission/tutorial/saved_world.hpp"
#include "mission/tutorial/tutorial_cast.hpp"
#include "net/json.hpp"
#include "net/reflection.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/mission.hpp"
#include "protocol/ls/relation.hpp"
#include "resources/BuiltIn.hpp"

namespace kx::tutorial {

// The layout of tutorial.json. The comment at its top explains the fields.

struct SeedObject {
  MapObjId id;
  int32_t weapon = 0;
  Text name;
  int32_t units = 1;
  Vector2D at, facing;
  // In this and the next line, 0 means the weapon's usual value, except for `aware`: it has no
  // fallback, and at 0 CheckCanFindEnemy finds nobody, since no distance is below 0.
  int32_t hp = 0;
  float speed = 0, range = 0, sight = 0, aware = 0;
  Text script;
};

struct SeedFile {
  ViewParam view;
  Text enemyName;
  List<SeedObject> world;
  Map<int32_t, List<SeedObject>> missions;
  // Ids given here are ignored; Seeds::Load makes them from the weapon.
  List<SeedObject> formed;
};

namespace {

constexpr int64_t NO_ALLIANCE = -1;

SeedFile ReadSeedFile() { return FromJson<SeedFile>(std::string_view(BuiltIn::Read("tutorial.json").value())); }

client::protocol::EnterAttr RecordOf(const SeedObject& seed, const Text& enemyName) {
  constexpr int32_t ENEMY_CAMP_ID = 1, OWN_CAMP_ID = 2;
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(seed.weapon);
  // Refused here because the record below takes its defaults from the weapon's row.
  if (!weapon) throw std::invalid_argument(fmt::format("the tutorial names the unknown weapon {}", seed.weapon));
  const auto orElse = [](float given, float usual) { return given > 0 ? given : usual; };
  // With no `hp` given and an `hpFactor` of 120, five units get a `curHp` of 120 and a `sumHp` of
  // 600, which Hit divides back into 5.
  const int32_t hp = seed.hp > 0 ? seed.hp : static_cast<int32_t>(weapon->hpFactor);
  const bool isOwn = seed.id.owner == PLAYER;
  return {.id = seed.id,
          .pName = isOwn ? Text() : enemyName,
          .name = seed.name.IsEmpty() ? weapon->name : seed.name,
          .gangId = isOwn ? NO_ALLIANCE : 0,  // members of one alliance never fight each other
          .level = IsBuildingType(seed.weapon) ? BUILDING_LEVEL : 1,
          .curpos = seed.at,
          .curposOnRoad = false,
          .objAttr = {.speed = orElse(seed.speed, weapon->moveSpeed),
                      .range = orElse(seed.range, weapon->attackRange),
                      .viewRadius = orElse(seed.sight, weapon->viewRadius),
                      .coliRadius = weapon->collisionRadius,
                      .awareRadius = seed.aware,
                      .weaType = seed.weapon,
                      .orgType = weapon->serviceType,
                      .curState = {word::IDLE},
                      .curHp = hp,
                      .maxHp = hp,
                      .morale = weapon->morale,
                      .sumHp = hp * seed.units},
          .orientation = seed.facing,
          .campId = isOwn ? OWN_CAMP_ID : ENEMY_CAMP_ID,
          .curNum = seed.units};
}

/// Both of the first missions are about the enemy's centre.
ls::protocol::mission::LogicSynMissionDataRepOld::Data FirstMissionTargets() {
  const SeedFile file = ReadSeedFile();
  // Only the initial world is searched, so a centre listed under a mission would not be found.
  const SeedObject* centre = std::ranges::find(file.world, ENEMY_CENTRE, &SeedObject::id);
  if (centre == file.world.end()) throw std::invalid_argument("the tutorial's enemy has no centre");
  const ls::protocol::mission::ParamBean target{.name = centre->name, .mapObjId = centre->id, .point = centre->at};
  return {.paramMap = {{DESTROY_CENTRE, {{target}}}, {CAPTURE_CENTRE, {{target}}}}};
}

}  // namespace

Seeds Seeds::Load() {
  const SeedFile file = ReadSeedFile();
  Seeds seeds;
  const auto add = [&](List<client::protocol::EnterAttr>& records, const SeedObject& seed, size_t mission) {
    records.Add(RecordOf(seed, file.enemyName));
    // The script is stored before the row is made, so the list's size is its number counted from
    // 1. The first script gets 1, and an object without one gets 0, which the script manager reads
    // as none.
    if (!seed.script.IsEmpty()) seeds.scriptOption.push_back(seed.script.Stored());
    seeds.data.keys.Add(seed.id);
    seeds.data.values.Add({.scriptId = seed.script.IsEmpty() ? 0 : static_cast<int32_t>(seeds.scriptOption.size()),
                           .missionID = static_cast<int32_t>(mission),
                           .num = seed.units});
  };
  for (const SeedObject& seed : file.world) add(seeds.world, seed, 0);
  for (const auto& [mission, objects] : file.missions) {
    // As with scripts, the number goes in before its objects, so the size is their `missionID`. An
    // empty mission takes up a position too.
    seeds.missionOption.push_back(mission);
    for (const SeedObject& seed : objects) add(seeds.missionAttrs, seed, seeds.missionOption.size());
  }
  // Copied, not referenced, because the id is overwritten. The new id holds nothing but PLAYER and
  // the weapon, so two entries with the same weapon would share it. After missions 1 and 2, an
  // entry with weapon 40 makes the list {1, 2, 40} and gets `missionID` 3, so ObjectsOf(40) finds
  // it. A mission numbered 40 would be found along with it.
  for (SeedObject seed : file.formed) {  // scripts can add them, too, by the weapon's number in place of a mission's
    seed.id = {PLAYER, seed.weapon};
    seeds.missionOption.push_back(seed.weapon);
    add(seeds.missionAttrs, seed, seeds.missionOption.size());
  }
  return seeds;
}

// Gives the starting bytes for a message's number, or nothing for the numbers that have none. The
// world is written in the older layout, as WriteSave does, so one reader serves both sources.
std::optional<Octets> LoadFromResource(int32_t pid) {
  using namespace ls::protocol;
  switch (pid) {
    case client::protocol::MoveToEnter::PROTOCOL_TYPE:
      return MarshalMoveToEnterOld({.enterList = Seeds::Load().world});
    case mission::LogicSynMissionDataReq::PROTOCOL_TYPE:
      return Encode(FirstMissionTargets());
    case login::SynRoleView::PROTOCOL_TYPE:
      return Encode(login::SynRoleView::Data{.roleId = PLAYER, .view = ReadSeedFile().view});
    case relation::SynRelationship::PROTOCOL_TYPE:
      return Encode(relation::SynRelationship::Data{.enemies = {ENEMY}});
    case gang::SynGangRelationship::PROTOCOL_TYPE:
      return Encode(gang::SynGangRelationship::Data{.gangId = NO_ALLIANCE});
    default:
      return {};
  }
}

}  // namespace kx::tutorial

// Compiles the members of Describe for ScriptTable here, so that other files can link to them. It
// has to stand outside namespace kx, since an explicit instantiation must be in a namespace that
// encloses the template.
template struct kxio::Describe<kx::tutorial::ScriptTable>;
