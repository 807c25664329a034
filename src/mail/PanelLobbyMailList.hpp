#pragma once

#include "app/kx.hpp"
#include "mail/MailManager.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The mail page of the message centre: all mails, to be opened, emptied and deleted.
class PanelLobbyMailList : public Component {
  COMPONENT_CLASS(PanelLobbyMailList);

 private:
  void Wake() override;
  void Shown() override;
  void Hidden() override;
  void Frame() override;

  void OnMailsChange(bool) { Refill(); }
  void Refill();
  void OnFillData(const Ref<Object>& row, const LobbyMail& mail) const;
  void ShowSelection();

  void OnMailClick(Ref<Object> row);
  void OnSelect(Ref<Object> tick);
  void OnSelectedAll();
  void OnDeleteMail();
  void OnDeleteAll();
  /// `report` is told when they are gone.
  void Delete(const List<int32_t>& ids, const std::string& report = {});
  void OnTakeAllClick();
  void OnMailAdd() { MailManager::SendPersonalMail(); }

  Ref<PanelScrollView> _list;
  Ref<Object> _none;
  Ref<Toggle> _checkAll;
  Ref<Button> _delete, _deleteAll, _takeAll;

  ShownList<LobbyMail> _listMails;
  bool _isKnown = false;   ///< nothing can be deleted until then
  Set<int32_t> _selected;  ///< by mail, since rows show other mails as the list scrolls
};

}  // namespace kx
