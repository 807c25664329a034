#pragma once

#include <string>
#include <unordered_set>

#include "app/kx.hpp"
#include "protocol/common.hpp"
#include "protocol/diplomacy_type.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/relation.hpp"

namespace kx {

/// Tells what the owner of anything on the battlefield is to the player: by the relations that the server has told, and
/// otherwise by the battlefield's own defaults.
class DiplomacyManager : public SceneSingleton<DiplomacyManager> {
  COMPONENT_CLASS(DiplomacyManager);

 public:
  static constexpr int64_t NO_GANG = -1;

  /// Cheap enough for every unit in every frame. The camp never matters.
  DiplomacyType GetDiplomacy(int64_t playerId, int64_t gangId, int32_t campId) const;

  Event<DiplomacyManager&> OnDiplomacyChange;
  Event<> OnInitialized;  ///< once, when the relations of both roles and alliances are known

  // What kind of party an id names.
  static bool isRole(int64_t id) { return MapObjId::Kind(id) == MapObjId::ROLE; }
  static bool isNpc(int64_t id) { return MapObjId::isNpc(id); }
  static bool isGang(int64_t id) { return MapObjId::isPlayerGang(id); }
  static bool isFactionNpc(int64_t id) { return MapObjId::Kind(id) == MapObjId::FACTION_NPC; }
  static bool isFactionGang(int64_t id) { return MapObjId::Kind(id) == MapObjId::FACTION_GANG; }

  // These only ask; the server tells everybody what comes of it.
  void ChangeRelation(const std::string& targetPlayerName, int32_t newRelation);
  void ChangeGangRelation(int64_t gangId, int32_t newRelation);
  /// Answers an invitation, also from the lobby. `select` is `ResponseRelation::Accept` or `Refuse`.
  static void ResponseRelationship(int32_t select, int32_t typeId, int64_t srcRole, const std::string& srcName,
                                   int32_t scenceId, int64_t pushId, int64_t reqToken);

  /// Enemy and friend by their numbers; all else is neutral.
  static DiplomacyType ParseRelation(int32_t relation);
  /// The same for the first of "1,3".
  static DiplomacyType ParseDefaultRelation(const std::string& s);

 private:
  using Ids = std::unordered_set<int64_t>;
  using SynRelationship = ls::protocol::relation::SynRelationship;
  using RelationChange = ls::protocol::relation::RelationChange;
  using SynGangRelationship = ls::protocol::gang::SynGangRelationship;
  using NotifyGangRelationshipChange = ls::protocol::gang::NotifyGangRelationshipChange;

  void Start() override;
  DiplomacyType OfRole(int64_t playerId) const;
  DiplomacyType OfGang(int64_t gangId, int64_t ownGangId) const;
  void OnSynRelationship(const SynRelationship::Data& relations);
  void OnSynGangRelationship(const SynGangRelationship::Data& relations);
  void OnRelationChange(const RelationChange::Data& change);
  void OnNotifyGangRelationshipChange(const NotifyGangRelationshipChange::Data& change);
  void TryNotifyInitEvent();

  Ids _enemies, _friends, _neutrals, _surrender;
  Ids _enemyGangs, _friendGangs, _neutralGangs;
  DiplomacyType _defaultRelation = DiplomacyType::Neutral, _defaultNpcRelation = DiplomacyType::Neutral,
                _defaultFactionNpcRelation = DiplomacyType::Neutral, _defaultGangRelation = DiplomacyType::Neutral,
                _defaultFactionGangRelation = DiplomacyType::Neutral;
  bool _bSynPlayerOk = false, _bSynGangOk = false, _initialized = false;
};

}  // namespace kx
