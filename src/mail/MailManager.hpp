#pragma once

#include <string>

#include "app/kx.hpp"
#include "protocol/lobby/social.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

using lobby::protocol::social::LobbyMail;

/// The role's mails without their bodies, kept across scenes, and the way to the mail writer.
class MailManager : public KeptSingleton<MailManager> {
  COMPONENT_CLASS(MailManager);

 public:
  /// Opens the writer. Without a name the player types or picks the receiver.
  static void SendPersonalMail(const std::string& reciverName = {});

  /// Asks for all mails, after a sign-in. Those of another role are forgotten.
  void MailRequest();
  /// Asks for what has changed.
  void RequestMailAppend();

  /// Whether the lobby has answered since it was asked last. Until then an id may stand for a newer mail than the one
  /// that is held, such as the month card's of each day.
  bool IsKnown() const { return _isKnown; }
  /// The unread ones first, each part from the newest to the oldest.
  const List<LobbyMail>& ListMail();

  /// The role id of the sender with this name, as far as a mail of his is held; otherwise 0.
  int64_t GetTargetRoleId(const std::string& name) const;

  void SetMailReadState(int32_t id);
  /// Its attachments were collected.
  void SetMailColletState(int32_t id);
  /// The same for many at once; those that had any count as read.
  void SetMailsCollected(const List<int32_t>& ids);
  void RemoveMail(const List<int32_t>& listDel);

  static inline auto& OnMailNumberChange = PerWorld<Event<int32_t>>();  ///< of the unread ones
  /// After every reply of the lobby, reading and deletion: whether any mail is unread.
  static inline auto& OnMailRedPoint = PerWorld<Event<bool>>();
  static inline auto& OnMailCollectChange = PerWorld<Event<>>();

 private:
  void Wake() override;
  /// Those that are held already may have been deleted elsewhere.
  void AskForMails(const List<int32_t>& exists);
  void OnLobbyMailListRes(const lobby::protocol::social::LobbyMailListRes::Data& reply);
  /// Null when it isn't held.
  LobbyMail* Find(int32_t id);
  void ValidateUnReadMails();

  List<LobbyMail> _listMail;
  AnswerOrder _order;
  bool _isKnown = false;
  int64_t _roleId = 0;  ///< whose mails they are
  int32_t _lastUnReadNum = 0;
};

}  // namespace kx
