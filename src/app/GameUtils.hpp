#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "app/kx.hpp"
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
  /// The game settings that the gateway sent, a JSON object. Any other text takes them away; one that is no JSON is
  /// logged and changes nothing.
  static void SetGameJson(std::string_view json);

  /// A game setting, if it is there and of this kind: bool, int64_t, double or std::string. One for the build's store
  /// channel alone, "device_pauseTime", goes before the general "pauseTime".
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
  enum class GoodIds { Gold = 13, PrivateScore = 22, Crystal = 24 };

  /// Asks the servers for what the player has of each currency: after rewards and purchases.
  static void SynPlayerGem(bool needForceReqRoleInfo = false);

  // Bags that are on sale for a limited time. Times are left in milliseconds.
  static bool IsGiftBagBetweenLimiteTime(const path::LobbyGiftbag& giftBag);
  static const path::LobbyGiftbag* GetFirstValidLimitGiftBag();
  /// Of the first one; 0 without any.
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
  /// Of a row or record with a price, if there is one.
  template <class Ware>
  static std::string GetShopCostIcon(const Ware* ware) {
    return GetShopCostIcon(ware ? ware->costType : 0);
  }
  /// How much of a price is left in a sale, in ten thousandths.
  static std::string GetSaleJiaobiaoStr(int32_t sale10000);

  /// A size for people: "1023B", "1KB", "1.50MB".
  static std::string GetComputeSize(int64_t size);

  // Widgets. None of these minds one that isn't there.
  /// Makes it the button's only handler: `AddClick(button, this, &Self::OnSend)`, or `(button, this, closure)`.
  template <class... Handler>
  static void AddClick(const Ref<Button>& button, Handler&&... handler) {
    if (button) button->onClick.Set(std::forward<Handler>(handler)...);
  }
  template <class... Handler>
  static void AddClick(const Ref<Object>& object, std::string_view path, Handler&&... handler) {
    AddClick(GetChildComponent<Button>(object, path), std::forward<Handler>(handler)...);
  }
  /// Tells whether anything changed.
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
  /// This installation's own; made when first needed.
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
