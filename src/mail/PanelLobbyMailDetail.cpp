/*
 * Shows a single mail and handles what can be done with it. SetData keeps the mail and asks the
 * lobby for its body; the reply fills the labels and the attachments. Collecting goes through the
 * lobby first, then updates the manager's copy, plays the rising animation and shows the goods. A
 * reply or a deletion closes the panel, and a failed collection loads the mail again through
 * SetData.
 */
#include "mail/PanelLobbyMailDetail.hpp"

#include "analytics/HelpManager.hpp"
#include "app/GameUtils.hpp"
#include "base/numbers.hpp"
#include "engine/device/device.hpp"
#include "engine/motion/tween.hpp"
#include "friends/FriendsManager.hpp"
#include "friends/PlayerMenu.hpp"
#include "resources/Localization.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::social;

constexpr int32_t MONTH_CARD_MAIL = 1;  ///< the id of a system mail
constexpr float ANIMATER_HEIGHT_COLLET = 100, RISING_SECONDS = 1, FADING_SECONDS = 0.8f;

}  // namespace

COMPONENT(PanelLobbyMailDetail) {
  Bind<&Self::_lbReciver, &Self::_lbTitle, &Self::_lbContent, &Self::_lbSendTime, &Self::_sender, &Self::_goReply,
       &Self::_goCollect, &Self::_objFile, &Self::_goFileList, &Self::_protoItem, &Self::_grid, &Self::OnCollectAll,
       &Self::OnLink, &Self::OnPopupMenu, &Self::OnReply, &Self::OnDeleteMail, &Self::OnCancel>(type);
}

void PanelLobbyMailDetail::SetData(const LobbyMail& mail) {
  _mail = mail;
  _goReply->SetEnabled(mail.type != LobbyMail::SystemMail);
  if (mail.type != LobbyMail::PersionalMail) _sender->GetObject().Find("Icon")->SetActive(false);
  Request<LobbyReadMailReq, LobbyReadMailRes>(this, {.mailId = mail.id}, {.isRepeated = true})
      .Then(&Self::OnLobbyReadMailRes);
}

void PanelLobbyMailDetail::OnLobbyReadMailRes(const LobbyReadMailRes::Data& reply) {
  const std::string body = MailText(_mail, reply.content);
  // Only system mails are searched for links. Text written by players is shown as it is, and
  // OnLink then finds no target in it.
  _content = _mail.type == LobbyMail::SystemMail ? ParseMailContent(body) : MailContent{body};
  _lbContent->SetText(_content.text);
  _lbReciver->SetText(MailText(_mail, reply.senderName));
  _lbTitle->SetText(MailTitle(_mail, reply.title));
  _lbSendTime->SetText(MailTime(reply.sendTime));

  _appendixes = reply.appendixes;
  // The reply knows better than the list whether goods are still attached. OnDeleteMail picks its
  // question by this flag.
  _mail.hasAppendix = !_appendixes.IsEmpty();
  _objFile->SetActive(!_appendixes.IsEmpty());
  PanelPart_Good::Fill(_grid, _protoItem, _appendixes);
  const bool canCollect = reply.type == LobbyMail::PersionalMail || reply.type == LobbyMail::SystemMail;
  _goCollect->SetEnabled(canCollect);
}

void PanelLobbyMailDetail::OnCollectAll() {
  Request<LobbyTakeAppendixReq, LobbyTakeAppendixRes>(this, {.mailId = {_mail.id}})
      .Then([this](const auto&) { OnCollected(); })
      .Else([this](int32_t) {
        GameUtils::SynPlayerGem();
        MailManager::Instance()->RequestMailAppend();
        SetData(_mail);  // he may have got the goods all the same
      });
}

void PanelLobbyMailDetail::OnCollected() {
  _mail.hasAppendix = false;
  MailManager::Instance()->SetMailColletState(_mail.id);
  // Has to come before _objFile is hidden: it moves _goFileList under a parent of its own, where
  // the hiding doesn't reach it.
  LetAppendixesRise();
  _objFile->SetActive(false);
  GameUtils::SynPlayerGem();

  std::vector<ShowInfo> taken;
  for (const auto& [goodsId, count] : _appendixes) taken.push_back({goodsId, count});
  // The id alone isn't enough, the mail must also be a system mail.
  const bool isMonthCard = _mail.id == MONTH_CARD_MAIL && _mail.type == LobbyMail::SystemMail;
  PanelGoodsResultShow::ShowSinglePageGetGoods(std::move(taken), {}, isMonthCard ? "monthCardMail" : "mail");
}

void PanelLobbyMailDetail::LetAppendixesRise() {
  const auto flight = Object::Create("Collected", &GetObject());  // without a widget, so that no layout moves it
  // Keeps the place on the screen, so the list starts rising from where the player saw it.
  _goFileList->SetParent(flight, Placement::KeepWorld);
  const auto rising = flight->Add<TweenPosition>();
  rising->to = {0, ANIMATER_HEIGHT_COLLET, 0};
  rising->duration = RISING_SECONDS;
  const auto fading = _goFileList->Add<TweenAlpha>();
  fading->to = 0;
  fading->duration = FADING_SECONDS;
  // The fading takes 0.8 of the 1 second, so the list is invisible before it is destroyed together
  // with its parent.
  flight->DestroyAfter(RISING_SECONDS);
}

void PanelLobbyMailDetail::OnLink() {
  if (_content.link == MailContent::Link::Address) {
    Log::Info("mail link {}", _content.target);
    World::Current().Service<Device>().OpenUrl(_content.target);  // web addresses only
  } else if (_content.link == MailContent::Link::Article &&
             GameUtils::TryGetValueInGameJson<bool>("showFAQ").value_or(true)) {
    // A target that isn't a number opens article 0. A missing "showFAQ" setting counts as true.
    const int32_t article = TryParse<int32_t>(_content.target).value_or(0);
    Log::Info("mail link to help article {}", article);
    HelpManager::ShowSingleFAQ(article);
  }
}

void PanelLobbyMailDetail::OnPopupMenu(Ref<Object> sender) {
  // Only a personal mail has a player behind it whom the menu could be about.
  if (_mail.type != LobbyMail::PersionalMail) return;
  PlayerMenu menu(_mail.senderId, _mail.senderName.Stored());
  menu.PrivateChat().Add("POPUP_MENU_MAIL", {this, &Self::OnReply}).Details();
  if (!FriendsManager::IsInFriendList(_mail.senderId)) menu.AddFriend();
  if (!FriendsManager::IsInBlack(_mail.senderId)) menu.AddBlack();
  // Half the sender's width to the right of its origin: for a width of 80 the menu opens 40 units
  // along.
  menu.InviteJoinGang().Show(sender->ToWorld({sender->Get<Widget>()->Width() / 2, 0, 0}));
}

void PanelLobbyMailDetail::OnReply() {
  MailManager::SendPersonalMail(_mail.senderName.Stored());
  ClosePopup(this);
}

void PanelLobbyMailDetail::OnDeleteMail() {
  UIManager::Confirm(Localization::Get(_mail.hasAppendix ? "MAIL_CONFIRM_DELETE_HAS_UNCOLLET" : "MAIL_CONFIRM_DELETE"),
                     {this, &Self::OnDeleteConfirm}, Localization::Get("MAIL_TITLE_DELETE"));
}

/// Doesn't wait for the lobby. A mail that it keeps comes back with the next list.
void PanelLobbyMailDetail::OnDeleteConfirm() {
  const auto store = MailManager::Instance();
  // Made in the name of the manager, as this panel closes two lines below and the request has to
  // outlive it.
  Request<LobbyRemoveMailReq, LobbyRemoveMailRes>(store.Get(), {.mailIds = {_mail.id}}, {.isMasked = false});
  store->RemoveMail({_mail.id});
  ClosePopup(this);
}

void PanelLobbyMailDetail::OnCancel() { ClosePopup(this); }

}  // namespace kx
