/*
 * Turns the stored words of mails into what is shown: sender, title, time and body, with lengths
 * measured by character width and a tag in the body made into a link.
 */
#include "mail/mail_texts.hpp"

#include "base/clock.hpp"
#include "base/text.hpp"
#include "base/utf.hpp"
#include "resources/Localization.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

using lobby::protocol::social::LobbyMail;

/// What lies beyond 16 bits takes two units of UTF-16, and each of them counts.
int WidthOf(char32_t character) {
  if (character < 128) return 1;
  if (character == U'\u2060') return 0;  // the mark of `Verbatim`
  return character > 0xFFFF ? 4 : 2;
}

}  // namespace

std::string MailText(const LobbyMail& mail, const Text& text) {
  // An alliance's mail without a sender's id isn't a player's, so it goes through `Get` like
  // system mail.
  const bool isOfPlayer =
      mail.type == LobbyMail::PersionalMail || (mail.type == LobbyMail::GangMail && mail.senderId > 0);
  return isOfPlayer ? text.Verbatim() : text.Get();
}

std::string MailTitle(const LobbyMail& mail, const Text& title) {
  // A title of blanks alone counts as none.
  return Trim(title.Stored()).empty() ? Localization::Get("MAIL_NO_SUBJECT") : MailText(mail, title);
}

std::string MailTime(int64_t sendTime) {
  // Half of what the multiplication could bear, which leaves room for the shift to server time.
  constexpr int64_t FAR = INT64_MAX / 2000;  // beyond the calendar
  return FormatDate(UtilityTools::UtcToServerTime(std::clamp(sendTime, -FAR, FAR) * 1000), "yy-MM-dd HH:mm:ss");
}

int TrueLength(std::string_view text) {
  int width = 0;
  for (size_t at = 0; at < text.size();) width += WidthOf(NextCharacter(text, at));
  return width;
}

std::string FitTitle(std::string_view title, int width) {
  for (size_t at = 0; at < title.size();) {
    const size_t begin = at;
    width -= WidthOf(NextCharacter(title, at));
    // The dots come on top of the width: "abcdef" cut to 3 gives "abc...".
    if (width < 0) return std::string(title.substr(0, begin)) + "...";
  }
  return std::string(title);
}

MailContent ParseMailContent(const std::string& content) {
  const size_t address = content.find("<text=\"");
  const size_t begin = address != content.npos ? address : content.find("<faq=\"");
  const size_t end = content.find("\">", begin);
  if (end == content.npos) return {content};
  // The piece ends before the closing quote, so a whole tag splits into four: `<text=`, the label,
  // ` url=` and the address. With any other count the body stays as it is.
  const auto pieces = Split(std::string_view(content).substr(begin, end - begin), "\"");
  if (pieces.size() != 4) return {content};
  return {.text = content.substr(0, begin) + "[0000ff]" + pieces[1] + "[-]" + content.substr(end + 2),
          .link = address != content.npos ? MailContent::Link::Address : MailContent::Link::Article,
          .target = pieces[3]};
}

}  // namespace kx
