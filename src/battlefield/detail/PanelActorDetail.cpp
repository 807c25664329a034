/*
 * Shows the details of one map object, a troop or a building, out of a single reply from the
 * server. `Initialize` asks for it; the reply is kept in `_data` and the config row of its kind in
 * `_protoData`, and the left side, the officer and the tabs are then filled from these two. On the
 * right one page is visible at a time, and `ShowPage` does the switching. The panel closes when
 * the request fails or when the server reports that the object has left. Whatever reads `_data`
 * has to wait for the reply.
 */
#include "battlefield/detail/PanelActorDetail.hpp"

#include "base/format.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/detail/PanelActorDetailBuff.hpp"
#include "battlefield/detail/PanelActorDetail_LeftMiddleInfo.hpp"
#include "battlefield/detail/PanelActorDetail_Tooltips.hpp"
#include "battlefield/detail/TroopGrades.hpp"
#include "battlefield/detail/TroopSizeBar.hpp"
#include "battlefield/detail/figure_pages.hpp"
#include "battlefield/detail/list_pages.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "city/PanelCityProtect.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "config/officer.hpp"
#include "officer/staff/PanelOfficerDetail.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/officer.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

namespace {

using ls::protocol::view::CLMapObjInfoReq;
using ls::protocol::view::LCMapObjInfoRes;

// Both kinds get a page of their own in `SetTabs` instead of the city's tabs.
bool IsGoldMine(int32_t weaponId) { return weaponId == Kind::ALLIANCE_GOLD || weaponId == Kind::CAMP_GOLD; }

}  // namespace

COMPONENT(PanelActorDetail) {
  Bind<&Self::_contents, &Self::_titleLabel, &Self::_actorNameLabel, &Self::_actorCount, &Self::_actorDesc,
       &Self::_buildingLevelLabel, &Self::_lbTechLevel, &Self::_actorIcon, &Self::_levelSprite, &Self::_spTechQuality,
       &Self::_capitalObj, &Self::_buildingLevelObj, &Self::_countObj, &Self::_protectButton, &Self::_progress>(type);
  Bind<&Self::_buffTable, &Self::_buffTemplate, &Self::_tip, &Self::_abilityStatePart, &Self::_commonLeftMiddlePart,
       &Self::_officerPart, &Self::_officerIconBorder, &Self::_officerStateSprite, &Self::_officerIcon,
       &Self::_officerName>(type);
  Bind<&Self::_tabsPart, &Self::_lblLoadInfo, &Self::_troopInfoScr, &Self::_carrierInfoScr, &Self::_storeageInfoScr,
       &Self::_commonBuildingInfoScr, &Self::_centerBuildingBaseInfoScr, &Self::_goldMineInfoScr>(type);
  Bind<&Self::OnOfficerClick, &Self::OnProtectInfoBtnClick, &Self::OnClose>(type);
}

void PanelActorDetail::Wake() {
  using client::protocol::DelMapObject;
  // The carrier page shares this panel's label, which is why `ShowPage` empties it at each switch:
  // the load would otherwise stay on the other pages.
  _carrierInfoScr->_lblLoadInfo = _lblLoadInfo;
  _tabsPart->onSelect.Add(this, &Self::OnTabChange);
  SocketWorker::AddProtListener<DelMapObject>(this, &Self::OnDelMapObject<DelMapObject::Data>);
}

void PanelActorDetail::Initialize(const MapObjId& targetId, int32_t) {
  // Kept before the reply is there, since the object may be lost while the request is under way,
  // and `OnDelMapObject` compares with this id.
  _mapObjId = targetId;
  // An object that is gone by now has nothing to show, and neither has one that nothing is known of.
  Request<CLMapObjInfoReq, LCMapObjInfoRes>(this, {targetId}).Then(&Self::OnMapObjInfoRes).Else([this](int32_t) {
    ClosePopup(this);
  });
}

/// It has fallen, or has changed hands, which makes it another object.
template <class Message>
void PanelActorDetail::OnDelMapObject(const Message& message) {
  // The message lists whatever has left, so most of the time it may concern other objects.
  if (!message.leaveList.Contains(_mapObjId)) return;
  UIManager::ShowErrorMessage(Localization::Get("ACTOR_DETAIL_GONE"));
  ClosePopup(this);
}

void PanelActorDetail::OnMapObjInfoRes(const ObjectDetail& data) {
  // These two come first, because the methods called below read them instead of taking arguments.
  _data = data;
  // Null for a kind that the tables don't know, so it has to be checked before each use of its
  // fields.
  _protoData = Actor::FindWeapon(data.weaponId);
  _contents->SetActive(true);
  RefreshCommonInfo();
  RefreshBuffs();
  ShowTechOf(_mapObjId, data.weaponId, _lbTechLevel, _spTechQuality);
  RefreshLeftMiddlePart();
  RefreshOffierPart();
  SetTabs();
}

bool PanelActorDetail::IsTroop() const { return _data->type == LCMapObjInfoRes::Army; }

// The left side.

void PanelActorDetail::RefreshCommonInfo() {
  const auto troop = FirstOf(_data->armedForces);
  _titleLabel->SetKey(IsTroop() ? "ACTOR_DETAIL_TITLE_ARMY" : "ACTOR_DETAIL_TITLE_BUILDING");
  // Both the sprite and the text for the level are filled below; the type decides which of them is
  // seen.
  _levelSprite->GetObject().SetActive(IsTroop());
  _levelSprite->SetSprite(Format("troop_level{0}", _data->level));
  _buildingLevelObj->SetActive(!IsTroop());
  _buildingLevelLabel->SetText(std::to_string(_data->level));
  // The type is tested first, so the centre's record is read just for a centre.
  _capitalObj->SetActive(_data->type == LCMapObjInfoRes::CenterBuilding &&
                         FirstOf(_data->centerBuildingInfo).isCapital);
  // An object without forces has no units to count, so the number is hidden.
  _countObj->SetActive(_protoData && !_data->armedForces.IsEmpty());
  // Without a config row, the name, portrait and description stay as they are, while the title,
  // level and capital mark above have already come from the reply.
  if (!_protoData) return;

  _actorNameLabel->SetText(IsTroop() ? TroopTitle(_data->name, troop.curUnits, _data->weaponId)
                                     : NameToShow(_data->name));
  _actorCount->SetText(std::to_string(troop.curUnits));
  // Shown for the player's own troops alone; it is updated either way, as a hidden bar does no
  // harm.
  _progress->GetObject().SetActive(IsTroop() && Actor::IsMyId(_mapObjId.owner));
  _progress->UpdateLevelUpProgress(_data->weaponId, troop.curUnits, troop.woundedNum);
  _actorIcon->SetTexture(PortraitOf(_protoData));
  // The description goes first, and the explanation takes its place when that is empty.
  _actorDesc->SetText(_protoData->description.IsEmpty() ? _protoData->explain : _protoData->description);
}

void PanelActorDetail::RefreshLeftMiddlePart() {
  const bool isBuilding = _data->type == LCMapObjInfoRes::Building || _data->type == LCMapObjInfoRes::CenterBuilding;
  // Both parts are switched on every reply: a troop of a known kind shows the first, a building
  // the second, and anything else neither.
  _abilityStatePart->GetObject().SetActive(IsTroop() && _protoData);
  _commonLeftMiddlePart->GetObject().SetActive(isBuilding);
  if (IsTroop() && _protoData) _abilityStatePart->RefreshTroopAbilityStatePart(*_protoData);
  if (isBuilding) _commonLeftMiddlePart->SetData(*_data);
  _protectButton->SetActive(Actor::IsMyId(_mapObjId.owner));
}

void PanelActorDetail::RefreshBuffs() {
  const auto buffs = BuffInfo::Listed(_data->buffList);
  _buffTable->SetActive(!buffs.empty());
  FillRows<PanelActorDetailBuff>(_buffTable, _buffTemplate, buffs,
                                 [this](PanelActorDetailBuff& icon, const BuffInfo& buff) {
                                   // The icons share the panel's one tip instead of each having
                                   // its own.
                                   icon._tip = _tip;
                                   icon.SetBuff(buff, true);
                                 });
}

void PanelActorDetail::RefreshOffierPart() {
  const auto troop = FirstOf(_data->armedForces);
  const auto* officer = ResourceLoader::ConfigSets()._configOfficer.officerMap.Find(troop.officerPrototypeId);
  // No officer, or one that the config doesn't have, hides the whole part and ends here, before
  // the row is read.
  _officerPart->GetObject().SetActive(officer);
  if (!officer) return;
  _officerIconBorder->SetSprite(Format("quality_{0}_s", officer->quality));
  _officerIcon->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, officer->icon.Get() + "_b"));
  _officerName->SetColor(UIManager::GetQualityColorRGB(officer->quality));
  // At enhance level 3 the name is followed by "+3"; at 0 nothing is added.
  _officerName->SetText(Format("{0} {1}", officer->name,
                               troop.officerEnhanceLevel >= 1 ? Format("+{0}", troop.officerEnhanceLevel) : ""));
  // Lit when his rank is at least the object's level: rank 3 is enough for level 3 but not for
  // level 4.
  _officerStateSprite->GetObject().SetActive(troop.officerRankId >= _data->level);
}

// Tabs and pages.

void PanelActorDetail::SetTabs() {
  using enum eActorTabType;
  const auto troop = FirstOf(_data->armedForces);
  if (IsTroop()) {
    // The carrier is asked about before the storage, so a troop that has both gets the carrier's
    // tab and no storage tab.
    if (troop.hasCarrierInfo) return ShowTabs({Army_BaseInfo, Carrier});
    if (troop.hasStorageInfo) return ShowTabs({Army_BaseInfo, SpecialArmy_Storage});
    // With a single page the tab strip isn't switched on, and the page opens directly.
    SelectTab(Army_BaseInfo);
  } else if (_data->type == LCMapObjInfoRes::Building) {
    ShowPage(_commonBuildingInfoScr).SetData(*_data);
  } else if (_data->type == LCMapObjInfoRes::CenterBuilding) {
    // Tested before the storage, so that a gold mine gets its own page even if it has one.
    if (IsGoldMine(_data->weaponId)) return ShowPage(_goldMineInfoScr).SetData(*_data);
    if (FirstOf(_data->centerBuildingInfo).hasStorageInfo) return ShowTabs({City_BaseInfo, City_Storage});
    SelectTab(City_BaseInfo);
  }
}

void PanelActorDetail::ShowTabs(std::vector<eActorTabType> tabs) {
  // The order matters: tab number i on the strip stands for `_tabs[i]`, both for its title here
  // and for the lookup in `OnTabChange`.
  _tabs = std::move(tabs);
  _tabsPart->GetObject().SetActive(true);
  for (int i = 0; i < std::ssize(_tabs); ++i)
    _tabsPart->Tab(i)->GetObject().Below<Label>()->SetText(GetTabTitle(_tabs[i]));
  SelectTab(_tabs.front());
}

std::string PanelActorDetail::GetTabTitle(eActorTabType tab) {
  using enum eActorTabType;
  if (tab == None) return "";
  if (tab == Army_BaseInfo || tab == City_BaseInfo) return Localization::Get("ACTOR_DETAIL_TAB_BASE_INFO");
  // The two tabs left over for troops, storage and carrier, share one title.
  return Localization::Get(tab == City_Storage ? "ACTOR_DETAIL_TAB_CITY_STORAGE" : "ACTOR_DETAIL_TAB_ARMY_STORAGE");
}

void PanelActorDetail::OnTabChange(int index) {
  // The strip may have more tabs than are in use, and where a page was opened without tabs the
  // list is empty; such an index is ignored.
  if (index >= 0 && index < std::ssize(_tabs)) SelectTab(_tabs[index]);
}

template <class Page>
Page& PanelActorDetail::ShowPage(const Ref<Page>& page) {
  _lblLoadInfo->SetText("");
  // The old page goes off before the new one comes on. The two can be the same object, when a tab
  // is selected again, and the other order would leave it hidden.
  if (_rightBottomPart) _rightBottomPart->SetActive(false);
  _rightBottomPart = &page->GetObject();
  _rightBottomPart->SetActive(true);
  // Returned for the caller to fill, so the label has been emptied before the carrier page can
  // write its load there.
  return *page;
}

void PanelActorDetail::SelectTab(eActorTabType tab) {
  using enum eActorTabType;
  const auto troop = FirstOf(_data->armedForces);
  switch (tab) {
    case Army_BaseInfo:
      return ShowPage(_troopInfoScr).SetData(*_data, _data->weaponId);
    case City_BaseInfo:
      return ShowPage(_centerBuildingBaseInfoScr).SetData(*_data);
    case SpecialArmy_Storage:
      return ShowPage(_storeageInfoScr).SetData(troop.storage);
    case City_Storage:
      // The storage page serves troops and cities alike; a city also passes its id, which a troop
      // leaves out.
      return ShowPage(_storeageInfoScr).SetData(FirstOf(_data->centerBuildingInfo).storage, _mapObjId);
    case Carrier:
      ShowPage(_carrierInfoScr).SetData(_protoData, troop.carrierInfo);
      // The carrier page takes a second step, which brings in the load limit and the extra that
      // comes on top of it.
      return _carrierInfoScr->SetCarrierInfo(_protoData, troop.carrierInfo, troop.maxLoad, troop.extMaxLoad);
    case None:
      return;
  }
}

// Buttons.

void PanelActorDetail::OnOfficerClick() {
  using namespace ls::protocol::officer;
  // The request can name only the player's own officers.
  if (!Actor::IsMyId(_mapObjId.owner)) return;
  // The reply has just the officer's own number, so the player's role id is put in as the owner.
  // That is right only because of the check above.
  const MapObjId officer{GameLobbyManager::EnterBattleData.roleId, FirstOf(_data->armedForces).officerId};
  Request<OfficerDetailReq, OfficerDetailRes>(this, {officer}).Then([](const OfficerDetailRes::Data& reply) {
    OpenPopup<PanelOfficerDetail>()->ShowCommander(reply.detail);
  });
}

void PanelActorDetail::OnProtectInfoBtnClick() {
  // Copied first, since closing may end this panel and its fields before the next window reads the
  // id.
  const MapObjId city = _mapObjId;
  ClosePopup(this);
  OpenPopup<PanelCityProtect>()->Init(city);
}

void PanelActorDetail::OnClose() { ClosePopup(this); }

}  // namespace kx
