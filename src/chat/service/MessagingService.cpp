/*
 * Carries frames between the messaging service and the chat's events across two threads. The
 * connection's callbacks only put frames into an inbox under a lock; Poll takes them out on the
 * main thread, and Tell decodes them and raises the matching event. Init must come before Login,
 * and requests pass only after the service has accepted the sign-in.
 */
#include "chat/service/MessagingService.hpp"

#include <algorithm>
#include <deque>
#include <mutex>
#include <optional>

#include "base/arrival.hpp"
#include "base/text.hpp"
#include "chat/ForbidenPhaseManager.hpp"

namespace kx {
namespace {

constexpr int NEWS_A_FRAME = 100;
constexpr size_t MAX_WAITING_NEWS = 2000;

template <class News>
bool TellIfIts(const Event<const News&>& event, const kxio::Frame& frame) {
  if (frame.id == News::ID) event(kxio::Decode<News>(frame.body));
  return frame.id == News::ID;
}

}  // namespace

/// What the network thread leaves for the main thread.
struct MessagingService::Inbox {
  void Put(kxio::Frame frame) {
    std::lock_guard hold(lock);
    // When the inbox is full, the oldest chat message makes room, so that sign-in answers and the
    // connection's end survive. Only if no message is waiting does the front go.
    if (news.size() >= MAX_WAITING_NEWS) {
      const auto oldest = std::ranges::find(news, messaging::Delivery::ID, [](auto& one) { return one.frame.id; });
      news.erase(oldest == news.end() ? news.begin() : oldest);
    }
    news.push_back({std::move(frame)});
  }

  std::optional<kxio::Frame> Take() {
    std::lock_guard hold(lock);
    // A front that doesn't count yet holds back all behind it, which keeps the order of arrival.
    if (news.empty() || !news.front().arrival.Counts()) return {};
    kxio::Frame frame = std::move(news.front().frame);
    news.pop_front();
    return frame;
  }

  static constexpr int32_t END = 0;  ///< the id of the frame that stands for the connection's end

  struct News {
    kxio::Frame frame;
    base::Arrival arrival = {};
  };

  std::mutex lock;
  std::deque<News> news;
};

void MessagingService::Init(std::string key, std::string secret, int32_t zone) {
  _key = std::move(key);
  _secret = std::move(secret);
  _zone = zone;
}

int32_t MessagingService::Login(int64_t userId, const std::string& word, const std::string& token) {
  if (!IsInitialized()) return messaging::Result::Unreachable;
  if (_isSignedIn) return messaging::Result::AlreadySignedIn;
  _owesLogout = false;
  _userId = userId;
  // Each connection gets its own inbox, which its callbacks keep alive. Whatever a former
  // connection still delivers lands in an inbox that Poll no longer reads.
  _inbox = std::make_shared<Inbox>();
  _connection = std::make_unique<kxio::Connection>(
      _key, kxio::Connection::Events{.onFrame = [inbox = _inbox](kxio::Frame frame) { inbox->Put(std::move(frame)); },
                                     .onTrouble =
                                         [inbox = _inbox](auto, auto&) {
                                           inbox->Put({Inbox::END, {}});
                                         }});
  const messaging::SignIn request{_secret, _zone, userId, word, token};
  // This goes straight to the connection, because Send drops everything until the sign-in is
  // confirmed.
  _connection->Send({request.ID, kxio::Encode(request).GetBytes()});
  return messaging::Result::Success;
}

void MessagingService::Logout() {
  // Only a confirmed sign-in owes a notice. A second call before the next Poll finds the flag
  // already false, and the |= keeps the debt.
  _owesLogout |= std::exchange(_isSignedIn, false);
  _connection.reset();
  _inbox.reset();
}

int64_t MessagingService::SendCustomMessage(int64_t recvId, int32_t chatType, kxio::Octets content) {
  if (!_isSignedIn) return 0;
  // Numbers start at 1, which leaves 0 free for a message that didn't leave.
  Send(messaging::Post{++_lastRequest, chatType, recvId, std::move(content)});
  return _lastRequest;
}

MessagingService::Filtered MessagingService::FilterText(const std::string& text) {
  const std::string lower = ToLower(text);
  const bool hasLink = lower.find("://") != lower.npos || lower.find("www.") != lower.npos;
  return {ForbidenPhaseManager::ReplaceForbidenPhase(text), hasLink};
}

void MessagingService::Poll() {
  if (_isPaused) return;
  if (std::exchange(_owesLogout, false)) OnLogout();
  // The inbox is checked at each turn, since a handler may log out and so reset it.
  for (int told = 0; told < NEWS_A_FRAME && _inbox; ++told) {
    const std::optional<kxio::Frame> frame = _inbox->Take();
    if (!frame) return;
    Guard("messaging service", [&] { Tell(*frame); });
  }
}

void MessagingService::Tell(const kxio::Frame& frame) {
  if (frame.id == Inbox::END) {
    const bool wasSignedIn = _isSignedIn;
    Logout();
    // An end before the answer to the sign-in is told as a failed login. After it, Logout has
    // noted the debt, and the next Poll tells OnLogout.
    if (!wasSignedIn) OnLogin({messaging::Result::Unreachable, _userId});
  } else if (frame.id == messaging::SignedIn::ID) {
    const auto result = kxio::Decode<messaging::SignedIn>(frame.body);
    _isSignedIn = result.code == messaging::Result::Success;
    if (!_isSignedIn) Logout();
    OnLogin(result);
  } else {
    // The chain stops at the first event whose id fits; a frame that fits none is passed over.
    const auto tell = [&](const auto&... events) { (TellIfIts(events, frame) || ...); };
    tell(OnRecvMessage, OnSendMessageStatus, OnJoinRoom, OnLeaveRoom, OnConversation, OnRoomHistory, OnContacts,
         OnProfile, OnForbidden);
  }
}

}  // namespace kx
