/*
 * Registers the game's tables, fills them from archive entries or from one cache file, and writes
 * that file. Registration creates an empty record for each table and files it by name and by
 * class; the order in which this happens becomes the order of the cache. Marshal and Unmarshal
 * both walk _mapTable in that order, so they have to change together. A failed read empties what
 * it may have half filled.
 */
#include "config/ConfigSets.hpp"

#include "base/log.hpp"
#include "net/wire.hpp"

namespace kx {

namespace {

// Destroys and rebuilds the table in the same memory, so the references in ConfigSets and the
// pointers in _mapTypeTable stay valid.
void Clear(const SharedRecord& table) {
  table.GetType().destroy(table.Get(), 1);
  table.GetType().create(table.Get(), 1);
}

}  // namespace

template <class T>
ConfigSets::Registration::operator T&() const {
  return *static_cast<T*>(sets.Regist(tableName, TypeOf<T>()));
}

// The member initializers in the header run before this body, so their tables come first in
// _mapTable. The ones here have no member of their own and are reached through GetConfig. Moving a
// line changes the cache format.
ConfigSets::ConfigSets() {
  Regist<path::TAudioEffectCmdWrap>("taudio_effect_cmd");
  Regist<path::TLobbyGangBadgeEnum>("tlobby_gang_badge_enum");
  Regist<path::TLobbyRoleLevel>("tlobby_role_level");
  Regist<path::TKillRewards>("tkill_rewards");
  Regist<path::TMapTerrainEffect>("tmap_terrain_effect");
  Regist<path::TLobbyRoleBattlescoreLevel>("tlobby_role_battlescore_level");
  Regist<path::TLobbyGangBattlescoreLevel>("tlobby_gang_battlescore_level");
  Regist<path::TCityProductRate>("tcity_product_rate");
  Regist<path::TBattlefieldCampStagePrize>("tbattlefield_camp_stage_prize");
  Regist<path::TArmyBuildingProduct>("tarmy_building_product");
  Regist<path::TClientConfig>("tclient_config");
  Regist<path::TDeviceUnsupported>("tdevice_unsupported");
  Regist<path::TBattlefieldCup>("tbattlefield_cup");
  // The name is a map key, so its capital B counts.
  Regist<path::TBattlefieldPrizePoorDistributionl>("tBattlefield_prize_poor_distributionl");
  Regist<path::TWeaponLockCost>("tweapon_lock_cost");
  Regist<path::TLeaderShipPointLevel>("tleader_ship_point_level");
  Regist<path::TBattlefield>("tbattlefield");
  Regist<path::TOfficerInfoNew>("tofficer_info_new");
  Regist<path::TOfficerLevelNew>("tofficer_level_new");
  Regist<path::TOfficerPropertyNew>("tofficer_property_new");
  Regist<path::TBattlefieldGiftpackage>("tbattlefield_giftpackage");
  Regist<path::TBattlefieldGiftpackageInfo>("tbattlefield_giftpackage_info");
  Regist<path::TLobbyGiftbag>("tlobby_giftbag");
  Regist<path::TCombatWeaponSkin>("tcombat_weapon_skin");
  Regist<path::TWeaponBuildingProduct>("tweapon_building_product");
  Regist<path::TSupplyProduct>("tsupply_product");
  Regist<path::TBattlefieldGiftpackagenew>("tbattlefield_giftpackagenew");
  Regist<path::TBattlefieldDayReward>("tbattlefield_day_reward");
  Regist<path::TRoleLevel>("trole_level");
  Regist<path::TDailySign>("tdaily_sign");
  Regist<path::TLobbyShop>("tlobby_shop");
  Regist<path::TLobbyGold>("tlobby_gold");
  Regist<path::TCombatWeaponInfo>("tcombat_weapon_info");
  Regist<path::TPolicyInfo>("tpolicy_info");
  Regist<path::TBuff>("tbuff");
  Regist<path::TVipLevel>("tvip_level");
  Regist<path::TPayPrototype>("tpay_prototype");
  Regist<path::TCombatResultCode>("tcombat_result_code");
  Regist<path::TGoods>("tgoods");
  Regist<path::TActivityInfo>("tactivity_info");
  Regist<path::TActivityTask>("tactivity_task");
  Regist<path::TRandomshopStorage>("trandomshop_storage");
  Regist<path::TRandomshopInfo>("trandomshop_info");
  Regist<path::TGuideConfig>("tguide_config");
  Regist<path::TInitGConfig>("tinit_g_config");
  Regist<path::TRecommendTroops>("trecommend_troops");
  Regist<path::TLobbyArmyType>("tlobby_army_type");
  Regist<path::TLobbyArmyGrade>("tlobby_army_grade");
}

void* ConfigSets::Regist(const char* tableName, const Type& type) {
  // The record in _mapTable owns the table; _mapTypeTable only keeps a bare pointer to it.
  void* table = _mapTable.Add(tableName, SharedRecord(type)).Get();
  return _mapTypeTable.Add(&type, table);
}

void* ConfigSets::Get(const Type& type) const { return _mapTypeTable.At(&type); }

bool ConfigSets::ParseConfig(const SharedRecord& table, std::span<const uint8_t> bytes) {
  const bool isRead = base::Guard("ParseConfig", [&] { Read(table.GetType(), table.Get(), bytes); });
  // Read can fail halfway, and without this the rows read so far would remain.
  if (!isRead) Clear(table);
  return isRead;
}

Octets ConfigSets::Marshal() const {
  Octets bytes;
  AppendUtf16(bytes, _version);
  // Nothing marks where a table begins; the reader finds the next one by how many bytes the last
  // one used.
  for (auto& [name, table] : _mapTable) Write(table.GetType(), table.Get(), bytes);
  return bytes;
}

void ConfigSets::Unmarshal(std::span<const uint8_t> bytes) {
  try {
    Reader in(bytes);
    _version = ParseUtf16(in.Bytes("Unmarshal_string"));
    // Skips the version: if 88 of 100 bytes are left after it, the tables start at byte 12. Each
    // Read then returns the bytes it used, which are cut off the front.
    bytes = bytes.last(in.Left());
    for (auto& [name, table] : _mapTable) bytes = bytes.subspan(Read(table.GetType(), table.Get(), bytes));
  } catch (...) {
    // Tables before the damaged one are already filled, so all of them are emptied along with the
    // version before the error goes on to the caller.
    _version.clear();
    for (auto& [name, table] : _mapTable) Clear(table);
    throw;
  }
}

uint32_t ConfigSets::Layout() {
  std::string layout;
  // A fresh set is built just for its table types, and it lives until the loop ends because the
  // loop is bound to its member. Names and order enter the number too, so renaming or moving a
  // table also makes an old cache useless.
  for (auto& [name, table] : ConfigSets()._mapTable) layout += name + kxio::Layout(table.GetType());
  return static_cast<uint32_t>(Text(layout).GetHashCode());  // the same at every start
}

}  // namespace kx
