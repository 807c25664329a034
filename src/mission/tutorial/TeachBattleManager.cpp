/*
 * Answers the client's messages in place of a server while the tutorial runs. Init makes the
 * handlers and loads those that answer requests; SynAllData then loads the others and sends their
 * records to the client. Replies from all sides go into one set of slots, and Frame hands one of
 * them per frame to the message's usual listeners. Closing takes the same way: the notice is
 * queued, and the manager destroys itself after it has been delivered. Init must run before
 * SynAllData, which goes through the table of handlers that Init fills.
 */
#include "mission/tutorial/TeachBattleManager.hpp"

#include "analytics/Monitor.hpp"
#include "app/scenes/Game.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "mission/tutorial/BuildListReqHandle.hpp"
#include "mission/tutorial/CreateCommonBuildingReqHandle.hpp"
#include "mission/tutorial/LogicSynMissionDataReqHandle.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "mission/tutorial/saved_world.hpp"
#include "mission/tutorial/scripts/TeachBattleScirptManager.hpp"
#include "mission/tutorial/scripts/tutorial_saves.hpp"
#include "mission/tutorial/scripts/tutorial_seeds.hpp"
#include "mission/tutorial/small_handlers.hpp"
#include "mission/tutorial/state_handlers.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/build.hpp"
#include "protocol/ls/common.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

/// Fills in what seeds and saves leave out, and replaces outdated kinds.
void CompleteObject(EnterAttr& object) {
  constexpr int32_t OLD_PORT = Kind::NAVAL_BASE, LAST_COUNTED_INSTANCE = 9999;
  // The kind is read before it may be replaced, so the checks below still go by the old one.
  const int32_t weaponId = object.objAttr.weaType;
  // This comes before the health is worked out, since a count of 0 would give an object without
  // health.
  if (object.curNum == 0) object.curNum = 1;
  if (object.id.owner == tutorial::PLAYER) object.pName = GameLobbyManager::EnterBattleData.userName;
  if (weaponId == OLD_PORT) object.objAttr.weaType = Kind::PORT;
  if (tutorial::IsBuildingType(weaponId)) object.level = tutorial::BUILDING_LEVEL;
  if (const auto* weapon = Actor::FindWeapon(weaponId); weapon && object.name.IsEmpty()) object.pName = weapon->name;
  // For these ids the total is worked out anew, so 3 units of 100 get 300 whatever the record
  // said. Objects with higher instances keep the total they came with, which preserves the losses
  // of a saved troop.
  if (object.id.instance <= LAST_COUNTED_INSTANCE) object.objAttr.sumHp = object.curNum * object.objAttr.curHp;
}

/// A handler's first record, in the layout of its message; empty when there is neither a save nor a seed.
Octets FirstState(int32_t pid, ISynProtocol& handler) {
  // A save goes before everything else. Without one, the role's handler makes its own record, and
  // the others fall back on the seed.
  std::optional<Octets> bytes = tutorial::ReadSave(pid);
  if (const auto role = dynamic_cast<SynRoleInfoHandle*>(&handler); role && !bytes) return role->GetData();
  if (!bytes) bytes = tutorial::LoadFromResource(pid);
  if (!bytes || pid != client::protocol::MoveToEnter::PROTOCOL_TYPE) return bytes.value_or(Octets());
  // Objects are read in the older layout, completed, and written in the current one, which both
  // the handler and the client's message decode.
  auto world = UnmarshalMoveToEnterOld(bytes->Used());
  std::ranges::for_each(world.enterList, CompleteObject);
  return Encode(world);
}

// MissionIndex counts from 0, so with a chain of 12 missions the last one has index 11, and 12
// means that all are done. The signed size keeps the comparison signed.
bool AreAllMissionsDone() { return tutorial::MissionIndex >= std::ssize(LogicSynMissionDataReqHandle::Chain()); }

/// Without goods and points: no server keeps any for a battle that it never sees.
ls::protocol::battlefield::NotifyBattlefieldClose::Data ClosingNotice() {
  constexpr int32_t TRAINING_GROUND = 10, NO_PLACING = 0, WIN = 2;
  return {.id = 1, .originalType = TRAINING_GROUND, .result = AreAllMissionsDone() ? WIN : NO_PLACING};
}

}  // namespace

COMPONENT(TeachBattleManager) {}

void TeachBattleManager::Enter() {
  // The reset comes before the battle is entered, so the new manager finds no finished run among
  // the saves.
  if (AreAllMissionsDone()) tutorial::ResetAllData();
  GameLobbyManager::EnterTeachBattle();
}

Ref<TeachBattleManager> TeachBattleManager::Create() {
  return Object::Create("TeachBattleManager")->Add<TeachBattleManager>();
}

// Takes back what Init switched on, however the manager ends.
void TeachBattleManager::Gone() { ResourceLoader::IsForceNoPause = false; }

// The start.

void TeachBattleManager::AddHandlers() {
  using namespace ls::protocol;
  // All handlers are components of this one object, which is where GetTeachBattleProtocol and the
  // handlers themselves look each other up.
  _protocol = Object::Create("Protocol", &GetObject());
  // A request's number leads to its handler here. A new kind of request needs an entry, or
  // CheckSendProtocol drops it.
  _reqProtocol = {
      {client::protocol::AttackToReq::PROTOCOL_TYPE, _protocol->Add<AttackToReqHandle>()},
      {client::protocol::MoveFindPathReq::PROTOCOL_TYPE, _protocol->Add<MoveFindPathReqHandle>()},
      {mission::LogicSynMissionDataReq::PROTOCOL_TYPE, _protocol->Add<LogicSynMissionDataReqHandle>()},
      {view::ShortcutInfoReq::PROTOCOL_TYPE, _protocol->Add<ShortcutInfoReqHandle>()},
      {mission::LogicSubmitMissionReq::PROTOCOL_TYPE, _protocol->Add<LogicSubmitMissionReqHandle>()},
      {login::MapDataURLReq::PROTOCOL_TYPE, _protocol->Add<MapDataURLReqHandle>()},
      {build::BuildBuildingListReq::PROTOCOL_TYPE, _protocol->Add<BuildBuildingListReqHandle>()},
      {army::OccupyReq::PROTOCOL_TYPE, _protocol->Add<OccupyReqHandle>()},
      {army::CreateCommonBuildingReq::PROTOCOL_TYPE, _protocol->Add<CreateCommonBuildingReqHandle>()},
      {army::BuildListReq::PROTOCOL_TYPE, _protocol->Add<BuildListReqHandle>()},
      {army::CreateArmy::PROTOCOL_TYPE, _protocol->Add<CreateArmyHandle>()},
      {army::StockInfoReq::PROTOCOL_TYPE, _protocol->Add<StockInfoReqHandle>()},
  };
  // SynAllData goes through these in their order, so the role's handler is filled first and the
  // world of objects last.
  _synProtocol = {
      {login::SynRoleInfo::PROTOCOL_TYPE, _protocol->Add<SynRoleInfoHandle>()},
      {gang::SynGangRelationship::PROTOCOL_TYPE, _protocol->Add<SynGangRelationshipHandle>()},
      {relation::SynRelationship::PROTOCOL_TYPE, _protocol->Add<SynRelationshipHandle>()},
      {login::SynRoleView::PROTOCOL_TYPE, _protocol->Add<SynRoleViewHandle>()},
      {client::protocol::MoveToEnter::PROTOCOL_TYPE, _protocol->Add<MoveToEnterHandle>()},
  };
}

Task TeachBattleManager::Init() {
  // The saves must belong to this user before the first ReadSave below.
  tutorial::PrepareSavesFor(std::to_string(GameLobbyManager::EnterBattleData.userId));
  GetObject().Add<TeachBattleScirptManager>();
  AddHandlers();
  for (const auto& each : _reqProtocol) {
    // Here the resource goes first and the save is used only if there is none, the reverse of the
    // order in FirstState.
    std::optional<Octets> bytes = tutorial::LoadFromResource(each.pid);
    if (!bytes) bytes = tutorial::ReadSave(each.pid);
    if (bytes) each.handler->SetData(bytes->Used());
    // One handler is loaded per frame, which spreads the work over the loading screen.
    co_await NextFrame();
  }
  // The avatar is held across the reset of the role's data and put back afterwards.
  const Text avatar = GameLobbyManager::Avater;
  GameLobbyManager::RoleData = {};
  GameLobbyManager::Avater = avatar;
  ResourceLoader::IsForceNoPause = true;
}

Task TeachBattleManager::SynAllData() {
  for (const auto& each : _synProtocol) {
    const Octets bytes = FirstState(each.pid, *each.handler);
    // A handler without any bytes is neither filled nor announced to the client.
    if (bytes.Size() > 0) SendSynProtocol(each.pid, bytes.Used(), *each.handler);
    co_await NextFrame();
  }
  // Returns only when the client has received everything, so the next step of the start can count
  // on it.
  co_await Until([this] { return !HasPending(); });
}

Task TeachBattleManager::CheckLoadActorsOk() {
  constexpr double MOST_SECONDS = 10;
  const double limit = World::Current().GameTime() + MOST_SECONDS;
  const auto world = GetTeachBattleProtocol<MoveToEnterHandle>();
  co_await Until([&] {
    // More actors than records are fine, hence the comparison by at least. When the time is up,
    // the start goes on with the actors that are there.
    return ActorManager::Instance()->Actors().Size() >= world->Data().enterList.Size() ||
           World::Current().GameTime() > limit;
  });
}

// Requests and replies.

void TeachBattleManager::CheckSendProtocol(int32_t pid, const SharedRecord& request) {
  const auto found = std::ranges::find(_reqProtocol, pid, &Registered<IReqProtocol>::pid);
  if (found != _reqProtocol.end()) found->handler->ProcessRequestProtocol(request);
}

SharedRecord TeachBattleManager::Pending(int32_t pid) const {
  for (const auto& slot : _processProtocol) {
    if (slot && slot->pid == pid) return slot->record;
  }
  return {};
}

// A waiting reply of the same kind is replaced in its slot and keeps its turn. Otherwise the slot
// freed last is reused, and a new one is made only when none is free. Delivery may thus differ
// from the order of sending: with A, B and C in slots 0 to 2 and the first two delivered, D takes
// slot 1 and E slot 0, so E goes out first, then D, then C.
void TeachBattleManager::SendProtocol(int32_t pid, SharedRecord reply) {
  // Kinds that the client doesn't know are dropped here, because Frame looks each reply up by its
  // number and relies on finding it.
  if (!SocketWorker::TryGetProtocol(pid)) return;
  auto slot = std::ranges::find_if(_processProtocol, [pid](const auto& held) { return held && held->pid == pid; });
  if (slot == _processProtocol.end() && _freeSlots.empty()) {
    // Growing may move the slots, so the iterator is taken anew from emplace.
    slot = _processProtocol.emplace(slot);
  } else if (slot == _processProtocol.end()) {
    slot = _processProtocol.begin() + static_cast<ptrdiff_t>(_freeSlots.back());
    _freeSlots.pop_back();
  }
  *slot = Reply{pid, std::move(reply)};
}

void TeachBattleManager::SendErrorCode(int32_t code) { SendProtocol<ls::protocol::common::RequestRes>({.ret = code}); }

/// The client gets a record of its own: lists are shared handles, and the handler goes on changing its record.
void TeachBattleManager::SendSynProtocol(int32_t pid, std::span<const uint8_t> bytes, ISynProtocol& handler) {
  // While such a message waits, the handler keeps its record too; otherwise it and the client
  // would start from different ones.
  if (Pending(pid)) return Log::Warning("LogWarning Same Protocol");
  handler.SetData(bytes);
  SendProtocol(pid, SocketWorker::TryGetProtocol(pid)->Unmarshal(bytes));
}

/// Delivers one reply. Its slot is free before the listeners run, since they may ask for the same again.
void TeachBattleManager::Frame() {
  const auto slot = std::ranges::find_if(_processProtocol, &std::optional<Reply>::has_value);
  if (slot == _processProtocol.end()) return;
  // The reply is moved out before anything else runs. A listener may send a new one, which can
  // enlarge the vector and invalidate `slot`, so neither is touched after this block.
  const Reply reply = *std::exchange(*slot, std::nullopt);
  _freeSlots.push_back(static_cast<size_t>(slot - _processProtocol.begin()));
  const ProtocolItem& message = SocketWorker::ProtsMap().at(reply.pid);
  Guard(message.name, [&] { message.p->Process(reply.record); });
}

void TeachBattleManager::SaveAllData() {
  for (const auto& each : _synProtocol) tutorial::WriteSave(each.pid, each.handler->SaveData());
  for (const auto& each : _reqProtocol) tutorial::WriteSave(each.pid, each.handler->SaveData());
  TeachBattleScirptManager::Instance()->SaveScriptData();
}

// The end.

void TeachBattleManager::OnQuitBattle() {
  const auto self = Instance();
  if (!self) return Game::ReturnLobby();  // the tutorial is over
  // One question at a time: a second press does nothing while the box is open.
  if (self->_messagebox) return;
  self->_messagebox =
      UIManager::ShowMessageBox({.title = Localization::Get("GANG_TIPS"),
                                 .text = Localization::Get("SKIP_TEACH_BATTLE_TIP"),
                                 .buttons = {Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO")}},
                                {self.Get(), &Self::OnIntoBattleConfirm});
  if (self->_messagebox) UIManager::SetDepth(self->_messagebox, UIManager::BOX_DEPTH);  // above the guide that may run
}

void TeachBattleManager::OnIntoBattleConfirm(int btIndex) {
  // Forgotten at once, so that the question can be asked again after a No and OnForceClose doesn't
  // remove a box that is closing.
  _messagebox = nullptr;  // the box closes by itself
  // Buttons count from 0 in the order they were given, so 0 is Yes.
  if (btIndex != 0) return;
  BattleMissionManager::Instance()->SkipBattle();
  Monitor::SkipTeachBattle();
  NotifyBattleClose();
}

void TeachBattleManager::OnForceClose() {
  if (const auto self = Instance(); self && self->_messagebox) UIManager::RemovePopupPanel(self->_messagebox);
}

void TeachBattleManager::DestroyPolicyGuide() {
  if (const auto missions = GetTeachBattleProtocol<LogicSynMissionDataReqHandle>()) missions->DestroyPolicyGuide();
}

void TeachBattleManager::NotifyBattleClose() {
  // The flag is never reset, so a manager closes once, however many callers ask for it.
  if (!std::exchange(_isClosing, true)) Run(Close());
}

Task TeachBattleManager::Close() {
  if (CameraTripManage::IsAnyPlaying()) {
    UIManager::BeginWaiting(this);
    // The waiting sign is shown only if a camera trip has to end first.
    co_await Until([] { return !CameraTripManage::IsAnyPlaying(); });
  }
  SendProtocol<ls::protocol::battlefield::NotifyBattlefieldClose>(ClosingNotice());
  // Replies are delivered by this manager's own Frame. If it were destroyed before the queue is
  // empty, the client would never get the notice of the result.
  co_await Until([this] { return !HasPending(); });
  UIManager::EndWaiting(this);
  GetObject().Destroy();
}

}  // namespace kx
