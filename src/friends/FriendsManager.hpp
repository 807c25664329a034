#pragma once

#include <string>

#include "app/kx.hpp"
#include "protocol/lobby/social.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

using lobby::protocol::social::LobbyFriendResume;

enum class GroupType : int32_t { FriendList = 1, BlackList = 2 };

/// The player's friends and his black list, as the lobby last reported them. The lists last across scenes; the manager
/// of the lobby or the battle keeps them up to date. Names are given as players wrote them: `Text::Stored`.
class FriendsManager : public SceneSingleton<FriendsManager> {
  COMPONENT_CLASS(FriendsManager);

 public:
  // Empty until the lobby has answered.
  static const List<LobbyFriendResume>& FriendList() { return _data.friendsList; }
  static const List<LobbyFriendResume>& BlackList() { return _data.blackList; }
  static bool IsInFriendList(int64_t playerId);
  static bool IsInFriendList(const std::string& playerName);
  static bool IsInBlack(int64_t playerId);
  static bool IsInBlack(const std::string& playerName);
  static int32_t GetOnlineCount();

  static void RequestFriendList();
  /// The other player gets a push message, which he answers by `ResponseAddFriend`.
  static void RequestAddFriend(const std::string& targetName);
  static void ResponseAddFriend(int64_t msgId, bool agree);
  static void RequestAddBlack(const std::string& targetName);
  /// From whichever list holds the role.
  static void RequestRemovePlayer(int64_t targetId);

  static inline auto& OnFriendsOnlineCountChange = PerWorld<Event<int32_t>>();
  static inline auto& OnList = PerWorld<Event<>>();        ///< both lists have come anew
  static inline auto& OnChange = PerWorld<Event<bool>>();  ///< a change was answered: whether it was made

 private:
  using LobbyFriendListRes = lobby::protocol::social::LobbyFriendListRes;
  using LobbyFriendRes = lobby::protocol::social::LobbyFriendRes;

  void Wake() override;
  void OnLobbyFriendListRes(const LobbyFriendListRes::Data& reply);
  void OnLobbyFriendRes(const LobbyFriendRes::Data& reply);
  static void Apply(int32_t flag, const LobbyFriendResume& player);
  void CountOnline();

  static inline auto& _data = PerWorld<LobbyFriendListRes::Data>();
  AnswerOrder _order;
  int32_t _onlineCount = 0;  ///< as last announced
};

}  // namespace kx
