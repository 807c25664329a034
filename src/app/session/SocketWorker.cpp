/*
 * Carries the client's messages to the servers and their replies back to listeners. `Send` picks
 * the way by the message id: TCP for the battle and for kicks, HTTP for the lobby, its sync and
 * the sign-in; chat has its own method. What the channels receive gathers in one shared `HandOff`,
 * which `HandleArrivals` empties once a frame, so listeners run in the frame's network stage.
 * During the tutorial's battle most messages are diverted to the tutorial. `_isInBattle` decides
 * whether a lost battle connection is reported, and kicks wait in a queue that one task works off.
 */
#include "app/session/SocketWorker.hpp"

#include <algorithm>

#include "app/session/ConnectErrorCode.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/testers/Cheater.hpp"
#include "base/clock.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "net/hub/http_channels.hpp"
#include "net/hub/tcp_channel.hpp"
#include "net/hub/trace.hpp"
#include "protocol/chat.hpp"
#include "protocol/client.hpp"
#include "protocol/gate.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/ls/area.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/role.hpp"
#include "protocol/ls/view.hpp"
#include "protocol/registry.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using gate::protocol::gate::KeepAlive;
using gate::protocol::gate::KickBattleFromLobbyReq;
using gate::protocol::gate::KickBattleFromLobbyRes;
using lobby::protocol::common::LobbySynPoolRep;
using lobby::protocol::common::LobbySynPoolReq;
using ls::protocol::battlefield::NotifyBattlefieldClose;
using ls::protocol::battlefield::QuitBattlefieldRes;
using ls::protocol::role::EnterBattleFromLobbyRep;

/// These come all the time and would hide the others.
constexpr int32_t _ignoTrace[] = {
    KeepAlive::PROTOCOL_TYPE,
    client::protocol::MapObjectsStateReq::PROTOCOL_TYPE,
    client::protocol::MapObjectsStateRes::PROTOCOL_TYPE,
    LobbySynPoolReq::PROTOCOL_TYPE,
    LobbySynPoolRep::PROTOCOL_TYPE,
    chat::protocol::SynRedPointReq::PROTOCOL_TYPE,
    chat::protocol::SynRedPointRep::PROTOCOL_TYPE,
    client::protocol::ChangeViewSet::PROTOCOL_TYPE,
    client::protocol::ChangeViewRes::PROTOCOL_TYPE,
    client::protocol::SynTerritoryInfo::PROTOCOL_TYPE,
    client::protocol::NotifyChange::PROTOCOL_TYPE,
    ls::protocol::view::ShortcutInfoReq::PROTOCOL_TYPE,
    ls::protocol::view::ShortcutInfoRes::PROTOCOL_TYPE,
    ls::protocol::army::CollectionResourceRes::PROTOCOL_TYPE,
};

// The services that messages belong to, by the upper half of their ids.
constexpr int32_t AUTHENTICATION = 10;
constexpr int32_t LOBBY = 20;

/// How long a battle's server may take to let a role go.
constexpr double KICK_SECONDS = 10;

// An empty role id leaves out the query, which is the form used before a role is known.
std::string Url(const std::string& host, int32_t port, const std::string& roleId) {
  const std::string url = fmt::format("http://{}:{}", host, port);
  return roleId.empty() ? url : url + "?roleid=" + roleId;
}

// `otherwise` stands in for ids that the table doesn't have, so that logging works for unknown
// messages too.
std::string NameOf(int32_t pid, const char* otherwise) {
  const auto& table = SocketWorker::ProtsMap();
  const auto found = table.find(pid);
  return found == table.end() ? otherwise : found->second.name;
}

bool ShallTrace() {
  // Without `IsTracing`, both cheats have to be set.
  return SocketWorker::IsTracing || (Cheater::GetValue(Cheater::KEY_ShowLog) && Cheater::GetValue("DoubleTapUpgrade"));
}

}  // namespace

// The connections of one hub. Its definition stays in this file, so that the header needs none of
// the channel types.
struct SocketWorker::Channels {
  // Has to be declared before the channels: members are initialized in the order of declaration,
  // and all three are built with it.
  std::shared_ptr<HandOff> handOff = std::make_shared<HandOff>();
  TcpChannel battle{NetChannelType::Battle, handOff};
  TcpChannel kick{NetChannelType::Lobby2Battle, handOff};
  HttpChannels http{handOff};

  void Send(TcpChannel& channel, const SharedRecord& data, int32_t pid) {
    // An unknown id is dropped without a word.
    const IProtocol* protocol = TryGetProtocol(pid);
    if (!protocol) return;
    try {
      channel.Send({pid, protocol->Marshal(data).GetBytes()});
    } catch (const std::exception& error) {
      // A failure here is queued like a network error, so the sender sees no exception and the
      // report comes out with the other arrivals.
      handOff->SyncError({std::string("BeginSend error: ") + error.what(), channel.Type(), -1, pid});
    }
  }
};

/// The hub's part in every frame, whichever scene's hub it is.
struct SocketWorker::FrameWork {
  // A service of the world, so it is registered once even though hubs come and go with their
  // scenes.
  explicit FrameWork(World& world) {
    world.On(Stage::Network, [] {
      // Looked up anew in every frame. Capturing a hub would leave a dangling one behind after a
      // change of scene.
      if (const auto hub = Instance()) hub->HandleArrivals();
    });
  }
};

COMPONENT(SocketWorker) {}

SocketWorker::SocketWorker() : _channels(std::make_unique<Channels>()) {}
// Defined here because destroying the `unique_ptr` needs the full type of `Channels`.
SocketWorker::~SocketWorker() = default;

void SocketWorker::Wake() {
  World::Current().Service<FrameWork>();
  // Set already now, so that messages sent before the first `HandleArrivals` follow the switch
  // too.
  _isTracing = ShallTrace();
  AddProtListener<EnterBattleFromLobbyRep>(this, &Self::OnEnterBattle);
  AddProtListener<NotifyBattlefieldClose>(this, &Self::OnBattleClose);
  // Being thrown out ends the battle for this player just as its closing does, so both share one
  // handler.
  AddProtListener<ls::protocol::area::NotifyURKicked>(this, &Self::OnBattleClose);
  AddProtListener<QuitBattlefieldRes>(this, &Self::OnQuitBattle);
  AddProtListener<KickBattleFromLobbyRes>(this, &Self::OnKicked);
}

// Ends all connections of this hub. Whatever reaches for a channel must not be called afterwards,
// as `_channels` is null from here on.
void SocketWorker::Gone() { _channels.reset(); }

// The messages.

const std::unordered_map<int32_t, ProtocolItem>& SocketWorker::ProtsMap() {
  // Built on the first call and kept for the rest of the program, so pointers to its protocols
  // stay valid.
  static const auto table = [] {
    std::vector<ProtocolItem> rows;
    ProtocolConfig::LoadPrococols(rows);
    std::unordered_map<int32_t, ProtocolItem> byId;
    for (ProtocolItem& row : rows) {
      const int32_t id = row.id;
      // `emplace` keeps the first row of an id; a later one with the same id is ignored.
      byId.emplace(id, std::move(row));
    }
    return byId;
  }();
  return table;
}

IProtocol* SocketWorker::TryGetProtocol(int32_t pid) {
  const auto found = ProtsMap().find(pid);
  return found == ProtsMap().end() ? nullptr : found->second.p.get();
}

void SocketWorker::AddProtListener(int32_t pid, const ProtocolDelegate& listener) {
  IProtocol* protocol = TryGetProtocol(pid);
  if (!protocol) return;
  // Removing first makes repeated registration harmless: a listener added twice is still called
  // once per message.
  protocol->RemoveReciveListener(listener);
  protocol->AddReciveListener(listener);
}

void SocketWorker::RemoveProtListener(int32_t pid, const ProtocolDelegate& listener) {
  if (IProtocol* protocol = TryGetProtocol(pid)) protocol->RemoveReciveListener(listener);
}

void SocketWorker::ProcessProtocol(std::span<const uint8_t> data, int32_t pid) {
  const IProtocol* protocol = TryGetProtocol(pid);
  // Unlike when sending, an unknown id is logged here, as the server has sent something that this
  // client can't read.
  if (!protocol) return Log::Error("Can't found protocol of id {}", pid);
  try {
    const SharedRecord record = protocol->Unmarshal(data);
    TraceProtocol(pid, false, record);
    protocol->Process(record);
  } catch (...) {
    // The bare `throw` raises the caught exception again inside `Guard`, which gets the protocol's
    // name with it. That works only while this catch block is active. One bad message thus doesn't
    // stop those behind it.
    Guard(NameOf(pid, ""), [] { throw; });
  }
}

void SocketWorker::TraceProtocol(int32_t pid, bool send, const SharedRecord& record) {
  if (!_isTracing || std::find(std::begin(_ignoTrace), std::end(_ignoTrace), pid) != std::end(_ignoTrace)) return;
  // Writing out a record may fail as well, and that must not keep the message from being sent or
  // processed.
  Guard("trace", [&] {
    Log::Info("{}{} at time {:.3f} {}", send ? "<<-- Send " : "-->> Recive ", NameOf(pid, ""), Clock::RealTime(),
              Trace(record));
  });
}

// Sending.

uint32_t SocketWorker::Send(const SharedRecord& data, int32_t pid) {
  SocketWorker& hub = *Instance();
  // The service is the upper half of the id: 1310725 is 20 * 65536 + 5, so the shift gives 20, the
  // lobby.
  const int32_t service = pid >> 16;
  // Tested before the services, because the sync has a channel of its own and isn't diverted
  // during the tutorial.
  if (pid == LobbySynPoolReq::PROTOCOL_TYPE) return hub.SendHttpSync(data, pid);
  if (service == LOBBY || service == AUTHENTICATION) return hub.SendHttpProtocol(data, pid, true);
  pid == KickBattleFromLobbyReq::PROTOCOL_TYPE ? hub.SendKick(data, pid) : hub.SendProtocol(data, pid);
  // 0 means that there is no request number, as TCP messages aren't matched with a reply here.
  return 0;
}

uint32_t SocketWorker::Posted() { return HttpChannels::Posted(); }

bool SocketWorker::IsDiverted(const SharedRecord& data, int32_t pid) {
  if (!GameLobbyManager::IsTeachBattle) return false;
  // The hook takes precedence over the tutorial's manager. With neither there the message is
  // dropped, but the answer is still true, so nothing reaches a server.
  if (CheckSendProtocol) {
    CheckSendProtocol(pid, data);
  } else if (const auto tutorial = TeachBattleManager::Instance()) {
    tutorial->CheckSendProtocol(pid, data);
  }
  return true;
}

void SocketWorker::SendProtocol(const SharedRecord& data, int32_t pid) {
  if (IsDiverted(data, pid)) return;
  _channels->Send(_channels->battle, data, pid);
}

// Not diverted, unlike battle messages.
void SocketWorker::SendKick(const SharedRecord& data, int32_t pid) { _channels->Send(_channels->kick, data, pid); }

void SocketWorker::SendOnceProtocol(const SharedRecord& data, int32_t pid, const std::string& address) {
  const IProtocol* protocol = TryGetProtocol(pid);
  if (!protocol) return;
  // An open connection to the same address is used up instead of opening a second one, and is
  // closed after the message.
  if (KickConnected() && _channels->kick.Address() == address) {
    SendKick(data, pid);
    return DisconnectKick();
  }
  _channels->kick.SendOnce({pid, protocol->Marshal(data).GetBytes()}, address, _ServerIP);
}

// Returns the number of the request, or 0 when the message was diverted or its id is unknown.
uint32_t SocketWorker::SendHttpProtocol(const SharedRecord& data, int32_t pid, bool isLobby) {
  if (IsDiverted(data, pid)) return 0;
  return SendToHttpChannel(data, pid, isLobby ? NetChannelType::Lobby : NetChannelType::Battle2Lobby);
}

uint32_t SocketWorker::SendHttpChat(const SharedRecord& data, int32_t pid) {
  if (IsDiverted(data, pid)) return 0;
  return SendToHttpChannel(data, pid, NetChannelType::Chat);
}

uint32_t SocketWorker::SendHttpSync(const SharedRecord& data, int32_t pid) {
  return SendToHttpChannel(data, pid, NetChannelType::LobbySync);
}

uint32_t SocketWorker::SendToHttpChannel(const SharedRecord& data, int32_t pid, NetChannelType channel) {
  const IProtocol* protocol = TryGetProtocol(pid);
  if (!protocol) return 0;
  // The first message may come before any sign-in, so the lobby's url is then set without a role.
  // Sync and chat aren't covered by this; their urls come from their own connect methods.
  if (!_channels->http.HasUrl(NetChannelType::Lobby)) ConnectLobby("");
  kxio::Frame frame = {pid, protocol->Marshal(data).GetBytes()};
  if (IsTracing) TraceProtocol(pid, true, data);  // testers see the replies alone
  return _channels->http.Post(channel, std::move(frame));
}

// Sends one message outside the channels and waits for its reply. `data` and `onReceive` are taken
// by value because the coroutine outlives the call. `channel` serves the error log alone.
Task SocketWorker::SendWWWProtocol(SharedRecord data, int32_t pid, NetChannelType channel, ReplyCallback onReceive) {
  const auto find = [](int32_t id) {
    IProtocol* protocol = TryGetProtocol(id);
    if (!protocol) throw std::runtime_error(fmt::format("Can't found protocol of id {}", id));
    return protocol;
  };
  // Kept outside the `try`, so that the log and the callback share one path after any failure.
  std::string problem;
  try {
    std::string bytes;
    AppendFrame(bytes, pid, find(pid)->Marshal(data).Used());
    const auto request = HttpChannels::Client().Post(Url(_ServerIP, _ServerPort, ""), std::move(bytes));
    TraceProtocol(pid, true, data);
    co_await Until([&] { return request->IsDone(); });

    if (!request->Error().empty()) throw std::runtime_error(request->Error());
    kxio::Frame frame;
    try {
      frame = ParseFrame(request->Bytes());
    } catch (const FrameError&) {
      // Replaces the parser's error by one that names the message sent, since an unreadable reply
      // has no id of its own.
      throw std::runtime_error(fmt::format("Bad receive size when sending {}", pid));
    }
    const IProtocol* protocol = find(frame.id);
    // With a callback the reply goes to it alone and listeners don't hear of it; without one it
    // takes the usual way.
    if (onReceive) {
      const SharedRecord reply = protocol->Unmarshal(frame.body);
      TraceProtocol(frame.id, false, reply);
      onReceive(reply, "");
    } else {
      ProcessProtocol(frame.body, frame.id);
    }
    co_return;
  } catch (const std::exception& error) {
    problem = error.what();
  }
  Log::Error("Send www protocol error ,pid:{}, pName:{},channel:{},error:{}", pid, NameOf(pid, "Unkonwn"),
             kxio::NameOf(channel), problem);
  // An empty record together with a text means failure; a success comes with an empty text.
  if (onReceive) onReceive({}, problem);
}

// Connections.

bool SocketWorker::BattleConnected() const { return _channels->battle.IsConnected(); }
bool SocketWorker::IsBattleLost() const { return _channels->battle.IsIdle(); }
bool SocketWorker::KickConnected() const { return _channels->kick.IsConnected(); }

void SocketWorker::ConnectBattleField(const std::string& address) {
  // Stays false until the server lets the role in. A connection lost before that is left to
  // whoever waits for it, and isn't reported here.
  _isInBattle = false;
  _channels->battle.Connect(address, _ServerIP);
}

void SocketWorker::DisconnectBattleField() {
  // Cleared before the connection is closed, so that its loss isn't reported to the player as an
  // error.
  _isInBattle = false;
  if (BattleConnected()) _channels->battle.Disconnect();
}

void SocketWorker::ConnectKick(const std::string& address) {
  Log::Info("kick {}", address);
  _channels->kick.Connect(address, _ServerIP);
}

void SocketWorker::DisconnectKick() {
  if (KickConnected()) _channels->kick.Disconnect();
}

void SocketWorker::ConnectLobby(const std::string& roleId) {
  const std::string url = Url(_ServerIP, _ServerPort, roleId);
  _channels->http.SetUrl(NetChannelType::Lobby, url);
  // Both channels lead to the same url; they differ only in the channel that a request is counted
  // under.
  _channels->http.SetUrl(NetChannelType::Battle2Lobby, url);
  // A url without a role doesn't count as connected to the lobby.
  _lobbyConnected = !roleId.empty();
  Log::Info("====== Set lobby url: {} ======", url);
}

void SocketWorker::ConnectLobbySync(const std::string& ip, int32_t port, const std::string& roleId) {
  _channels->http.SetUrl(NetChannelType::LobbySync, Url(ip, port, roleId));
}

void SocketWorker::ConnectHttpChat(const std::string& ip, int32_t port, const std::string& roleId) {
  _channels->http.SetUrl(NetChannelType::Chat, Url(ip, port, roleId));
  _chatConnected = true;
}

// What arrives.

void SocketWorker::HandleArrivals() {
  // Read again in every frame, so that the cheats take effect while the game runs.
  _isTracing = ShallTrace();
  _channels->http.PostWaiting();
  // Takes the whole batch at once. What comes in while it is handled waits for the next frame.
  const HandOff::Lists arrived = _channels->handOff->Take();
  // Who has slept hears of no connection that was lost meanwhile, but joins his battle anew.
  const double stoodStill = Clock::StoodStill(), time = stoodStill - std::exchange(_stoodStill, stoodStill);
  if (time > 0) {
    // On a restart the batch is dropped, lost connections included.
    if (GameLobbyManager::RestartAfterAbsence(time)) return;
    GameLobbyManager::OnBattlesChange();  // the lobby counts their times by frames, and has missed some
  }
  for (const SocketState& state : arrived.results) {
    // A listener may have retired this hub, as by a change of scene. The rest of the batch is then
    // no longer its concern.
    if (IsRetired()) return;
    HandleResult(state);
  }
  for (const NetErrorResult& error : arrived.errors) {
    if (!HandleError(error)) return;
  }
}

void SocketWorker::HandleResult(const SocketState& state) {
  // Anything but the battle falls to the kick channel, which matters only for the connection
  // states below.
  TcpChannel& channel = state.channel == NetChannelType::Battle ? _channels->battle : _channels->kick;
  switch (state.type) {
    case SocketStateType::Recive:
      // Tells listeners, while they run, which request they are hearing the answer to; 0 stands
      // for a message that nobody asked for.
      _answered = state.request;
      ProcessProtocol(state.data, state.pid);
      _answered = 0;
      // Comes after the listeners, and also when one of them failed, since `ProcessProtocol` hands
      // exceptions to `Guard`.
      if (state.request) OnAnswered(state.request);
      return;
    case SocketStateType::Send:
      // Unpacked for the trace alone. Messages go out only after their protocol was found, so the
      // lookup finds it again.
      if (_isTracing) TraceProtocol(state.pid, true, TryGetProtocol(state.pid)->Unmarshal(state.data));
      return;
    case SocketStateType::Connect:
      channel.Handle(state);
      return;
    case SocketStateType::Lost:
      if (!channel.Handle(state) || state.channel != NetChannelType::Battle || !_isInBattle) return;
      // Cleared before the report, so that one loss is told once.
      _isInBattle = false;
      ReportLostConnection();
  }
}

// Returns false when the remaining errors of this frame are to be skipped.
bool SocketWorker::HandleError(const NetErrorResult& error) {
  Log::Error("{} [{}] {} code:{} at tiem {:.3f}", kxio::NameOf(error.channel), NameOf(error.pid, ""), error.message,
             error.code, Clock::RealTime());
  // The request will get no reply any more, so whoever waits for it is told before anything else
  // is decided.
  if (error.request) OnUnanswered(error.request);
  if (error.code != NOT_CONNECTED || error.channel != NetChannelType::Battle) return true;
  ReportLostConnection();
  // Several messages sent into a dead battle connection fail together; stopping at the first shows
  // the player one box instead of many.
  return false;
}

void SocketWorker::ReportLostConnection() {
  // While there is no UI to show it, the loss is written to the log.
  if (UIManager::Instance()) return UIManager::ShowConnectionError(ConnectErrorCode::NoConnection);
  Log::Error("{}", ConnectErrorCode::NoConnection);
}

void SocketWorker::OnEnterBattle(const SharedRecord& reply) {
  // A refused entry leaves the flag false, so a loss after it isn't reported as one from a battle.
  _isInBattle = reply.As<EnterBattleFromLobbyRep::Data>()->retCode == 0;
}

void SocketWorker::OnQuitBattle(const SharedRecord& reply) {
  const auto answer = reply.As<QuitBattlefieldRes::Data>();
  // With a `needTime` of 1 or more the role isn't out yet, and a lost connection still matters.
  if (answer->retCode == 0 && answer->needTime < 1) _isInBattle = false;
}

// Kicks.

void SocketWorker::KickOutFromBattle(int64_t roleId, const std::vector<BattleCopy>& copies) {
  for (const BattleCopy& copy : copies) _kicks.push_back({roleId, copy});
  // There is one kick channel, so one task works off the queue; a running one picks up the new
  // entries by itself.
  if (!_kickTask.IsRunning()) _kickTask = Run(KickOut());
}

Task SocketWorker::KickOut() {
  while (!_kicks.empty()) {
    // Copied, because `pop_front` destroys the element that a reference would point to.
    const Kick kick = _kicks.front();
    _kicks.pop_front();
    // One limit covers both connecting and the answer: after 4 seconds of connecting, 6 are left.
    const double end = Clock::RealTime() + KICK_SECONDS;
    ConnectKick(kick.copy.address);
    co_await Until([&] { return KickConnected() || _channels->kick.IsIdle() || Clock::RealTime() > end; });
    // A copy whose server can't be reached is skipped and not tried again.
    if (!KickConnected()) continue;
    // Cleared before sending, so that the answer to an earlier kick can't pass for this one.
    _isKickAnswered = false;
    Send<KickBattleFromLobbyReq>({.roleId = kick.roleId, .sceneId = kick.copy.id});
    co_await Until([&] { return _isKickAnswered || !KickConnected() || Clock::RealTime() > end; });
    // Frees the channel for the next copy, whether the answer came or the time ran out.
    DisconnectKick();
  }
}

}  // namespace kx
