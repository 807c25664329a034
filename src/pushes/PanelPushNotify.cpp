/*
 * Shows new push messages one at a time on a banner. A sync brings only their number, upon which
 * the pushes themselves are asked for; they go into _notifyQueue, or first into
 * _waittingLocalizationList while the texts of their battlefields are loaded. Frame takes the next
 * one only in the Idle state, which returns when the folding tween has finished. Withdraw removes
 * pushes that were dealt with elsewhere from both stores and from the banner. Apart from the
 * display, FollowNews asks for friends and role data when a push tells of a change.
 */
#include "pushes/PanelPushNotify.hpp"

#include <ranges>

#include "app/GameUtils.hpp"
#include "app/device/AudioManager.hpp"
#include "engine/input/input.hpp"
#include "friends/FriendsManager.hpp"
#include "pushes/PanelPushMessages_Msg.hpp"
#include "pushes/push_actions.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::push;
using lobby::protocol::common::LobbySynPoolRep;

// A battleId below 1 names no battlefield, so there are no texts to wait for.
bool CanBeRead(const LobbyPushInfo& push) { return push.battleId < 1 || Localization::IsMapLoaded(push.battleId); }

// A push whose parameters can't be parsed belongs to no battle, and is never withdrawn with one.
bool IsOfBattle(const LobbyPushInfo& push, int64_t battleId) {
  const auto params = ParsePushParams(push);
  return params && params->battleInstanceId == battleId;
}

}  // namespace

COMPONENT(PanelPushNotify) {
  Bind<&Self::_tween, &Self::_message, &Self::OnClick>(type);
  type.Handler("OnFoldBtnClick", &Self::Fold);
}

void PanelPushNotify::Wake() {
  SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRes);
  SocketWorker::AddProtListener<LobbyNewPushInfoRep>(this, &Self::OnNewNotifyRes);
  SocketWorker::AddProtListener<LobbyPushInfoRep>(this, &Self::OnPushInfoRes);
  _tween->onFinished.Add(this, &Self::OnTweenFinished);
}

void PanelPushNotify::OnLobbySynPoolRes(const LobbySynPoolRep::Data& news) {
  if (news.newPushNum < 1) return;
  // The lobby announces them once. What they may have told is in the lists of friends and the role's figures, too.
  Request<LobbyNewPushInfoReq, LobbyNewPushInfoRep>(this, {.count = news.newPushNum}, {.isMasked = false})
      .Else([](int32_t) {
        FriendsManager::RequestFriendList();
        if (GameUtils::IsInLobby()) GameLobbyManager::RequestSynRoleInfo();
      });
}

void PanelPushNotify::OnNewNotifyRes(const LobbyNewPushInfoRep::Data& reply) {
  List<LobbyPushInfo> waiting;
  // Goes through the reply from its end: if A, B and C can all be read, C is shown first.
  for (const LobbyPushInfo& push : reply.lobbyPushInfoList | std::views::reverse) {
    CanBeRead(push) ? _notifyQueue.push_back(push) : void(waiting.Add(push));
  }
  // Comes before the early return and the loading, because what a push has changed doesn't depend
  // on its texts.
  FollowNews(reply.lobbyPushInfoList.Copy());
  if (waiting.IsEmpty()) return;
  // Entered before the loading starts, so the callback finds them however soon it comes.
  for (const LobbyPushInfo& push : waiting) _waittingLocalizationList.Add(push);
  Localization::LoadMaps(BattlefieldsOf(waiting), Callback<>(this, &Self::OnLocalizationLoaded));
}

/// What the player finds in the list first may never come as new.
void PanelPushNotify::OnPushInfoRes(const LobbyPushInfoRep::Data& reply) {
  List<LobbyPushInfo> news = reply.lobbyPushInfoList.Copy();
  news.RemoveIf(std::not_fn(&LobbyPushInfo::isNew));
  FollowNews(std::move(news));
}

void PanelPushNotify::FollowNews(List<LobbyPushInfo> news) {
  // The insert fails for an id that is already known. The same push can come in the reply for new
  // ones and in the full list, and only its first arrival may set off requests.
  news.RemoveIf([this](const LobbyPushInfo& push) { return !_followed.insert(push.id).second; });
  // The lobby tells who has accepted by this push alone.
  if (TellOf(news, {PushMsgType::AgreeFriend})) FriendsManager::RequestFriendList();
  // The role's figures lead into a new alliance's window, and make those of a lost one close.
  const auto membership = {PushMsgType::AgreeApplyForGang, PushMsgType::GangKickOff, PushMsgType::GangDissolve};
  if (GameUtils::IsInLobby() && TellOf(news, membership)) GameLobbyManager::RequestSynRoleInfo();
}

void PanelPushNotify::OnLocalizationLoaded() {
  // Copying and removing use the same test, so exactly those that were queued leave the list. The
  // others stay for a later callback.
  std::ranges::copy_if(_waittingLocalizationList | std::views::reverse, std::back_inserter(_notifyQueue), CanBeRead);
  _waittingLocalizationList.RemoveIf(CanBeRead);
}

void PanelPushNotify::Withdraw(const std::function<bool(const LobbyPushInfo&)>& isAnswered) {
  // There may be no banner in this world, and then there is nothing to withdraw.
  const auto banner = World::Current().First<PanelPushNotify>();
  if (!banner) return;
  std::erase_if(banner->_notifyQueue, isAnswered);
  banner->_waittingLocalizationList.RemoveIf(isAnswered);
  // The message keeps its last push while the banner is folding or idle, so its data alone doesn't
  // say what is on show.
  if (banner->_state == State::Showing && isAnswered(banner->_message->Data())) banner->Fold();
}

void PanelPushNotify::WithdrawApplication(int64_t roleId) {
  Withdraw([roleId](const LobbyPushInfo& push) {
    // Parameters are parsed only for applications. Any other kind gives nullopt and stays.
    const auto params = KindOf(push) == PushMsgType::ApplyForGang ? ParsePushParams(push) : std::nullopt;
    return params && params->fromRoleId == roleId;
  });
}

void PanelPushNotify::WithdrawFormed(const Vector2D& base) {
  Withdraw([&](const LobbyPushInfo& push) {
    return KindOf(push) == PushMsgType::ArmyTroopIsComplete && kxio::Equals(push.pos, base);
  });
}

void PanelPushNotify::WithdrawRuin(const Vector2D& ruin) {
  Withdraw([&](const LobbyPushInfo& push) {
    return KindOf(push) == PushMsgType::ArmyUnderAttack && kxio::Equals(push.pos, ruin);
  });
}

void PanelPushNotify::WithdrawBattle(int64_t battleId) {
  // Remembered for pushes of this battle that arrive later, which Frame then drops. Only the
  // latest battle is kept.
  if (const auto banner = World::Current().First<PanelPushNotify>()) banner->_endedBattle = battleId;
  Withdraw([battleId](const LobbyPushInfo& push) { return IsOfBattle(push, battleId); });
}

void PanelPushNotify::Frame() {
  if (_state == State::Showing) {
    _passTime += World::Current().FrameTime();
    // It doesn't slip away under a finger.
    const bool isPressed = std::ranges::any_of(World::Current().Service<Input>().Touches(), &Touch::isOnWidget);
    // The time runs on during a touch. If a finger is lifted after 7 seconds, the banner folds in
    // the next frame. A touch on any widget holds it, not just one on the banner.
    if (_passTime >= NOTIFY_MAX_STAY_TIME && !isPressed) Fold();
  } else if (_state == State::Idle && !_notifyQueue.empty()) {
    const LobbyPushInfo next = std::move(_notifyQueue.front());
    _notifyQueue.pop_front();
    // A dropped push leaves the state at Idle, so the next frame tries the one after it. The test
    // for 0 keeps pushes whose battleInstanceId is 0 from matching when no battle has ended.
    if (_endedBattle == 0 || !IsOfBattle(next, _endedBattle)) Unfold(next);
  }
}

void PanelPushNotify::Unfold(const LobbyPushInfo& push) {
  _state = State::Showing;
  _passTime = 0;
  _message->SetData(push);
  _message->GetObject().FindDeep("WhereToAnswer")->SetActive(IsQuestion(KindOf(push)));
  // One step below the depth of the tips.
  UIManager::SetDepth(&GetObject(), UIManager::TIP_DEPTH - 1);
  // OnTweenFinished has switched the object off after the last push, so it has to be active again
  // before the tween plays.
  _tween->GetObject().SetActive(true);
  _tween->SetFactor(0);
  _tween->PlayForward();
  AudioManager::Play("menu_message");
}

// Only starts the way back. The state becomes Idle in OnTweenFinished, so no other push unfolds
// while this one is still moving.
void PanelPushNotify::Fold() {
  _state = State::Folding;
  _tween->PlayReverse();
}

void PanelPushNotify::OnTweenFinished() {
  // The tween reports the end of unfolding too, and then the banner has to stay.
  if (_state != State::Folding) return;
  _state = State::Idle;
  _tween->GetObject().SetActive(false);
}

void PanelPushNotify::OnClick() {
  // A second click during the folding does nothing, so a push is opened once. Fold leaves the data
  // of the message alone, and it can still be read afterwards.
  if (_state != State::Showing) return;
  Fold();
  LookAtPush(_message->Data(), this);
}

}  // namespace kx
