#pragma once

#include "pushes/push_kinds.hpp"

// What the player can do with a push message: look where it leads to in the list and on the banner, answer in the list.
namespace kx {

/// Whether messages of this kind wait to be accepted or refused.
bool IsQuestion(PushMsgType type);
/// Sends the player's choice to whoever takes it. Returns whether the message is done with and leaves the list.
bool AnswerPush(const LobbyPushInfo& push, bool accept);

/// Has an open list show whether a question still stands after all, also once the line is back. Nobody else asks: what
/// the lobby has listed once isn't new any more.
void AskForPushes();

/// Whether they lead to a place or a window.
bool CanLookAt(PushMsgType type);
/// Goes there. The popup around `from`, if there is one, closes where it would be in the way.
void LookAtPush(LobbyPushInfo push, const Ref<Component>& from);

}  // namespace kx
