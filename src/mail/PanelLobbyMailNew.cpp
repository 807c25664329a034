/*
 * Lets the player write a mail to one role or to his alliance, and sends it with title and body
 * filtered. `SetData` follows `Open`: it settles the kind of mail, fixes a receiver that is given
 * and brings back an interrupted letter. Such letters wait in a list that outlives the window.
 * `Keep` adds to it when the client reloads or enters a battle, `GoOnWriting` takes from it, and a
 * successful `Send` removes what has gone.
 */
#include "mail/PanelLobbyMailNew.hpp"

#include "analytics/Monitor.hpp"
#include "app/scenes/Logo.hpp"
#include "base/text.hpp"
#include "base/utf.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "friends/PanelFriendsToSelect.hpp"
#include "mail/mail_texts.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::social;

// Halving rounds down, so an odd narrow character is free: "abc" has length 3, costs 1 and leaves
// 349. The result can fall below zero: at length 699 one is left, and a character of width 4 then
// makes 703, which leaves -1.
int CharsLeft(const std::string& body) { return PanelLobbyMailNew::CHAR_NUM_LIMIT - TrueLength(body) / 2; }

/// For a mail that was given none.
std::string TitleOfBody(const std::string& body) {
  constexpr size_t LENGTH = 10;
  // Ten units stay whole, while "abcdefghijkl" becomes "abcdefghij...". Line breaks turn into
  // spaces, since a body may have several lines.
  return Replace(LengthInUnits(body) > LENGTH ? CutUnits(body, 0, LENGTH) + "..." : body, "\n", " ");
}

std::string Filtered(const Ref<TextInput>& input) { return ForbidenPhaseManager::ReplaceForbidenPhase(input->Text()); }

}  // namespace

COMPONENT(PanelLobbyMailNew) {
  Bind<&Self::_iputReciver, &Self::_iputTitle, &Self::_iputContent, &Self::_objSelFriend, &Self::_lbCharLeft,
       &Self::_lbReciver, &Self::_objSend, &Self::m_DataPushObj, &Self::OnContentChange, &Self::OnSelFriendClick,
       &Self::OnSend, &Self::OnCancel>(type);
}

Ref<PanelLobbyMailNew> PanelLobbyMailNew::Open() {
  return OpenPopup<PanelLobbyMailNew>({.panel = "panelLobbyMailNew"});
}

void PanelLobbyMailNew::Wake() {
  // `text` is the body before the new character, which is dropped once nothing is left.
  _iputContent->AddValidator(
      [](const std::string& text, int, char32_t character) { return CharsLeft(text) > 0 ? character : U'\0'; });
  OnContentChange();
  Logo::OnReload.Add(this, &Self::Keep);
  GameLobbyManager::OnEnterBattle.Add(this, &Self::Keep);
}

void PanelLobbyMailNew::SetData(int32_t sendType, const std::string& receiverName) {
  _isToGang = sendType == LobbyMail::GangMail;
  m_DataPushObj->SetActive(_isToGang);
  // The receiver must be settled before the letter is looked for, because a kept letter writes its
  // own receiver into the same field.
  if (_isToGang) FixReceiver(Localization::Get("MAIL_SEND_TYPE_GANG"));
  if (!receiverName.empty()) FixReceiver(receiverName);
  GoOnWriting(receiverName);
}

// Takes the text as typed, before any filtering, so that letters from `Keep` and `Send` compare
// equal. The toggle is sought with `true` because its object is inactive for a personal mail.
PanelLobbyMailNew::Letter PanelLobbyMailNew::Written() const {
  return {.writerId = GameLobbyManager::EnterBattleData.roleId,
          .isToGang = _isToGang,
          .isToAll = m_DataPushObj->Below<Toggle>(true)->IsOn(),
          .receiver = _iputReciver->Text(),
          .title = _iputTitle->Text(),
          .content = _iputContent->Text()};
}

void PanelLobbyMailNew::Keep() {
  const Letter letter = Written();
  // A receiver alone isn't worth keeping.
  if (letter.title.empty() && letter.content.empty()) return;
  std::erase(_interrupted, letter);  // the client may have several reasons to start anew
  _interrupted.push_back(letter);
}

/// The latest one. A letter to somebody else waits until its own receiver, or none, is given.
void PanelLobbyMailNew::GoOnWriting(const std::string& receiverName) {
  const auto isMeant = [&](const Letter& letter) {
    return letter.writerId == GameLobbyManager::EnterBattleData.roleId && letter.isToGang == _isToGang &&
           (receiverName.empty() || receiverName == letter.receiver);
  };
  const auto found = std::find_if(_interrupted.rbegin(), _interrupted.rend(), isMeant);
  if (found == _interrupted.rend()) return;
  const Letter letter = *found;
  // A reverse iterator's `base()` lies one place further on: for a match at index 1 it is index 2,
  // and `std::prev` leads back to 1. The letter was copied first, as erasing destroys it.
  _interrupted.erase(std::prev(found.base()));
  m_DataPushObj->Below<Toggle>(true)->Set(letter.isToAll);
  _iputReciver->SetText(letter.receiver);
  _iputTitle->SetText(letter.title);
  _iputContent->SetText(letter.content);
  OnContentChange();
}

// The hidden field must still hold the name, since `Written` and `SendPersonal` read it there and
// not from the label.
void PanelLobbyMailNew::FixReceiver(const std::string& name) {
  _iputReciver->SetText(name);
  _iputReciver->GetObject().SetActive(false);
  _lbReciver->SetText(Verbatim(name));
  _lbReciver->GetObject().SetActive(true);
  _objSelFriend->SetActive(false);
}

// Only the body is required. A personal mail without a title takes one from it, and an alliance's
// mail goes without.
void PanelLobbyMailNew::OnContentChange() {
  _lbCharLeft->SetText(std::to_string(CharsLeft(_iputContent->Text())));
  _objSend->SetEnabled(!_iputContent->Text().empty());
}

void PanelLobbyMailNew::OnSelFriendClick() {
  if (pfs) return;
  pfs = PanelFriendsToSelect::Open();
  pfs->SetData({this, [this](const std::string& name, int64_t) { _iputReciver->SetText(name); }},
               PanelFriendsToSelect::Show_ALL);
}

void PanelLobbyMailNew::OnSend() { _isToGang ? SendGang() : SendPersonal(); }

void PanelLobbyMailNew::SendPersonal() {
  Monitor::SendMail();
  const std::string content = Filtered(_iputContent);
  // Cut from the filtered body, so that the title can't bring back a phrase that was replaced
  // there.
  const std::string title = _iputTitle->Text().empty() ? TitleOfBody(content) : Filtered(_iputTitle);
  Send<LobbySendPersionalMailReq, LobbySendPersionalMailRes>(
      {.receiverName = _iputReciver->Text(), .title = title, .content = content});
}

void PanelLobbyMailNew::SendGang() {
  Monitor::SendGangMail();
  Send<LobbySendGangMailReq, LobbySendGangMailRes>({.title = Filtered(_iputTitle),
                                                    .content = Filtered(_iputContent),
                                                    .sendAllMembers = m_DataPushObj->Below<Toggle>()->IsOn()});
}

/// A battle that begins meanwhile closes the window and keeps the letter, which mustn't be there again once it has
/// gone.
template <class Req, class Res>
void PanelLobbyMailNew::Send(typename Req::Data data) {
  // The request belongs to the UI manager, not to this window, so the reply can still remove the
  // kept letter after a battle has closed the window. That is also why `window` is tested before
  // use. `letter` is taken at sending: if the player changes the text afterwards, the changed
  // letter is a different one and stays kept.
  Request<Req, Res>(UIManager::Instance().Get(), std::move(data))
      .Then([window = Ref<Self>(this), letter = Written()](const auto&) {
        std::erase(_interrupted, letter);
        UIManager::ShowErrorMessage(Localization::Get("MAIL_SEND_SUCCESS"), true);
        if (window) window->OnCancel();
      })
      .Else([window = Ref<Self>(this)](int32_t) {
        if (window) window->OnRefused();
      });
}

/// "Send" has taken the focus away, and without it the next Escape would close the window and lose the letter.
void PanelLobbyMailNew::OnRefused() { _iputContent->SetFocus(true); }

void PanelLobbyMailNew::OnCancel() {
  if (pfs) pfs->OnCancel();
  ClosePopup(this);
}

}  // namespace kx
