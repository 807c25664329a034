#pragma once

#include <string>
#include <string_view>

#include "app/kx.hpp"
#include "protocol/lobby/social.hpp"

// The words of mails: how they are counted, cut and shown.
namespace kx {

/// The sender, title or body of a mail, to be shown. What players wrote is never translated or coloured.
std::string MailText(const lobby::protocol::social::LobbyMail& mail, const Text& text);
/// The title of a mail, to be shown. An alliance's mail may have been sent without one.
std::string MailTitle(const lobby::protocol::social::LobbyMail& mail, const Text& title);
/// A mail's time of sending on the server's wall clock.
std::string MailTime(int64_t sendTime);

/// An ASCII character counts 1, any other 2.
int TrueLength(std::string_view text);
/// Cut to so much of that length, with "..." for the rest.
std::string FitTitle(std::string_view title, int width);

/// The body of a system mail, whose first tag `<text="label" url="address">` or `<faq="label" id="7">` is a link.
struct MailContent {
  enum class Link { None, Address, Article };

  std::string text;  ///< with the label in blue in place of the tag
  Link link = Link::None;
  std::string target;  ///< the address, or the number of the help article
};
MailContent ParseMailContent(const std::string& content);

}  // namespace kx
