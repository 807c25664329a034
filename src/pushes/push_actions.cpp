/*
 * Decides by the kind of a push whether it asks something, whether it can be looked at, and what
 * either does. AnswerPush deals with the kinds that need only the id and hands the others, with
 * their parsed parameters, to AnswerWithParams. The result tells the caller whether the push can
 * leave the lists at once. Some requests that fail after that call AskForPushes, so that a
 * question that still stands can come back. LookAtPush takes the first branch that fits, which
 * makes the order of its tests matter.
 */
#include "pushes/push_actions.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "config/battlefield.hpp"
#include "friends/FriendsManager.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "mail/PanelMessages.hpp"
#include "protocol/lobby/chat.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/push.hpp"
#include "pushes/PanelPushMessages.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/baggage/PanelBaggageWindow.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using enum PushMsgType;

// This and the other ranges of kinds rest on the order of the enumerators: a kind inserted between
// two ends belongs to the range without further ado.
bool IsCallToBattle(PushMsgType type) { return type >= BeChallenged && type <= BeInvitedToRoom; }

bool IsAboutPlace(PushMsgType type) {
  return (type >= BuildUnderAttack && type <= ArmySupplyDown) || type == ReinforceTime || type == TransportReach ||
         (type >= CityLose && type <= GangCityBuildIsComplete);
}

bool IsAboutOwnGang(PushMsgType type) { return type == ReinforceApply || type == GangStoreRefresh; }

/// The lobby lists the alliance's own battles. In all others, reinforcements are sent from the front.
bool IsCallToFront(const LobbyPushInfo& push) {
  // Other kinds aren't looked up at all. An unknown battlefield gives null as well, and the push
  // then counts as one about the player's own alliance.
  const auto& battlefields = ResourceLoader::ConfigSets()._configBattles.battlefieldMap;
  const auto* battlefield = KindOf(push) == ReinforceApply ? battlefields.Find(push.battleId) : nullptr;
  return battlefield && battlefield->memberType != PanelGameLobbyReturnBtn::GangBattle;
}

/// The other window of the lobby that a kind leads to; null for all other kinds.
const char* LobbyPanelOf(PushMsgType type) {
  switch (type) {
    case AllocateWarAwards:
      return "panelBootyDistributionBooties";
    case GangProduceFinished:
      return "panelGangWorkshop";
    default:
      return nullptr;
  }
}

void TellLobbyOnly() { UIManager::ShowErrorMessage(Localization::Get("PUSH_MSG_ERROR_1")); }

void AnswerProposal(int64_t pushId, const PushParams& params, bool accept) {
  using ls::protocol::relation::ResponseRelation;
  const auto battle = static_cast<int32_t>(params.battleInstanceId);
  DiplomacyManager::ResponseRelationship(accept ? ResponseRelation::Accept : ResponseRelation::Refuse,
                                         params.personalRelationType, params.fromRoleId, params.fromRoleName.Stored(),
                                         battle, pushId, params.relationReqToken);
  // Only these two relations are reported to the Monitor. Any other is answered all the same.
  if (params.personalRelationType == PushParams::NEUTRALITY) Monitor::ResponseDiplomacyNeutrality(battle, accept);
  if (params.personalRelationType == PushParams::ALLIANCE) Monitor::ResponseDiplomacyAlliance(battle, accept);
}

/// The lobby may refuse, as when the alliance is full. Then the question still stands, and the list is to show it
/// again.
void AnswerApplication(int64_t pushId, const PushParams& params, bool accept) {
  using namespace lobby::protocol::gang;
  // AnswerWithParams returns true without waiting for this reply, so the question has already left
  // the lists when the lobby refuses. Asking for the pushes brings it back.
  Request<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>(
      UIManager::Instance().Get(), {.isAccept = accept, .targetId = params.fromRoleId, .pushId = pushId},
      {.isMasked = false})
      .Else([](int32_t) { AskForPushes(); });
}

/// The room may be full, or he busy. Then the call still stands.
void JoinCalledRoom(int32_t battlefield) {
  using namespace lobby::protocol::battle;
  Request<LobbyJoinRoomReq, LobbyJoinRoomRep>(UIManager::Instance().Get(), {.battlePrototypeId = battlefield})
      .Else([](int32_t code) {
        GameLobbyManager::AskAfterLoss(code);
        AskForPushes();
      });
}

/// Who joins names the battlefield alone, and several may call him there. So the lobby has to have heard first whose
/// call he follows, and one request can overtake another. It needn't say that it has heard.
void AnswerCall(int64_t pushId, int32_t battlefield, bool accept) {
  using lobby::protocol::push::LobbyPushReplyReq;
  // A refusal is followed by no second request, so nothing has to wait for it.
  if (!accept) return Tell<LobbyPushReplyReq>({.id = pushId, .agree = false});
  const auto join = [battlefield] { JoinCalledRoom(battlefield); };
  // The join follows on success and on failure alike. What counts is that the first request is
  // over before the second goes out.
  Request<LobbyPushReplyReq>(UIManager::Instance().Get(), {.id = pushId}).Then(join).Else([join](int32_t) { join(); });
}

bool AnswerWithParams(const LobbyPushInfo& push, const PushParams& params, bool accept) {
  switch (KindOf(push)) {
    case JoinChallengedBattle:
      GameLobbyManager::HandleMeetBattle(accept, static_cast<int32_t>(params.battleInstanceId));
      // A refusal settles the push at once. After an acceptance it stays in the list for the time
      // being.
      return !accept;
    case GangBattleOpened:
    case BeInvitedToRoom:
      AnswerCall(push.id, params.battlePrototypeId, accept);
      return true;
    case PersonalDiplomaticRequest:
      AnswerProposal(push.id, params, accept);
      return true;
    case ApplyForGang:
      AnswerApplication(push.id, params, accept);
      return true;
    default:
      return false;
  }
}

void LookAtPlace(const LobbyPushInfo& push) {
  const auto params = ParsePushParams(push);
  if (!params) return;
  const auto battle = static_cast<int32_t>(params->battleInstanceId);
  // Outside a battle the player is taken to the one the push is about. Inside that same battle the
  // camera moves to the place. Inside another one he only gets a message: in battle 12, a push
  // about battle 15 moves nothing.
  if (!GameUtils::IsInBattle()) {
    GameLobbyManager::ReturnBattleByInstanceID(battle);
  } else if (battle == GameLobbyManager::EnterBattleData.id) {
    TerrainCamera::Instance()->LookAtLogicPos(push.pos);
  } else {
    UIManager::ShowErrorMessage(Localization::Get("PUSH_MSG_ERROR_2"));
  }
}

void ShowMailTab(const Ref<Component>& from) {
  // Prefers the message centre that holds the push, then any other in the world, and opens a new
  // one only if there is none.
  auto window = from->GetObject().Above<PanelMessages>();
  if (!window) window = World::Current().First<PanelMessages>();
  if (!window) window = PanelMessages::Open();
  window->SelectTab(PanelMessages::Tab::Mail);
}

}  // namespace

bool IsQuestion(PushMsgType type) {
  return (type >= BeChallenged && type <= GangRequest) || type == PersonalDiplomaticRequest ||
         type == SendBirdInviteIntoGroup || type == ApplyForGang;
}

bool AnswerPush(const LobbyPushInfo& push, bool accept) {
  // Tested before anything is sent. The false lets the message stay, so it can be answered later
  // in the lobby.
  if (IsCallToBattle(KindOf(push)) && !GameUtils::IsInLobby()) {
    TellLobbyOnly();
    return false;
  }
  switch (KindOf(push)) {
    case BeChallenged:
      accept ? GameLobbyManager::AcceptMeetBattle(push.id) : GameLobbyManager::RefuseMeetBattle(push.id);
      return true;
    case FriendRequest:
      FriendsManager::ResponseAddFriend(push.id, accept);
      return true;
    case GangRequest:
      GameLobbyManager::HandleInviteGang(accept, push.id);
      return true;
    case SendBirdInviteIntoGroup:
      Tell<lobby::protocol::chat::LobbySendBirdHandleInviteReq>({.id = push.id, .isAgree = accept});
      // The answer is on its way, but the message stays listed for now.
      return false;
    default:
      // All other kinds need parameters. If these can't be parsed, nothing is sent and the push
      // stays.
      const auto params = ParsePushParams(push);
      return params && AnswerWithParams(push, *params, accept);
  }
}

void AskForPushes() {
  // A list that isn't running only notes the request and sends it when it is shown.
  for (const auto& list : UIManager::Instance()->GetObject().AllBelow<PanelPushMessages>(true)) list->SendPushInfoReq();
}

// Decides whether a look button is offered, so a new branch in LookAtPush needs its kind here too.
// IsCallToFront isn't asked, because its one kind, ReinforceApply, is already covered by
// IsAboutOwnGang.
bool CanLookAt(PushMsgType type) {
  return IsAboutPlace(type) || IsAboutOwnGang(type) || LobbyPanelOf(type) || type == ReceiveSpoils ||
         type == GangGift || type == GangMail || type == ApplyForGang;
}

// Takes the push by value: callers pass the data of a row or of the banner, which may not outlive
// the ClosePopup below.
void LookAtPush(LobbyPushInfo push, const Ref<Component>& from) {
  const PushMsgType type = KindOf(push);
  // Has to come before IsAboutOwnGang, as ReinforceApply fits both. A call from a battle that
  // isn't the alliance's own leads to the place, any other to the alliance's window.
  if (IsAboutPlace(type) || IsCallToFront(push)) {
    ClosePopup(from);
    LookAtPlace(push);
  } else if (IsAboutOwnGang(type)) {
    // Asked before the window is closed, so the player keeps his list when he is only told that
    // this works in the lobby. The next two branches do the same.
    if (GameUtils::IsInBattle()) return TellLobbyOnly();
    ClosePopup(from);
    PanelLobbyManageGang::Open();
    // GangStoreRefresh gets the window without a tab being chosen.
    if (type == ReinforceApply) PanelLobbyManageGang::Instance()->InitTab(PanelLobbyManageGang::GangBattle);
  } else if (const char* panel = LobbyPanelOf(type)) {
    if (GameUtils::IsInBattle()) return TellLobbyOnly();
    ClosePopup(from);
    OpenPopup(panel);
  } else if (type == ReceiveSpoils) {
    if (GameUtils::IsInBattle()) return TellLobbyOnly();
    ClosePopup(from);
    PanelBaggageWindow::Open();
  } else if (type == GangGift) {
    // Leaves the window the push was in open, unlike the branches above.
    PanelMessages::Open();
  } else if (type == GangMail) {
    ShowMailTab(from);
  } else if (type == ApplyForGang) {
    // Without parameters there is no role to ask about, and the click does nothing.
    if (const auto params = ParsePushParams(push))
      CharacterInfoManger::RequestCharacterInfo(params->fromRoleId, "", "");
  }
}

}  // namespace kx
