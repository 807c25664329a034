/*
 * Holds what several screens need to know: how many alliances and players are left, whether the
 * random shop has new goods, which buildings carry a mark, and numbers from the client settings.
 * Wake subscribes to the server's messages, and Init creates the instance and resets the values.
 * For the shop, the time of the next renewal is compared with the server's clock, and a change of
 * the mark is announced. Marked buildings are kept in a list whose changes are announced too, and
 * which is stored as text for each role and battle.
 */
#include "city/CommonInfoManager.hpp"

#include "app/Preference.hpp"
#include "base/text.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "city/affairs/PanelInternalAffaris.hpp"
#include "config/battlefield.hpp"
#include "config/build_queues.hpp"
#include "protocol/lobby/shop.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/globallist.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/client_settings.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using lobby::protocol::shop::LobbyRandomShopTimeRep;
using ls::protocol::battlefield::UpdateBattlefieldSimpleInfo;
using ls::protocol::globallist::InternalAffairsRedRes;
using ls::protocol::globallist::InternalAffairsRequestRes;

std::string SettingText(const char* key, const char* otherwise) { return ClientSetting(key).value_or(otherwise); }

// The default applies only when the setting is missing. A setting that is there but isn't a number
// gives 0.
int32_t SettingNumber(const char* key, const char* otherwise) { return ParseOr(SettingText(key, otherwise), 0); }

/// "kind|number,kind|number"
std::map<int32_t, int32_t> ParseByKind(const std::string& text) {
  // "2005|12,2001|4" gives 12 for 2005 and 4 for 2001. An entry without a bar or with an
  // unreadable kind is skipped, an unreadable number becomes 0, and of two entries for the same
  // kind the later one counts.
  std::map<int32_t, int32_t> numbers;
  for (const std::string& entry : Split(text, ",")) {
    const std::vector<std::string> parts = Split(entry, "|");
    const int32_t kind = parts.size() < 2 ? -1 : ParseOr(parts[0], -1);
    if (kind != -1) numbers[kind] = ParseOr(parts[1], 0);
  }
  return numbers;
}

/// "instance|owner," for each.
Preference<std::string> StoredBuildPads() {
  // Role and battle are both part of the key, so the marks of one battle don't turn up in another.
  const auto& entry = GameLobbyManager::EnterBattleData;
  return Preference<std::string>("IAPad{0}{1}").For(entry.roleId, entry.battleId);
}

}  // namespace

COMPONENT(CommonInfoManager) {}

void CommonInfoManager::Wake() {
  SocketWorker::AddProtListener<lobby::protocol::shop::LobbyRandomShopListRep>(this, &Self::OnLobbyRandomShopListRep);
  SocketWorker::AddProtListener<LobbyRandomShopTimeRep>(this, &Self::RecvGetRandomShopRedState);
  SocketWorker::AddProtListener<lobby::protocol::common::LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
  SocketWorker::AddProtListener<UpdateBattlefieldSimpleInfo>(this, &Self::OnUpdateBattlefieldSimpleInfo);
  SocketWorker::AddProtListener<InternalAffairsRedRes>(this, &Self::OnAffarisbuildPadChanged);
  SocketWorker::AddProtListener<InternalAffairsRequestRes>(this, &Self::OnAffairsNews);
}

void CommonInfoManager::Init() {
  Instance();  // which listens from now on
  // Unknown until the next push from the battlefield brings the counts.
  _leftGangNum = _leftPlayerNum = UNKNOWN;
  _randomShopRed = false;
  _nextRandomShopFreshTime = UNKNOWN;
  PanelInternalAffaris::_gAutoSaveInfo.Clear();
  // `exchange` gives the earlier value, so the request is sent only while the flag was still
  // unset.
  if (!std::exchange(_isInit, true)) SendGetRandomShopRedState();
}

void CommonInfoManager::OnUpdateBattlefieldSimpleInfo(const SharedRecord& push) {
  // The cast holds because Wake registers this handler for this type of message alone. The other
  // handlers rely on the same.
  const auto& left = static_cast<const UpdateBattlefieldSimpleInfo::Data&>(push);
  _leftGangNum = left.gangNum;
  _leftPlayerNum = left.playerNum;
}

// Settings.

bool CommonInfoManager::ShowDrop() { return SettingNumber("eshowDrop", "0") == 1; }

int32_t CommonInfoManager::GetIphoneXRightArrowHeight() { return SettingNumber("eiphonexrightarrowheight", "65"); }
int32_t CommonInfoManager::GetIphoneXLeftArrowHeight() { return SettingNumber("eiphonexleftarrowheight", "-258"); }
int32_t CommonInfoManager::GetIphoneXLeftArrowX() { return SettingNumber("eiphonexleftarrowX", "18"); }
int32_t CommonInfoManager::GetIphoneXTabelX() { return SettingNumber("eiphonexTabelX", "115"); }
int32_t CommonInfoManager::GetIphoneXSituationRightX() { return SettingNumber("eiphonexSituationRightx", "8"); }

std::vector<std::string> CommonInfoManager::GetQueueShopIds() {
  return Split(SettingText("eBuildingWaitingQueueID", "gem_06"), ",");
}

bool CommonInfoManager::GetIsQueueShopItem(const std::string& icon) {
  // Compares whole ids: with the default "gem_06", an icon "gem_0" doesn't match.
  return std::ranges::count(GetQueueShopIds(), icon) > 0;
}

int32_t CommonInfoManager::GetQueueYuanjia() { return SettingNumber("equeueYuanjiaPrice", "6"); }

std::map<int32_t, int32_t> CommonInfoManager::GetWeaponProductIds() {
  return ParseByKind(SettingText("eBuildingMarkSetting", "2022|60,2007|60,2024|60,2008|61,2009|61,2010|61"));
}

std::map<int32_t, int32_t> CommonInfoManager::GetCenterCityCanBuildNum() {
  return ParseByKind(SettingText("eNumberOfBuildingPositions", "2005|12,2001|4,2002|4,2004|4,2020|2,2023|12"));
}

int32_t CommonInfoManager::GetCurBattleHaveQueueNum(int32_t centerbuildId) {
  const auto& table = ResourceLoader::ConfigSets().GetConfig<path::TInitGConfig>();
  return path::CountBuildQueues(table.Get(GameLobbyManager::CurrentBattlefield()), centerbuildId);
}

void CommonInfoManager::SetFirstOpenAffaris() {
  // The key has the role but no battle, so the note holds for the role in all its battles.
  Preference<int32_t>("affaris{0}").For(GameLobbyManager::EnterBattleData.roleId) = 1;
}

// The random shop.

void CommonInfoManager::SendGetRandomShopRedState() { Tell<lobby::protocol::shop::LobbyRandomShopTimeReq>({}); }

/// Who has the new goods on his screen needs no mark for them, also when it is only due.
void CommonInfoManager::OnLobbyRandomShopListRep(const SharedRecord&) {
  // When the known time has passed, the next one is asked for. The reply goes through
  // RecvGetRandomShopRedState, and a time still to come clears the mark there.
  if (_nextRandomShopFreshTime < GameLobbyManager::ServerTime()) SendGetRandomShopRedState();
}

void CommonInfoManager::RecvGetRandomShopRedState(const SharedRecord& reply) {
  _nextRandomShopFreshTime = static_cast<const LobbyRandomShopTimeRep::Data&>(reply).nextRefreshTime;
  FreshRandomShopRed();
}

void CommonInfoManager::FreshRandomShopRed() {
  // A time that isn't known yet must not be taken for one that has passed.
  const bool isRed = _nextRandomShopFreshTime != UNKNOWN && _nextRandomShopFreshTime < GameLobbyManager::ServerTime();
  // Goes on only when the mark changes, so repeated calls neither ask for a push nor announce
  // anything.
  if (std::exchange(_randomShopRed, isRed) == isRed) return;
  if (isRed) SendToGetRandomShopPush();
  RandomShopRedFresh();
}

/// Once for each time that the shop is renewed.
void CommonInfoManager::SendToGetRandomShopPush() {
  // This is a handle to the stored value: the comparison reads it and the assignment below writes
  // it. It holds the renewal time for which a push was last asked. With 5000 stored, a second mark
  // for 5000 asks for nothing, while one for 8600 does.
  const auto pushDay = Preference<int64_t>("PushDay{0}", UNKNOWN).For(GameLobbyManager::EnterBattleData.roleId);
  if (pushDay == _nextRandomShopFreshTime) return;
  Tell<lobby::protocol::shop::LobbyRandomShopPushReq>({});
  pushDay = _nextRandomShopFreshTime;
}

// Marks on centres.

void CommonInfoManager::OnAffarisbuildPadChanged(const SharedRecord& push) {
  AddInternalAffarisBuildPads(static_cast<const InternalAffairsRedRes::Data&>(push).centerBuildingIdList);
}

/// Of an order that has to wait the map shows nothing, though it is paid for. Its building stays in the state it is in.
void CommonInfoManager::OnAffairsNews(const SharedRecord& push) {
  constexpr int32_t WAITS = 7;
  // Other kinds of answers aren't handled here.
  if (static_cast<const InternalAffairsRequestRes::Data&>(push).type != WAITS) return;
  // Shown from here only when there is no panel.
  if (!PanelInternalAffaris::Instance()) PanelInternalAffaris::ShowNews(push);
  // The building won't change its state, so waiting for a new one would go on in vain. There may
  // be no command manager, hence the check.
  if (const auto commands = CommandManager::Instance()) commands->StopAwaitingNewState();
}

void CommonInfoManager::AddInternalAffarisBuildPads(const List<MapObjId>& infos) {
  // Nothing is removed here, so an equal size means that each id was known already. Then nothing
  // is announced or stored. An id that comes twice in one push is added once.
  const size_t before = _buildPads.Size();
  for (const MapObjId& id : infos) {
    if (!_buildPads.Contains(id)) _buildPads.Add(id);
  }
  if (_buildPads.Size() == before) return;
  AffarisBuildPadChangeFunc();
  SaveBuildPads();
}

void CommonInfoManager::RemoveInternalAffarisBuildPads(const MapObjId& info) {
  if (_buildPads.Remove(info)) AffarisBuildPadChangeFunc();
}

void CommonInfoManager::ClearInternalAffarisBuildPads() {
  // The list is emptied before the announcement, so listeners that look at it find no marks.
  if (!std::exchange(_buildPads, {}).IsEmpty()) AffarisBuildPadChangeFunc();
  // Stored even if the list was empty already, which also clears marks that were saved earlier but
  // not loaded.
  SaveBuildPads();
}

void CommonInfoManager::InitInternalAffarisBuildPads() {
  _buildPads = {};
  for (const std::string& entry : Split(StoredBuildPads().Get(), ",")) {
    const std::vector<std::string> parts = Split(entry, "|");
    // The text ends with a comma, and an empty piece after it fails this test, as does a damaged
    // entry.
    if (parts.size() != 2) continue;
    const auto instance = TryParse<int32_t>(parts[0]);
    const auto owner = TryParse<int64_t>(parts[1]);
    // The text has the instance first and the id has the owner first: "5|900" becomes owner 900,
    // instance 5. Loading announces nothing.
    if (instance && owner) _buildPads.Add({*owner, *instance});
  }
}

void CommonInfoManager::SaveBuildPads() {
  std::string text;
  // Must keep the order and the separators that InitInternalAffarisBuildPads reads.
  for (const MapObjId& id : _buildPads) text += Format("{0}|{1},", id.instance, id.owner);
  StoredBuildPads() = text;
}

}  // namespace kx
