/*
 * Gathers helpers for the whole game: lookups in the gateway's settings, the player's currencies,
 * limited gift bags, price and drop texts, widget setters and the encryption of stored text.
 * Currency calls depend on which singleton exists, GameLobbyManager or PlayerManager, and the
 * counts are 0 when neither does. Setting lookups see what SetGameJson stored last. Gift bag dates
 * are compared with GameLobbyManager's server time.
 */
#include "app/GameUtils.hpp"

#include <random>

#include "account/ChannelManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "battlefield/session/once_in_battle.hpp"
#include "config/combat.hpp"
#include "config/store.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/json.hpp"
#include "engine/data/storage.hpp"
#include "protocol/ls/market.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

engine::Json& GameJson() {
  static auto& json = PerWorld<engine::Json>();
  return json;
}

}  // namespace

void GameUtils::SetGameJson(std::string_view json) {
  // Parsing comes before the assignment, so a text that fails to parse leaves the former settings
  // in place.
  base::Guard("GameUtils", [&] { GameJson() = engine::ParseJson(json); });
}

template <class T>
std::optional<T> GameUtils::TryGetValueInGameJson(std::string_view key) {
  // The channel's own entry has to be of type T as well; otherwise the general key is still tried.
  const auto own =
      engine::FindJson<T>(GameJson(), ChannelManager::Instance().GetStoreChannel() + "_" + std::string(key));
  return own ? own : engine::FindJson<T>(GameJson(), key);
}

// The template's body is visible in this source file alone, so each type that callers elsewhere
// use needs an instantiation here. A new type without one fails to link.
template std::optional<bool> GameUtils::TryGetValueInGameJson(std::string_view);
template std::optional<int64_t> GameUtils::TryGetValueInGameJson(std::string_view);
template std::optional<double> GameUtils::TryGetValueInGameJson(std::string_view);
template std::optional<std::string> GameUtils::TryGetValueInGameJson(std::string_view);

// Where the player is, and what he has there.

namespace {

/// What the player has, by the lobby's record or by the battle's.
int32_t Count(int32_t GameLobbyManager::Role::*inLobby, auto inBattle) {
  // The lobby's record wins if both singletons exist. For the battle, std::invoke takes a closure
  // as well as a plain member pointer, which is why GemNum and CrystalNum can pass different
  // things.
  if (GameLobbyManager::Instance()) return GameLobbyManager::RoleData.*inLobby;
  const auto players = PlayerManager::Instance();
  return players ? std::invoke(inBattle, players->MainPlayer()) : 0;
}

}  // namespace

bool GameUtils::IsInBattle() { return static_cast<bool>(PlayerManager::Instance()); }
bool GameUtils::IsInLobby() { return static_cast<bool>(GameLobbyManager::Instance()); }

bool GameUtils::HaveGang() {
  const auto players = PlayerManager::Instance();
  // In a battle the player's own gang id counts, not the role's. Ids of 0 or below mean that there
  // is no gang.
  return (players ? players->MainPlayer()._ganId : GameLobbyManager::RoleData.gangId) > 0;
}

int32_t GameUtils::GemNum() {
  return Count(&GameLobbyManager::Role::gem, [](const PlayerInfo& player) { return player._diamond(); });
}

void GameUtils::SetGemNum(int32_t count) {
  // Both records are written if both singletons exist, so a later Count gives the new number
  // whichever of them it reads.
  if (IsInLobby()) GameLobbyManager::RoleData.gem = count;
  if (IsInBattle()) PlayerManager::Instance()->MainPlayer()._diamond(count);
}

// A battle tells at most of changes to the gold, and those reach the role as well.
int32_t GameUtils::MonyNum() { return IsInLobby() || IsInBattle() ? GameLobbyManager::RoleData.money : 0; }

int32_t GameUtils::CrystalNum() { return Count(&GameLobbyManager::Role::crystal, &PlayerInfo::_crystal); }
void GameUtils::SetCrystalNum(int32_t count) {
  if (IsInLobby()) GameLobbyManager::RoleData.crystal = count;
  if (IsInBattle()) PlayerManager::Instance()->MainPlayer()._crystal = count;
}

void GameUtils::SynPlayerGem(bool needForceReqRoleInfo) {
  if (IsInLobby() || (IsInBattle() && needForceReqRoleInfo)) GameLobbyManager::RequestSynRoleInfo();
  OnceInBattle([] { Tell<ls::protocol::market::UpdateGemReq>({}); });
}

// Gift bags.

namespace {

int64_t MillisecondsTo(const Text& date) {
  // Negative once the date has passed.
  return idiv(ParseDate(date.Stored()) - GameLobbyManager::ServerDateTimeNow(), TICKS_PER_MILLISECOND);
}

}  // namespace

bool GameUtils::IsGiftBagBetweenLimiteTime(const path::LobbyGiftbag& giftBag) {
  // Bags without a time limit, and those of status 2, count as inside whatever their dates say.
  // For the rest, both the start and the end belong to the period.
  if (giftBag.isLimitTime != 1 || giftBag.status == 2) return true;
  const int64_t now = GameLobbyManager::ServerDateTimeNow();
  return ParseDate(giftBag.limitTimeStartTime.Stored()) <= now && now <= ParseDate(giftBag.limitTimeEndTime.Stored());
}

const path::LobbyGiftbag* GameUtils::GetFirstValidLimitGiftBag() {
  for (const auto& bag : ResourceLoader::ConfigSets().GetConfig<path::TLobbyGiftbag>()) {
    const bool isOffered = bag.status == 1 || bag.status == 2;
    // The order of the table decides between several valid bags. The result points to the table's
    // own row, so callers must not delete it.
    if (isOffered && bag.isLimitTime == 1 && IsGiftBagBetweenLimiteTime(bag)) return &bag;
  }
  return nullptr;
}

int64_t GameUtils::GetLimitGiftBagLeftTime() {
  const auto* bag = GetFirstValidLimitGiftBag();
  // A bag of status 2 is valid even after its end date, which makes the time left negative; the
  // clamp turns that into 0.
  return bag ? std::max<int64_t>(GetGiftLimiteTime(*bag), 0) : 0;
}

int64_t GameUtils::GetGiftLimiteTime(const path::LobbyGiftbag& giftBag) {
  return MillisecondsTo(giftBag.limitTimeEndTime);
}

bool GameUtils::GetShowAd() {
  // Stays false if the search throws, so a date that can't be read hides the offer instead of
  // stopping the caller.
  bool isThere = false;
  Guard("gift bags", [&] { isThere = GetFirstValidLimitGiftBag() != nullptr; });
  return isThere;
}

// Drops and prices.

OrderedMap<int32_t, DropInfo> GameUtils::GetDropMapWithPercent(std::string_view drop) {
  OrderedMap<int32_t, DropInfo> drops;
  for (const auto& entry : ParseRows<int32_t>(drop, "#", "_", 0)) {
    // The text has the percentage before the count, and DropInfo has them the other way round:
    // "1001_50_3" becomes item 1001, count 3, percent 50. Entries with fewer than three numbers
    // are skipped.
    if (entry.size() >= 3) drops.Set(entry[0], {entry[0], entry[2], entry[1]});
  }
  return drops;
}

OrderedMap<int32_t, int32_t> GameUtils::GetDropMap(std::string_view drop) {
  OrderedMap<int32_t, int32_t> counts;
  for (const auto& [id, info] : GetDropMapWithPercent(drop)) counts.Set(id, info._num);
  return counts;
}

std::string GameUtils::ExtractPriceFromLocalPrice(const std::string& price) {
  constexpr std::string_view Digits = "0123456789";
  const size_t start = price.find_first_of(Digits);
  if (start == std::string::npos) return price;
  size_t end = start;
  // Each round takes a group of digits and one separator after it. In "US$ 1,234.50" the end moves
  // from 4 to 6, then 10, then 12, which gives "1,234.50". Separators stay as they are, and a text
  // without digits was already returned whole.
  while (end < price.size() && Digits.find(price[end]) != Digits.npos) {
    end = std::min(price.find_first_not_of(Digits, end), price.size());
    if (end < price.size() && (price[end] == ',' || price[end] == '.')) ++end;
  }
  return price.substr(start, end - start);
}

std::string GameUtils::GetShopCostIcon(int32_t costType) {
  return costType == 1 ? "gDiamond_s" : costType == 2 ? "gGold_s" : "";
}

/// Some languages name the tenths that are left to pay, others what is taken off: their text has a place for it.
std::string GameUtils::GetSaleJiaobiaoStr(int32_t sale10000) {
  // The translated unit also chooses the calculation. If it starts with '%', 8000 gives (10000 -
  // 8000) / 100, so 20 is put before it.
  const std::string unit = Localization::Get("sale_jiaobiao1");
  if (unit.starts_with('%'))
    return std::to_string((10000 - sale10000) / 100) + unit;  // of what is saved, not of what is left
  const float tenths = static_cast<float>(sale10000) * 0.001f;
  // The last digit of this number is the decimal place of the tenths. 8000 gives 80 and is shown
  // as "8"; 8500 gives 8.5 and keeps its decimal, as does anything below 1.
  const int whole = static_cast<int>(tenths * 10);
  return Format(whole >= 10 && whole % 10 == 0 ? "{0:#0}" : "{0:#0.0}", tenths) + unit;
}

std::string Global::GetGoodsTypeString(int32_t nGoodType) {
  static constexpr const char* KEYS[] = {"GOODS_TYPE_SUPPLY", "GOODS_TYPE_RES",       "GOODS_TYPE_ARMS",
                                         "GOODS_TYPE_TECH",   "GOODS_TYPE_BLUEPRINT", "GOODS_TYPE_OTHER"};
  // Types count from 1 and the array from 0. The upper bound has to grow with the array.
  return nGoodType >= 1 && nGoodType <= 6 ? Localization::Get(KEYS[nGoodType - 1]) : "";
}

// Widgets.

bool GameUtils::SetActive(const Ref<Object>& object, bool visible) {
  if (!object || object->IsActiveSelf() == visible) return false;
  object->SetActive(visible);
  return true;
}

bool GameUtils::SetActive(const Ref<Component>& component, bool visible) {
  // The null check has to come first, since GetObject is called through the reference.
  return component && SetActive(Ref<Object>(&component->GetObject()), visible);
}

void GameUtils::SetLabelText(const Ref<Label>& label, const std::string& text) {
  if (label) label->SetText(text);
}

void GameUtils::SetLabelTextById(const Ref<Label>& label, std::string_view strID) {
  SetLabelText(label, Localization::Get(strID));
}

void GameUtils::SetWeaponUITexture(const Ref<Object>& object, int32_t weaponType, bool highLevel) {
  const auto picture = object ? object->Get<TextureWidget>() : nullptr;
  const auto* weapon = ResourceLoader::ConfigSets()._configGameUnit.weapons.Find(weaponType);
  if (!picture || !weapon) return;
  // With the prefix "tank" the picture is "tank_b", or "tank_b_h" for a high level.
  picture->SetTexture(
      ResourceLoader::LoadTexture("icon_build", weapon->artPrefix.Get() + "_b" + (highLevel ? "_h" : "")));
}

void GameUtils::SetButtonState(const Ref<Object>& object, bool state) {
  const auto button = object ? object->Get<Button>() : nullptr;
  if (!button) return;
  button->SetEnabled(state);
  // Cleared before Repaint, which would otherwise still find the former colour.
  button->normalColor = {};
  button->Repaint();
}

// Stored sign-ins.

std::string GameUtils::AesKey() {
  std::string key = GetPreferences().GetText("AesKey");
  // A stored key of any other length, including none at all, is replaced by 32 random letters.
  // Texts encrypted with the former key can't be decrypted with the new one.
  if (key.size() != 32) {
    std::random_device random;
    std::uniform_int_distribution<int> letter('a', 'z');
    key.clear();
    for (int i = 0; i < 32; ++i) key += static_cast<char>(letter(random));
    GetPreferences().SetText("AesKey", key);
  }
  return key;
}

std::string GameUtils::GetAesKey(std::string_view key) {
  if (key.empty()) throw std::invalid_argument("key: Aes not Null");
  std::string whole(key.substr(0, 32));
  // A key from AesKey passes through unchanged. Encrypt and Decrypt both come through here, so a
  // change to the cutting or filling makes texts stored earlier unreadable.
  whole.resize(32, '0');
  return whole;
}

std::string GameUtils::Encrypt(std::string_view data, std::string_view key) {
  // Base64 comes last, so that the encrypted bytes can be kept as text. Decrypt undoes the two
  // steps in reverse order.
  return ToBase64(engine::Encrypt(data, GetAesKey(key)));
}

std::string GameUtils::Decrypt(std::string_view data, std::string_view key) {
  return engine::Decrypt(FromBase64(data), GetAesKey(key));
}

std::string GameUtils::GetComputeSize(int64_t size) {
  constexpr int64_t KB = 1 << 10, MB = 1 << 20, GB = 1 << 30;
  // Counts in the next smaller unit, 1024 of which make one of the unit shown. For 1572864 bytes
  // that is 1536 KB; times 100 and divided by 1024 it is 150, and the remainder 50 gives "1.50MB".
  // Further digits are cut off, not rounded.
  const auto hundredths = [&](int64_t smaller) { return size / smaller * 100 / 1024 % 100; };
  if (size < KB) return fmt::format("{}B", size);
  if (size < MB) return fmt::format("{}KB", size / KB);
  if (size < GB) return fmt::format("{}.{:02}MB", size / MB, hundredths(KB));
  return fmt::format("{}.{:02}GB", size / GB, hundredths(MB));
}

}  // namespace kx
