/*
 * Keeps the role's battle copies and the alliance season for the lobby's cards, and decides what a
 * press of a card does. The lobby's list goes into `_data`, from there through `Put` and
 * `TakeSeason` into one shared `BtnTypeData` for each kind, and `OnChange` tells the other
 * screens. Between answers `Tick` counts the times on; the cards hold the same objects, so they
 * see this without being filled again. `ExpectChange` and `SetBattleState` outdate `_order`, so
 * that an older answer can't overwrite what they did.
 */
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"

#include "alliance/PanelJoinGangMessageBox.hpp"
#include "alliance/season/PanelLobbySeason.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "base/numbers.hpp"
#include "battlefield/map/Common.hpp"
#include "config/battlefield.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "lobby/battle/PanelBattleMessageBox.hpp"
#include "lobby/battle/PanelEnterBattleSummary.hpp"
#include "lobby/room/PanelLobbyRoom.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::battle;
using gate::protocol::gate::KickBattleFromLobbyRes;

const path::BattlefieldLegacy* FindBattlefield(int32_t id) {
  return ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(id);
}

}  // namespace

COMPONENT(PanelGameLobbyReturnBtn) { Bind<&Self::_dragContainer, &Self::OnReturnBattleClick>(type); }

void PanelGameLobbyReturnBtn::Wake() {
  SocketWorker::AddProtListener<RoleDoingBattlecopyListRep>(this, &Self::OnRoleDoingBattlecopyListRep);
  SocketWorker::AddProtListener<lobby::protocol::battle::LobbyCollectBattlefiledRewardRes>(this,
                                                                                           &Self::OnRewardCollected);
  SocketWorker::AddProtListener<KickBattleFromLobbyRes>(this, &Self::OnKickBattleFromLobbyRes);
  SocketWorker::AddProtListener<LobbyJoinRoomRep>(this, &Self::OnLobbyJoinRoomRep);
  SocketWorker::AddProtListener<LobbyGetSeasonAndRoundRep>(this, &Self::OnLobbyGetSeasonAndRoundRep);
  GameLobbyManager::OnBattlesChange.Add(this, &Self::RequestDoingBattleCopy);
  // These two entries must exist before the first answer: `TakeSeason` and `GetBattleData` reach
  // for the one of `GangBattle` without a check. Other kinds are never added, so `SetBattleState`
  // ignores them.
  for (const auto& [type, name] : {std::pair{RoleBattle, "RoleBattle"}, std::pair{GangBattle, "GangBattle"}}) {
    _btnTypeData[type] = std::make_shared<BtnTypeData>(BtnTypeData{.type = name});
  }
}

void PanelGameLobbyReturnBtn::Start() {
  UIManager::SetDepth(&GetObject(), Common::DP_LOBBY_RETURN_BTN);
  UpdateCardMenuData();
}

// What the lobby says.

void PanelGameLobbyReturnBtn::RequestDoingBattleCopy() {
  // Kept for `Tick`, which asks again when the role has joined or left an alliance since.
  _wasMember = GameUtils::HaveGang();
  Request<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

void PanelGameLobbyReturnBtn::ExpectChange() {
  IsDirty = true;
  _order.Outdate();
  UpdateCardMenuData();  // a room that was left can't be pressed any more
}

void PanelGameLobbyReturnBtn::OnRoleDoingBattlecopyListRep(const DoingBattles& reply) {
  // An answer from before a change is dropped and the list asked for anew; `IsDirty` stays set
  // until one that counts arrives.
  if (_order.IsLate()) return RequestDoingBattleCopy();
  IsDirty = false;
  _data = reply;
  // Only the first list that counts starts this. `KickOut` reads `_data`, so it must be filled by
  // now.
  if (!std::exchange(_isKickSelf, true)) KickOut(0);
  // One copy for each kind: if two have the same `memberType`, the later one in the list wins. A
  // copy whose battlefield isn't in the tables gets no card.
  std::map<int32_t, BattleCopy> copies;
  for (const LobbyBattlecopyBean& copy : reply.battlecopyList) {
    if (copy.state == LobbyBattlecopyBean::Ended) GameLobbyManager::RequestSynRoleInfo();
    if (const auto* battlefield = FindBattlefield(copy.battleId)) {
      copies[battlefield->memberType] = std::make_shared<LobbyBattlecopyBean>(copy);
    }
  }
  // For a kind that isn't in the list `copies[type]` gives null, which empties its card.
  for (const auto& [type, data] : _btnTypeData) Put(type, copies[type]);
  TakeSeason();
  UpdateCardMenuData();
  OnChange();
  GameLobbyManager::OnRefreashRoom(false);
}

/// The season's window has asked. The card counts on from what is shown there.
void PanelGameLobbyReturnBtn::OnLobbyGetSeasonAndRoundRep(const LobbyGetSeasonAndRoundRep::Data& season) {
  if (_data.serverCurTime <= 0) return;  // the card shows no season
  // Only the round and these times are replaced; `state`, `hasReward` and `startFightTime` stay as
  // the last list gave them.
  _data.serverCurTime = season.serverCurTime;
  _data.curRound = season.curRound;
  _data.endRegisterTime = season.endRegisterTime;
  _data.startNextRoundTime = season.endRoundTime;
  TakeSeason();
  UpdateCardMenuData();
}

/// Opens the room, whichever screen has asked to join it. That screen tells of refusals.
void PanelGameLobbyReturnBtn::OnLobbyJoinRoomRep(const LobbyJoinRoomRep::Data& room) {
  if (room.resultCode != 0 || PanelLobbyRoom::IsInRoom()) return;
  PanelLobbyRoom::Open(room.roomType, room.battlePrototypeId, room.roomId);
  GameLobbyManager::OnReturnBtnClick();
  RequestDoingBattleCopy();
}

/// A role that comes back from a battle may still be signed in to its server.
void PanelGameLobbyReturnBtn::KickOut(size_t index) {
  if (index >= _data.battlecopyList.size()) return;
  const LobbyBattlecopyBean& copy = _data.battlecopyList[index];
  if (copy.ip.IsEmpty() || copy.port.IsEmpty()) return;
  SocketWorker::Instance()->KickOutFromBattle(GameLobbyManager::EnterBattleData.roleId,
                                              {{fmt::format("{}:{}", copy.ip.Stored(), copy.port.Stored()), copy.id}});
}

/// A role is in two battles at most, its own and its alliance's.
void PanelGameLobbyReturnBtn::OnKickBattleFromLobbyRes(const KickBattleFromLobbyRes::Data&) {
  // The sessions are ended one after the other: the first answer sends the second request, later
  // ones are only counted.
  if (++_kickNum == 1) KickOut(1);
}

// Works out the season of the alliance's card anew from `_data`, which keeps the lobby's
// milliseconds. The card's own times are in seconds, and `Tick` wears them down. With a fight at
// 100000 and the server at 40000 there are 60 s left; ten ticks later the card has 90 - 40 = 50,
// and an answer with the server at 50000 gives 100 - 50 = 50 again.
void PanelGameLobbyReturnBtn::TakeSeason() {
  BtnTypeData& data = *_btnTypeData[GangBattle];
  // The season counts until the later of the two times: with the server at 5000, registration
  // ending at 3000 and the next round at 9000, it still does.
  data.hasSeason =
      _data.serverCurTime > 0 && _data.serverCurTime <= std::max(_data.endRegisterTime, _data.startNextRoundTime);
  data.seasonState = _data.state;
  data.curRound = _data.curRound;
  data.hasReward = _data.hasReward;
  data.serverCurTime = _data.serverCurTime / 1000;
  data.startFightTime = _data.startFightTime / 1000;
  data.startNextRoundTime = _data.startNextRoundTime / 1000;
}

void PanelGameLobbyReturnBtn::SetHasReward(bool hasReward) {
  // Both are set, or the next `TakeSeason` would bring the old value back from `_data`.
  _data.hasReward = _btnTypeData[GangBattle]->hasReward = hasReward;
  GameLobbyManager::RequestSynRoleInfo();
  UpdateCardMenuData();
}

// The copies.

PanelGameLobbyReturnBtn::BattleCopy PanelGameLobbyReturnBtn::GetBattleState(int32_t type) const {
  const auto found = _btnTypeData.find(type);
  return found == _btnTypeData.end() ? nullptr : found->second->copy;
}

PanelGameLobbyReturnBtn::BattleCopy PanelGameLobbyReturnBtn::FindCopy(int32_t id) const {
  for (const auto& [type, data] : _btnTypeData) {
    if (data->copy && data->copy->id == id) return data->copy;
  }
  return {};
}

bool PanelGameLobbyReturnBtn::CheckIsInBattle(const LobbyBattlecopyBean& copy) const {
  // This looks at the lobby's last list and not at the cards, so a copy that was only put there by
  // `SetBattleState` doesn't count.
  return std::ranges::any_of(_data.battlecopyList, [&](const LobbyBattlecopyBean& other) {
    const bool isIn = other.state == LobbyBattlecopyBean::Matched || other.state == LobbyBattlecopyBean::Running;
    return isIn && other.id == copy.id && other.battleId == copy.battleId;
  });
}

void PanelGameLobbyReturnBtn::SetBattleState(int32_t type, BattleCopy copy) {
  if (!_btnTypeData.contains(type)) return;
  // An answer that is already on its way doesn't know of this copy and would undo it.
  _order.Outdate();
  Put(type, std::move(copy));
  UpdateCardMenuData();
  OnChange();
}

void PanelGameLobbyReturnBtn::Put(int32_t type, BattleCopy copy) {
  BtnTypeData& data = *_btnTypeData.at(type);
  const auto isQueued = [](const BattleCopy& each) { return each && each->state == LobbyBattlecopyBean::InQueue; };
  if (isQueued(data.copy) && isQueued(copy) && data.copy->battleId == copy->battleId) {
    *data.copy = *copy;  // the box of the queue holds this one, and counts along with it
  } else {
    data.copy = std::move(copy);
  }
  const auto* battlefield = data.copy ? FindBattlefield(data.copy->battleId) : nullptr;
  data.battleName = battlefield ? battlefield->name.Get() : "";
  // It counts only from 1 on.
  if (data.copy && data.copy->state == LobbyBattlecopyBean::InQueue && data.copy->inQueueTime == 0) {
    data.copy->inQueueTime = 1;
  }
}

void PanelGameLobbyReturnBtn::UpdateCardMenuData() {
  std::vector<Any> cards;
  for (const auto& [type, data] : _btnTypeData) cards.push_back(data);
  // An inactive container isn't filled; `SetActive` makes up for it when it is shown.
  if (_dragContainer->GetObject().IsActive()) _dragContainer->SetData(std::move(cards), false, 0);
  // The old timer goes first, or a second one would make the times run twice as fast.
  CancelCalls(&Self::Tick);
  CallEvery(&Self::Tick, 1, 1);
}

/// On narrow screens the card at the left makes room for the buttons there.
void PanelGameLobbyReturnBtn::Late() {
  const auto buttons = PanelGameLobby::LeftButtonsFrom(_dragContainer->GetObject());
  if (buttons) _dragContainer->leftEdge = buttons->x + buttons->width;
}

void PanelGameLobbyReturnBtn::Tick() {
  // A time at 0 stays there, so unset ones are left alone. `serverCurTime` doesn't move: the start
  // times fall instead, and their distance from it shrinks by one each second.
  const auto pass = [](int64_t& seconds, int64_t step) {
    if (seconds > 0) seconds += step;
  };
  for (const auto& [type, data] : _btnTypeData) {
    if (data->copy) {
      pass(data->copy->inQueueTime, 1);
      pass(data->copy->averageQueueTime, -1);
    }
    pass(data->startFightTime, -1);
    pass(data->startNextRoundTime, -1);
  }
  if (_wasMember != GameUtils::HaveGang()) RequestDoingBattleCopy();
  const BtnTypeData& season = GetBattleData();
  const bool isOver =
      season.hasSeason && season.seasonState == BtnTypeData::SeasonRuns && season.GetSeasonTime().seconds <= 0;
  // One request is enough for a time that has run out; without the flag one would go out each
  // second until the answer. A season time above 0 makes it ready again.
  if (isOver && !std::exchange(_hasAskedAgain, true)) RequestDoingBattleCopy();
  if (!isOver) _hasAskedAgain = false;
  OnTimePassed();
}

// What the player does.

void PanelGameLobbyReturnBtn::SetActive(bool isShow) {
  _dragContainer->GetObject().SetActive(isShow);
  if (isShow) UpdateCardMenuData();
}

void PanelGameLobbyReturnBtn::OnReturnBattleClick(Ref<Object> card) {
  if (_dragContainer->IsTurning()) return;
  const auto index = TryParse<int32_t>(card->name);
  if (!index) return;
  // The card's name is its place counted from 0, so "0" is `RoleBattle` and "1" is `GangBattle`.
  const int32_t type = *index + 1;
  if (const auto data = _btnTypeData.find(type); data != _btnTypeData.end() && data->second->isLock) return;
  if (type == GANG) {
    PanelGameLobby::OnGang();
  } else if (type == RANK || type == Training) {
    OpenPopup(type == RANK ? "PanelLobbyRank" : "panelMilitaryTraining");
  } else if (_isKickSelf) {
    ReturnOrChoose(type);
  } else {  // the cards don't know yet whether he is in a battle
    Request<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>(this, {}).Then(
        [this, type](const DoingBattles&) { ReturnOrChoose(type); });
  }
}

void PanelGameLobbyReturnBtn::ReturnOrChoose(int32_t type) {
  if (!HandleReturnBattleClick(type)) GameLobbyManager::EnterSelectBattle(type);
}

bool PanelGameLobbyReturnBtn::ReturnBattleByInstanceID(int32_t id) {
  for (const auto& [type, data] : _btnTypeData) {
    if (data->copy && data->copy->id == id) return HandleReturnBattleClick(type);
  }
  return false;
}

bool PanelGameLobbyReturnBtn::HandleReturnBattleClick(int32_t type) {
  const BattleCopy copy = GetBattleState(type);
  if (!copy || copy->battleId == 0) {
    // A role without an alliance gets the box for joining one, and true keeps `ReturnOrChoose`
    // from offering a battle to choose.
    if (type != GangBattle || GameUtils::HaveGang()) return false;
    PanelJoinGangMessageBox::Open();
    return true;
  }
  const auto* battlefield = FindBattlefield(copy->battleId);
  if (!battlefield) {
    Log::Error("can't find battlefield by id: {}", copy->battleId);
    return true;
  }
  switch (copy->state) {
    case LobbyBattlecopyBean::Matched:
      if (const auto summary = OpenPopup<PanelEnterBattleSummary>({.isDimming = false})) {
        summary->SetData(*copy, {}, 0);
      }
      break;
    case LobbyBattlecopyBean::Running:
      AskToReturn(copy, battlefield->name);
      break;
    case LobbyBattlecopyBean::InRoom:
    case LobbyBattlecopyBean::InQueue:
      // A queued copy that belongs to a room leads back to the room; only one without a room gets
      // the box for leaving the queue.
      if (copy->roomId > 0) {
        PanelLobbyRoom::Open(battlefield->memberType, battlefield->id, copy->roomId);
      } else {
        AskToLeaveQueue(copy, *battlefield);
      }
      break;
    case LobbyBattlecopyBean::Ended:
      GameLobbyManager::ReceiveBattleReward(*copy, {this, [this, type] { SetBattleState(type, {}); }});
      break;
    default:
      break;
  }
  return true;
}

void PanelGameLobbyReturnBtn::AskToReturn(const BattleCopy& copy, const std::string& battleName) {
  const std::string toBattle = Localization::Get("GAME_LOBBY_RETURN_BATTLE");
  const BtnTypeData& season = GetBattleData();
  const bool isSeason = season.hasSeason && season.copy == copy;
  UIManager::ShowMessageBox({.title = toBattle,
                             .text = Format(Localization::Get("GAME_LOBBY_MESSAGE"), battleName),
                             .buttons = {toBattle, isSeason ? Localization::Get("GAME_LOBBY_SEASON") : ""},
                             .showClose = true},
                            {this, [this, copy](int button) {
                               if (button == 1) PanelLobbySeason::Open();
                               if (button != 0) return;
                               // The lobby's list may have changed while the box was open, and the
                               // copy held here may no longer be the card's; so its place is
                               // looked up in `_data`.
                               if (CheckIsInBattle(*copy)) return GameLobbyManager::EnterBattleScene(*copy);
                               ReturnBattleByInstanceID(copy->id);  // it has ended under the box
                             }});
}

void PanelGameLobbyReturnBtn::AskToLeaveQueue(const BattleCopy& copy, const path::BattlefieldLegacy& battlefield) {
  if (battlefield.memberType == RoleBattle) Monitor::RoleBattleCancelMatch();
  // `battlefield` is only a reference, so the lambda takes the kind by value.
  PanelBattleMessageBox::AskToLeaveQueue(copy, battlefield,
                                         {this, [this, type = battlefield.memberType] { SetBattleState(type, {}); }});
}

}  // namespace kx
