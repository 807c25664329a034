#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "protocol/common.hpp"
#include "protocol/lobby/push_kinds.hpp"

// How push messages are named, sorted and read: the same for the list, the banner and the settings.
namespace kx {

using lobby::protocol::push::PushMsgType;
using lobby::protocol::push::PushParams;
using protocol::common::LobbyPushInfo;

enum class PushMsgGroup : int32_t { None, Lobby, Battle, Gang, Other, System, Affaris };

inline PushMsgType KindOf(const LobbyPushInfo& push) { return static_cast<PushMsgType>(push.type); }
/// Whether one of them is of these kinds, so that a screen that shows what they tell of is out of date.
bool TellOf(const List<LobbyPushInfo>& pushes, std::initializer_list<PushMsgType> kinds);

/// Empty for a kind that neither the client nor the table has words for.
std::string GetPushTitle(PushMsgType type);
/// Some messages say more in their titles than their kind does.
std::string GetPushTitle(const LobbyPushInfo& push);
std::string GetMsgSpriteName(PushMsgType type);
/// Always one that has a tab.
PushMsgGroup GetMsgGroup(PushMsgType type);
/// The name of a battlefield, followed by the number of its copy where there is one.
std::string GetBattleName(int32_t protoId, int64_t id);
/// Whether the settings list it.
bool CanSwitch(PushMsgType type);

/// None, with a line in the log, when they are no JSON object.
std::optional<PushParams> ParsePushParams(const LobbyPushInfo& push);
/// The battlefields whose texts have to be loaded before these can be read, each once.
std::vector<int32_t> BattlefieldsOf(const List<LobbyPushInfo>& pushes);

}  // namespace kx
