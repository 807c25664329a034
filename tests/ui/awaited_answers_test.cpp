/*
 * Acts out short scripts of requests, replies and passing time against AwaitedAnswers, and
 * compares who was answered with what each script expects. Every line of a script becomes one
 * call, with a clock that only the script moves, so half a minute of waiting takes no real time.
 * After each line the askers who wait in vain are collected, which puts answers and
 * disappointments into one list in the order in which they occur.
 */
#include "ui/AwaitedAnswers.hpp"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "base/text.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/lobby/role.hpp"

namespace kx {
namespace {

/// Plays what happens between clients and servers, and notes who is answered (`A`, or `-` for nobody) and who waits in
/// vain (`A!`).
///
///     A orders x       something that is given up when no answer comes
///     A reads x1       something that is asked again; the answer to an equal question will do, too
///     A looks up x1    the same, but given up
///     … by 7           over HTTP, with this number
///     x comes          the reply to such a request; "x is refused" and "x is done" are results that name it
///     x comes for 7    over HTTP
struct Play {
  std::vector<std::string> notes;
  AwaitedAnswers awaited{30};
  double now = 100;

  // The kind is the first letter of a question: x1 and x2 get replies of the same type, and only
  // their text tells them apart.
  static const kxio::Type& ReplyTo(char request) {
    return request == 'x' ? kxio::TypeOf<lobby::protocol::login::LobbySynRoleInfoRep::Data>()
                          : kxio::TypeOf<lobby::protocol::role::LobbyCdkeyRep::Data>();
  }
  // Askers are plain numbers, here the codes of their letters. 0 is kept for nobody, so no asker
  // may use it.
  static std::string NameOf(int asker) { return asker ? std::string(1, static_cast<char>(asker)) : "-"; }

  void Do(const std::string& line) {
    // The scripts are cut at their commas, which leaves a space before each later line.
    // SplitFilled drops the empty word that this would make, and `words[0]` stays the one who
    // acts.
    const auto words = SplitFilled(line, " ");
    const std::string &who = words[0], &verb = words[1], &last = words.back();
    const bool isOverHttp = words.size() > 2 && (words[words.size() - 2] == "by" || words[words.size() - 2] == "for");
    // 0 means that the line has no number, as with everything that goes over the socket. HTTP
    // requests in the scripts count from 1.
    const uint32_t number = isOverHttp ? static_cast<uint32_t>(std::stoi(last)) : 0;
    if (verb == "orders" || verb == "reads" || verb == "looks") {
      const std::string& what = words[verb == "looks" ? 3 : 2];
      awaited.Ask(who[0],
                  {.request = what[0],
                   .reply = &ReplyTo(what[0]),
                   .text = verb == "orders" ? "" : what,
                   .isRepeated = verb == "reads",
                   .pause = verb == "reads" ? 5.0 : 0},
                  number, now);
    } else if (verb == "comes") {
      notes.push_back(NameOf(awaited.TakeReply(ReplyTo(who[0]), number, now)));
    } else if (verb == "is") {
      notes.push_back(NameOf(awaited.TakeResult(who[0], words[2] == "refused", number, now)));
    } else if (verb == "leaves") {
      awaited.GiveUp(who[0]);
    } else if (verb == "loses") {
      awaited.Lose(static_cast<uint32_t>(std::stoi(last)));
    } else if (verb == "ends") {
      awaited.ForgetSocket();
    } else {
      // Whatever has no known verb counts as time. A misspelt verb therefore ends in std::stod,
      // which throws if the line doesn't start with a number.
      now += std::stod(who);  // "30 seconds"
    }
    // An asker has to be named once only. "29 seconds, 1 second, 1 second" would otherwise note
    // `A!` twice.
    for (const int asker : awaited.InVain(now)) notes.push_back(NameOf(asker) + "!");
  }
};

TEST(AwaitedAnswersTest, KnowWhoseEachOneIs) {
  // `notes` has to match to the letter, with one space between two entries and no entry for an
  // order or for time that passes.
  struct Case {
    const char *what, *events, *notes;
  };
  // An example with a late answer: A asks at 100 and gives up at 130, when B asks. The reply that
  // comes then is owed to A and goes to nobody. B doesn't wait its full 30 s any more but gives up
  // 5 s later, at 135, and the next reply is free for C. Had A's reply not come by 160, it would
  // no longer be expected, and a reply then goes to B.
  for (const Case& each : {
           Case{"over a socket the order tells", "A orders x, B orders x, x comes, x comes, x comes", "A B -"},
           {"of requests alike", "A orders x, B orders y, y comes, x comes", "B A"},
           {"over HTTP the number does", "A orders x by 1, B orders x by 2, x comes for 2, x comes for 1", "B A"},
           {"a refusal is an answer, and a reply follows a success",
            "A orders x, B orders x, x is refused, x is done, x comes", "A - B"},

           {"nobody waits longer than 30 s", "A orders x, 29 seconds, 1 second, 1 second", "A!"},
           {"a late answer isn't the next one's", "A orders x, 30 seconds, B orders x, x comes, x comes", "A! - B"},
           {"one that never comes costs one other its own",
            "A orders x, 30 seconds, B orders x, x comes, 4 seconds, 1 second, C orders x, x comes", "A! - B! C"},
           {"and that for a minute", "A orders x, 30 seconds, 30 seconds, B orders x, x comes", "A! B"},
           {"however many there are",
            "A orders x, B orders x, 30 seconds, C orders x, x comes, 5 seconds, D orders x, x comes", "A! B! - C! D"},

           {"who asks again takes either answer, and the other isn't the next one's",
            "A reads x1, 30 seconds, A reads x1, B reads x2, x comes, x comes, x comes", "A! A - B"},
           {"nor is it for who was asked in between",
            "A reads x1, 10 seconds, B reads x2, 20 seconds, A reads x1, x comes, x comes, x comes", "A! A B -"},
           {"where it doesn't follow at once, it doesn't come",
            "A reads x1, 30 seconds, A reads x1, x comes, B orders x, x comes", "A! A B"},
           {"the same for who asks what was asked in vain",
            "A looks up x1, 30 seconds, B looks up x1, x comes, C looks up x2, x comes", "A! B C"},
           {"but not for who asks something else", "A looks up x1, 30 seconds, B looks up x2, x comes, x comes",
            "A! - B"},
           {"the answer to who has gone isn't the next one's",
            "A reads x1, A leaves, B reads x2, x comes, x comes, 60 seconds", "- B"},

           {"a loss is told at once, or after a pause",
            "A orders x by 1, B reads x1 by 2, it loses 1, it loses 2, 4 seconds, 1 second", "A! B!"},
           {"over HTTP a late answer delays nobody's",
            "A orders x by 1, 30 seconds, B orders x by 2, x comes for 1, 29 seconds, x comes for 2", "A! - B"},
           {"a battle that is over answers nothing", "A orders x, B orders x by 1, it ends, 30 seconds, x comes for 1",
            "B! -"},
       }) {
    // Each script needs a Play of its own, since replies still owed and the clock would carry over
    // into the next.
    Play play;
    for (const std::string& line : Split(each.events, ",")) play.Do(line);
    EXPECT_EQ(fmt::format("{}", fmt::join(play.notes, " ")), each.notes) << each.what;
  }
}

}  // namespace
}  // namespace kx
