/*
 * Declares the popup for one mail, which is usable only after SetData, as the ids and names that
 * the buttons work with come from there.
 */
#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "mail/MailManager.hpp"
#include "mail/mail_texts.hpp"

namespace kx {

/// One mail, with what is attached to it.
class PanelLobbyMailDetail : public Component {
  COMPONENT_CLASS(PanelLobbyMailDetail);

 public:
  // May be called again for the same mail to load its state anew.
  void SetData(const LobbyMail& mail);

 private:
  void OnLobbyReadMailRes(const lobby::protocol::social::LobbyReadMailRes::Data& reply);
  void OnCollectAll();
  void OnCollected();
  void LetAppendixesRise();

  void OnLink();
  void OnPopupMenu(Ref<Object> sender);
  void OnReply();
  void OnDeleteMail();
  void OnDeleteConfirm();
  void OnCancel();

  Ref<Label> _lbReciver, _lbTitle, _lbContent, _lbSendTime;
  Ref<Button> _sender, _goReply, _goCollect;
  Ref<Object> _objFile, _goFileList, _protoItem;
  Ref<Grid> _grid;

  // A copy of its own, so changes to the manager's list don't reach it.
  LobbyMail _mail;
  MailContent _content;
  Map<int32_t, int32_t> _appendixes;  ///< goods → count
};

}  // namespace kx
