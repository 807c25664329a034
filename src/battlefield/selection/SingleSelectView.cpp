/*
 * Draws one selected object from two sources. UpdateSingleUI stores the pick and the server's
 * short info, fills the troop or the building layout from them, and ends in RefreshFromActor,
 * which the bar also calls by itself to follow the actor's strength, officer and name. Everything
 * after the first two assignments reads the stored pick and info, so UpdateSingleUI has to come
 * before any refresh, with a pick that has an id. The supply bars also leave a flag that the
 * caller reads once the update is done.
 */
#include "battlefield/selection/SingleSelectView.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/command/troops/capture.hpp"
#include "battlefield/detail/TroopSizeBar.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/hud/PanelCityMenu.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"
#include "config/officer.hpp"
#include "config/production.hpp"
#include "protocol/ls/login.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/relation_colors.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

namespace {

using ls::protocol::view::PostBoy;
using path::eArmyType;

// Does two jobs: it colours the time in SupplyTimeText, and ShowSupply knows an exhausted supply
// by it, so no other time text may start with it.
constexpr const char* RUN_OUT = "[ff0000]";
constexpr Color PURE_RED{1, 0, 0}, PURE_GREEN{0, 1, 0}, SIGNAL_YELLOW{1, 0.9215686f, 0.0156863f};

float AmountOf(const PostBoy& row) { return ParseOr<float>(row.value1.Get(), 0); }

/// 0 without a limit.
float RatioOf(const PostBoy& row) {
  const float ratio = AmountOf(row) / ParseOr<float>(row.value2.Get(), 0);
  // A limit of zero makes the division infinite, or not a number for 0 of 0; both end as 0. 50 of
  // 200 gives 0.25.
  return std::isfinite(ratio) ? ratio : 0;
}

std::string BelongsTo(const std::string& name) {
  return Format(Localization::Get("NAMED_VALUE"), Localization::Get("SITUATION_GUISHU"), name);
}

}  // namespace

COMPONENT(SingleSelectView) {
  Bind<&Self::_head, &Self::_officerHead, &Self::_spTechQuality, &Self::_moraleFace, &Self::_moraleArrow, &Self::_name,
       &Self::_lbTechLevel, &Self::_strengthText, &Self::_morale, &Self::_kills, &Self::_moveTime, &Self::_level,
       &Self::_leadershipCost, &Self::_owner, &Self::_city, &Self::_strength, &Self::_food, &Self::_ammunition,
       &Self::_fuel, &Self::_progress>(type);
  Bind<&Self::_btnInfo, &Self::_protected, &Self::_troopInfo, &Self::_buildingInfo, &Self::_moving, &Self::_leadership,
       &Self::_troopResInfo, &Self::_buildingResInfo, &Self::_ownerInfo, &Self::_surrender>(type);
}

bool SingleSelectView::IsBuilding() const {
  // A troop building has the army type of a building but takes the troop layout; where it differs
  // from a field troop, the code asks IsTroopBuilding again.
  return Actor::IsBuildingTp(_pick._armyType) && !Actor::IsTroopBuilding(_pick._weaponType);
}

void SingleSelectView::UpdateSingleUI(const PickInfo& pick, const ShortInfo& data) {
  _pick = pick;
  _data = data;
  // Cleared first, because the supply bars can only raise it.
  _lacksSupplies = false;
  _head->SetTexture(PortraitOf(Actor::FindWeapon(pick._weaponType)));
  _troopInfo->SetActive(!IsBuilding());
  _buildingInfo->SetActive(IsBuilding());
  IsBuilding() ? ShowBuilding() : ShowTroop();
  // Comes after the layouts, as both of them set this button themselves.
  if (GameLobbyManager::IsTeachBattle) _btnInfo->SetActive(false);
  TechAndPolicyManager::SetTechUI(data.techLevel, data.techQuality, _lbTechLevel, _spTechQuality);
  RefreshFromActor();
}

void SingleSelectView::ShowOwner(bool withAlliance) {
  const DiplomacyType relation = _pick.Relation();
  const bool hasSurrendered = relation == DiplomacyType::Surrender;
  std::string line = BelongsTo(NameToShow(_data.roleName));
  if (withAlliance && !_data.gangName.IsEmpty()) line += Format(" ({0})", NameToShow(_data.gangName));
  if (hasSurrendered) line += Format(" ({0})", Localization::Get("Surrender"));
  _owner->SetText(line);
  _owner->SetColor(relation_colors::TEXT[relation]);
  _surrender->SetActive(hasSurrendered && IsBuilding());
}

// Troops.

void SingleSelectView::ShowTroop() {
  const bool isOwn = _pick.IsMy();
  _btnInfo->SetActive(!IsHostile(_pick.Relation()));
  _troopResInfo->SetActive(isOwn);
  _buildingResInfo->SetActive(false);
  _ownerInfo->SetActive(!isOwn);
  if (!isOwn) ShowOwner(true);

  // The view is reused and the server may leave rows out, so each figure gets its placeholder
  // before the rows that did come overwrite it.
  _morale->SetText("--");
  _morale->SetColor(SIGNAL_YELLOW);
  _moraleFace->SetSprite("icon_yellow_face");
  _moraleArrow->GetObject().SetActive(false);
  _kills->SetText("--");
  for (const auto& bar : {_food, _ammunition, _fuel}) ShowSupply(bar, {}, &WeaponInfoBean::foodFactor);
  for (const PostBoy& row : _data.attrs) {
    if (row.key == PostBoy::Morale) ShowMorale(row);
    if (row.key == PostBoy::Food) ShowSupply(_food, row, &WeaponInfoBean::foodFactor);
    if (row.key == PostBoy::Fuel) ShowSupply(_fuel, row, &WeaponInfoBean::fuelFactor);
    if (row.key == PostBoy::Bullet) ShowSupply(_ammunition, row, &WeaponInfoBean::bulletFactor);
    if (row.key == PostBoy::Kills) _kills->SetText(row.DisplayText());
  }
  // ShowSupply raises the flag for whoever owns the troop; here it is narrowed to the player's own
  // field troops.
  _lacksSupplies = _lacksSupplies && isOwn && !Actor::IsTroopBuilding(_pick._weaponType);
}

void SingleSelectView::ShowMorale(const PostBoy& morale) {
  // The colour goes by the amount but the text by its share of the limit: 100 of 200 reads 50% and
  // is still green. The arrow is hidden between the two bounds.
  const bool isBroken = AmountOf(morale) <= 0, isHigh = AmountOf(morale) >= 100;
  _morale->SetText(Format("{0:0%}", RatioOf(morale)));
  _morale->SetColor(isBroken ? PURE_RED : isHigh ? PURE_GREEN : SIGNAL_YELLOW);
  _moraleFace->SetSprite(isBroken ? "icon_red_face" : isHigh ? "icon_green_face" : "icon_yellow_face");
  _moraleArrow->GetObject().SetActive(isBroken || isHigh);
  _moraleArrow->SetSprite(isBroken ? "arrow_down" : "arrow_up");
}

void SingleSelectView::ShowSupply(const Ref<Slider>& bar, const PostBoy& supply, float WeaponInfoBean::*use) {
  constexpr float LOW = 0.3f;
  const WeaponInfoBean* weapon = Actor::FindWeapon(_pick._weaponType);
  // A weapon that doesn't use this supply shows "--" whatever the server sends, and so can't count
  // as having run out.
  const std::string time = weapon && weapon->*use == 0 ? "--" : SupplyTimeText(supply.value3.Get());
  bar->SetValue(RatioOf(supply));
  bar->foreground->SetSprite(RatioOf(supply) > LOW ? "process_blue" : "process_darkred");
  bar->GetObject().Below<Label>(true)->SetText(time);
  _lacksSupplies = _lacksSupplies || time.starts_with(RUN_OUT);
}

std::string SingleSelectView::SupplyTimeText(std::string_view hours) {
  const auto time = TryParse<float>(hours);
  // Above one hour the time is told in hours, from there down in minutes: "2.5" becomes "<2.5"
  // hours, "1" becomes "<60" minutes and "0.01" becomes "<1", since 0.6 is rounded up. Exactly 0
  // gets the red mark instead of "<".
  if (!time || !std::isfinite(*time)) return "--";
  if (*time > 1) return Format("<{0:f1}{1}", *time, Localization::Get("CN_TIME_H"));
  return Format("{0}{1}{2}", *time == 0 ? RUN_OUT : "<", std::ceil(*time * 60), Localization::Get("CN_TIME_M"));
}

// Buildings.

void SingleSelectView::ShowBuilding() {
  const bool isOwn = _pick.IsMy() || Actor::IsMyGangId(_pick._id->owner);
  // These two kinds show their owner in place of a city, even to their own side, and then without
  // the alliance's name.
  const bool hasNoCity = _pick._armyType == eArmyType::GangGold || _pick._armyType == eArmyType::CampGold;
  _btnInfo->SetActive(isOwn);
  _troopResInfo->SetActive(false);
  _buildingResInfo->SetActive(isOwn && !hasNoCity);
  _ownerInfo->SetActive(!isOwn || hasNoCity);
  if (!isOwn || hasNoCity) ShowOwner(!hasNoCity);
}

/// Its commander may give it to another one while it is selected.
void SingleSelectView::ShowCity() {
  const auto* city = PanelCityMenu::GetCurrCityInfo();
  // An alliance's building is named after the alliance; only otherwise does the current city
  // count.
  const std::string whose = Actor::IsMyGangId(_pick._id->owner) ? NameToShow(_data.gangName)
                            : city                              ? NameToShow(city->name)
                                                                : "--";
  _city->SetText(Actor::IsCity(_pick._armyType) ? "" : BelongsTo(whose));
}

std::string SingleSelectView::GetCityTypeString(int32_t armyType, const MapObjId& id) {
  if (armyType == eArmyType::GangCityArea) return Localization::Get("GANG_CITY");
  return PlayerManager::Instance()->IsCapital(id) ? Localization::Get("CAPITAL_CITY") : "";
}

// What follows the actor.

void SingleSelectView::RefreshFromActor() {
  const Actor* actor = _pick.FindActor().Get();
  // Stands before the early return, since neither line needs the actor.
  IsBuilding() ? ShowCity() : ShowMoveTime();
  // Once an object has been seen, losing its actor leaves the last figures in place. If A was seen
  // and B is selected without an actor, the ids differ, so the code goes on, forgets A and draws
  // dashes for B.
  if (!actor && _lastSeen == _pick._id) return;
  _lastSeen = actor ? _pick._id : std::nullopt;
  const bool isFieldTroop = !IsBuilding() && !Actor::IsTroopBuilding(_pick._weaponType);
  const bool hasSizeBar = isFieldTroop && actor && actor->IsMy();
  _progress->GetObject().SetActive(hasSizeBar);
  if (hasSizeBar)
    _progress->UpdateLevelUpProgress(_pick._weaponType, actor->Attr().curNum, actor->Attr().objAttr.woundedNum);
  _protected->SetActive(IsBuilding() && actor && actor->isGod());

  const auto& officers = ResourceLoader::ConfigSets()._configOfficer.officerMap;
  const auto* officer = actor && !IsBuilding() ? officers.Find(actor->Attr().objAttr.officerPrototypeId) : nullptr;
  _officerHead->GetObject().SetActive(officer);
  _head->GetObject().SetActive(!officer);
  if (officer) _officerHead->SetSprite(officer->icon.Get() + "_b");

  // A field troop has a full bar and a bare number of men; hit points are for buildings and troop
  // buildings, which read them from different fields.
  if (!actor || isFieldTroop) {
    _strength->SetValue(1);
    _strengthText->SetText(actor ? std::to_string(actor->Attr().curNum) : "--/--");
  } else {
    const MapObjAttr& figures = actor->Attr().objAttr;
    ShowStrength(IsBuilding() ? figures.sumHp : figures.curHp, figures.maxHp);
  }
  IsBuilding() ? RefreshBuilding(actor) : RefreshTroop(actor);
}

void SingleSelectView::ShowStrength(int32_t now, int32_t most) {
  _strength->SetValue(ShareOf(now, most));
  _strengthText->SetText(Format("{0}/{1}", now, most));
}

void SingleSelectView::RefreshTroop(const Actor* actor) {
  // Until the server has told its name, the actor's own stands in.
  const Text& name = actor && _data.name.IsEmpty() ? actor->Attr().name : _data.name;
  _name->SetText(actor ? TroopTitle(name, actor->Attr().curNum, actor->WeaponType()) : NameToShow(name));
}

void SingleSelectView::ShowMoveTime() {
  const std::string time = PanelActorHead::MoveTime();
  _moving->SetActive(!time.empty());
  _moveTime->SetText(time);
}

void SingleSelectView::RefreshBuilding(const Actor* actor) {
  constexpr Color LEADERSHIP_COLOR{1, 1, 0.8f};
  // Unlike for a troop, the actor's name comes first here and the server's is the fallback.
  _name->SetText(NameToShow(actor ? actor->Attr().name : _data.name) + GetCityTypeString(_pick._armyType, *_pick._id));
  _level->SetText(actor ? Format("Lv.{0}", actor->InstLevel()) : "--");

  const bool canBeTaken = actor && actor->IsCenterBuilding() && actor->ArmyType() != eArmyType::GangCityArea &&
                          !_pick.IsMy() && !Actor::IsMyGangId(_pick._id->owner);
  // Without a cost the row is hidden, and the return below keeps the empty value from being read.
  const auto cost = canBeTaken ? LeadershipCostOf(*actor) : std::nullopt;
  _leadership->SetActive(cost.has_value());
  if (!cost) return;
  _leadershipCost->SetText(std::to_string(*cost));
  _leadershipCost->SetColor(LacksLeadershipFor(*actor) ? PURE_RED : LEADERSHIP_COLOR);
}

}  // namespace kx
