/*
 * Shows the mails as a list with ticks, for reading, deleting and collecting. The manager owns the
 * mails; Refill compares them with the rows shown, rebuilds those if needed and sets the buttons.
 * While the panel is shown, the manager's events call for a refresh, and Frame notices when the
 * list becomes known or unknown. Deleting and collecting send ids to the lobby and change the
 * manager's list only after it has agreed.
 */
#include "mail/PanelLobbyMailList.hpp"

#include "app/GameUtils.hpp"
#include "base/format.hpp"
#include "engine/draw/style.hpp"
#include "mail/PanelLobbyMailDetail.hpp"
#include "mail/mail_texts.hpp"
#include "resources/Localization.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::social;

constexpr int TITLE_WIDTH = 45;

const char* IconOf(const LobbyMail& mail) {
  // Having been read outweighs the kind of mail, so a read system mail gets the open envelope too.
  if (!mail.readState) return "mail-open";
  if (mail.type == LobbyMail::SystemMail) return "unit-headquarters";
  return mail.type == LobbyMail::GangMail ? "alliance" : "mail";
}

template <class Test>
List<int32_t> IdsOf(const List<LobbyMail>& mails, const Test& test) {
  List<int32_t> ids;
  for (const LobbyMail& mail : mails) {
    if (test(mail)) ids.Add(mail.id);
  }
  return ids;
}

}  // namespace

COMPONENT(PanelLobbyMailList) {
  Bind<&Self::_list, &Self::_none, &Self::_checkAll, &Self::_delete, &Self::_deleteAll, &Self::_takeAll,
       &Self::OnMailClick, &Self::OnSelect, &Self::OnSelectedAll, &Self::OnDeleteMail, &Self::OnDeleteAll,
       &Self::OnTakeAllClick, &Self::OnMailAdd>(type);
}

void PanelLobbyMailList::Wake() {
  _listMails.Bind(_list, [this](const Ref<Object>& row, const LobbyMail& mail) { OnFillData(row, mail); });
}

void PanelLobbyMailList::Shown() {
  MailManager::OnMailRedPoint.Add(this, &Self::OnMailsChange);
  MailManager::OnMailCollectChange.Add(this, &Self::Refill);
  // Asked before Refill, which then finds the list unknown and keeps the delete buttons off until
  // the lobby answers. Until then an id might stand for a newer mail than the one shown.
  MailManager::Instance()->RequestMailAppend();
  Refill();
}

void PanelLobbyMailList::Hidden() {
  MailManager::OnMailRedPoint.Remove(this, &Self::OnMailsChange);
  MailManager::OnMailCollectChange.Remove(this, &Self::Refill);
}

void PanelLobbyMailList::Frame() {
  // The manager raises no event when it starts asking, so the change has to be looked for here.
  if (_isKnown != MailManager::Instance()->IsKnown()) Refill();
}

void PanelLobbyMailList::Refill() {
  _isKnown = MailManager::Instance()->IsKnown();
  const List<LobbyMail>& mails = MailManager::Instance()->ListMail();
  // The rows are shown anew only if some mail differs or the order has changed.
  if (!std::ranges::equal(mails, _listMails.Items(), kxio::Equals<LobbyMail>)) _listMails.Show(mails);
  // Mails that are gone must leave the selection, or its size would no longer fit the comparison
  // in ShowSelection.
  _selected.RemoveIf([&](int32_t id) { return std::ranges::find(mails, id, &LobbyMail::id) == mails.end(); });
  _none->SetActive(_isKnown && mails.IsEmpty());
  _deleteAll->SetEnabled(_isKnown && !mails.IsEmpty());
  _takeAll->SetEnabled(std::ranges::any_of(mails, &LobbyMail::hasAppendix));
  ShowSelection();
}

void PanelLobbyMailList::OnFillData(const Ref<Object>& row, const LobbyMail& mail) const {
  WriteIn(row, "lbTitle", FitTitle(MailTitle(mail, mail.title), TITLE_WIDTH))
      ->SetStyle(mail.readState ? "strong" : "label");
  WriteIn(row, "lbSender", MailText(mail, mail.senderName));
  WriteIn(row, "lbSendTime", MailTime(mail.sendTime));
  const auto icon = row->FindDeep("comIcon")->Get<SpriteWidget>();
  icon->SetSprite(IconOf(mail));
  icon->SetColor(Style::GetColor(mail.readState ? "brass-light" : "text-faint"));
  row->FindDeep("spFile")->SetActive(mail.hasAppendix);
  row->FindDeep("tgSelected")->Get<Toggle>()->Set(_selected.Contains(mail.id));
}

void PanelLobbyMailList::ShowSelection() {
  // With 3 of 3 mails ticked the box is on, with 2 of 3 off. An empty list needs the first test,
  // since 0 equals 0.
  _checkAll->Set(!_selected.IsEmpty() && _selected.Size() == _listMails.Items().Size());
  _delete->SetEnabled(_isKnown && !_selected.IsEmpty());
}

void PanelLobbyMailList::OnMailClick(Ref<Object> row) {
  // A copy, because marking the mail as read raises an event that this panel listens to, and the
  // rows may change under a reference.
  const LobbyMail mail = _listMails.Of(row);
  MailManager::Instance()->SetMailReadState(mail.id);
  OpenPopup<PanelLobbyMailDetail>({.panel = "panelLobbyMailDetail"})->SetData(mail);
}

void PanelLobbyMailList::OnSelect(Ref<Object> tick) {
  const int32_t id = _listMails.Of(tick).id;
  // Remove tells whether the id was there, so one call unticks it and otherwise it gets added.
  if (!_selected.Remove(id)) _selected.Add(id);
  ShowSelection();
}

void PanelLobbyMailList::OnSelectedAll() {
  _selected = {};
  if (_checkAll->IsOn()) {
    for (const LobbyMail& mail : _listMails.Items()) _selected.Add(mail.id);
  }
  // OnFillData sets each tick from _selected, so the rows have to be filled again to show the
  // change.
  _listMails.Refresh();
  ShowSelection();
}

void PanelLobbyMailList::OnDeleteMail() {
  const auto isAnySelected = [this](bool LobbyMail::*flag) {
    return _listMails.Find([&](const LobbyMail& mail) { return mail.*flag && _selected.Contains(mail.id); });
  };
  const char* question = "MAIL_CONFIRM_DELETE";
  if (isAnySelected(&LobbyMail::hasAppendix)) question = "MAIL_CONFIRM_DELETE_HAS_UNCOLLET";
  // Comes last and so wins when the selection holds both unread mails and uncollected goods.
  if (isAnySelected(&LobbyMail::readState)) question = "MAIL_CONFIRM_DELETE_HAS_UNREAD";
  // Fixed before the question is put, so the player confirms exactly the mails that were ticked
  // then.
  const auto ids = IdsOf(_listMails.Items(), [this](const LobbyMail& mail) { return _selected.Contains(mail.id); });
  UIManager::Confirm(Localization::Get(question), {this, [this, ids] { Delete(ids); }},
                     Localization::Get("MAIL_TITLE_DELETE"));
}

void PanelLobbyMailList::OnDeleteAll() {
  // Mails with goods are spared. Of 5 mails with 2 such, 3 are deleted and the report tells of the
  // uncollected ones; if all 5 have goods, nothing is sent and only that message appears.
  const auto ids = IdsOf(_listMails.Items(), [](const LobbyMail& mail) { return !mail.hasAppendix; });
  const std::string report = ids.Size() == _listMails.Items().Size()
                                 ? Format(Localization::Get("MAIL_CONFIRM_DELETENUM"), ids.Size())
                                 : Localization::Get("MAIL_CONFIRM_ALLDELETE_HAS_UNCOLLET");
  if (ids.IsEmpty()) return UIManager::ShowErrorMessage(report);
  Delete(ids, report);
}

void PanelLobbyMailList::Delete(const List<int32_t>& ids, const std::string& report) {
  Request<LobbyRemoveMailReq, LobbyRemoveMailRes>(this, {.mailIds = ids})
      .Then([ids, report](const auto&) {
        MailManager::Instance()->RemoveMail(ids);
        // Deleting ticked mails passes no report, as the player has just confirmed it.
        if (!report.empty()) UIManager::ShowErrorMessage(report, true);
      })
      .Else([](int32_t) { MailManager::Instance()->RequestMailAppend(); });
}

void PanelLobbyMailList::OnTakeAllClick() {
  // Sends the ids of mails without goods as well. SetMailsCollected later marks as read only those
  // that had some.
  const auto ids = IdsOf(_listMails.Items(), [](const LobbyMail&) { return true; });
  Request<LobbyTakeAppendixReq, LobbyTakeAppendixRes>(this, {.mailId = ids})
      .Then([ids](const LobbyTakeAppendixRes::Data& reply) {
        std::vector<ShowInfo> taken;
        for (const LobbyMailAppendixes& ofMail : reply.atts) {
          for (const auto& [goodsId, count] : ofMail.appendixes) taken.push_back({goodsId, count});
        }
        if (!taken.empty()) PanelGoodsResultShow::ShowMulteGetGoods(std::move(taken), {}, "mail");
        MailManager::Instance()->SetMailsCollected(ids);
        GameUtils::SynPlayerGem();
      })
      .Else([](int32_t) {
        // A failure doesn't prove that nothing was taken, so both the gems and the mails are
        // fetched again.
        GameUtils::SynPlayerGem();
        MailManager::Instance()->RequestMailAppend();
      });
}

}  // namespace kx
