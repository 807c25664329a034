/*
 * Builds the map of the role's commanders from the lobby's answers, joining each with his table
 * rows, equipment status, skills and chance to rise. When the officers' reminder turns on, it asks
 * for the equipment, stores the bag, and only then asks for the commanders, because their
 * equipment status is worked out from the bag. The map and the bag are shared by the static
 * methods, while the flags for new officers belong to the component. Which commanders were seen is
 * kept in a preference for each role, as a text of ids.
 */
#include "officer/GameLobbyOfficerManager.hpp"

#include <ranges>
#include <set>

#include "app/Preference.hpp"
#include "base/text.hpp"
#include "config/officer_rules.hpp"
#include "config/role.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "officer/officer_looks.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using lobby::protocol::officer::LobbyOfficerEquipListRep;
using lobby::protocol::officer::LobbyOfficerListRep;

/// The ids of those whom the player has seen, between commas.
Preference<std::string> SeenOfficers() {
  // The role's id is part of the key, so roles on one device don't mark each other's commanders as
  // seen. It must be known before the first use.
  return Preference<std::string>("TOLVEN_VAR_NEW_OFFICER_{0}").For(GameLobbyManager::EnterBattleData.roleId);
}

std::string AllOfficerIds() {
  std::string text;
  for (const auto& [id, data] : GameLobbyOfficerManager::OfficerDataMap) text += Format("{0},", id);
  return text;
}

void SetEquitmentData(OfficerData& data) {
  data.equipmentData.clear();
  data.equipmentStatus.clear();
  // Positions count from 1, so position 1 lands at index 0 of both lists. Without a rank the loop
  // never runs and both stay empty.
  for (int32_t position = 1; data.rank && position <= path::EQUIP_POSITIONS; ++position) {
    const int32_t id = GetEquipmentAttributeByPos(position, *data.rank);
    const auto* row = ResourceLoader::ConfigSets()._configOfficerEquiment.officerEquimentMap.Find(id);
    const auto* slot = data.officerDetail.equips.Find(position);
    data.equipmentData.push_back(row);
    // A piece lacks if it has no row or the server sent no slot for its position, even when the
    // bag holds one. After that, worn wins over being in the bag.
    data.equipmentStatus.push_back(!row || !slot                                      ? OfficerData::Lacking
                                   : slot->status == OfficerData::Worn                ? OfficerData::Worn
                                   : GameLobbyOfficerManager::GetEquipmentNum(id) > 0 ? OfficerData::InBag
                                                                                      : OfficerData::Lacking);
  }
}

void SetSkillsData(OfficerData& data) {
  size_t count = 0;
  for (const auto& [place, id] : data.officerDetail.skills) {
    // Counts the places, not the skills found: an id without a row still uses up one of the three.
    if (++count > GameLobbyOfficerManager::SKILL_MAX_NUM) return;
    if (const auto* skill = ResourceLoader::ConfigSets()._configOfficerSkill.officerSkillMap.Find(id)) {
      data.skillData.push_back(skill);
    } else {
      Log::Error("cant find officer skill data by id :{}", id);
    }
  }
}

// Gives the role level needed for the next rank, or CANNOT_RISE while a position isn't worn or no
// higher rank exists. Reads equipmentStatus, so SetEquitmentData must have run before.
int32_t CanOfficerUpgrade(const OfficerData& data) {
  if (std::ranges::count(data.equipmentStatus, OfficerData::Worn) < path::EQUIP_POSITIONS)
    return OfficerData::CANNOT_RISE;
  std::set<int32_t> higher;
  for (const auto& [key, rank] : ResourceLoader::ConfigSets()._configOfficerRank.officerRankMap) {
    // Ranks may have gaps, so the lowest one above his own is the next: at rank 2, with rows for
    // 1, 2, 4 and 5 in his group, the set holds 4 and 5 and 4 is taken.
    if (key.id == data.officer->equip_group && key.armyLevel > data.officerDetail.rank) higher.insert(key.armyLevel);
  }
  return higher.empty() ? OfficerData::CANNOT_RISE : GameLobbyOfficerManager::GetOfficerNeedRoleLevel(*higher.begin());
}

}  // namespace

COMPONENT(GameLobbyOfficerManager) {}

void GameLobbyOfficerManager::Start() {
  SocketWorker::AddProtListener<LobbyOfficerEquipListRep>(this, &Self::OnLobbyOfficerEquipListRep);
  SocketWorker::AddProtListener<LobbyOfficerListRep>(this, &Self::OnLobbyOfficerListRep);
  GameLobbyManager::OnRemindMapChange.Add(this, &Self::OnRemindMapChange);
}

void GameLobbyOfficerManager::OnRemindMapChange(const Map<int32_t, bool>& remindMap) {
  using lobby::protocol::common::RemindKey;
  // Only the change from off to on asks the lobby. Later events with the reminder still on do
  // nothing, and turning it off arms it again.
  const bool wasReminded = std::exchange(_isReminded, RemindKey::IsOn(remindMap, RemindKey::Officer));
  if (_isReminded && !wasReminded) RequestEquipList();
}

void GameLobbyOfficerManager::RequestEquipList() {
  Request<lobby::protocol::officer::LobbyOfficerEquipListReq, LobbyOfficerEquipListRep>(
      UIManager::Instance().Get(), {}, {.isMasked = false, .isRepeated = true})
      .Always([](const LobbyOfficerEquipListRep::Data&) {});
}

void GameLobbyOfficerManager::OnLobbyOfficerEquipListRep(const LobbyOfficerEquipListRep::Data& reply) {
  if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode, false);
  // The bag must be replaced before the statuses are worked out, since GetEquipmentNum reads it.
  _bagEquipMap = reply.equipList.Copy();
  UpdateAllOfficerEquipStatus();
  if (CheckAllOfficerState()) PanelGameLobby::ShowNewRedTip("btOfficer", true);
  // Asked for only now, so that the commanders in the answer are matched against the new bag.
  Request<lobby::protocol::officer::LobbyOfficerListReq, LobbyOfficerListRep>(this, {},
                                                                              {.isMasked = false, .isRepeated = true})
      .Always([](const LobbyOfficerListRep::Data&) {});
}

void GameLobbyOfficerManager::OnLobbyOfficerListRep(const LobbyOfficerListRep::Data& reply) {
  if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode, false);
  SetOfficerListData(reply.result);
  // The flag is renewed before the event, so listeners that call HaveNewOfficer see the state of
  // the new list.
  CheckHaveNewOfficer();
  OnOfficersChange();
}

// Commanders.

void GameLobbyOfficerManager::SetOfficerListData(const List<LobbyOfficerDetail>& details) {
  // The list is complete, not a change: commanders missing from it vanish. Pointers from
  // GetOfficerDataByOfficerId end here too.
  OfficerDataMap.clear();
  for (const LobbyOfficerDetail& detail : details) UpdateSingleOfficerData(detail);
}

void GameLobbyOfficerManager::UpdateSingleOfficerData(const LobbyOfficerDetail& detail) {
  if (auto data = GetSingleOfficerData(detail)) OfficerDataMap[data->officerDetail.officerId] = *data;
}

void GameLobbyOfficerManager::UpdateSingleOfficerData(const LobbyOfficerDetail& detail, int32_t power,
                                                      const Map<int32_t, int32_t>& status) {
  const auto found = OfficerDataMap.find(detail.officerId);
  if (found == OfficerDataMap.end()) return;
  // Only the id of `detail` is used; the rest comes from the stored copy. Going through the other
  // overload then works out equipment, skills and canUpgrade again from the changed values. An
  // unknown id is ignored.
  LobbyOfficerDetail stored = found->second.officerDetail;
  stored.power = power;
  for (const auto& [position, value] : status) stored.equips.GetOrAdd(position).status = value;
  UpdateSingleOfficerData(stored);
}

// Joins a commander with his rows without touching the map. The order matters: the equipment needs
// the rank's row, and canUpgrade needs the equipment's status. No officer row gives an empty
// result, while a missing rank is only logged and leaves him without equipment and unable to rise.
std::optional<OfficerData> GameLobbyOfficerManager::GetSingleOfficerData(const LobbyOfficerDetail& detail) {
  constexpr int32_t NOTABLE_QUALITY = 3;
  OfficerData data{.officerDetail = detail, .officer = FindOfficerRow(detail.prototypeId)};
  if (!data.officer) {
    Log::Error("can't find officer by prototypeId");
    return {};
  }
  data.rank =
      ResourceLoader::ConfigSets()._configOfficerRank.officerRankMap.Find({data.officer->equip_group, detail.rank});
  if (!data.rank) Log::Error("can't find officer rank data by key");
  SetEquitmentData(data);
  SetSkillsData(data);
  data.canUpgrade = CanOfficerUpgrade(data);
  // Below quality 3 a commander is never new, and the stored text isn't even read.
  data.isNew = data.officer->quality >= NOTABLE_QUALITY && CheckIdIsInData(detail.officerId);
  return data;
}

const OfficerData* GameLobbyOfficerManager::GetOfficerDataByOfficerId(int32_t officerId) {
  if (const auto found = OfficerDataMap.find(officerId); found != OfficerDataMap.end()) return &found->second;
  Log::Warning("can't find officerData by id {}", officerId);
  return nullptr;
}

bool GameLobbyOfficerManager::CheckAllOfficerState() {
  return std::ranges::any_of(OfficerDataMap, [](const auto& entry) { return entry.second.canUpgrade >= 0; });
}

// Takes the first row with this rank, and 0 when there is none.
int32_t GameLobbyOfficerManager::GetOfficerNeedRoleLevel(int32_t rank) {
  for (const path::LobbyRoleLevel& row : ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleLevel>()) {
    if (row.officerRank == rank) return row.level;
  }
  return 0;
}

int GameLobbyOfficerManager::CompareOfficer(const OfficerSortData& x, const OfficerSortData& y) {
  const auto weightOf = [](const OfficerSortData& officer) {
    const path::Officer* row = FindOfficerRow(officer.officerId);
    return row ? std::tuple(true, row->historical, officer.rank, officer.power) : std::tuple(false, 0, 0, 0);
  };
  // The sides are swapped so that the greater weight comes first: with x at rank 5 and y at rank
  // 3, otherwise equal, 3 <=> 5 is less and the result is -1. The leading bool puts those without
  // a row last.
  const auto order = weightOf(y) <=> weightOf(x);
  return order < 0 ? -1 : order > 0 ? 1 : 0;
}

// Equipment.

int32_t GameLobbyOfficerManager::GetEquipmentNum(int32_t equipmentId) {
  const int32_t* pieces = _bagEquipMap.Find(equipmentId);
  return pieces ? *pieces : 0;
}

void GameLobbyOfficerManager::RemoveEquipmentById(int32_t equipmentId) {
  // The last piece takes its entry with it, so no zero stays behind: 2 pieces become 1, and 1
  // piece removes the id. An id that isn't there changes nothing.
  if (int32_t* pieces = _bagEquipMap.Find(equipmentId); pieces && --*pieces < 1) _bagEquipMap.Remove(equipmentId);
}

void GameLobbyOfficerManager::UpdateAllOfficerEquipStatus() {
  for (auto& [id, data] : OfficerDataMap) SetEquitmentData(data);
}

// New ones.

bool GameLobbyOfficerManager::CheckHaveNewOfficer() {
  return _haveNewOfficer = std::ranges::any_of(OfficerDataMap, [](const auto& entry) { return entry.second.isNew; });
}

bool GameLobbyOfficerManager::CheckIdIsInData(int32_t officerId) {
  // Despite the name, true means that the id is not in the stored text.
  return std::ranges::count(ParseNumbers(SeenOfficers().Get(), ","), officerId) == 0;
}

void GameLobbyOfficerManager::SaveAllOfficerID() {
  if (!std::exchange(_isFirstLogin, false)) return;
  for (auto& [id, data] : OfficerDataMap) data.isNew = false;
  // Replaces the stored text, so ids of commanders the role no longer has drop out.
  SeenOfficers() = AllOfficerIds();
}

void GameLobbyOfficerManager::SaveOfficerID(int32_t officerId) {
  constexpr size_t MAX_OFFICER_NEN_DATA = 1000;
  if (const auto found = OfficerDataMap.find(officerId); found != OfficerDataMap.end()) found->second.isNew = false;
  const std::string stored = SeenOfficers();
  // Adds the id at the end: "12,15" and 30 give "12,15,30". Once the text has more than 1000
  // parts, it starts over from the present commanders, which keeps it from growing without end.
  SeenOfficers() =
      Format("{0},{1}", Split(stored, ",").size() > MAX_OFFICER_NEN_DATA ? AllOfficerIds() : stored, officerId);
}

void GameLobbyOfficerManager::MarkAllSeen() {
  // The first call clears isNew for all, so the loop finds nothing. On later calls only the loop
  // works, for commanders that came since. It adds and removes no entries, so walking the map
  // while saving is fine.
  SaveAllOfficerID();
  for (const auto& [id, data] : OfficerDataMap) {
    if (data.isNew) SaveOfficerID(id);
  }
  CheckHaveNewOfficer();
}

}  // namespace kx
