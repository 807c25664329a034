/*
 * Shows a role's profile in tabs and, for the player's own role, lets him change its name,
 * portrait and army. `Init` fixes the role and the first tab, `Start` subscribes and sends the
 * first request, and the reply lands in `_roleData`, from which `UpdateView` draws the selected
 * tab. Edits are written straight into `_roleData` once the lobby has accepted them, and `_order`
 * is then outdated so that an older reply can't undo them. In battle a second request fills
 * `_battleData`, and the pages of statistics wait for its outcome.
 */
#include "lobby/role/PanelCharacterInfo.hpp"

#include "account/ChannelManager.hpp"
#include "account/binding/PanelBindAccountOption.hpp"
#include "account/binding/PanelBindOfficialAccountOption.hpp"
#include "alliance/PanelJoinGangMessageBox.hpp"
#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/field/manage/PanelManageGang.hpp"
#include "app/GameUtils.hpp"
#include "config/role.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "lobby/PanelGameLobbyHornor.hpp"
#include "lobby/role/PanelChangCharacterIcon.hpp"
#include "lobby/role/PanelChangeArmyInfo.hpp"
#include "lobby/role/PanelChangeRoleName.hpp"
#include "lobby/role/RoleCard.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/ls/gang.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/vip/PanelVipView.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/SpecialDragContainer.hpp"
#include "ui/time/server_day.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

COMPONENT(PanelCharacterInfo) {
  Bind<&Self::_title, &Self::_tabs, &Self::_views, &Self::_card, &Self::_hornor, &Self::_army, &Self::_gangName,
       &Self::_gangLevel, &Self::_gangPrompt, &Self::_btChangeName, &Self::_btChangeIcon, &Self::_btChangeArmy,
       &Self::_btInvite, &Self::_btJoinGang, &Self::_container, &Self::_battlePage, &Self::_left, &Self::_right,
       &Self::_dots, &Self::_medalTabs, &Self::_medalView, &Self::_designationView, &Self::_noMedals, &Self::_vipView,
       &Self::_accountView, &Self::_officialView>(type);
  Bind<&Self::OnClose, &Self::OnLeftBtnClick, &Self::OnRightBtnClick, &Self::OnChangeNameClick, &Self::OnRoleIconClick,
       &Self::OnChangeArmyClick, &Self::OnInviteClick, &Self::ShowGangPanel, &Self::MedalViewClick,
       &Self::OnMedalClick>(type);
}

void PanelCharacterInfo::Init(int64_t targetId, const std::string& roleName, const std::string& tabBtnName) {
  _roleId = targetId;
  _roleName = roleName;
  _isMyInfo = targetId == GameLobbyManager::EnterBattleData.roleId;

  // The last three tabs are for the player's own role, and of the two account tabs just one can be
  // active, depending on the kind of login. This has to be settled before the search below, which
  // skips inactive tabs.
  const bool isOfficial = ChannelManager::Instance().GetIsOfficialLogin();
  GameUtils::SetActive(_tabs->Tab(Vip), _isMyInfo && !GameLobbyManager::IsHideVip());
  GameUtils::SetActive(_tabs->Tab(Account), _isMyInfo && !isOfficial);
  GameUtils::SetActive(_tabs->Tab(OfficialAccount), _isMyInfo && isOfficial);
  const auto isWanted = [&](const Object& tab) {
    return tab.IsActiveSelf() && tab.name.find(tabBtnName) != tab.name.npos;
  };
  int first = Info;
  while (first <= OfficialAccount && !isWanted(_tabs->Tab(first)->GetObject())) ++first;
  // When no tab matches, `first` has run one past `OfficialAccount`, from 5 to 6, and the window
  // falls back to `Info`.
  _tabs->Select(first <= OfficialAccount ? first : Info);
}

void PanelCharacterInfo::Start() {
  _tabs->onSelect.Add(this, &Self::OnToggleCatalog);
  _medalTabs->onSelect.Add(this, &Self::OnToggleCatalogMedal);
  _medalList.Bind(_medalView, [this](const Ref<Object>& cell, const MedalBean& medal) { FillMedal(cell, medal); });
  _container->onDragFinished.Add(this, &Self::OnSelectBattleChanged);
  _battlePage->SetActive(GameUtils::IsInBattle());

  SocketWorker::AddProtListener<lobby::protocol::login::LobbySynRoleInfoRep>(this, &Self::OnLobbySynRoleInfoRep);
  OnTopAgain.Add(this, &Self::RequestRoleInfo);  // the store raises his VIP level
  CallLater(&Self::BeginNextDay, SecondsToNextDay());
  RequestRoleInfo();
  UpdateView();
}

void PanelCharacterInfo::OnClose() {
  // The place is read once, before closing, so both lobby steps go by the same answer.
  const bool isInLobby = GameUtils::IsInLobby();
  if (_isMyInfo && isInLobby) PanelGameLobby::UpdateRoleInfo();
  ClosePopup(this);
  if (isInLobby) GameLobbyManager::RequestSynRoleInfo();
}

// What the servers tell.

/// Some VIP bags are sold once a day.
void PanelCharacterInfo::BeginNextDay() {
  // Each call arms the next one, so a window left open over several days asks again on each of
  // them.
  CallLater(&Self::BeginNextDay, SecondsToNextDay());
  RequestRoleInfo();
}

// The wait is masked only while there is no profile to look at; later refreshes happen behind the
// one on show.
void PanelCharacterInfo::RequestRoleInfo() { AskForRole(!_roleData); }

/// The reply doesn't say whose profile it is, so it must be the one to this window's own request.
void PanelCharacterInfo::AskForRole(bool isMasked) {
  using namespace lobby::protocol::role;
  Request<LobbyRoleInfoReq, LobbyRoleInfoRep>(this, {.targetRoleId = _roleId, .targetRoleName = _roleName},
                                              {.isMasked = isMasked, .isRepeated = _roleData.has_value()})
      .Then(&Self::OnLobbyRoleInfoRep)
      .Else([this](int32_t) {
        // Without a first profile there is nothing to show, so the window closes. A failed refresh
        // leaves the old profile in place.
        if (!_roleData) ClosePopup(this);
      });
}

void PanelCharacterInfo::OnBagOrdered(bool isSold) {
  // This must come before the request: it marks replies already under way as too old, while the
  // one asked for next will count the bag.
  _order.Outdate();
  AskForRole(!isSold);
}

void PanelCharacterInfo::OnLobbyRoleInfoRep(const Profile& data) {
  // A late reply is dropped unread and the profile asked for again, since it may predate a bag
  // order or a new name, portrait or army.
  if (_order.IsLate()) return RequestRoleInfo();
  // `exchange` stores the new profile and returns the former optional, which is empty just once.
  // So `isFirst` is true for the first accepted reply, and the battle figures are requested a
  // single time.
  const bool isFirst = !std::exchange(_roleData, data);
  if (_isMyInfo) {
    _roleData->headId = GameLobbyManager::Avater;                   // a new one may still be under way to the lobby
    GameLobbyManager::ActiveMedalId = data.activeMedalList.Copy();  // one may have been put on without an answer
    PanelGameLobby::UpdateRoleInfo();
  }
  if (isFirst && GameUtils::IsInBattle()) RequestBattleRoleInfo();
  UpdateArmy();
  UpdateView();
}

void PanelCharacterInfo::OnLobbySynRoleInfoRep(const lobby::protocol::login::LobbySynRoleInfoRep::Data& data) {
  // The medals passed on below come from `_roleData`, so a push that arrives before the first
  // profile can't be drawn. The reply to this window's own request brings the honours anyway.
  if (!_isMyInfo || !_roleData || data.retCode != 0) return;
  _hornor->UpdateView(data.honorInfoBean, _roleData->activeMedalList, true);
}

void PanelCharacterInfo::RequestBattleRoleInfo() {
  using namespace ls::protocol::gang;
  // `figures` is either the statistics or an error code. Both make `_battleData` non-empty, so the
  // pages get filled even when the battle server refuses.
  const auto show = [this](const auto& figures) {
    _battleData = figures;
    UpdateView();
  };
  Request<ShowBattleRoleInfoReq, ShowbattleRoleInfoRep>(this, {.targetId = _roleId})
      .Then([show](const ShowbattleRoleInfoRep::Data& reply) { show(reply.dataStatistics); })
      .Else([show](int32_t code) { show(code); });
}

void PanelCharacterInfo::UpdateView() {
  const int tab = _tabs->Selected();
  _title->SetText(Localization::Get("ROLE_INFO_TITLE"));
  // Until the profile arrives every view is hidden, whichever tab is selected.
  for (int view = Info; view <= OfficialAccount; ++view) _views[view]->SetActive(view == tab && _roleData);
  if (!_roleData) return;
  switch (tab) {
    case Info:
      return UpdateInfoView();
    case Medals:
      return UpdateMedalView();
    case Designations:
      return UpdateDesignationView();
    case Vip:
      // `exchange` passes true the first time the VIP tab is drawn and false from then on, so a
      // refresh doesn't turn the view away from the level the player is looking at.
      return _vipView->UpdateView(*_roleData, std::exchange(_needLock, false));
    case Account:
      return _accountView->UpdateView();
    case OfficialAccount:
      return _officialView->UpdateView(*_roleData);
  }
}

// The record.

void PanelCharacterInfo::UpdateInfoView() {
  _card->Show(*_roleData);
  _btChangeName->SetActive(_isMyInfo);
  _btChangeIcon->SetActive(_isMyInfo && GameUtils::IsInLobby());
  _btChangeArmy->SetActive(_isMyInfo);
  _hornor->UpdateView(_roleData->honorInfo, _roleData->activeMedalList, _isMyInfo);
  UpdateGang();
  // In the lobby the pages are filled on the first drawing. In battle they wait for `_battleData`,
  // because the battle page has to be in the list from the start and the list isn't built twice.
  if (_pageCount == 0 && (!GameUtils::IsInBattle() || !_battleData.IsEmpty())) InitPages();
}

void PanelCharacterInfo::UpdateArmy() {
  const auto* type = ResourceLoader::ConfigSets().GetConfig<path::TLobbyArmyType>().Get(_roleData->armyType);
  const auto* grade = ResourceLoader::ConfigSets().GetConfig<path::TLobbyArmyGrade>().Get(_roleData->armyGrade);
  // Both rows must be in the tables; otherwise the label keeps its former text.
  if (type && grade) _army->SetText(ArmyChoice::NameOf(_roleData->tNumber, type->desc.Get(), grade->desc.Get()));
}

void PanelCharacterInfo::UpdateGang() {
  const Profile& role = *_roleData;
  // A name or a flag icon alone is enough to count as membership.
  const bool hasGang = !role.gangName.IsEmpty() || !role.honorInfo.gangFlagBean.gangIcon.IsEmpty();
  _gangName->SetText(hasGang ? role.gangName.Verbatim() : Localization::Get("ROLE_INFO_NO_GANG"));
  GameUtils::SetActive(_gangLevel, role.gangLevel >= 1);
  _gangLevel->SetText(Format(Localization::Get("ROLE_INFO_GANG_LEVEL"), role.gangLevel));

  _btJoinGang->SetActive(_isMyInfo && !hasGang);
  PanelJoinGangMessageBox::CalmPrompt(_gangPrompt);
  const bool canInvite = GameUtils::IsInLobby() && GameLobbyManager::EnterBattleData.gangId > 0 && _roleId > 0;
  // The player must be in a gang himself and the other role in none. `_isInvited` keeps the button
  // hidden after an invitation, also when a refresh draws the tab again.
  _btInvite->SetActive(canInvite && !_isMyInfo && !hasGang && !_isInvited);
}

void PanelCharacterInfo::InitPages() {
  // Two pages in the lobby, three in battle, where the battle's own comes first.
  // `OnSelectBattleChanged` reads `_pageCount`, so it is set before the container gets the pages.
  std::vector<Any> pages = {Any(_roleData->dataStatistics), Any(_roleData->policyInfo)};
  if (!_battleData.IsEmpty()) pages.insert(pages.begin(), _battleData);
  _pageCount = static_cast<int>(pages.size());
  _container->GetObject().SetActive(true);
  _container->SetData(std::move(pages), true, 0);
}

void PanelCharacterInfo::OnSelectBattleChanged(int selectIdx) {
  _left->SetActive(selectIdx > 0);
  // With three pages, index 2 gives 3 < 3, so the right arrow goes. Dots beyond the page count are
  // hidden as well.
  _right->SetActive(selectIdx + 1 < _pageCount);
  for (int page = 0; page < std::ssize(_dots); ++page) {
    GameUtils::SetActive(_dots[page], page < _pageCount);
    _dots[page]->SetSprite(page == selectIdx ? "page_cur" : "page_empty");
  }
}

void PanelCharacterInfo::TurnPage(int step) {
  // Adding `_pageCount` keeps the sum from going negative, as `%` would keep the sign. From page 0
  // of 3, a step of -1 gives 2 % 3 = 2, the last page; from page 2, a step of 1 gives 6 % 3 = 0.
  _container->LoacationCard((_container->CurIdx() + step + _pageCount) % _pageCount);
}

void PanelCharacterInfo::OnChangeNameClick() {
  // The panel merely displays this number; the request that saves the name carries no price.
  constexpr int32_t PRICE = 500;
  OpenPopup<PanelChangeRoleName>({.isDimming = false})->Init(PRICE, {this, &Self::OnChangeName});
}

void PanelCharacterInfo::OnChangeName(const std::string& name) {
  _roleData->roleName = name;
  _order.Outdate();
  _card->Show(*_roleData);
}

void PanelCharacterInfo::OnRoleIconClick() {
  OpenPopup<PanelChangCharacterIcon>()->Init(_roleData->headId.Stored(), _roleData->achievementPoint,
                                             {this, &Self::OnIconChanged});
}

void PanelCharacterInfo::OnIconChanged(const std::string& name) {
  if (GameUtils::IsInLobby()) {
    // `OnLobbyRoleInfoRep` overwrites `headId` with this value, so without the assignment the next
    // profile would bring the old portrait back.
    GameLobbyManager::Avater = name;
    PanelGameLobby::UpdateRoleInfo();
  }
  _roleData->headId = name;
  _order.Outdate();
  _card->Show(*_roleData);
}

void PanelCharacterInfo::OnChangeArmyClick() {
  const auto onChanged = [this](int32_t number, int32_t type, int32_t grade) {
    _roleData->tNumber = number;
    _roleData->armyType = type;
    _roleData->armyGrade = grade;
    // The three fields change together and before the label is drawn, since `UpdateArmy` builds
    // the text from all of them.
    _order.Outdate();
    UpdateArmy();
  };
  OpenPopup<PanelChangeArmyInfo>({.isDimming = false})
      ->Init(_roleData->tNumber, _roleData->armyType, _roleData->armyGrade, {this, onChanged});
}

void PanelCharacterInfo::OnInviteClick() {
  // The flag is set before the request goes out and taken back if it fails, and `UpdateGang` hides
  // or shows the button to match.
  const auto setInvited = [this](bool isInvited) {
    _isInvited = isInvited;
    UpdateGang();
  };
  setInvited(true);  // a second invitation would be refused
  Request<lobby::protocol::gang::LobbyGangInviteReq>(this, {.targetRoleId = _roleId}, {.isMasked = false})
      .Then([] { UIManager::ShowErrorMessage(Localization::Get("ROLE_INFO_MESSAGE"), true); })
      .Else([setInvited](int32_t) { setInvited(false); });
}

void PanelCharacterInfo::ShowGangPanel() {
  if (!_isMyInfo) return;
  // Having no gang leads to the offer to join one. Otherwise the lobby and the battlefield each
  // have their own management window.
  if (GameLobbyManager::EnterBattleData.gangId <= 0) {
    PanelJoinGangMessageBox::Open();
  } else if (GameUtils::IsInLobby()) {
    PanelLobbyManageGang::Open();
  } else {
    PanelManageGang::Open();
  }
}

void PanelCharacterInfo::MedalViewClick() { _tabs->Select(Medals); }

}  // namespace kx
