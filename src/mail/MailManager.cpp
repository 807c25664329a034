/*
 * Keeps the role's mails and tells listeners when they change. Each request names the mails
 * already held, or none after a sign-in, and the reply is merged into _listMail rather than
 * replacing it. Changes made by the player go straight into the same list. Replies, reading, bulk
 * collecting and deletion end in ValidateUnReadMails, which raises the unread events, while a
 * single collection raises OnMailCollectChange.
 */
#include "mail/MailManager.hpp"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "base/utf.hpp"
#include "mail/PanelLobbyMailNew.hpp"
#include "mail/mail_texts.hpp"
#include "store/boxes/ShowInfo.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::social;

COMPONENT(MailManager) {}

void MailManager::Wake() { SocketWorker::AddProtListener<LobbyMailListRes>(this, &Self::OnLobbyMailListRes); }

void MailManager::SendPersonalMail(const std::string& reciverName) {
  PanelLobbyMailNew::Open()->SetData(LobbyMail::PersionalMail, reciverName);
}

void MailManager::MailRequest() {
  const int64_t roleId = GameLobbyManager::EnterBattleData.roleId;
  // Signing in again with the same role keeps the list, so what the player has read or collected
  // survives the merge.
  if (std::exchange(_roleId, roleId) != roleId) _listMail = {};
  AskForMails({});
}

void MailManager::RequestMailAppend() {
  List<int32_t> exists;
  for (const LobbyMail& mail : _listMail) exists.Add(mail.id);
  AskForMails(exists);
}

void MailManager::AskForMails(const List<int32_t>& exists) {
  _isKnown = false;
  Request<LobbyMailListReq, LobbyMailListRes>(this, {.exists = exists}, {.isMasked = false, .isRepeated = true});
}

void MailManager::OnLobbyMailListRes(const LobbyMailListRes::Data& reply) {
  // A mail was removed after this list was asked for, so taking the list could bring it back.
  if (_order.IsLate()) return RequestMailAppend();
  _isKnown = true;
  for (const LobbyMail& mail : reply.mailList | std::views::reverse) {
    LobbyMail* held = Find(mail.id);
    if (!held) {
      _listMail.Add(mail);
      continue;
    }
    // readState is true while the mail is unread. If it was read here but the reply still says
    // unread, false & true keeps it read.
    const LobbyMail former = std::exchange(*held, mail);
    if (former.sendTime != mail.sendTime) continue;  // another mail, such as the month card's of the next day
    // The list may be older than what the player has done meanwhile, and neither can be undone.
    held->readState &= former.readState;
    held->hasAppendix &= former.hasAppendix;
  }
  // Needed even when nothing was deleted, as it ends in ValidateUnReadMails and so announces the
  // new mails.
  RemoveMail(reply.deleted);
}

const List<LobbyMail>& MailManager::ListMail() {
  std::ranges::stable_sort(_listMail, [](const LobbyMail& a, const LobbyMail& b) {
    if (a.readState != b.readState) return a.readState;
    if (a.sendTime != b.sendTime) return a.sendTime > b.sendTime;
    return LengthInUnits(MailText(a, a.title)) < LengthInUnits(MailText(b, b.title));
  });
  return _listMail;
}

LobbyMail* MailManager::Find(int32_t id) {
  LobbyMail* found = std::ranges::find(_listMail, id, &LobbyMail::id);
  return found == _listMail.end() ? nullptr : found;
}

int64_t MailManager::GetTargetRoleId(const std::string& name) const {
  for (const LobbyMail& mail : _listMail) {
    if (mail.senderName.Stored() == name) return mail.senderId;
  }
  return 0;
}

void MailManager::SetMailReadState(int32_t id) {
  if (LobbyMail* mail = Find(id)) mail->readState = false;
  ValidateUnReadMails();
}

void MailManager::SetMailColletState(int32_t id) {
  if (LobbyMail* mail = Find(id)) mail->hasAppendix = false;
  OnMailCollectChange();
}

void MailManager::SetMailsCollected(const List<int32_t>& ids) {
  for (LobbyMail& mail : _listMail) {
    if (mail.hasAppendix && ids.Contains(mail.id)) mail.hasAppendix = mail.readState = false;
  }
  ValidateUnReadMails();
}

void MailManager::RemoveMail(const List<int32_t>& listDel) {
  // Only a real removal makes the pending replies late. Otherwise each reply would cause another
  // request.
  if (_listMail.RemoveIf([&](const LobbyMail& mail) { return listDel.Contains(mail.id); }) > 0) _order.Outdate();
  ValidateUnReadMails();
}

void MailManager::ValidateUnReadMails() {
  const auto unread = static_cast<int32_t>(std::ranges::count_if(_listMail, &LobbyMail::readState));
  // The number is announced only when it differs, the red point each time, since the mail list
  // refreshes by it.
  if (std::exchange(_lastUnReadNum, unread) != unread) OnMailNumberChange(unread);
  OnMailRedPoint(unread > 0);
}

}  // namespace kx
