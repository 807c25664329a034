#pragma once

#include <memory>
#include <string>

#include "app/kx.hpp"
#include "net/hub/connection.hpp"
#include "protocol/messaging.hpp"

namespace kx {

namespace messaging = protocol::messaging;

/// The way to the instant-messaging service, which carries the chat. Calls return at once, and what comes of them is
/// told by the events, within `Poll`. Before `Init`, and while nobody is signed in, requests come to nothing.
class MessagingService {
 public:
  struct Filtered {
    std::string text;
    bool isAdvertising = false;
  };

  Event<const messaging::SignedIn&> OnLogin;
  Event<> OnLogout;  ///< also when the connection is lost
  Event<const messaging::Joined&> OnJoinRoom;
  Event<const messaging::Left&> OnLeaveRoom;
  Event<const messaging::PostStatus&> OnSendMessageStatus;
  Event<const messaging::Delivery&> OnRecvMessage;
  Event<const messaging::Conversation&> OnConversation;
  Event<const messaging::RoomHistory&> OnRoomHistory;
  Event<const messaging::Contacts&> OnContacts;
  Event<const messaging::Profile&> OnProfile;
  Event<const messaging::Forbidden&> OnForbidden;

  /// The application's key is the service's "host:port".
  void Init(std::string key, std::string secret, int32_t zone);
  bool IsInitialized() const { return !_key.empty(); }

  /// A `messaging::Result`. A sign-in that is still under way gives way to this one.
  int32_t Login(int64_t userId, const std::string& word, const std::string& token);
  void Logout();

  /// Any of the requests of protocol/messaging.hpp.
  template <class Request>
  void Send(const Request& request) {
    if (_isSignedIn) _connection->Send({Request::ID, kxio::Encode(request).GetBytes()});
  }
  /// Gives the number by which the message's status will be told, or 0 when it didn't leave.
  int64_t SendCustomMessage(int64_t recvId, int32_t chatType, kxio::Octets content);

  /// With stars for forbidden phrases.
  static Filtered FilterText(const std::string& text);

  /// While the application is paused, news wait.
  void SetPaused(bool isPaused) { _isPaused = isPaused; }
  /// Once a frame. It tells only so much as a frame can take; of a flood that is more, the oldest messages are lost.
  void Poll();

 private:
  struct Inbox;

  void Tell(const kxio::Frame& frame);

  std::string _key, _secret;
  int32_t _zone = 0;
  std::unique_ptr<kxio::Connection> _connection;
  std::shared_ptr<Inbox> _inbox;  ///< of that connection
  int64_t _userId = 0, _lastRequest = 0;
  bool _isSignedIn = false, _isPaused = false;
  bool _owesLogout = false;
};

}  // namespace kx
