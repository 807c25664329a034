#pragma once

#include <memory>

#include "app/Callback.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "protocol/result.hpp"

namespace kx {

/// Names the player's role and session in a request, where it has fields for them that nobody has filled.
template <class Data>
void SignRequest(Data& data) {
  if constexpr (requires { data.roleId; }) {
    if (data.roleId == 0) data.roleId = GameLobbyManager::EnterBattleData.roleId;
  }
  if constexpr (requires { data.sessionId; }) {
    if (data.sessionId.IsEmpty()) data.sessionId = GameLobbyManager::SessionId;
  }
}

/// The requests of a scene that have no answer yet.
class Requests : public Component {
  COMPONENT_CLASS(Requests);

 public:
  struct Pending {
    int32_t request = 0;
    uint32_t number = 0;                ///< of an HTTP request
    const kxio::Type* reply = nullptr;  ///< none when only the general result answers it
    bool isMasked = true;
    double time = 0;

    std::function<int32_t(const SharedRecord&)> result;  ///< 0, or an error code
    Callback<const SharedRecord&> then, always;
    Callback<int32_t> otherwise;
  };

  static void Add(const std::shared_ptr<Pending>& pending, int32_t replyId);

 private:
  void Wake() override;
  void OnReply(const SharedRecord& reply);
  template <class Result>
  void OnResult(const Result& result) {
    Finish(result.reqType, result.ret);
  }
  void Finish(int32_t request, int32_t code);
  template <class Test>
  std::shared_ptr<Pending> FindAnswered(Test isAlike) const;
  void End(const std::shared_ptr<Pending>& pending);

  std::vector<std::shared_ptr<Pending>> _pending;
};

/// A request under way, to say who gets the answer.
template <class Owner, class Rep>
class Answer {
 public:
  Answer(Owner* owner, std::shared_ptr<Requests::Pending> pending) : _owner(owner), _pending(std::move(pending)) {}

  /// Gets the reply when the server did what was asked. Otherwise the player is told why not.
  template <class Call>
  Answer& Then(Call call) {
    _pending->then = Take(std::move(call));
    return *this;
  }
  /// Gets the error code as well, after the player was told.
  template <class Call>
  Answer& Else(Call call) {
    _pending->otherwise = {_owner, std::move(call)};
    return *this;
  }
  /// Gets the reply whatever it says, and tells the player himself.
  template <class Call>
  Answer& Always(Call call) {
    _pending->always = Take(std::move(call));
    return *this;
  }

 private:
  template <class Call>
  Callback<const SharedRecord&> Take(Call call) {
    return {_owner, [owner = _owner, call = std::move(call)](const SharedRecord& reply) {
              if constexpr (std::is_void_v<Rep>) {
                std::invoke(Bound(owner, call));
              } else {
                std::invoke(Bound(owner, call), static_cast<const typename Rep::Data&>(reply));
              }
            }};
  }
  template <class Call>
  static auto Bound(Owner* owner, const Call& call) {
    if constexpr (std::is_member_function_pointer_v<Call>) {
      return [owner, call](auto&&... args) { (owner->*call)(args...); };
    } else {
      return call;
    }
  }

  Owner* _owner;
  std::shared_ptr<Requests::Pending> _pending;
};

struct RequestOptions {
  bool isMasked = true;  ///< keeps the player from pressing anything until the answer has come
};

/// Asks a server. The role and the session are filled in, the waiting mask lies over the screen until the answer comes,
/// and who refuses is quoted to the player. An answer that comes after `owner` was closed reaches nobody.
///
///     Request<GiftCodeReq, GiftCodeRep>(this, {.code = code}).Then([this](const GiftCodeRep::Data& gift) {
///       Show(gift);
///     });
///     Request<LeaveGangReq>(this, {}).Then(&Self::OnLeft);  // has no reply of its own, only a result
template <class Req, class Rep = void, class Owner>
Answer<Owner, Rep> Request(Owner* owner, typename Req::Data data, const RequestOptions& options = {}) {
  auto pending = std::make_shared<Requests::Pending>();
  pending->request = Req::PROTOCOL_TYPE;
  pending->isMasked = options.isMasked;
  int32_t replyId = 0;
  if constexpr (!std::is_void_v<Rep>) {
    replyId = Rep::PROTOCOL_TYPE;
    pending->reply = &TypeOf<typename Rep::Data>();
    pending->result = [](const SharedRecord& reply) {
      const int32_t* result = ResultIn(static_cast<const typename Rep::Data&>(reply));
      return result ? *result : 0;
    };
  }
  Requests::Add(pending, replyId);
  SignRequest(data);
  SocketWorker::Send<Req>(std::move(data));
  pending->number = SocketWorker::Asked();
  return {owner, std::move(pending)};
}

/// Tells a server something without waiting for any answer. The role and the session are filled in.
template <class Req>
void Tell(typename Req::Data data) {
  SignRequest(data);
  SocketWorker::Send<Req>(std::move(data));
}

}  // namespace kx
