#pragma once

#include <optional>
#include <set>

#include "app/kx.hpp"
#include "chat/groups/ChatCmdMessage.hpp"

namespace kx {

/// Chat groups, which exist on their members' clients alone: the messaging service knows only a room. Commands keep the
/// clients in step, and each is obeyed only from whom it may come. Ids and names are kept in the role's profile at the
/// service, members and managers in a file on the device.
class ChatGroups : public Component {
  COMPONENT_CLASS(ChatGroups);

 public:
  static constexpr int MAX_GOURP_CHANNEL = 40;   ///< groups and conversations together
  static constexpr size_t MAX_SEND_MEMBER = 25;  ///< in one command

  // What the player does. A group that he is no longer in is left alone.
  void CreateGroup(const std::string& name);
  /// Of the current channel.
  void UpdateGroupName(const std::string& name);
  void Invite(int64_t groupId, int64_t roleId, const std::string& roleName);
  void Kick(int64_t groupId, int64_t roleId, const std::string& roleName);
  void Leave(int64_t groupId);
  void Dissolve(int64_t groupId);
  /// Tells all in the group's room who its members are.
  void Announce(int64_t groupId);
  /// The same before a text, when the last time may have left the room's history.
  void AnnounceWhenDue(int64_t groupId);

  // For the chat service.
  void Reset();
  /// The notice that says what a member has done, in the reader's language. `act` is the text's key and, after a space,
  /// whom or what it was done to. Empty for what is no such notice.
  static std::string DescribeAct(std::string_view act, const std::string& member);
  void OnJoinRoom(ChannelInfoBean& group);
  /// Somebody who is no member has spoken in the room at that time. The manager's client sends him away.
  void TurnAway(const ChannelInfoBean& group, int64_t roleId, int64_t time);
  /// The message's sender has been checked.
  void AddCmdMessage(const RecvMessageBean& bean);
  /// From a room's history, oldest first. Only what is still true of it counts.
  void AddPastCmdMessage(const RecvMessageBean& bean);
  /// Obeys the commands that have come, once there has been a pause.
  void HandleCmdMessage();

 private:
  struct Pending {
    ChatCmdMessage command;
    int64_t sender = 0, target = 0;
    std::optional<int64_t> pastTime = {};  ///< of one from a history
  };
  using Departures = std::set<std::pair<int64_t, int64_t>>;  ///< groups and roles

  void Wake() override;
  static ChannelInfoBean* FindGroup(int64_t groupId);
  static std::vector<ChannelInfoBean> AllGroups();
  static bool IsMaxChannel();

  /// To one role, about these members and that target.
  static void GroupMemberNotify(const ChannelInfoBean& group, ChatCmdType type, std::vector<int64_t> members,
                                int64_t receiver, int64_t target);
  /// Tells all in the group what the player has done, and to whom or what.
  void GroupNotify(int64_t groupId, const std::string& key, const std::string& object = "");

  void Queue(Pending pending);
  static void Accept(const Pending& invitation);
  void Obey(const Pending& pending, ChannelInfoBean& group, Departures& departed);

  void OnProfile(const protocol::messaging::Profile& profile);
  void OnLeaveRoom(const protocol::messaging::Left& left);
  void UpdateUserInfo();
  bool CheckIsNewGroup(int64_t id) const;
  static void SaveLocalChannelMembers();

  std::optional<protocol::messaging::Profile> _userInfo;  ///< none until the service has told it
  std::vector<Pending> _cmdMsgs;
  double _setCmdTime = 0;
};

}  // namespace kx
