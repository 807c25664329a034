/*
 * Copies the server's messages about the role and its cities into one PlayerInfo, answers lookups
 * in it, and saves the ids of protected cities as a preference. Cities are stored only if the
 * list's role id equals the one taken from the role message. The list also decides what comes
 * next: a player with a city of their own may be greeted, one without may be offered a place on
 * the map. The greeting is only noted here and shown when the start panel calls Greet on closing.
 */
#include "battlefield/session/PlayerManager.hpp"

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/client_settings.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

Preference<std::string> ProtectIds() {
  // The key depends on the role, so that several roles on one device don't mix up their protected
  // cities.
  return Preference<std::string>("PCIds{0}").For(GameLobbyManager::EnterBattleData.roleId);
}

template <class City, class Test>
const City* FindCity(const List<City>& cities, Test test) {
  const City* found = std::ranges::find_if(cities, test);
  return found == cities.end() ? nullptr : found;
}

bool IsOwnCity(const CityAttr& city) { return !city.id.isGang(); }

}  // namespace

COMPONENT(PlayerManager) {}

void PlayerManager::Start() {
  SocketWorker::AddProtListener<SynRoleInfo>(this, &Self::OnSynRoleInfo);
  SocketWorker::AddProtListener<SynCityList>(this, &Self::OnSynCityList);
  SocketWorker::AddProtListener<SynRoleInfoDynamic>(this, &Self::OnSynRoleInfoDynamic);
}

// What the server tells.

void PlayerManager::OnSynRoleInfo(const SynRoleInfo::Data& info) {
  PlayerInfo& player = _mainPlayer;
  // Has to be compared before _level is overwritten below. The level starts at 0, so the first
  // message is reported as well unless it says 0.
  if (info.level != player._level) Monitor::BattleLevelUp(info.level);
  player._id = info.roleId;
  player._campId = info.campId;
  player._name = info.roleName.Stored();
  player._capitalId = info.capitalId;
  player._capitalName = info.capitalName;
  player._curXp = info.curXp;
  player._maxXp = info.maxXp;
  player._level = info.level;
  player._money = info.money;
  // This may raise OnDiamondChanged while the fields assigned below still hold their former
  // values; OnSynMainPlayer comes after all of them.
  player._diamond(info.diamond);
  player._crystal = info.crystal;
  player._rank = info.rank;
  player._moneyRate = info.moneyRate;
  player._haveTers = info.haveTers;
  player._curArmyNum = info.curArmyNum;
  player._maxArmyNum = info.maxArmyNum;
  player._curLeaderPower = info.curLeaderPower;
  player._maxLeaderPower = info.maxLeaderPower;
  player._cityinfos = info.cities;
  player.PolicyInfos = info.policyInfos;
  player._curPolicyPoint = info.currPolicyPoint;
  player._maxPolicyPoint = info.maxPolicyPoint;
  player._totalPrize = info.totalPrize;
  GameLobbyManager::RoleData.vipLevel = info.vip;
  if (!std::exchange(_initialized, true)) OnInitialized();
  OnSynMainPlayer();
  ReportEntry();
}

void PlayerManager::ReportEntry() {
  // The order of the tests matters: before the player is born the flag stays untouched, so a later
  // role message tries again. After that the exchange lets one report through.
  if (!_mainPlayer._hasBorn || std::exchange(_hasSendToMonitor, true)) return;
  int32_t cityCount = 0, otherDistrictCount = 0;
  for (const CityInfo& city : _mainPlayer._cityinfos) {
    // Alliance cities are in the same list but count neither as cities nor for their districts.
    if (city.id.isGang()) continue;
    ++cityCount;
    otherDistrictCount += static_cast<int32_t>(city.terBuildIdSet.Size());
  }
  Monitor::EnterBattle(GameLobbyManager::CurrentBattlefield(), _mainPlayer._level, cityCount, otherDistrictCount,
                       _mainPlayer._curArmyNum);
}

void PlayerManager::OnSynRoleInfoDynamic(const SynRoleInfoDynamic::Data& change) {
  using Key = SynRoleInfoDynamic::Data;
  auto& role = GameLobbyManager::RoleData;
  // A message carries only some of the values; those whose key is absent keep what they had.
  if (const auto* count = change.infos.Find(Key::DIAMOND)) _mainPlayer._diamond(*count);
  // Gold is also the money of the lobby's role, and is separate from the battle's _money, which
  // has its own key.
  if (const auto* count = change.infos.Find(Key::GOLD)) _mainPlayer._gold = role.money = *count;
  if (const auto* count = change.infos.Find(Key::MONEY)) _mainPlayer._money = *count;
  if (const auto* count = change.infos.Find(Key::CRYSTAL)) _mainPlayer._crystal = *count;
  if (const auto* level = change.infos.Find(Key::VIP)) role.vipLevel = *level;
  if (!change.infos.IsEmpty()) OnSynMainPlayer();
}

void PlayerManager::OnSynCityList(const SynCityList::Data& list) {
  if (PlayerInfo& player = _mainPlayer; list.roleId == player._id) {
    player._hasBorn = list.born;
    player._cities = list.cities;
    // The sort is stable, so cities with the same instance number keep the server's order.
    std::ranges::stable_sort(player._cities, {}, [](const CityAttr& city) { return city.id.instance; });
    player.InitCityProtectTime();
    // The filter works on a copy, so that _cities keeps the alliance's cities.
    player._citiesMine = player._cities.Copy();
    player._citiesMine.RemoveIf(std::not_fn(IsOwnCity));
  }
  if (std::ranges::any_of(list.cities, IsOwnCity)) {
    UIManager::RemoveFlatPanel(_rebirthButton);
    // Only noted, because the start panel may still cover the scene.
    if (IsFirstLogin) _isToBeGreeted = true;
  } else {
    OfferPlace(list.born);
  }
  // Cleared last: the branch above still reads it, and the start panel takes the change as the
  // sign that the list has been handled.
  IsFirstLogin = false;
}

Task PlayerManager::Greet() {
  // Taking the flag away makes later calls return at once, so the greeting is shown no more than
  // once.
  if (!std::exchange(_isToBeGreeted, false)) co_return;
  if (UIManager::Popuping()) co_await Until([] { return !UIManager::Popuping(); });
  UIManager::ShowEvents({this, [] { UIManager::ShowGang(); }});
}

/// To a player without a city, where the battlefield has areas to choose from.
void PlayerManager::OfferPlace(bool hasBorn) {
  const auto& battlefields = ResourceLoader::ConfigSets()._configBattles.battlefieldMap;
  const auto* battlefield = battlefields.Find(GameLobbyManager::CurrentBattlefield());
  if (!battlefield || !battlefield->areaSwitch) return;
  const auto center = UIManager::Instance()->_anchorCenter;
  // A player who was born but has no city left gets the button, and one that is already there is
  // kept, so repeated lists don't pile up buttons. A player not yet born is offered the choice of
  // area a single time, however many lists follow.
  if (hasBorn) {
    if (!_rebirthButton) _rebirthButton = UIManager::AddFlatPanel(center, "Panels", "panelBattleRebirthBtn");
  } else if (!std::exchange(_hasOfferedArea, true)) {
    UIManager::AddPopupPanel(center, "Panels", "panelAreaJoinAuto", true);
  }
}

// The player's cities.

bool PlayerManager::IsCapital(const MapObjId& id) const {
  return id.owner == _mainPlayer._id && id.instance == _mainPlayer._capitalId;
}

const CityInfo* PlayerManager::GetCapitalCityInfo() const {
  return FindCity(_mainPlayer._cityinfos, [this](auto& city) { return city.id.instance == _mainPlayer._capitalId; });
}

const CityAttr* PlayerManager::GetCapitalCityAttr() const {
  return FindCity(_mainPlayer._citiesMine, [this](auto& city) { return city.id.instance == _mainPlayer._capitalId; });
}

const CityAttr* PlayerManager::GetCityAttr(const MapObjId& id) const {
  return FindCity(_mainPlayer._citiesMine, [&](const CityAttr& city) { return city.id == id; });
}

// The id may name a city or something that a city contains. If city 7 of the player has building
// 52, the player's id with instance 52 finds city 7. An id of any other owner can match only a
// city's own id. Null if nothing fits.
const CityInfo* PlayerManager::GetOwnerCityInfo(const MapObjId& buildingId) const {
  const bool isOurs = buildingId.owner == _mainPlayer._id || buildingId.owner == _mainPlayer._ganId;
  return FindCity(_mainPlayer._cityinfos, [&](const CityInfo& city) {
    return city.id == buildingId || (isOurs && city.id.owner == buildingId.owner && city.Has(buildingId.instance));
  });
}

std::vector<int32_t> PlayerManager::GetProtectIds() {
  auto ids = ParseNumbers(ProtectIds().Get(), ",");
  // SetProtectIds puts a comma after each number, so 4 and 7 are saved as "4,7,". Dropping zeros
  // ensures that 0 is never taken for a protected city.
  std::erase(ids, 0);
  return ids;
}

void PlayerManager::SetProtectIds(const std::vector<int32_t>& ids) {
  std::string text;
  for (const int32_t id : ids) text += std::to_string(id) + ",";
  ProtectIds() = text;
}

// Settings.

bool PlayerManager::GetOfficerIsOpen() { return ClientNumber("eOfficerSystemIsOpen", 0) == 1; }

int32_t PlayerManager::GetFingeShowTimes() {
  // A missing setting gives 3, but one that can't be read as a number gives 0.
  return ParseOr<int32_t>(ClientSetting("eShowMissionGuideHandTimes").value_or("3"), 0);
}

std::optional<OfficerAddInfo> PlayerManager::GetOfficerAddInfo() {
  const auto pieces = Split(ClientSetting("eShowOfficerAD").value_or(""), ",");
  // Exactly three pieces are needed: "a,b,c" gives a result, while "a,b" or a missing setting
  // gives none.
  if (pieces.size() != 3) return {};
  return OfficerAddInfo(pieces[0], pieces[1], pieces[2]);
}

}  // namespace kx
