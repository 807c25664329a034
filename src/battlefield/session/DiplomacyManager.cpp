/*
 * Answers how the player stands to the owner of something, and keeps the sets behind that answer.
 * Start subscribes to the server's messages and reads the battlefield's default relations. Two
 * full lists, one of players and one of alliances, replace the sets, and later messages change
 * them bit by bit. OnInitialized is raised once both full lists are in; OnDiplomacyChange tells
 * listeners to ask again. Requests for a new relation don't touch the sets themselves.
 */
#include "battlefield/session/DiplomacyManager.hpp"

#include "alliance/membership.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/battlefield.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

std::unordered_set<int64_t> SetOf(const List<int64_t>& ids) { return {ids.begin(), ids.end()}; }

void Change(std::unordered_set<int64_t>& ids, const List<int64_t>& removed, const List<int64_t>& added) {
  // Removal goes first, so an id named in both lists ends up in the set. The other sets aren't
  // looked at: a move from one to another takes a removal there and an addition here.
  for (const int64_t id : removed) ids.erase(id);
  ids.insert(added.begin(), added.end());
}

}  // namespace

COMPONENT(DiplomacyManager) {}

void DiplomacyManager::Start() {
  SocketWorker::AddProtListener<SynRelationship>(this, &Self::OnSynRelationship);
  SocketWorker::AddProtListener<SynGangRelationship>(this, &Self::OnSynGangRelationship);
  SocketWorker::AddProtListener<RelationChange>(this, &Self::OnRelationChange);
  SocketWorker::AddProtListener<NotifyGangRelationshipChange>(this, &Self::OnNotifyGangRelationshipChange);

  const auto& battlefields = ResourceLoader::ConfigSets()._configBattles.battlefieldMap;
  const auto* battlefield = battlefields.Find(GameLobbyManager::CurrentBattlefield());
  // The listeners are in place by now, so an unknown battlefield only leaves the defaults at their
  // initial values.
  if (!battlefield) return;
  _defaultRelation = ParseDefaultRelation(battlefield->relation.Stored());
  _defaultNpcRelation = ParseRelation(battlefield->npcRelation);
  _defaultFactionNpcRelation = ParseRelation(battlefield->factionNpcRelation);
  _defaultGangRelation = ParseDefaultRelation(battlefield->gangRelation.Stored());
  _defaultFactionGangRelation = ParseRelation(battlefield->factionGangRelation);
}

DiplomacyType DiplomacyManager::ParseRelation(int32_t relation) {
  const auto type = static_cast<DiplomacyType>(relation);
  // Whatever is neither enemy nor friend, unknown numbers included, counts as neutral.
  return type == DiplomacyType::Enemy || type == DiplomacyType::Friend ? type : DiplomacyType::Neutral;
}

DiplomacyType DiplomacyManager::ParseDefaultRelation(const std::string& s) {
  // Only the part before the first comma counts: "2,3" is read as 2. Without a comma find returns
  // npos, and substr then takes the whole text.
  return ParseRelation(ParseOr<int32_t>(s.substr(0, s.find(',')), 0));
}

// Who is what.

DiplomacyType DiplomacyManager::GetDiplomacy(int64_t playerId, int64_t gangId, int32_t) const {
  const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  if (playerId == player._id) return DiplomacyType::Owner;
  // Checked ahead of the alliances, so a player who has surrendered counts as such whatever
  // alliance he is in.
  if (_surrender.contains(playerId)) return DiplomacyType::Surrender;
  // If both sides have an alliance, only the alliances decide and personal friends or enemies
  // aren't looked up; if either has none, the player's own lists do.
  return gangId == NO_GANG || player._ganId == NO_GANG ? OfRole(playerId) : OfGang(gangId, player._ganId);
}

DiplomacyType DiplomacyManager::OfRole(int64_t playerId) const {
  // Computer players are settled by the battlefield's defaults before any list is read.
  if (isFactionNpc(playerId)) return _defaultFactionNpcRelation;
  if (isNpc(playerId)) return _defaultNpcRelation;
  if (_friends.contains(playerId)) return DiplomacyType::Friend;
  if (_enemies.contains(playerId)) return DiplomacyType::Enemy;
  // Neutral players need a set of their own, because the default for strangers may be something
  // else.
  return _neutrals.contains(playerId) ? DiplomacyType::Neutral : _defaultRelation;
}

DiplomacyType DiplomacyManager::OfGang(int64_t gangId, int64_t ownGangId) const {
  if (gangId == ownGangId || _friendGangs.contains(gangId)) return DiplomacyType::Friend;
  if (_enemyGangs.contains(gangId)) return DiplomacyType::Enemy;
  if (_neutralGangs.contains(gangId)) return DiplomacyType::Neutral;
  // One faction alliance on either side is enough for the faction default.
  return isFactionGang(gangId) || isFactionGang(ownGangId) ? _defaultFactionGangRelation : _defaultGangRelation;
}

// What the server tells.

void DiplomacyManager::OnSynRelationship(const SynRelationship::Data& relations) {
  _enemies = SetOf(relations.enemies);
  _friends = SetOf(relations.friends);
  _neutrals = SetOf(relations.neutrals);
  _surrender = SetOf(relations.surrenders);
  _bSynPlayerOk = true;
  TryNotifyInitEvent();
}

void DiplomacyManager::OnSynGangRelationship(const SynGangRelationship::Data& relations) {
  _enemyGangs = SetOf(relations.enemies);
  _friendGangs = SetOf(relations.friends);
  _neutralGangs = SetOf(relations.neutrals);
  SetFieldGang(relations.gangId);
  _bSynGangOk = true;
  TryNotifyInitEvent();
  // When this message completes the pair, listeners hear OnInitialized first and this right after.
  if (_initialized) OnDiplomacyChange(*this);
}

void DiplomacyManager::TryNotifyInitEvent() {
  // The exchange has to stay last: it runs only once both lists are in, and returns false just the
  // first time, so the event is raised once.
  if (_bSynPlayerOk && _bSynGangOk && !std::exchange(_initialized, true)) OnInitialized();
}

void DiplomacyManager::OnRelationChange(const RelationChange::Data& change) {
  Change(_enemies, change.remenemies, change.addenemies);
  Change(_friends, change.remfriends, change.addfriends);
  Change(_neutrals, change.remneutralas, change.addneutralas);
  // Surrenders are only added here; only a new full list can take one away.
  Change(_surrender, {}, change.addsurrenders);
  OnDiplomacyChange(*this);
}

void DiplomacyManager::OnNotifyGangRelationshipChange(const NotifyGangRelationshipChange::Data& change) {
  const int64_t own = PlayerManager::Instance()->MainPlayer()._ganId;
  // The player's alliance may stand on either side of the message; changes between two others are
  // ignored. With own 7, source 9 and target 7, the other one is 9.
  if (own != change.srcGangId && own != change.dstgetGangId) return;
  const int64_t other = own == change.srcGangId ? change.dstgetGangId : change.srcGangId;
  // The order follows the message's type, which counts from 1: type 3 lands at index 2, the
  // neutral set. Erasing from all three first keeps an alliance from standing in two at once.
  const std::array byType{&_enemyGangs, &_friendGangs, &_neutralGangs};
  for (Ids* gangs : byType) gangs->erase(other);
  if (change.type < 1 || change.type > std::ssize(byType)) {
    return Log::Error("OnNotifyGangRelationshipChange: invalid d.type ({})", change.type);
  }
  byType[change.type - 1]->insert(other);
  OnDiplomacyChange(*this);
}

// What the player asks for. The popup tells the outcome, and the mask keeps another choice away until then.

void DiplomacyManager::ChangeRelation(const std::string& targetPlayerName, int32_t newRelation) {
  using namespace ls::protocol::relation;
  Request<ReqAddRelation, AddRelationRes>(this, {.typeId = newRelation, .addname = targetPlayerName})
      .Always([](const auto&) {});
}

void DiplomacyManager::ChangeGangRelation(int64_t gangId, int32_t newRelation) {
  using namespace ls::protocol::battlearrange;
  const int64_t own = PlayerManager::Instance()->MainPlayer()._ganId;
  Request<LogicDipRelationChangeReq, LogicDipRelationChangeRes>(
      this, {.selfGangId = own, .gangId = gangId, .relationType = newRelation})
      .Always([](const auto&) {});
}

void DiplomacyManager::ResponseRelationship(int32_t select, int32_t typeId, int64_t srcRole, const std::string& srcName,
                                            int32_t scenceId, int64_t pushId, int64_t reqToken) {
  using ls::protocol::relation::ResponseRelation;
  constexpr int32_t BATTLE_NOT_FOUND = 326;
  ResponseRelation::Data answer{.select = select,
                                .typeId = typeId,
                                .srcRole = srcRole,
                                .srcName = srcName,
                                .sceneId = scenceId,
                                .roleId = GameLobbyManager::EnterBattleData.roleId,
                                .pushId = pushId,
                                .relationReqToken = reqToken};
  // Within a battle the answer goes out directly. From outside, the battle is looked up by its
  // scene id in the lobby's list, and the answer is sent once to the address listed there.
  if (GameUtils::IsInBattle()) return Tell<ResponseRelation>(std::move(answer));

  if (const auto battles = PanelGameLobbyReturnBtn::Instance()) {
    for (const auto& copy : battles->Data().battlecopyList) {
      if (copy.id != scenceId) continue;
      // A battle listed without an address ends the call with no message; the error below is for
      // one that isn't found at all.
      if (copy.ip.IsEmpty() || copy.port.IsEmpty()) return;
      return SocketWorker::Instance()->SendOnceProtocol(std::move(answer), ResponseRelation::PROTOCOL_TYPE,
                                                        copy.ip.Stored() + ":" + copy.port.Stored());
    }
  }
  ErrCodeManager::ShowServerError(BATTLE_NOT_FOUND);
}

}  // namespace kx
