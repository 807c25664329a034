/*
 * Works out how many units of one weapon the player may order, shows that count with its price,
 * and sends the order. UpdateInfo takes in the list and the row, derives the range from
 * GetMaxSliderNum and GetMaxValue, and hands both to the count picker, whose changes come back to
 * UpdateNumLb. Init has to run before this, because the limits are read through _base and the
 * picker has no listener until then. OnBuild sends the order in the name of the base's window and
 * then closes this one.
 */
#include "troops/PanelTroopMain.hpp"

#include "analytics/Monitor.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/detail/PanelActorDetail_Single.hpp"
#include "battlefield/detail/TroopSizeBar.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/production.hpp"
#include "engine/ui/meaning.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "troops/CountPicker.hpp"
#include "troops/base/PanelTroopsInfo.hpp"
#include "troops/production.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelTroopMain) {
  Bind<&Self::_count, &Self::_size, &Self::_lbTime, &Self::_lbPeople, &Self::_lbMoney, &Self::_lbWeaponNum,
       &Self::_lbWeaponName, &Self::_lbTroopNum, &Self::_lbTroopName, &Self::_lbTechLevel, &Self::_txWeapon,
       &Self::_txTroop, &Self::_spTechQuality, &Self::_btnBuild, &Self::OnWeaponDetail, &Self::OnBuild,
       &Self::OnHidePanel>(type);
}

// Goes from the player's level to its formation, then multiplies that formation's max by the
// weapon's maxBuildNum: 3 and 50 give 150. An unknown weapon counts with a factor of 1.
int32_t PanelTroopMain::GetMaxBuildTroopValue(int32_t weaponId) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  const int32_t battlefield = GameLobbyManager::CurrentBattlefield();
  const auto* level =
      tables.GetConfig<path::TRoleLevel>().Get(battlefield, PlayerManager::Instance()->MainPlayer()._level);
  const auto* formation = level ? tables._configArmyOriganization.Get(battlefield, level->establishment) : nullptr;
  if (!formation) return std::numeric_limits<int32_t>::max();
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponId);
  return static_cast<int32_t>(int64_t{formation->max} * (weapon ? weapon->maxBuildNum : 1));
}

void PanelTroopMain::Init(PanelTroopsInfo& base) {
  IsShowFormTroop = true;
  _base = &base;
  // UpdateInfo doesn't write the count and price labels itself, so without this listener they
  // would stay as they are.
  _count->onChange.Add(this, &Self::UpdateNumLb);
}

const MapObjId& PanelTroopMain::BaseId() const { return _base->Id(); }

int32_t PanelTroopMain::BaseType() const { return _base->WeaponType(); }

void PanelTroopMain::UpdateInfo(const BuildList& data, const CreateArmyInfo& row) {
  // Has to be compared before _row is overwritten below, or it would be true for any row.
  const bool isSameRow = row.type == _row.type;
  _data = data;
  _row = row;
  _lbTroopName->SetText(ActorKinds::GetArmyTypeString(row.type));
  _txTroop->SetTexture(PortraitOf(ActorKinds::FindWeapon(row.type)));
  _txWeapon->SetTexture(IconBundleManager::Get(IconBundleType::icon_weapon, IconNameOfGoods(row.goodsId)));
  _lbWeaponName->SetText(NameOfGoods(row.goodsId));
  TechAndPolicyManager::SetTechUI(row.goodsId, _lbTechLevel, _spTechQuality);

  const int32_t maxSliderNum = GetMaxSliderNum();
  _maxNum = GetMaxValue(maxSliderNum);
  // A refresh of the same row keeps the player's count but cuts it to the new maximum: 40 becomes
  // 30 when the money is left for 30. Another row starts at its maximum.
  const int32_t count = isSameRow ? std::min(_count->Count(), _maxNum) : _maxNum;
  _count->Offer({.count = std::max(1, count), .most = _maxNum, .scale = maxSliderNum, .takesHalfUp = true});
  // Only a new troop needs a free place; men added to an existing one don't.
  const bool hasPlace = _curObjId != MapObjId() || PlayerManager::Instance()->MainPlayer().HasRoomForTroop();
  StandFor(_btnBuild->GetObject(), row.type);
  _btnBuild->SetSkin(_maxNum > 0 && hasPlace ? "button.primary" : "button.idle");
}

int32_t PanelTroopMain::GetMaxSliderNum() const {
  if (GameLobbyManager::IsTeachBattle) return AmountOf(_data.ress, _row.goodsId);
  return GetFormingLimit(_base->WeaponType(), _data.factoryLevel, _row.type);
}

int32_t PanelTroopMain::GetMaxValue(int32_t maxSliderNum) const {
  const int32_t stock = AmountOf(_data.ress, _row.goodsId);
  if (GameLobbyManager::IsTeachBattle) return stock;
  // A price of 0 sets no limit, which also avoids dividing by it; 1000 held at a price of 300 pays
  // for 3.
  const auto paidBy = [](int32_t held, int32_t price) { return price > 0 ? held / price : INT32_MAX; };
  // The smallest limit counts. Men already in the troop use up part of the last one: with at most
  // 150 and 120 there, 30 can be added.
  return std::min({paidBy(_data.money, _row.money), paidBy(_data.people, _row.people), stock, maxSliderNum,
                   GetMaxBuildTroopValue(_row.type) - _oldNum});
}

void PanelTroopMain::UpdateNumLb() {
  const int32_t count = _count->Count(), total = _oldNum + count;
  _lbTroopNum->SetText(ToText(total));
  _lbWeaponNum->SetText(SpendingText(count, AmountOf(_data.ress, _row.goodsId)));
  // Multiplied in 64 bits, as a price times a count may exceed 32.
  _lbPeople->SetText(SpendingText(int64_t{_row.people} * count, _data.people));
  _lbMoney->SetText(SpendingText(int64_t{_row.money} * count, _data.money));
  const int32_t timedUnits = GameLobbyManager::IsTeachBattle ? 1 : count;  // there, the time is that of one order
  _lbTime->SetText(UtilityTools::TimeParseToHmOrMs(std::max(1, ToInt(_row.time * static_cast<float>(timedUnits)))));
  // The second part of the bar stands for the wounded, or for the men that a new troop could have in addition.
  _size->UpdateLevelUpProgress(_row.type, total, _oldNum > 0 ? _woundNum : std::max(0, _maxNum - count));
}

void PanelTroopMain::OnWeaponDetail() { OpenPopup<PanelActorDetail_Single>()->Init(_row.goodsId, true); }

void PanelTroopMain::OnBuild() {
  if (_row.type == 0) return;
  // This window closes, and the base's hears the answer.
  Order<ls::protocol::army::CreateArmy, ls::protocol::army::StockInfoRep>(
      _base.Get(), {.factoryId = _base->Id(), .type = _row.type, .num = _count->Count(), .id = _curObjId},
      &PanelTroopsInfo::AwaitStock);
  _base->EndSelection();
  Monitor::TrainTroop(_row.type);
  OnHidePanel();
}

void PanelTroopMain::OnHidePanel() {
  IsShowFormTroop = false;
  ClosePopup(this);
}

}  // namespace kx
