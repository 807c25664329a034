/*
 * Runs the binding of a further account as a chain of requests that starts with a sign-in through
 * the channel. RequestCheck then asks who has the account: if nobody, RequestConfire and
 * RequestBind follow; if another user, his role is fetched and the player may go over to it. The
 * steps share _curType, _newCurrent, _curNickName and _oldUserId, so a step that sends one of them
 * relies on an earlier one having set it. The row is drawn from _data, which the server's replies
 * fill.
 */
#include "account/binding/PanelBindAccountOption.hpp"

#include "account/AccountManager.hpp"
#include "account/ChannelManager.hpp"
#include "account/binding/PanelBindAccount.hpp"
#include "app/scenes/Logo.hpp"
#include "base/enum_name.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::accountBind;
using namespace protocol::auth;
using AccountType = PanelBindAccountOption::AccountType;

constexpr Color LINKED{0.09411765f, 0.84705883f, 0.05490196f, 1};

/// None where the build has no service that players sign in with.
std::optional<AccountType> KindOfThisBuild() {
  // The store's own sign-in is tested first, so such a build counts as GooglePlay even if the
  // world has an AppstoreAccountChannel.
  if (ChannelManager::Instance().GetIsUcStoreOrQuickSDK()) return AccountType::GooglePlay;
  if (World::Current().First<AppstoreAccountChannel>()) return AccountType::GameCenter;
  return {};
}

std::string TextAbout(const char* key, AccountType type) {
  return Format(Localization::Get(key), std::string(EnumName(type)));
}

void ShowSameAccount(AccountType type) {
  UIManager::ShowMessageBox({.title = Localization::Get("WARNING"),
                             .text = TextAbout("ROLE_INFO_BIND_TIP3", type),
                             .buttons = {Localization::Get("MsgBox_OK")}});
}

}  // namespace

COMPONENT(PanelBindAccountOption) {
  Bind<&Self::_row, &Self::_bindButton, &Self::_rowTitle, &Self::_rowState, &Self::OnBindClick,
       &Self::OnChangeAccountClick>(type);
}

void PanelBindAccountOption::HideHomeAccoutBtn() {
  GameLobbyManager::IsShowBindAccount = false;
  if (const auto hud = PanelCharacterHead::Instance()) hud->ShowAccountBtn(false);
  PanelGameLobby::ShowNewRedTip("Account", false);
}

void PanelBindAccountOption::UpdateView() {
  const auto kind = KindOfThisBuild();
  _row->SetActive(kind.has_value());
  // A build without a kind returns before the flag is touched. Otherwise the first call draws the
  // row and asks the server, and later calls stop here; from then on it is the replies that redraw
  // the row.
  if (!kind || std::exchange(_hasAsked, true)) return;
  InitItem(*kind);
  RequestInfo(*kind);
}

void PanelBindAccountOption::RequestInfo(AccountType type) {
  Request<LobbyAccountBindInfoReq, LobbyAccountBindInfoRep>(this, {}, {.isMasked = false, .isRepeated = true})
      .Always([this, type](const LobbyAccountBindInfoRep::Data& reply) {
        _data = reply.bindMap;
        InitItem(type);
      });
}

void PanelBindAccountOption::InitItem(AccountType type) {
  // The map's keys are the numbers of the enum, so GooglePlay is looked up as 3.
  BindAccount* bound = _data.Find(static_cast<int32_t>(type));
  _rowTitle->SetText(TextAbout(bound ? "ROLE_INFO_BINDED" : "ROLE_INFO_NO_BIND", type));
  _rowState->SetText(bound ? bound->nickName.Verbatim() : "");
  _row->Get<SpriteWidget>()->SetColor(bound ? LINKED : UIManager::ColorWhite());
  _bindButton->SetActive(!bound);
  if (!bound) return;
  HideHomeAccoutBtn();
  // The flag is cleared in _data before the request goes out, so drawing the row again from the
  // same data doesn't send it twice. No binding follows this confirmation, hence the empty
  // callback.
  if (std::exchange(bound->accountIsChange, false)) RequestConfire(type, bound->accountId.Stored(), {});
}

void PanelBindAccountOption::OnChangeAccountClick() {
  UIManager::Confirm({.title = Localization::Get("WARNING"),
                      .text = Localization::Get("ROLE_INFO_CHANGE_ACCOUNT"),
                      .buttons = {Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel")}},
                     [] {
                       // Both settings come before ReLogin, since signing out starts the client
                       // anew. Cancelling changes neither.
                       AccountManager::SetCurrentAccount(AccountManager::Empty_Account);
                       GameLobbyManager::IsChangeAccountLogin = true;
                       AccountManager::Instance()->ReLogin();
                     });
}

// Binding. The device remembers the new account only once it is bound, or the player goes over to it.

void PanelBindAccountOption::OnBindClick() { StartBind(KindOfThisBuild().value()); }

void PanelBindAccountOption::StartBind(AccountType type) {
  _curType = type;
  AccountManager::Instance()->BindAccount(
      {this, [this](bool isSuccess, const std::string& nickName, const std::string& account) {
         // A failed sign-in, or one without a name, ends the binding before its name and account
         // are kept.
         if (!isSuccess || nickName.empty()) return;
         _curNickName = nickName;
         _newCurrent = account;
         RequestCheck();
       }});
}

void PanelBindAccountOption::RequestCheck() {
  Request<AccountBindAuthCheckReq, AccountBindAuthCheckRep>(this, {.userId = GameLobbyManager::EnterBattleData.userId,
                                                                   .type = static_cast<int32_t>(_curType),
                                                                   .accountName = _newCurrent})
      .Then([this](const AccountBindAuthCheckRep::Data& reply) {
        // The status code carries the id of the user who has the account, or 0 for nobody. If the
        // player is 42, a reply of 42 shows the message, 77 fetches that user's role, and 0 goes
        // on to confirm and bind.
        _oldUserId = reply.statusCode;
        // He has signed in with it: there is nobody to go over to.
        if (_oldUserId == GameLobbyManager::EnterBattleData.userId) return ShowSameAccount(_curType);
        if (_oldUserId != 0) return RequestAccountInfo();
        RequestConfire(_curType, _newCurrent, {this, &Self::RequestBind});
      });
}

void PanelBindAccountOption::RequestAccountInfo() {
  Request<LobbySelectAccountInfoReq, LobbySelectAccountInfoRep>(
      this, {.userId = _oldUserId, .accountType = static_cast<int32_t>(_curType)})
      .Then([this](const LobbySelectAccountInfoRep::Data& reply) { OnAccountInfo(reply.bindInfo); });
}

void PanelBindAccountOption::OnAccountInfo(const BindAccount& other) {
  // Without a nickname there is no role to offer, so the account is bound after all. _oldUserId is
  // still set and goes along in RequestBind.
  if (other.nickName.IsEmpty()) return RequestConfire(_curType, _newCurrent, {this, &Self::RequestBind});
  const BindAccount* own = Bound(_curType);
  if (own && (own->nickName.Stored() == _curNickName || own->nickName == other.nickName)) {
    return ShowSameAccount(_curType);
  }
  // The account is copied into the lambda, so the choice concerns the one on show even if
  // _newCurrent changes meanwhile. It is stored before the reload, so that the next sign-in uses
  // it.
  const auto onChoice = [account = _newCurrent](bool switches) {
    if (!switches) return;
    AccountManager::SetCurrentAccount(account);
    Logo::Reload();
  };
  OpenPopup<PanelBindAccount>({.isDimming = false})->Init(true, other, {nullptr, onChoice});
}

void PanelBindAccountOption::RequestConfire(AccountType type, const std::string& accountName, Callback<> onConfirmed) {
  Request<AccountBindAuthConfireReq, AccountBindAuthConfireRep>(this,
                                                                {.userId = GameLobbyManager::EnterBattleData.userId,
                                                                 .type = static_cast<int32_t>(type),
                                                                 .accountName = accountName,
                                                                 .wid = "D@" + DeviceAccountChannel::DeviceSecret()})
      .Then([onConfirmed](const AccountBindAuthConfireRep::Data& reply) {
        if (reply.statusCode != 0) return ErrCodeManager::ShowServerError(reply.statusCode);
        onConfirmed();
      });
}

void PanelBindAccountOption::RequestBind() {
  Request<LobbyAccountBindReq, LobbyAccountBindRep>(this, {.type = static_cast<int32_t>(_curType),
                                                           .account = _newCurrent,
                                                           .nickName = _curNickName,
                                                           .oldUserId = _oldUserId})
      .Then([this](const LobbyAccountBindRep::Data& reply) {
        // InitItem reads what is bound from _data alone, so the new map must be in place before it
        // runs.
        _data = reply.bindMap;
        AccountManager::SetCurrentAccount(_newCurrent);
        HideHomeAccoutBtn();
        InitItem(_curType);
      })
      .Else([this](int32_t) { RequestInfo(_curType); });
}

}  // namespace kx
