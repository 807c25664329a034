#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "net/shared_record.hpp"

namespace kx {

class IReqProtocol;
class ISynProtocol;

/// Plays the servers' part in the tutorial's battle. `SocketWorker` hands it every request, a handler answers, and the
/// replies reach the usual listeners, one a frame. It lives from the loading screen to the result.
///
///     TeachBattleManager::SendProtocol<StockInfoRep>(stock);
class TeachBattleManager : public SceneSingleton<TeachBattleManager> {
  COMPONENT_CLASS(TeachBattleManager);

 public:
  /// For the lobby's button. After the last mission, the tutorial begins anew.
  static void Enter();
  /// Makes the manager. The battle's scene calls this.
  static Ref<TeachBattleManager> Create();

  // The steps of the start, in their order.
  /// Makes the handlers, and loads the records of those that answer requests.
  Task Init();
  /// Sends the client what a server sends when a role enters the battle.
  Task SynAllData();
  /// Waits until all objects have their actors, for ten seconds at most.
  Task CheckLoadActorsOk();

  /// A request that has no handler is dropped.
  void CheckSendProtocol(int32_t pid, const SharedRecord& request);
  /// Queues a reply. It replaces one of its kind that hasn't been delivered yet.
  template <class Message>
  static void SendProtocol(typename Message::Data reply) {
    Instance()->SendProtocol(Message::PROTOCOL_TYPE, std::move(reply));
  }
  void SendProtocol(int32_t pid, SharedRecord reply);
  static void SendErrorCode(int32_t code);
  /// The reply of this kind that hasn't been delivered yet, if there is one.
  SharedRecord Pending(int32_t pid) const;

  /// None while no tutorial runs.
  template <class Handler>
  static Ref<Handler> GetTeachBattleProtocol() {
    return Instance() && Instance()->_protocol ? Instance()->_protocol->Get<Handler>() : nullptr;
  }

  void SaveAllData();
  /// Shows the result, once no camera trip plays, and ends the manager.
  void NotifyBattleClose();

  /// Asks whether the player wants to skip the rest.
  static void OnQuitBattle();
  /// Closes that question, if it is open.
  static void OnForceClose();
  /// Takes the lesson about policies off the screen.
  static void DestroyPolicyGuide();

 private:
  struct Reply {
    int32_t pid;
    SharedRecord record;
  };
  template <class Handler>
  struct Registered {
    int32_t pid;
    Ref<Handler> handler;
  };

  void Frame() override;
  void Gone() override;
  void AddHandlers();
  void SendSynProtocol(int32_t pid, std::span<const uint8_t> bytes, ISynProtocol& handler);
  bool HasPending() const { return _freeSlots.size() < _processProtocol.size(); }
  void OnIntoBattleConfirm(int btIndex);
  Task Close();

  Ref<Object> _protocol;  ///< carries all handlers
  std::vector<Registered<ISynProtocol>> _synProtocol;
  std::vector<Registered<IReqProtocol>> _reqProtocol;
  /// The lowest slot is delivered first; a new reply takes the one that was freed last.
  std::vector<std::optional<Reply>> _processProtocol;
  std::vector<size_t> _freeSlots;
  Ref<Object> _messagebox;
  bool _isClosing = false;
};

}  // namespace kx
