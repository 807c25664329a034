/*
 * Makes six-digit codes, keeps the latest one for each address in memory and shows the last
 * letters on an HTML page instead of mailing them. SendCode replaces an address's code and limits
 * how often one is made; RedeemCode checks its age and the tries left, and gives back the purpose
 * noted on sending. Both work on the Outbox in the world's state, of which OutboxPage only reads
 * the letters.
 */
#include "server/lobby/accounts/outbox.hpp"

#include <fmt/format.h>

#include <deque>
#include <random>

#include "base/text.hpp"
#include "server/codes.hpp"

namespace server {
namespace {

constexpr int64_t CODE_LIFE = 10 * MINUTE;
constexpr int TRIES_PER_CODE = 5, CODES_PER_HOUR = 5;
constexpr size_t LETTERS_SHOWN = 30;

/// Never saved: codes end with the program.
struct Outbox {
  struct Letter {
    std::string address, code;
    CodePurpose purpose = CodePurpose::Validate;
    int64_t time = 0;
  };
  struct Addressee {
    Letter latest;
    int triesLeft = 0;
    int64_t hourBegan = 0;
    int sentInHour = 0;
  };
  std::deque<Letter> letters;  ///< the newest first
  std::map<std::string, Addressee> addressees;
};

std::string MakeCode() {
  std::random_device entropy;
  return fmt::format("{:06}", std::uniform_int_distribution(0, 999'999)(entropy));
}

std::string EscapeHtml(const std::string& text) {
  // The ampersand goes first, or it would spoil the "&lt;" made after it.
  return base::Replace(base::Replace(text, "&", "&amp;"), "<", "&lt;");
}

}  // namespace

void SendCode(World& world, const std::string& address, CodePurpose purpose) {
  Outbox& outbox = world.State<Outbox>();
  const int64_t now = world.clock.Now();
  // Whoever is dropped has been sent no code for over an hour, so neither a running pause nor a
  // current hourly count is lost.
  std::erase_if(outbox.addressees, [&](const auto& entry) { return now - entry.second.latest.time > HOUR; });
  Outbox::Addressee& to = outbox.addressees[address];
  if (now - to.hourBegan > HOUR) {
    to.hourBegan = now;
    to.sentInHour = 0;
  }
  // Clients count whole seconds.
  if (now - to.latest.time < CODE_PAUSE - SECOND || to.sentInHour >= CODES_PER_HOUR) throw Refusal(CodeTooSoon);
  to.latest = {address, MakeCode(), purpose, now};
  to.triesLeft = TRIES_PER_CODE;
  ++to.sentInHour;
  outbox.letters.push_front(to.latest);
  if (outbox.letters.size() > LETTERS_SHOWN) outbox.letters.pop_back();
}

CodePurpose RedeemCode(World& world, const std::string& address, const std::string& code) {
  auto& addressees = world.State<Outbox>().addressees;
  const auto found = addressees.find(address);
  if (found == addressees.end()) throw Refusal(CodeIsOver);
  Outbox::Addressee& to = found->second;
  if (to.triesLeft == 0 || world.clock.Now() - to.latest.time > CODE_LIFE) throw Refusal(CodeIsOver);
  // Counted before the comparison, so each wrong code costs one of the five tries, and a right one
  // is still accepted at the fifth.
  --to.triesLeft;
  if (code != to.latest.code) throw Refusal(WrongCode);
  // The entry stays, with no tries left: the code can't be used twice, but the pause and the
  // hourly count go on.
  to.triesLeft = 0;
  return to.latest.purpose;
}

std::string OutboxPage(const World& world) {
  std::string letters;
  for (const Outbox::Letter& letter : world.State<Outbox>().letters) {
    letters += fmt::format("<h2>{}: <code>{}</code></h2><p>{}</p>\n", EscapeHtml(letter.address), letter.code,
                           letter.purpose == CodePurpose::Recover ? "For a new password. 用於重設密碼。"
                                                                  : "To prove that it is yours. 用於驗證身分。");
  }
  return fmt::format(R"(<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta http-equiv="refresh" content="5">
<title>Iron Meridian: Outbox</title>
<link rel="stylesheet" href="/pages/page.css">
<header>Iron Meridian · Outbox 寄件匣</header>
<main>
<p>The practice server sends no texts or mails. Their codes stand here, the newest first; each works once, for ten minutes.<br>
練習伺服器不會寄出簡訊或郵件，驗證碼會顯示於此（最新的在最上方），十分鐘內可使用一次。</p>
{}</main>
</html>
)",
                     letters);
}

}  // namespace server
