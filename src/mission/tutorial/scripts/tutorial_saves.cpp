/*
 * Keeps the tutorial's progress in files and decides whether it can be continued. PrepareSavesFor
 * comes first: it leaves the files alone if they belong to this user and CanGoOn accepts them, and
 * otherwise has ResetAllData clear them. The checks listed in SAVE_KINDS decode the bytes in full,
 * and what the decoders throw is turned into a plain answer by CanGoOn and IsDamaged. ReadSave and
 * WriteSave then work on single files, the script table having its own pair.
 */
#include "mission/tutorial/scripts/tutorial_saves.hpp"

#include "battlefield/actors/ActorKinds.hpp"
#include "mission/tutorial/saved_world.hpp"
#include "mission/tutorial/tutorial_cast.hpp"
#include "net/json.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/build.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/relation.hpp"

namespace kx::tutorial {
namespace {

using client::protocol::MoveToEnter;

constexpr char SCRIPT_SAVE[] = "Data.dat";
const Preference<std::string> CurrentPlayer{"CurrentPlayer"};

bool IsOnTheMap(const Vector2D& place) {
  constexpr float FARTHEST = 100'000;
  // Comparisons with NaN are false, so a place with such a coordinate is refused as well.
  return std::abs(place.x) < FARTHEST && std::abs(place.y) < FARTHEST;
}

bool IsSoundObject(const client::protocol::EnterAttr& attr) {
  // The combat rules look up the weapon's row and divide by `curHp`, hence the first two
  // conditions. The product is taken in 64 bits because it can exceed a 32-bit sum: 50,000 units
  // of 50,000 would make 2,500,000,000, above INT32_MAX.
  return ActorKinds::FindWeapon(attr.objAttr.weaType) && attr.objAttr.curHp >= 1 && attr.curNum >= 0 &&
         int64_t{attr.curNum} * attr.objAttr.curHp <= INT32_MAX && IsOnTheMap(attr.curpos);
}

// These throw when the bytes end early.

bool IsSoundWorld(std::span<const uint8_t> bytes) {
  const auto objects = UnmarshalMoveToEnterOld(bytes).enterList;
  const auto isCentre = [](const auto& attr) { return attr.id == ENEMY_CENTRE || attr.id == OWN_CENTRE; };
  // An empty world is refused by any_of; all_of alone would accept it.
  return std::ranges::any_of(objects, isCentre) && std::ranges::all_of(objects, IsSoundObject);
}

bool IsSoundRole(std::span<const uint8_t> bytes) {
  return Decode<ls::protocol::login::SynRoleInfo::Data>(bytes).roleId == PLAYER;
}

bool IsSoundView(std::span<const uint8_t> bytes) {
  const auto saved = Decode<ls::protocol::login::SynRoleView::Data>(bytes);
  return saved.roleId == PLAYER && IsOnTheMap(saved.view.target);
}

bool IsSoundBase(std::span<const uint8_t> bytes) {
  const auto base = Decode<ls::protocol::army::BuildListRes::Data>(bytes);
  const size_t jobs = base.queueinfo.buildList.Size();
  return base.factoryId == FACTORY && base.queueinfo.buildListNum.Size() == jobs && base.queueinfoLevel.Size() == jobs;
}

bool IsSoundMenu(std::span<const uint8_t> bytes) {
  return !Decode<ls::protocol::army::BuildingListRes::Data>(bytes).createUnitInfoList.IsEmpty();
}

template <class Message>
bool IsReadable(std::span<const uint8_t> bytes) {
  // The result is dropped: what counts is whether decoding throws.
  Decode<typename Message::Data>(bytes);
  return true;
}

struct SaveKind {
  int32_t pid;
  bool (*isSound)(std::span<const uint8_t>);
  bool isNeeded = false;  ///< without this save the tutorial can't go on
  bool isShared = false;  ///< another player may go on with it
};

// ReadSave returns nothing for a number that isn't listed here, so a new kind of save needs a row
// before it can be read back. The rows for the base and the menu carry the number of the request,
// although their bytes hold the answer.
constexpr SaveKind SAVE_KINDS[] = {
    {ls::protocol::login::SynRoleInfo::PROTOCOL_TYPE, IsSoundRole, true},
    {MoveToEnter::PROTOCOL_TYPE, IsSoundWorld, true},
    {ls::protocol::army::BuildListReq::PROTOCOL_TYPE, IsSoundBase, true},
    {ls::protocol::build::BuildBuildingListReq::PROTOCOL_TYPE, IsSoundMenu},
    {ls::protocol::login::SynRoleView::PROTOCOL_TYPE, IsSoundView},
    {ls::protocol::gang::SynGangRelationship::PROTOCOL_TYPE, IsReadable<ls::protocol::gang::SynGangRelationship>, false,
     true},
    {ls::protocol::relation::SynRelationship::PROTOCOL_TYPE, IsReadable<ls::protocol::relation::SynRelationship>, false,
     true},
};

bool IsDamaged(const SaveKind& kind) try {
  const std::optional<Octets> bytes = ReadSave(kind.pid);
  // A file that doesn't exist is not damaged.
  return bytes && !kind.isSound(bytes->Used());
} catch (const std::exception&) {
  return true;
}

bool CanGoOn() try {
  const auto isSound = [](const SaveKind& kind) {
    const std::optional<Octets> bytes = ReadSave(kind.pid);
    return bytes ? kind.isSound(bytes->Used()) : !kind.isNeeded;
  };
  // An index of 0 means there is no progress to go on with, and then no file is opened.
  return MissionIndex > 0 && std::ranges::all_of(SAVE_KINDS, isSound) && ReadScriptSave();
} catch (const std::exception& error) {
  Log::Warning("a save of the tutorial is damaged: {}", error.what());
  return false;
}

}  // namespace

std::string GetPathByPid(int32_t pid) { return std::to_string(pid) + ".dat"; }

std::optional<Octets> ReadSave(int32_t pid) {
  if (std::ranges::count(SAVE_KINDS, pid, &SaveKind::pid) == 0 || !engine::GetFiles().Has(GetPathByPid(pid))) return {};
  return Octets(AsBytes(engine::GetFiles().Read(GetPathByPid(pid))));
}

void WriteSave(int32_t pid, const SharedRecord& record) {
  if (!record) return;
  Octets bytes;
  if (pid == MoveToEnter::PROTOCOL_TYPE) {
    bytes = MarshalMoveToEnterOld(record);
  } else {
    Write(record.GetType(), record.Get(), bytes);
  }
  engine::GetFiles().Write(GetPathByPid(pid), AsText(bytes.Used()));
}

std::optional<ScriptTable> ReadScriptSave() {
  if (!engine::GetFiles().Has(SCRIPT_SAVE)) return {};
  auto table = FromJson<ScriptTable>(std::string_view(engine::GetFiles().Read(SCRIPT_SAVE)));
  if (table.keys.IsEmpty() || table.keys.Size() != table.values.Size()) return {};
  for (size_t i = 0; i < table.keys.Size(); ++i) {
    MapObjId& id = table.keys[i];
    if (id.owner < 0 || id.owner >= PLAYER) continue;
    // Both parts are computed from the old id before it is replaced. Owner 2, instance 5 and
    // `npcType` 1 become owner 2 * PLAYER and instance 2005. Owners from PLAYER upwards are
    // skipped above, so an id converted this way isn't converted again when a later save is read.
    id = {(int64_t{table.values[i].npcType} + 1) * PLAYER, static_cast<int32_t>(id.instance + id.owner * 1000)};
  }
  return table;
}

void WriteScriptSave(const ScriptTable& table) { engine::GetFiles().Write(SCRIPT_SAVE, ToJson(table)); }

void PrepareSavesFor(const std::string& userId) {
  if (CurrentPlayer.Get() == userId && CanGoOn()) return;
  // The reset precedes the new name, so if it is cut short, the old name stays and the next start
  // resets again.
  ResetAllData();
  CurrentPlayer = userId;
}

void ResetAllData() {
  // With the index cleared first, CanGoOn refuses whatever files a broken-off reset leaves behind.
  MissionIndex = 0;
  for (const SaveKind& kind : SAVE_KINDS) {
    // Shared saves outlive a change of user, unless they can't be decoded.
    if (!kind.isShared || IsDamaged(kind)) engine::GetFiles().Remove(GetPathByPid(kind.pid));
  }
  engine::GetFiles().Remove(SCRIPT_SAVE);
}

}  // namespace kx::tutorial
