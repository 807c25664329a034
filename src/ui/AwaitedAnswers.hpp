#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/type.hpp"

namespace kx {

/// Whose answer is it? This knows what was sent to servers, and tells who is answered and who waits in vain.
///
/// Over HTTP an answer bears the number of its request. Over a socket only the order tells: a server answers requests
/// alike in the order in which they were sent. So there every request keeps its place until its answer comes, even when
/// nobody wants that any more: it would be taken for the next one's.
///
/// - Some are never answered. A place is forgotten after a minute.
/// - Whoever asks the same again takes the answer to either.
/// - What comes for a request that was waited for in vain may also be the next one's own, as the first may never be
///   answered. Either way the answers to all that has been sent since follow at once: nobody waits for them longer than
///   5 s, and they don't stand before what is asked afterwards.
class AwaitedAnswers {
 public:
  struct Question {
    int32_t request = 0;                ///< the message's id
    const kxio::Type* reply = nullptr;  ///< none when only a result answers it
    std::string text;                   ///< the whole request, when the answer to an equal one will do, too
    bool isRepeated = false;            ///< whoever asks it in vain asks again
    double pause = 0;                   ///< he hears of a loss so many seconds after sending, at the earliest
  };

  /// `patience` is how many seconds anybody waits.
  explicit AwaitedAnswers(double patience) : _patience(patience) {}

  /// Something was sent, for the first time or again. `asker` is any number above 0; `number` is that of the HTTP
  /// request, or 0 for a socket.
  void Ask(int asker, const Question& question, uint32_t number, double now);
  /// The asker wants no answer any more.
  void GiveUp(int asker);
  /// The battle is over, and its server answers nothing more.
  void ForgetSocket();

  // Something came for the HTTP request `number`, or over a socket. Each gives who is answered by it, or 0.
  int TakeReply(const kxio::Type& reply, uint32_t number, double now);
  /// A result that names the request. Where it isn't the last word, a reply follows.
  int TakeResult(int32_t request, bool isLast, uint32_t number, double now);
  /// Anything else.
  int TakeOther(uint32_t number, double now);

  /// Nothing will come for this HTTP request.
  void Lose(uint32_t number);
  /// Who has come to wait in vain, each once. He is given up, unless his question is repeated: then he still takes the
  /// answer, also after he has asked again.
  std::vector<int> InVain(double now);

 private:
  struct Place {
    int asker;  ///< 0 when nobody wants the answer
    Question question;
    uint32_t number;
    double time;             ///< when it was sent
    double end;              ///< when it has been waited for long enough
    bool isInVain = false;   ///< that time has come
    bool isInDoubt = false;  ///< its answer may have been taken for an earlier one's
  };

  template <class Test>
  int Take(uint32_t number, double now, Test fits);

  const double _patience;
  std::vector<Place> _places;  ///< in the order of sending
};

}  // namespace kx
