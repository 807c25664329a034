#pragma once

#include <string_view>

#include "app/Callback.hpp"
#include "protocol/ls/battlefield.hpp"

/// The boxes on the way out of a battle, which several windows share. Titles are keys of texts.
namespace kx {

/// Asks whether the player gives up. `onAnswer` gets the number of the button, 0 for yes.
void AskToLeaveBattle(std::string_view title, Callback<int> onAnswer);
/// Gives up, under the waiting mask.
void SendLeaveBattle();
/// Tells the player what came of it. When he is out, the box leads to the lobby.
void ShowLeaveReply(const ls::protocol::battlefield::QuitBattlefieldRes::Data& reply, std::string_view waitTitle);
/// Asks whether the client is to start anew.
void AskToReconnect();

/// How long the battle has been running, for analytics.
int32_t BattleRunningSeconds();

}  // namespace kx
