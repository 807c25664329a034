#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>

#include "app/kx.hpp"
#include "base/clock.hpp"
#include "net/hub/handoff.hpp"
#include "net/protocol.hpp"

namespace kx {

/// The scene's connections to all servers. What arrives is handed to the listeners of its message once a frame, before
/// anything else of the game runs.
///
///     SocketWorker::AddProtListener<AuthRep>(this, &Self::OnAuthRep);
///     SocketWorker::Send<AuthReq>({.username = name, .wid = wid});
class SocketWorker : public SceneSingleton<SocketWorker> {
  COMPONENT_CLASS(SocketWorker);

 public:
  SocketWorker();
  ~SocketWorker() override;

  // The lobby server, as the gateway told it.
  static inline auto& _ServerIP = PerWorld<std::string>();
  static inline auto& _ServerPort = PerWorld<int32_t>();

  // Listeners belong to the whole program: they can be added before there is a hub, last across scenes, and go with
  // their object. One that is added again moves to the end.
  static void AddProtListener(int32_t pid, const ProtocolDelegate& listener);
  static void RemoveProtListener(int32_t pid, const ProtocolDelegate& listener);
  template <class Message, class Target, class Method>
  static void AddProtListener(Target* target, Method method) {
    AddProtListener(Message::PROTOCOL_TYPE, Listener<Message>(target, method));
  }
  template <class Message, class Target, class Method>
  static void RemoveProtListener(Target* target, Method method) {
    RemoveProtListener(Message::PROTOCOL_TYPE, Listener<Message>(target, method));
  }

  /// All messages by their ids.
  static const std::unordered_map<int32_t, ProtocolItem>& ProtsMap();
  /// Null for an unknown id.
  static IProtocol* TryGetProtocol(int32_t pid);

  /// Sends a message to the server that handles it, over the channel where that server expects it. Gives the number of
  /// the HTTP request that it makes; 0 when it takes a socket.
  template <class Message>
  static uint32_t Send(typename Message::Data data) {
    return Send(std::move(data), Message::PROTOCOL_TYPE);
  }
  static uint32_t Send(const SharedRecord& data, int32_t pid);
  /// Which HTTP request the message answers whose listeners are being called; 0 when it came over a socket.
  static uint32_t Answered() { return _answered; }
  /// The number of the latest HTTP request.
  static uint32_t Posted();
  /// Tells the number of an HTTP request whose answer all listeners have got.
  static inline auto& OnAnswered = PerWorld<Event<uint32_t>>();
  /// Tells the number of an HTTP request that gets no answer: the connection broke, or took too long.
  static inline auto& OnUnanswered = PerWorld<Event<uint32_t>>();

  // The channels by name. An unknown id is left alone.
  void SendProtocol(const SharedRecord& data, int32_t pid);
  uint32_t SendHttpProtocol(const SharedRecord& data, int32_t pid, bool isLobby);
  uint32_t SendHttpSync(const SharedRecord& data, int32_t pid);
  uint32_t SendHttpChat(const SharedRecord& data, int32_t pid);
  void SendKick(const SharedRecord& data, int32_t pid);
  /// Connects to a battle server for this one message.
  void SendOnceProtocol(const SharedRecord& data, int32_t pid, const std::string& address);

  /// Gets the reply and "", or nothing and what went wrong.
  using ReplyCallback = std::function<void(const SharedRecord& reply, const std::string& error)>;
  /// Asks the lobby and gives the reply to `onReceive`; to the listeners where there is none. The caller runs the task.
  static Task SendWWWProtocol(SharedRecord data, int32_t pid, NetChannelType channel, ReplyCallback onReceive = {});

  /// Begins to connect to "host:port". Nothing can be sent before `BattleConnected`.
  void ConnectBattleField(const std::string& address);
  void DisconnectBattleField();
  void ConnectKick(const std::string& address);
  void DisconnectKick();
  bool BattleConnected() const;
  /// Whether there is no connection to a battle server, and none under way.
  bool IsBattleLost() const;
  bool KickConnected() const;

  /// `roleId` says whose requests will follow; it is "" for a player without a role.
  void ConnectLobby(const std::string& roleId);
  void ConnectLobbySync(const std::string& ip, int32_t port, const std::string& roleId);
  void ConnectHttpChat(const std::string& ip, int32_t port, const std::string& roleId);
  void DisconnectChat() { _chatConnected = false; }
  bool LobbyConnected() const { return _lobbyConnected; }
  bool ChatConnected() const { return _chatConnected; }

  /// A running copy of a battlefield.
  struct BattleCopy {
    std::string address;  ///< of its server
    int32_t id = 0;
  };
  /// Takes the role out of battles, one after the other. A server that gives no answer is passed over.
  void KickOutFromBattle(int64_t roleId, const std::vector<BattleCopy>& copies);

  /// Hands a message's body to its listeners. What they throw is logged.
  static void ProcessProtocol(std::span<const uint8_t> data, int32_t pid);

  /// Answers in place of the servers while the tutorial's battle runs (`GameLobbyManager::IsTeachBattle`).
  static inline auto& CheckSendProtocol = PerWorld<std::function<void(int32_t pid, const SharedRecord& data)>>();

  /// Writes messages to the log with all they say, as the testers' switches "ShowLog" and "DoubleTapUpgrade" together
  /// do.
  static inline auto& IsTracing = PerWorld<bool>();

 protected:
  void Wake() override;
  void Gone() override;

 private:
  struct Channels;
  struct FrameWork;

  template <class Message, class Target, class Method>
  static ProtocolDelegate Listener(Target* target, Method method) {
    using Data = typename Message::Data;
    static_assert(
        std::invocable<Method, Target*, const Data&> || std::invocable<Method, Target*, std::shared_ptr<Data>>,
        "the method takes another message");
    return ProtocolDelegate(target, method);
  }

  /// Whether the tutorial took the message.
  static bool IsDiverted(const SharedRecord& data, int32_t pid);
  uint32_t SendToHttpChannel(const SharedRecord& data, int32_t pid, NetChannelType channel);

  void HandleArrivals();
  void HandleResult(const SocketState& state);
  /// Returns false when the client starts anew, which ends the handling of errors.
  bool HandleError(const NetErrorResult& error);
  static void ReportLostConnection();
  static void TraceProtocol(int32_t pid, bool send, const SharedRecord& record);

  void OnEnterBattle(const SharedRecord& reply);
  void OnBattleClose(const SharedRecord&) { _isInBattle = false; }
  void OnQuitBattle(const SharedRecord& reply);
  void OnKicked(const SharedRecord&) { _isKickAnswered = true; }
  Task KickOut();

  static inline auto& _isTracing = PerWorld<bool>();  ///< in this frame
  static inline auto& _answered = PerWorld<uint32_t>();

  std::unique_ptr<Channels> _channels;
  bool _lobbyConnected = false;
  bool _chatConnected = false;
  bool _isInBattle = false;                  ///< signed in to a battle: a lost connection is an error
  double _stoodStill = Clock::StoodStill();  ///< in the latest frame

  struct Kick {
    int64_t roleId;
    BattleCopy copy;
  };
  std::deque<Kick> _kicks;
  Task _kickTask;
  bool _isKickAnswered = false;
};

}  // namespace kx
