/*
 * Asks for a new name for a role or a city, checks it, sends it and passes the accepted name to
 * the opener. `Init` chooses the mode, and `OnConfirm` then branches: a role's name goes through
 * `RoleNaming`, a city's in a request of its own to the battle server. A role without a name skips
 * the question at first, as `TakeAccountName` tries the account's name with the panel collapsed.
 * Success on each path ends in `Finish`; a refusal leaves the panel open for another try.
 */
#include "lobby/role/PanelChangeRoleName.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "base/format.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "chat/name_field.hpp"
#include "config/kinds.hpp"
#include "lobby/role/RoleNaming.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/role.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::role;
using ls::protocol::globallist::BuildingRenamedReq;
using ls::protocol::role::NotifyChangeNameRep;
using ls::protocol::role::NotifyChangeNameReq;

COMPONENT(PanelChangeRoleName) {
  Bind<&Self::_tip, &Self::_currency, &Self::_price, &Self::_exchange, &Self::_input, &Self::_bt, &Self::OnConfirm,
       &Self::OnClose>(type);
}

void PanelChangeRoleName::Init(int32_t num, ChangeNameCallBack callback, bool isShowClose,
                               const std::optional<CityChangeNameInfo>& info, ChangeNameType type) {
  _changeNameType = type;
  _callback = std::move(callback);
  _isShowClose = isShowClose;
  _cityInfo = info.value_or(CityChangeNameInfo());

  const bool isCity = type == ChangeNameType::City;
  // With a price of 300 crystals and 120 in hand, `lack` is 180 and the label shows it. With 300
  // or more in hand it is zero or negative, which hides the label, as does the fixed 0 for a role.
  const int32_t lack = isCity ? _cityInfo.num - GameUtils::CrystalNum() : 0;
  GetObject().Find("Title/Label")->Get<Label>()->SetKey(isCity ? "CityRenaming_Title" : "CREATE_ROLE_INPUT");
  _tip->SetKey(isCity ? "CityRenaming_Tip" : isShowClose ? "CHANGE_ROLE_NAME_TIP" : "CHANGE_ROLE_NAME_GUIDE_TIP");
  _currency->SetSprite(isCity ? "crystals" : "diamonds");
  _price->SetText(std::to_string(isCity ? _cityInfo.num : num));
  _exchange->GetObject().SetActive(lack > 0);
  _exchange->SetText(Format(Localization::Get("CityRenaming_Lack"), lack));
  for (const char* part : {"Title/Close", "Cost"}) GetObject().Find(part)->SetActive(isShowClose);
  _input->SetFocus(true);
  if (!isCity && !isShowClose) TakeAccountName();
}

/// The panel stays out of sight unless the server wants another name.
void PanelChangeRoleName::TakeAccountName() {
  const std::string account = GameLobbyManager::EnterBattleData.userName.Stored();
  // Forbidden phrases are replaced before the length is dealt with, so the limit applies to the
  // text that is really sent.
  const std::string name = ForbidenPhaseManager::GetRightString(ForbidenPhaseManager::ReplaceForbidenPhase(account),
                                                                ForbidenPhaseManager::LIMIT_LEN);
  _input->SetText(name);
  UIManager::CollapsPopupPanel(&GetObject());
  const auto ask = [this](int32_t code) {
    // `NO_ANSWER` isn't a code from the server, so it gets no server message. The panel comes back
    // either way, or the player would be left with no means to enter a name.
    if (code != NO_ANSWER) ErrCodeManager::ShowServerError(code, false);
    UIManager::RestorePopupPanel(&GetObject());
    TypeAgain(_input);
  };
  RoleNaming::Instance()->Save({.name = name, .changeType = LobbySaveNameReq::FIRST_NAME}, {this, &Self::Finish},
                               {this, ask}, false);
}

void PanelChangeRoleName::Frame() { _bt->SetEnabled(!_input->Text().empty()); }

void PanelChangeRoleName::OnConfirm() {
  constexpr int LONGEST_CITY = 10;
  const std::string name = _input->Text();
  const bool isCity = _changeNameType == ChangeNameType::City;
  const auto refuse = [this](const char* reason) {
    UIManager::ShowErrorMessage(Localization::Get(reason));
    _input->SetFocus(true);
  };
  // This limit is for cities alone and comes before `HoldsName`, so a city name that is too long
  // gets its own message.
  if (isCity && ForbidenPhaseManager::LenStr(name) > LONGEST_CITY) return refuse("CREATE_CITYNAME_ERROR");
  if (!HoldsName(_input)) return;
  if (!isCity) return RenameRole(name);
  // The two reserved words come from the localization, so which names are refused here depends on
  // the player's language. The word is refused anywhere in the name, not just at its start.
  for (const char* word : {"CREATE_CITYNAME_ERROR1", "CREATE_CITYNAME_ERROR2"}) {
    if (name.find(Localization::Get(word)) != name.npos) return refuse("CREATE_CITYNAME_ERROR3");
  }
  RenameCity(name);
}

void PanelChangeRoleName::RenameRole(const std::string& name) {
  const int32_t kind = _isShowClose ? LobbySaveNameReq::NAME : LobbySaveNameReq::FIRST_NAME;
  const auto onSaved = [this](const std::string& saved) {
    // The lobby has saved the name by now, but the battle server has to be told separately.
    // Nothing waits for its answer.
    if (GameUtils::IsInBattle()) Request<NotifyChangeNameReq, NotifyChangeNameRep>(this, {}, {.isMasked = false});
    if (_isShowClose) {
      GameUtils::SynPlayerGem(true);  // the name was paid for
      Monitor::Use(Good::RENAME, 1);
    }
    Finish(saved);
  };
  const auto onRefused = [this](int32_t code) {
    ErrCodeManager::ShowServerError(code);
    TypeAgain(_input);
  };
  RoleNaming::Instance()->Save({.name = name, .changeType = kind}, {this, onSaved}, {this, onRefused});
}

void PanelChangeRoleName::RenameCity(const std::string& name) {
  constexpr int32_t RENAMED = 557, RENAMED_TOO = 558;  // the server says so in place of 0
  // Success arrives as a non-zero code and therefore in `Else`. `name` is captured by value
  // because the answer comes after this method has returned.
  Request<BuildingRenamedReq>(this, {.buildingId = _cityInfo.id, .name = name}).Else([this, name](int32_t code) {
    if (code == RENAMED || code == RENAMED_TOO) return Finish(name);
    TypeAgain(_input);
  });
}

void PanelChangeRoleName::Finish(const std::string& name) {
  // The callback is copied to the stack because closing may take the panel and its members away.
  // The opener thus runs with this popup already closed and can open another.
  const auto callback = _callback;
  OnClose();
  callback(name);
}

void PanelChangeRoleName::OnClose() { ClosePopup(this); }

}  // namespace kx
