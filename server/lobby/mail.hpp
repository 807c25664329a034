#pragma once

#include "server/lobby/goods.hpp"

namespace server {

/// A mail as the server keeps it.
struct Mail {
  static constexpr int32_t PERSONAL = 1, ALLIANCE = 2, SYSTEM = 3;
  /// Clients take the system mail of this id for the month card's.
  static constexpr int32_t MONTH_CARD_ID = 1;

  int32_t id = 0;  ///< 0: the next one. Otherwise it replaces the mail of that id, and takes over its goods.
  int32_t type = SYSTEM;
  int64_t senderId = 0;
  kxio::Text senderName = "##MAIL_FROM_HEADQUARTERS";
  kxio::Text title;
  kxio::Text content;
  GoodsCounts goods;  ///< that have not been taken yet
  int64_t time = 0;   ///< set when it is sent
  bool isRead = false;
  bool isListed = false;  ///< the player has been told of it
};

/// Of a role.
struct Mailbox {
  kxio::List<Mail> mails;  ///< the oldest first
  int32_t lastId = Mail::MONTH_CARD_ID;
};

/// Puts a mail into a role's box. A full box loses its oldest mail without goods.
///
///   SendMail(world, role, {.title = Words("MAIL_PRIZE"), .content = Words("MAIL_PRIZE_TEXT", rank), .goods = prize});
void SendMail(World& world, Role& receiver, Mail mail);

}  // namespace server
