/*
 * Shows the battles of one type as cards and keeps the buttons in step with the selected card.
 * RequestBattleList fetches the offers, and OnChooseBattleTypeRep joins each with its config row
 * and the role's own copy. GetBtnState reduces these three to one state, which UpdateBtns draws
 * and stores for the click handlers. Pushes and room news go through RenewOffers, which updates
 * the offers in place, while changes of the role's copies come in through OnBattleChange; both end
 * in redrawn cards and buttons.
 */
#include "lobby/battle/PanelBattleList.hpp"

#include "alliance/battles/gang_battles.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/session/BattlefieldQueries.hpp"
#include "base/format.hpp"
#include "battlefield/map/Common.hpp"
#include "lobby/battle/PanelBattleInfo.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "lobby/room/PanelLobbyRoom.hpp"
#include "pushes/push_kinds.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/effects/UIButtonEffect.hpp"

namespace kx {

using namespace lobby::protocol::battle;

COMPONENT(PanelBattleList) {
  Bind<&Self::_title, &Self::_dragContainer, &Self::_left, &Self::_right, &Self::_info, &Self::_empty, &Self::_roomBtn,
       &Self::_quickBtn, &Self::_mainBtn, &Self::OnQuickInClick, &Self::OnInviteClick, &Self::OnSingleBtnClick,
       &Self::OnLeftBtnClick, &Self::OnRightBtnClick, &Self::OnBattleInfoClick, &Self::OnReturnClick>(type);
}

void PanelBattleList::Wake() {
  _dragContainer->onDragFinished.Add(this, &Self::OnSelectBattleChanged);
  PanelGameLobbyReturnBtn::OnChange.Add(this, &Self::OnBattleChange);
  GameLobbyManager::OnRoomNumChange.Add(this, &Self::HandleOnRoomNumChange);
  GameLobbyManager::OnBattlesChange.Add(this, &Self::RenewOffers);
  SocketWorker::AddProtListener<LobbyRoleIntoPveRep>(this, &Self::OnLobbyRoleIntoPveRep);
  SocketWorker::AddProtListener<lobby::protocol::push::LobbyNewPushInfoRep>(this, &Self::OnNewPushes);
}

void PanelBattleList::Start() {
  UIManager::SetDepth(&GetObject(), Common::DP_LOBBY_BATTLE_LIST);
  UpdateBtns();
}

void PanelBattleList::Frame() {
  // Acts only in the frame where the cards start or stop turning. The buttons are disabled during
  // a turn, so they must be redrawn at both ends of it.
  if (_isMoving == _dragContainer->IsTurning()) return;
  _isMoving = !_isMoving;
  UpdateBtns();
}

void PanelBattleList::RequestBattleList(int32_t type) {
  _title->SetText(Localization::Get(type == PanelGameLobbyReturnBtn::GangBattle ? "CARD_MENU_TITLE_GangBattle"
                                                                                : "CARD_MENU_TITLE_RoleBattle"));
  if (!_battles.empty() && _battles.front().bf.memberType != type) {  // they don't belong under this title
    OnChooseBattleTypeRep({});
    // The call above has just shown the notice for an empty list. It is hidden again, because the
    // answer for the new type is still to come.
    _empty->SetActive(false);
  }
  // Stored before the request goes out, so that the reply can tell whether its type is still the
  // wanted one.
  _type = type;
  Request<ChooseBattleTypeReq, ChooseBattleTypeRep>(this, {.type = type}, {.isRepeated = true})
      .Then([this, type](const ChooseBattleTypeRep::Data& reply) {
        // The player may have changed the type meanwhile: a reply for type 1 that comes after he
        // asked for type 2 is dropped.
        if (type != _type) return;
        const bool isLate = _order.IsLate();
        OnChooseBattleTypeRep(reply.battleList);
        // A late list is still shown, so that the player has something to see, and is then
        // renewed. This has to follow the filling, since RenewOffers does nothing while there are
        // no battles.
        if (isLate) RenewOffers();
      });
  Monitor::ChooseBattleMode(static_cast<BattleMemberType>(type));
}

void PanelBattleList::OnChooseBattleTypeRep(const List<LobbyBattles>& offers) {
  _battles.clear();
  for (const LobbyBattles& offer : offers) {
    // An offer without a config row gets no card, so a position in _battles may differ from that
    // in the reply. The cards are made from _battles and share its indices.
    if (const auto* battlefield = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(offer.battleId)) {
      _battles.push_back({*battlefield, offer, FindCopy(*battlefield)});
    } else {
      Log::Warning("Can't find battle by battleId {}", offer.battleId);
    }
  }
  // Starts at the first battle that can be entered: with canEnter false, false, true the index is
  // 2. If none is open it is 0, also for an empty list, where Selected() then gives null.
  const auto open = std::ranges::find_if(_battles, [](const Battle& battle) { return battle.battleList.canEnter; });
  _selectIdx = open == _battles.end() ? 0 : static_cast<int>(open - _battles.begin());
  _empty->SetActive(_battles.empty());
  _info->SetActive(!_battles.empty());
  _dragContainer->SetData(std::vector<Any>(_battles.begin(), _battles.end()), true, _selectIdx);
  UpdateBtns();
}

void PanelBattleList::OnLobbyRoleIntoPveRep(const LobbyRoleIntoPveRep::Data& reply) {
  GameLobbyManager::RequestEnterBattle(reply.battleDetail);
}

// What the role has begun.

PanelBattleList::BattleCopy PanelBattleList::FindCopy(const path::BattlefieldLegacy& battlefield) {
  // The state is looked up by member type, not by battlefield, so a copy that belongs to another
  // battlefield of the same type must not end up on this card.
  const BattleCopy copy = GameLobbyManager::GetBattleState(battlefield.memberType);
  return copy && copy->battleId == battlefield.id ? copy : nullptr;
}

void PanelBattleList::OnBattleChange() {
  for (size_t i = 0; i < _battles.size(); ++i) {
    _battles[i].battleBean = FindCopy(_battles[i].bf);
    // Hands over the whole battle, so the card also picks up an offer that RenewOffers has just
    // replaced.
    _dragContainer->UpdateCardInfoByIdx(static_cast<int>(i), _battles[i]);
  }
  UpdateBtns();
}

/// He is called into a room that somebody has opened, and needn't pay for one of his own.
void PanelBattleList::OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& reply) {
  if (TellOf(reply.lobbyPushInfoList, {PushMsgType::GangBattleOpened, PushMsgType::BeInvitedToRoom})) RenewOffers();
}

/// Rooms open, fill up and close while the list is seen. The player stays with the battle that he has before him.
void PanelBattleList::RenewOffers() {
  // A hidden or empty list has no cards to renew, and so asks for nothing.
  if (!GetObject().IsActive() || _battles.empty()) return;
  Request<ChooseBattleTypeReq, ChooseBattleTypeRep>(this, {.type = _type}, {.isMasked = false, .isRepeated = true})
      .Then([this](const ChooseBattleTypeRep::Data& reply) {
        // Unlike the first list, a late answer is not applied here, since the cards already show
        // offers. It is asked for again instead.
        if (_order.IsLate()) return RenewOffers();
        for (Battle& battle : _battles) {
          // Matched by id, as the reply may be ordered differently. A battle missing from it keeps
          // its old offer, and new ones get no card, so the number of cards and _selectIdx stay
          // valid.
          const auto offer = std::ranges::find(reply.battleList, battle.bf.id, &LobbyBattles::battleId);
          if (offer != reply.battleList.end()) battle.battleList = *offer;
        }
        OnBattleChange();
      });
}

void PanelBattleList::PutPlaceholder(int32_t state, int64_t roomId) {
  const Battle* battle = Selected();
  if (!battle || !PanelGameLobbyReturnBtn::IsDirty) return;  // the lobby has told it already
  // The waiting time isn't known yet. The box for leaving the queue shows any value that isn't
  // above 0 as unknown.
  LobbyBattlecopyBean copy{.battleId = battle->bf.id, .state = state, .averageQueueTime = -1};
  copy.roomId = roomId;  // without it, the card would take a room for a queue
  PanelGameLobbyReturnBtn::Instance()->SetBattleState(battle->bf.memberType,
                                                      std::make_shared<LobbyBattlecopyBean>(copy));
}

// The buttons.

PanelBattleList::Battle* PanelBattleList::Selected() {
  return _selectIdx >= 0 && static_cast<size_t>(_selectIdx) < _battles.size()
             ? &_battles[static_cast<size_t>(_selectIdx)]
             : nullptr;
}

void PanelBattleList::OnSelectBattleChanged(int selectIdx) {
  _selectIdx = selectIdx;
  UpdateBtns();
}

// The role's own copy decides first, except after leaving a room, which counts as having none.
// Otherwise the offer decides. For an alliance battle, instance 7 with room 3 gives EnterBattle,
// instance 7 without a room JoinBattle, room 3 alone JoinRoom, and neither CreateRoom. A personal
// battle ignores the instance and gives JoinRoom or RoleBattle.
PanelBattleList::BtnState PanelBattleList::GetBtnState(const Battle& battle) const {
  const auto& [bf, offer, copy] = battle;
  if (copy && copy->state != LobbyBattlecopyBean::LeftRoom) {
    switch (copy->state) {
      case LobbyBattlecopyBean::Matched:
      case LobbyBattlecopyBean::Running:
        return BtnState::EnterBattle;
      case LobbyBattlecopyBean::InRoom:
        return BtnState::ViewRoom;
      case LobbyBattlecopyBean::InQueue:
        return BtnState::QuitQueue;
      case LobbyBattlecopyBean::Ended:
        return BtnState::BattleFinish;
      default:
        return BtnState::None;
    }
  }
  const bool isGang = bf.memberType == PanelGameLobbyReturnBtn::GangBattle;
  if (isGang && offer.battleInstanceId > 0) return offer.roomId > 0 ? BtnState::EnterBattle : BtnState::JoinBattle;
  return offer.roomId > 0 ? BtnState::JoinRoom : isGang ? BtnState::CreateRoom : BtnState::RoleBattle;
}

bool PanelBattleList::IsBusyElsewhere(const Battle& battle) const {
  const BattleCopy copy = GameLobbyManager::GetBattleState(battle.bf.memberType);
  // Tests a range of states, so it depends on the order of these constants: a state placed between
  // Matched and InQueue would count as busy too.
  return copy && copy->battleId != battle.bf.id && copy->state >= LobbyBattlecopyBean::Matched &&
         copy->state <= LobbyBattlecopyBean::InQueue;
}

void PanelBattleList::UpdateBtns() {
  // All are hidden first, and the switch below shows just those that fit the state.
  for (auto& button : {_roomBtn, _quickBtn, _mainBtn}) button->GetObject().SetActive(false);
  _left->SetActive(_selectIdx > 0);
  // Adding 1 on the left, rather than taking 1 from the size, keeps an empty list from wrapping
  // around. With 3 battles, index 1 shows the arrow and index 2 hides it.
  _right->SetActive(static_cast<size_t>(_selectIdx) + 1 < _battles.size());
  const Battle* battle = Selected();
  if (!battle) return;

  const auto& [bf, offer, copy] = *battle;
  // Kept for the click handlers, which act on the state that was last drawn. Whatever changes an
  // offer or a copy must therefore come through here.
  _btnState = GetBtnState(*battle);
  const bool isGang = bf.memberType == PanelGameLobbyReturnBtn::GangBattle;
  // A maximum of 0 means that there is no room to count, so 0 of 0 isn't full, while 10 of 10 is
  // and turns the numbers red.
  const bool isFull = offer.roomMaxMemberCnt > 0 && offer.roomCurMemberCnt == offer.roomMaxMemberCnt;
  const bool isFree = !IsBusyElsewhere(*battle);
  const std::string members =
      Format(isFull ? "\n[FF0000]({0}/{1})[-]" : "\n({0}/{1})", offer.roomCurMemberCnt, offer.roomMaxMemberCnt);
  const auto show = [&](const Ref<Button>& button, const char* key, bool isEnabled, const std::string& more = {}) {
    StandFor(button->GetObject(), std::string_view(key));
    button->GetObject().SetActive(true);
    button->GetObject().Below<Label>(true)->SetText(Localization::Get(key) + more);
    // These two conditions hold for every button, so even one passed as enabled stays grey while
    // the cards turn or when the battle can't be entered.
    button->SetEnabled(isEnabled && offer.canEnter && !_isMoving);
    if (const auto shine = button->GetObject().Below<UIButtonEffect>(true))
      shine->GetObject().SetActive(button->IsEnabled());
  };
  _mainBtn->SetSkin(_btnState == BtnState::QuitQueue ? "button" : "button.primary");
  switch (_btnState) {
    case BtnState::RoleBattle:
      // A room for a personal battle needs an alliance. Without one, only the quick start is
      // shown.
      if (GameUtils::HaveGang()) show(_roomBtn, "BTN_CREATE_ROOM", isFree);
      return show(_quickBtn, "BTN_SINGLE_QUICK", isFree);
    case BtnState::JoinRoom:
      if (isGang) return show(_mainBtn, "BTN_JOIN_ROOM", !isFull, members);
      if (GameUtils::HaveGang()) show(_roomBtn, "BTN_JOIN_ROOM", isFree, members);
      return show(_quickBtn, "BTN_SINGLE_QUICK", isFree);
    case BtnState::CreateRoom:
      return show(_mainBtn, "BTN_CREATE_ROOM", isFree);
    case BtnState::QuitQueue:
      return show(_mainBtn, isGang ? "BTN_QUIT_GANG_QUEUE" : "BTN_QUIT_QUEUE", true);
    case BtnState::ViewRoom:
      return show(_mainBtn, "BTN_VIEW_ROOM", true, members);
    case BtnState::EnterBattle:
      return show(_mainBtn, "BTN_ENTER_BATTLE", true);
    case BtnState::JoinBattle:
      return show(_mainBtn, "BTN_JOIN_BATTLE", true, members);
    case BtnState::BattleFinish:
      return show(_mainBtn, "BTN_GET_REWARD", true);
    case BtnState::None:
      return;
  }
}

// What they do.

void PanelBattleList::OnBattleInfoClick() {
  if (const Battle* battle = Selected()) OpenPopup<PanelBattleInfo>()->Init(battle->bf.id);
}

void PanelBattleList::OnQuickInClick() {
  const Battle* battle = Selected();
  if (!battle || _dragContainer->IsTurning()) return;
  constexpr float NEWS_SECONDS = 20;
  Request<LobbySingleRoleIntoQueue>(this, {.battlefieldPrototypeId = battle->bf.id})
      .Then([this] {
        PutPlaceholder(LobbyBattlecopyBean::InQueue);
        // The placeholder carries no real waiting time, so the lobby is asked for the role's
        // copies after 20 seconds.
        PanelGameLobbyReturnBtn::Instance()->CallLater(&PanelGameLobbyReturnBtn::RequestDoingBattleCopy, NEWS_SECONDS);
      })
      .Else(&Self::OnRefused);
  // Called once the request is out and not in its reply, where PutPlaceholder already reads
  // IsDirty.
  PanelGameLobbyReturnBtn::Instance()->ExpectChange();
  Monitor::ChooseStartNow(battle->bf.id);
}

void PanelBattleList::OnInviteClick() {
  if (_dragContainer->IsTurning()) return;
  if (_btnState == BtnState::JoinRoom) {
    JoinRoom();
  } else {
    RequestOpenRoom();
  }
}

void PanelBattleList::OnSingleBtnClick() {
  const Battle* battle = Selected();
  if (!battle || _dragContainer->IsTurning()) return;
  const auto& [bf, offer, copy] = *battle;
  const bool isGang = bf.memberType == PanelGameLobbyReturnBtn::GangBattle;
  // The return button's handler gets the first try and ends the click if it returns true.
  // QuitQueue and BattleFinish arise only from a copy and have no case below, so they rely on it.
  if ((copy || (isGang && !GameUtils::HaveGang())) &&
      PanelGameLobbyReturnBtn::Instance()->HandleReturnBattleClick(bf.memberType))
    return;
  switch (_btnState) {
    case BtnState::JoinRoom:
      JoinRoom();
      if (!isGang) Monitor::RoleBattleEnterGangRoom();
      return;
    case BtnState::EnterBattle:
    case BtnState::JoinBattle:
      GameLobbyManager::HandleMeetBattle(true, offer.battleInstanceId);
      RenewOffers();  // it may be over, or full
      Monitor::EnterGangBattle(bf.id);
      return;
    case BtnState::CreateRoom:
    case BtnState::ViewRoom:
      return RequestOpenRoom();
    default:
      return;
  }
}

/// The cards hear the reply, and open the room.
void PanelBattleList::JoinRoom() {
  // Uses the selected battle without a check, as does RequestOpenRoom. UpdateBtns hides the three
  // buttons while nothing is selected.
  Request<LobbyJoinRoomReq, LobbyJoinRoomRep>(this, {.battlePrototypeId = Selected()->bf.id}).Else(&Self::OnRefused);
}

void PanelBattleList::RequestOpenRoom() {
  const path::BattlefieldLegacy& bf = Selected()->bf;
  // Only a new alliance room needs the player's consent. Personal rooms, and a room he is already
  // in, are opened at once.
  if (bf.memberType != PanelGameLobbyReturnBtn::GangBattle || _btnState != BtnState::CreateRoom) return CreateRoom(bf);
  // The battlefield is captured by value: the list may be filled anew while the question is open,
  // and a reference into it would dangle.
  ConfirmGangBattle(bf.id, {this, [this, bf] { CreateRoom(bf); }});
}

// Also serves ViewRoom: the same request goes out, and the room is opened by the id in the reply.
// Only the report to the monitor tells the two apart.
void PanelBattleList::CreateRoom(const path::BattlefieldLegacy& bf) {
  const int32_t battleId = bf.id, type = bf.memberType;
  if (type == PanelGameLobbyReturnBtn::RoleBattle) {
    _btnState == BtnState::ViewRoom ? Monitor::RoleBattleOpenGangRoom() : Monitor::RoleBattleCreateGangRoom();
  }
  Request<LobbyCreateRoomReq, LobbyCreateRoomRep>(this, {.roomType = type, .battlePrototypeId = battleId})
      .Then([this, battleId](const LobbyCreateRoomRep::Data& room) {
        PutPlaceholder(LobbyBattlecopyBean::InRoom, room.roomId);
        PanelLobbyRoom::Open(room.roomType, battleId, room.roomId);
        GameLobbyManager::OnReturnBtnClick();
      })
      .Else(&Self::OnRefused);
  PanelGameLobbyReturnBtn::Instance()->ExpectChange();
  Monitor::ActiveGangBattle(battleId, GameUtils::MonyNum());
}

/// The role is in another battle already, or the room has closed or filled up. Without an answer it may be in it.
void PanelBattleList::OnRefused(int32_t) {
  GameLobbyManager::RequestDoingBattleCopy();
  RenewOffers();
}

}  // namespace kx
