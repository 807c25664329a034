#pragma once

#include <map>
#include <memory>

#include "app/Callback.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "net/hub/frame.hpp"
#include "protocol/result.hpp"
#include "ui/AwaitedAnswers.hpp"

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

/// What `Else` gets in place of an error code when no answer came. What was asked may have been done all the same.
inline constexpr int32_t NO_ANSWER = INT32_MIN;

struct RequestOptions {
  bool isMasked = true;  ///< keeps the player from pressing anything until the answer has come
  /// Asks again and again until an answer comes, or the asker is gone or has asked the same anew, and the player isn't
  /// told; what was first asked under the mask is asked on without it once he has read that no answer came. For what is
  /// needed for long, such as the pages of a window; nothing that costs or changes anything may be asked so.
  bool isRepeated = false;
};

/// The requests of a scene that have no answer yet: their callbacks, and what the player sees meanwhile. Who is
/// answered and who waits in vain is known to `AwaitedAnswers`.
class Requests : public Component {
  COMPONENT_CLASS(Requests);

 public:
  struct Pending {
    AwaitedAnswers::Question question;
    bool isMasked = true;
    base::Ref<base::Referable> owner;  ///< who asks; once gone, he doesn't ask again
    std::function<uint32_t()> send;    ///< gives the number of the HTTP request; 0 over a socket
    uint32_t number = 0;               ///< the latest one

    std::function<int32_t(const SharedRecord&)> result;  ///< 0, or an error code
    Callback<const SharedRecord&> then, always;
    Callback<int32_t> otherwise;
  };

  Requests();

  static void Send(const std::shared_ptr<Pending>& pending, int32_t replyId);
  /// The battle is over, and its server answers nothing more. Who has asked it hears nothing.
  static void ForgetBattle();

 private:
  void Wake() override;
  void Frame() override;

  void OnReply(const SharedRecord& reply);
  template <class Result>
  void OnResult(const Result& result) {
    Finish(result.reqType, result.ret);
  }
  /// What such a request waits for is another message, which comes only when it wasn't refused.
  template <class Req, class Result>
  void OnResultOf(const typename Result::Data& result) {
    Finish(Req::PROTOCOL_TYPE, *ResultIn(result));
  }
  void Finish(int32_t request, int32_t code);
  void OnAnswered(uint32_t number);
  void OnUnanswered(uint32_t number) { _awaited.Lose(number); }

  void Ask(int id, const std::shared_ptr<Pending>& pending);
  std::shared_ptr<Pending> Take(int id);
  void EndMask();
  bool IsMasked(int id) const;
  bool IsAskedAnew(const Pending& pending) const;
  void GoOnUnanswered(int id);
  Task TellPlayer();
  void AskForMoney();

  AwaitedAnswers _awaited;
  std::map<int, std::shared_ptr<Pending>> _pending;  ///< by the numbers that `_awaited` knows them by
  int _latest = 0;
  std::vector<int> _told;  ///< the player reads that these have got no answer
  Task _telling;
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
  /// Gets the error code as well, after the player was told; `NO_ANSWER` when none came. What the window shows may be
  /// out of date then, such as prices and counts: here it asks anew.
  template <class Call>
  Answer& Else(Call call) {
    _pending->otherwise = {_owner, std::move(call)};
    return *this;
  }
  /// Gets the reply whatever it says, and tells the player himself. A refusal reaches `Else` as well.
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

/// Asks a server. The role and the session are filled in, the waiting mask lies over the screen until the answer comes,
/// and who refuses is quoted to the player. When no answer comes, he is told so, and the role's money is asked anew. An
/// answer that comes after that, or after `owner` was closed, reaches nobody.
///
///     Request<LobbyCdkeyReq, LobbyCdkeyRep>(this, {}).Then([this](const LobbyCdkeyRep::Data& gift) {
///       Show(gift);
///     });
///     Request<TransportLineAddReq>(this, line).Then(&Self::OnClose);  // has no reply of its own, only a result
template <class Req, class Rep = void, class Owner>
Answer<Owner, Rep> Request(Owner* owner, typename Req::Data data, const RequestOptions& options = {}) {
  auto pending = std::make_shared<Requests::Pending>();
  pending->question.request = Req::PROTOCOL_TYPE;
  pending->question.isRepeated = options.isRepeated;
  pending->isMasked = options.isMasked;
  pending->owner = owner;
  int32_t replyId = 0;
  bool changesNothing = options.isRepeated;
  if constexpr (!std::is_void_v<Rep>) {
    replyId = Rep::PROTOCOL_TYPE;
    pending->question.reply = &TypeOf<typename Rep::Data>();
    pending->result = [](const SharedRecord& reply) {
      const int32_t* result = ResultIn(static_cast<const typename Rep::Data&>(reply));
      return result ? *result : 0;
    };
    const typename Rep::Data reply{};
    changesNothing |= !ResultIn(reply);
  }
  SignRequest(data);
  if (changesNothing) kxio::AppendFrame(pending->question.text, Req::PROTOCOL_TYPE, Encode(data).Used());
  pending->send = [data = std::move(data)] { return SocketWorker::Send<Req>(data); };
  Requests::Send(pending, replyId);
  return {owner, std::move(pending)};
}

/// Tells a server something without waiting for any answer. The role and the session are filled in.
template <class Req>
void Tell(typename Req::Data data) {
  SignRequest(data);
  SocketWorker::Send<Req>(std::move(data));
}

}  // namespace kx
