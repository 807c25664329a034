#pragma once

#include <functional>
#include <optional>
#include <span>
#include <type_traits>
#include <utility>

#include "net/hub/frame.hpp"
#include "net/record.hpp"
#include "protocol/result.hpp"
#include "server/codes.hpp"
#include "server/feature.hpp"
#include "server/link.hpp"
#include "server/world.hpp"

/// How requests are answered. Each domain has a source file with the answers that belong to it, and nothing else has to
/// know of them:
///
///   LobbySaveNameRep::Data SaveName(Session& session, const LobbySaveNameReq::Data& ask) { … }
///
///   const Feature names = {
///       On<LobbySaveNameReq, LobbySaveNameRep>(SaveName),
///       On<LobbySaveHeadReq>([](Session& session, const LobbySaveHeadReq::Data& ask) { … }),
///   };
///
/// The first argument says who may ask: `World&` anybody, `Session&` who is signed in to the lobby, `Link&` whoever has
/// a connection to a battle server, `Commander&` who has entered a battle on it. A refusal goes into the reply's own
/// result; where there is none, the sender gets the general result. A request without a reply of its own gets the
/// general result when the call returns a Code, and no answer at all when it returns nothing: which of the two is right
/// is said where the request is declared.
///
/// Texts of requests are read with `Stored()`: the text hook belongs to the client that may run in the same process.
namespace server {

/// Where a request comes from.
struct Asker {
  World& world;
  Link* link = nullptr;  ///< of a battle server
  int32_t refusal = 0;   ///< not 0: the request is refused with this
};

/// A role that is signed in to the lobby.
struct Session {
  World& world;
  Role& role;
};

/// A request that has been read. The call answers it.
using Question = std::function<std::optional<kxio::Frame>(Asker& asker)>;

/// Answers one kind of request.
struct Handler {
  int32_t request;
  /// Throws when the body isn't one of such a request.
  std::function<Question(std::span<const uint8_t> body)> read;
};

/// Throws when the request has an answer already.
void AddHandler(Handler handler);
/// Null when nobody answers this request yet.
const Handler* FindHandler(int32_t request);

template <class Message>
kxio::Frame MakeFrame(const typename Message::Data& data) {
  return {Message::PROTOCOL_TYPE, kxio::Encode(data).GetBytes()};
}

/// The general result of a request, as its service has it.
kxio::Frame MakeResult(int32_t request, int32_t code);

/// Tells the sender that his request came to nothing.
template <class Request, class Reply>
kxio::Frame MakeRefusal(int32_t code) {
  if constexpr (!std::is_void_v<Reply>) {
    typename Reply::Data reply;
    int32_t* result = kx::ResultIn(reply);
    if (result && code != SessionOver) {
      *result = code;
      if constexpr (requires { reply.success; }) reply.success = false;
      return MakeFrame<Reply>(reply);
    }
  }
  return MakeResult(Request::PROTOCOL_TYPE, code);
}

template <class Who, class Ask, class Call>
auto CallAs(Asker& asker, const Ask& ask, const Call& call) {
  if constexpr (std::is_same_v<Who, World>) {
    return call(asker.world, ask);
  } else if constexpr (std::is_same_v<Who, Link>) {
    if (!asker.link) throw Refusal(NoBattle);
    return call(*asker.link, ask);
  } else if constexpr (std::is_same_v<Who, Commander>) {
    if (!asker.link || !asker.link->commander) throw Refusal(NoBattle);
    return call(*asker.link->commander, ask);
  } else {
    static_assert(std::is_same_v<Who, Session>, "the first argument is a World&, a Session&, a Link& or a Commander&");
    Session session{asker.world, asker.world.SignedIn(ask.sessionId.Stored())};
    return call(session, ask);
  }
}

template <class Request, class Reply, class Result, class Who, class Ask>
Handler MakeHandler(std::function<Result(Who&, const Ask&)> call) {
  static_assert(std::is_same_v<Ask, typename Request::Data>, "the call takes another request");
  const auto answer = [call = std::move(call)](Asker& asker, const Ask& ask) -> std::optional<kxio::Frame> {
    if constexpr (std::is_same_v<Result, Code>) {
      return MakeResult(Request::PROTOCOL_TYPE, CallAs<Who>(asker, ask, call));
    } else if constexpr (!std::is_void_v<Reply>) {
      return MakeFrame<Reply>(CallAs<Who>(asker, ask, call));
    } else {
      CallAs<Who>(asker, ask, call);
      return std::nullopt;
    }
  };
  return {Request::PROTOCOL_TYPE, [answer](std::span<const uint8_t> body) -> Question {
            return [answer, ask = kxio::Decode<Ask>(body)](Asker& asker) -> std::optional<kxio::Frame> {
              try {
                if (asker.refusal != 0) throw Refusal(asker.refusal);
                return answer(asker, ask);
              } catch (const Refusal& refusal) {
                return MakeRefusal<Request, Reply>(refusal.code);
              }
            };
          }};
}

/// Answers `Request` with what `call` returns.
template <class Request, class Reply = void, class Call>
Addition On(Call call) {
  return {[call] { AddHandler(MakeHandler<Request, Reply>(std::function(call))); }};
}

}  // namespace server
