#pragma once

#include "net/record.hpp"
#include "protocol/common.hpp"

namespace kx::ls::protocol::chat {

// Chat runs over the messaging service; these four are known, and used by nobody.

/// Says something.
struct CLSendMessage {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1901);
  struct Data {
    int64_t roleId = 0;
    int32_t level = 0;
    int32_t battleId = 0;
    uint8_t channel = 0;
    int64_t toRoleId = -1;
    Text toRoleName;
    Text message;
    int32_t msgType = 0;
    int32_t fromRoleType = 0;
    Vector2D pos;
    int32_t fromCampId = 0;
    Text fromGangBadge;
    int32_t fromGangFlagLevel = 0;
  };
};

/// Whether it was said.
struct LCSendMessageRes {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1902);
  struct Data {
    int32_t result = 0;
    Text errmsg;
  };
};

/// What others say.
struct LCRecvMessage {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1903);
  struct Data {
    List<RecvMessageBean> msgs;
  };
};

/// The alliance's chat has moved.
struct NotifyYourGangChatUrlChanged {
  static constexpr int32_t PROTOCOL_TYPE = Id(11, 1904);
  struct Data {
    int64_t gangId = 0;
    Text gangChatUrl;
    Text gangName;
  };
};

void Register(ProtocolRows& rows);

}  // namespace kx::ls::protocol::chat
