#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "app/kx.hpp"
#include "config/kinds.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace path {
struct LobbyGiftbag;
}

/// What may be found where something is destroyed.
struct DropInfo {
  int32_t _itemid = 0;
  int32_t _num = 0;
  int32_t _percent = 0;
};

/// Small helpers that all of the game shares.
struct GameUtils {
  /// Takes over the game settings that the gateway sent, a JSON object. Any other JSON removes them; a text that is
  /// none is logged and changes nothing.
  static void SetGameJson(std::string_view json);

  /// A game setting, if it exists and has this type: bool, int64_t, double or std::string. One for the build's store
  /// channel alone, such as "device_pauseTime", takes precedence over the general "pauseTime".
  template <class T>
  static std::optional<T> TryGetValueInGameJson(std::string_view key);

  // Where the player is, and what he has there.
  static bool IsInBattle();
  static bool IsInLobby();
  static bool HaveGang();
  static int32_t GemNum();
  static void SetGemNum(int32_t count);
  static int32_t MonyNum();
  static int32_t CrystalNum();
  static void SetCrystalNum(int32_t count);

  /// Goods by which the lobby counts currencies.
  enum class GoodIds { Gold = Good::GOLD, PrivateScore = Good::BATTLE_EXPERIENCE, Crystal = Good::CRYSTALS };

  /// Asks the servers how much the player has of each currency. To be called after rewards and purchases. In a battle
  /// the lobby is asked only with `needForceReqRoleInfo`.
  static void SynPlayerGem(bool needForceReqRoleInfo = false);

  // Gift bags that are on sale for a limited time. The time left is in milliseconds.
  static bool IsGiftBagBetweenLimiteTime(const path::LobbyGiftbag& giftBag);
  static const path::LobbyGiftbag* GetFirstValidLimitGiftBag();
  /// For the first valid bag; 0 when there is none.
  static int64_t GetLimitGiftBagLeftTime();
  static int64_t GetGiftLimiteTime(const path::LobbyGiftbag& giftBag);
  static bool GetShowAd();

  // What drops: "goods_percent_count#…".
  static OrderedMap<int32_t, int32_t> GetDropMap(std::string_view drop);
  static OrderedMap<int32_t, DropInfo> GetDropMapWithPercent(std::string_view drop);

  // Prices.
  /// The number in "US$ 1,234.50".
  static std::string ExtractPriceFromLocalPrice(const std::string& price);
  /// The sprite of a currency: 1 diamonds, 2 gold; otherwise nothing.
  static std::string GetShopCostIcon(int32_t costType);
  /// For a row or record with a `costType`; null gives nothing.
  template <class Ware>
  static std::string GetShopCostIcon(const Ware* ware) {
    return GetShopCostIcon(ware ? ware->costType : 0);
  }
  /// The mark on goods in a sale, "20% off" or "8折". `sale10000` is what is left to pay, in ten thousandths.
  static std::string GetSaleJiaobiaoStr(int32_t sale10000);

  /// A size for people: "1023B", "1KB", "1.50MB".
  static std::string GetComputeSize(int64_t size);

  // Widgets. All of these accept null, and then do nothing.
  /// Makes it the button's only handler: `AddClick(button, this, &Self::OnSend)`, or `(button, this, closure)`.
  template <class... Handler>
  static void AddClick(const Ref<Button>& button, Handler&&... handler) {
    if (button) button->onClick.Set(std::forward<Handler>(handler)...);
  }
  template <class... Handler>
  static void AddClick(const Ref<Object>& object, std::string_view path, Handler&&... handler) {
    AddClick(GetChildComponent<Button>(object, path), std::forward<Handler>(handler)...);
  }
  /// Returns whether anything changed.
  static bool SetActive(const Ref<Object>& object, bool visible);
  static bool SetActive(const Ref<Component>& component, bool visible);
  static void SetLabelText(const Ref<Label>& label, const std::string& text);
  static void SetLabelTextById(const Ref<Label>& label, std::string_view strID);
  /// The picture of a weapon, by its type.
  static void SetWeaponUITexture(const Ref<Object>& object, int32_t weaponType, bool highLevel);
  static void SetButtonState(const Ref<Object>& button, bool state);
  static Ref<Object> GetChild(const Ref<Object>& object, std::string_view subnode) {
    return object ? object->Find(subnode) : nullptr;
  }
  template <class T>
  static Ref<T> GetChildComponent(const Ref<Object>& object, std::string_view subnode) {
    const auto child = GetChild(object, subnode);
    return child ? child->Get<T>() : nullptr;
  }

  // Stored sign-ins.
  /// The key of this installation, which is made on first use.
  static std::string AesKey();
  /// 32 bytes of whatever key is given. Throws std::invalid_argument for an empty one.
  static std::string GetAesKey(std::string_view key);
  static std::string Encrypt(std::string_view data, std::string_view key);
  /// Throws std::invalid_argument when the text was not encrypted with this key.
  static std::string Decrypt(std::string_view data, std::string_view key);
};

struct Global {
  /// What kind of goods it is, in the player's language; nothing for an unknown kind.
  static std::string GetGoodsTypeString(int32_t nGoodType);
};

}  // namespace kx
