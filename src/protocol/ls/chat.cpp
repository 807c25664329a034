/*
 * Adds the four chat messages to the caller's table, although the header notes that nobody uses
 * them.
 */
#include "protocol/ls/chat.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::chat {

void Register(ProtocolRows& rows) {
  rows.Add<CLSendMessage>();
  rows.Add<LCSendMessageRes>();
  rows.Add<LCRecvMessage>();
  rows.Add<NotifyYourGangChatUrlChanged>();
}

}  // namespace kx::ls::protocol::chat
