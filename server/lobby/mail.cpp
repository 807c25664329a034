/*
 * Runs the mailboxes of roles: listing, reading, emptying and deleting mails, and sending them to
 * a player or an alliance. Player, alliance and tester mails all go through SendMail, which gives
 * out ids, stamps the time and makes room, while the handlers before it check who may write and
 * how much. The box is part of the role's saved state. Goods stay in their mail until
 * TakeMailedGoods has granted them.
 */
#include "server/lobby/mail.hpp"

#include "protocol/lobby/social.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/friends.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/pushes.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"
#include "server/words.hpp"

namespace server {

namespace {

using namespace kx::lobby::protocol::social;

// Not a hard limit: a box whose mails all hold goods grows beyond it.
constexpr size_t MOST_MAILS = 100;
constexpr size_t LONGEST_MAIL_TITLE = 100, LONGEST_MAIL = 1000;  // units of UTF-16

kxio::List<Mail>& MailsOf(Session& session) { return session.role.State<Mailbox>().mails; }

/// Null when it is gone.
Mail* FindMail(Session& session, int32_t id) {
  // The result points into the list, so don't keep it across adding or removing mails.
  Mail* found = std::ranges::find(MailsOf(session), id, &Mail::id);
  return found == MailsOf(session).end() ? nullptr : found;
}

/// Clients answer by name, and he may have changed his since.
kxio::Text SenderOf(const World& world, const Mail& mail) {
  const auto sender = world.roles.find(mail.senderId);
  return sender == world.roles.end() ? mail.senderName : sender->second.name;
}

/// All mails, since those that the client holds may have been read or emptied elsewhere.
LobbyMailListRes::Data ListMail(Session& session, const LobbyMailListReq::Data& ask) {
  LobbyMailListRes::Data reply;
  for (Mail& mail : MailsOf(session)) {
    // Marks the mail as known to the player, without which RemoveMail won't delete it.
    mail.isListed = true;
    reply.mailList.Add({.type = mail.type,
                        .id = mail.id,
                        .title = mail.title,
                        .senderName = SenderOf(session.world, mail),
                        .senderId = mail.senderId,
                        .sendTime = mail.time / SECOND,
                        .hasAppendix = !mail.goods.IsEmpty(),
                        .readState = !mail.isRead});
  }
  // Tells the client which of its mails to drop: if it holds 3, 4 and 5 and the box only 4 and 5,
  // then 3 is sent back as deleted.
  for (const int32_t id : ask.exists) {
    if (!FindMail(session, id)) reply.deleted.Add(id);
  }
  return reply;
}

LobbyReadMailRes::Data ReadMail(Session& session, const LobbyReadMailReq::Data& ask) {
  Mail* mail = FindMail(session, ask.mailId);
  if (!mail) throw Refusal(NoMail);
  // Reading leaves the goods in the mail; they have to be taken separately.
  mail->isRead = true;
  return {mail->id,      mail->title, SenderOf(session.world, *mail), mail->type, mail->time / SECOND,
          mail->content, mail->goods};
}

/// Clients name all mails that they list, with goods or without.
LobbyTakeAppendixRes::Data TakeMailedGoods(Session& session, const LobbyTakeAppendixReq::Data& ask) {
  LobbyTakeAppendixRes::Data reply;
  GoodsCounts all;
  for (const Mail& mail : MailsOf(session)) {
    if (mail.goods.IsEmpty() || !ask.mailId.Contains(mail.id)) continue;
    reply.atts.Add({mail.id, mail.goods});
    AddGoods(all, mail.goods);
  }
  // Grants the sum of all mails in one go and before any is emptied. If it is refused, say because
  // the role would own too many, every mail keeps its goods.
  Grant(session.world, session.role, all);
  for (const LobbyMailAppendixes& taken : reply.atts) {
    // Found again by id, which is sure to be there: the ids were gathered from this box above, and
    // no mail has been removed since.
    Mail& mail = *FindMail(session, taken.id);
    mail.goods = {};
    mail.isRead = true;
  }
  return reply;
}

/// A mail that has replaced another since the list was shown stays: who deletes the emptied one doesn't know of it.
LobbyRemoveMailRes::Data RemoveMail(Session& session, const LobbyRemoveMailReq::Data& ask) {
  // Goods that haven't been taken are deleted with their mail.
  MailsOf(session).RemoveIf([&](const Mail& mail) { return mail.isListed && ask.mailIds.Contains(mail.id); });
  return {};
}

LobbySendPersionalMailRes::Data SendPersonalMail(Session& session, const LobbySendPersionalMailReq::Data& ask) {
  auto& [world, sender] = session;
  Role& receiver = FindPlayer(world, ask.receiverName.Stored());
  if (HasBlackListed(receiver, sender.id)) throw Refusal(Unwelcome);
  // The lengths are checked before anything is sent or counted.
  if (ask.title.Length() > LONGEST_MAIL_TITLE || ask.content.Length() > LONGEST_MAIL) throw Refusal(MailTooLong);
  SendMail(world, receiver,
           {.type = Mail::PERSONAL,
            .senderId = sender.id,
            .senderName = sender.name,
            .title = ask.title,
            .content = ask.content});
  Count(world, sender, Deed::SendMail);
  return {};
}

/// To all members, or to those who have a duty; the sender gets it too.
LobbySendGangMailRes::Data SendAllianceMail(Session& session, const LobbySendGangMailReq::Data& ask) {
  auto& [world, sender] = session;
  // Asked first, so that a role without an alliance is told just that, before its right to send
  // mail is looked at.
  if (!AllianceOf(world, sender)) throw Refusal(NoAlliance);
  Alliance& alliance = AllianceWith(world, sender, Right::Mail);
  if (ask.title.Length() > LONGEST_MAIL_TITLE || ask.content.Length() > LONGEST_MAIL) throw Refusal(MailTooLong);
  for (Role* member : PlayersOf(world, alliance)) {
    // Without sendAllMembers, those whose duty is plain Member are passed over.
    if (!ask.sendAllMembers && alliance.FindMember(member->id)->duty == GangDuty::Member) continue;
    SendMail(world, *member,
             {.type = Mail::ALLIANCE,
              .senderId = sender.id,
              .senderName = sender.name,
              .title = ask.title,
              .content = ask.content});
    // The sender finds the mail in his box but needs no push about his own.
    if (member != &sender)
      SendPush(world, *member, {.type = PushMsgType::GangMail, .content = Words("GANG_PUSH_MAIL", sender.name)});
  }
  // Counts as one mail sent, however many members got it.
  Count(world, sender, Deed::SendMail);
  return {};
}

// An empty box has nothing unread, as all_of holds for an empty list.
bool HasUnreadMail(Session& session) { return !std::ranges::all_of(MailsOf(session), &Mail::isRead); }

std::string MailToTester(Session& session, Arguments& words) {
  Mail mail{.title = Words("MAIL_SUPPLIES"), .content = Words("MAIL_SUPPLIES_TEXT")};
  // Without words the mail carries no goods. Counts that can't be parsed into goods are refused
  // here, before anything is sent.
  if (!words.IsEmpty()) mail.goods = ParseGoods(words.Rest());
  SendMail(session.world, session.role, mail);
  return "a mail is on its way";
}

const Feature mailing = {
    Saved<Mailbox>("mail"),
    RedPoint(RemindKey::Mail, HasUnreadMail),
    On<LobbyMailListReq, LobbyMailListRes>(ListMail),
    On<LobbyReadMailReq, LobbyReadMailRes>(ReadMail),
    On<LobbyTakeAppendixReq, LobbyTakeAppendixRes>(TakeMailedGoods),
    On<LobbyRemoveMailReq, LobbyRemoveMailRes>(RemoveMail),
    On<LobbySendPersionalMailReq, LobbySendPersionalMailRes>(SendPersonalMail),
    On<LobbySendGangMailReq, LobbySendGangMailRes>(SendAllianceMail),
    Command("mail", "(GOODS,COUNT|…)", MailToTester),
};

}  // namespace

void SendMail(World& world, Role& receiver, Mail mail) {
  Mailbox& box = receiver.State<Mailbox>();
  // Ids count up from MONTH_CARD_ID, which is 1, so the first mail numbered here gets 2 and the
  // month card's id stays free.
  if (mail.id == 0) mail.id = ++box.lastId;
  mail.time = world.clock.Now();
  mail.goods = mail.goods.Copy();  // one mail may go to many
  // Goes before the check for a full box, so that a replacement takes the place of its forerunner
  // and costs no other mail. Goods left in the old one move over: 10 diamonds there and 5 in the
  // new one make 15.
  box.mails.RemoveIf([&](const Mail& former) {
    if (former.id == mail.id) AddGoods(mail.goods, former.goods);
    return former.id == mail.id;
  });
  if (box.mails.Size() >= MOST_MAILS) {
    // The first match is the oldest, as the list is in order of sending. Mails with goods are
    // never dropped to make room.
    const Mail* oldest = std::ranges::find_if(box.mails, [](const Mail& each) { return each.goods.IsEmpty(); });
    if (oldest != box.mails.end()) box.mails.RemoveAt(oldest - box.mails.begin());
  }
  // Added at the end to keep the oldest first; a replacement therefore moves to the end, too, and
  // counts as unlisted until ListMail shows it.
  box.mails.Add(std::move(mail));
}

}  // namespace server
