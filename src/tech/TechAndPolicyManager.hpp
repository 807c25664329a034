#pragma once

#include <optional>
#include <vector>

#include "app/kx.hpp"
#include "base/delegate.hpp"
#include "engine/ui.hpp"
#include "tech/card_offers.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

/// What a role has of one kind of cards.
struct CardTree {
  Map<int32_t, int32_t> levels;  ///< by card
  Map<int32_t, float> goods;     ///< amounts held, as the lobby sends them

  /// 0 for a card that is locked.
  int32_t LevelOf(int32_t id) const;
  int32_t CountOf(int32_t goodsId) const;
};

/// Whose offers are asked for.
enum class SaleOrFreeLimiteMsgType : int32_t { Policy = 1, Tech = 2, All = 3 };

/// The role's technology and policy cards, which of them are free or on sale, and the hints that point there. It lasts
/// across scenes, and takes up every reply about cards, whoever asked for it.
///
///     const int32_t level = TechAndPolicyManager::GetTechAndPolicyLevel(policyId);
///     TechAndPolicyManager::SetTechUI(weaponId, _level, _flag);
class TechAndPolicyManager : public KeptSingleton<TechAndPolicyManager> {
  COMPONENT_CLASS(TechAndPolicyManager);

 public:
  // Levels.
  static inline auto& OnTechChange = PerWorld<Event<const CardTree&>>();
  static inline auto& OnPolicyDataChange = PerWorld<Event<const CardTree&>>();
  /// A card was unlocked or raised.
  static inline auto& OnTechLevelUpChange = PerWorld<Event<const CardTree&>>();
  static inline auto& OnPolicyDataLevelUpChange = PerWorld<Event<const CardTree&>>();

  static void RequestTechData();
  /// The same for either kind, behind the waiting mask.
  static void RequestTree(CardKind kind);
  /// None until the lobby has told it.
  static const std::optional<CardTree>& Tree(CardKind kind);
  /// 0 for a card that is locked or unknown.
  static int32_t GetTechAndPolicyLevel(int32_t id);
  static bool GetTechAndPoliceCanDiamondUnlock(int32_t id, CardKind tab);
  static bool GetTechAndPoliceCanDiamondLevelUp(int32_t id, CardKind tab);
  /// Has the battle's server, if there is one, read the role's cards again.
  static void ReqSynUpgrade(CardKind kind);

  // Offers. Those that have ended stay in their lists until the lobby tells new ones.
  static inline auto& OnOffersChange = PerWorld<Event<SaleOrFreeLimiteMsgType>>();

  /// Asks for all of them, once after each start.
  static void InitSale();
  static void SendGetSaleOrFreeLimitInfos(SaleOrFreeLimiteMsgType type, bool needWait);
  static void Clear();

  static const std::vector<FreeLimitInfo>& GetTechFrees();
  static const std::vector<FreeLimitInfo>& GetPolicyFrees();
  static const std::vector<SaleInfo>& GetTechSales();
  static const std::vector<SaleInfo>& GetPolicySales();
  /// Null unless the card is free now and wasn't unlocked meanwhile.
  static const FreeLimitInfo* GetFreelimitInfoById(int32_t id);
  struct FreeUse {
    int64_t freeTime = 0;  ///< its end
    int32_t freeLevel = 0;
  };
  static FreeUse GetFreeTimeAndLevelById(int32_t id);
  /// 0 without a sale.
  static int64_t GetSaleTimeById(int32_t id);
  static int32_t GetSalePercentById(int32_t id);
  static bool GetHasFreeTech();
  static bool GetHasFreePolicy();
  static bool GetHasSaleTech();
  /// The running sales of cards that the player doesn't own; technologies first.
  static std::vector<SaleInfo> GetSaleActiveInfos();
  // The place and the badge of their tab in the events window.
  static int32_t GetSaleActivityTabSort();
  static int32_t GetSaleActivityTabJiaobiao();
  /// The player has just unlocked it: its offers are nothing to him any more.
  static void UnLockTechAndPolice(int32_t id);

  // Hints that the player hasn't followed today.
  static inline auto& blueFreeTech = PerWorld<bool>();
  static inline auto& blueFreePolicy = PerWorld<bool>();
  static inline auto& blueBattleFreePolicy = PerWorld<bool>();
  static inline auto& blueSaleActivity = PerWorld<bool>();
  static inline auto& SaleOrFreeChangeFunc = PerWorld<Event<>>();  ///< one has come or gone
  /// The card window is to begin at the free technology, and clears this.
  static inline auto& refreshFreeTechPos = PerWorld<bool>();

  static void FreshBlueTishi();
  // He has followed one: it stays away for the rest of the day.
  static void ClickedLobbyTech();
  static void ClickedLobbyPolicy();
  static void ClickedBattlePolicy();
  static void ClicedSaleActivity();

  /// Shows a technology's level on the flag of its quality. Both are hidden without either, and in the tutorial.
  static void SetTechUI(int32_t techLevel, int32_t quality, const Ref<Label>& level,
                        const Ref<SpriteWidget>& spQuality);
  /// The same in the quality of a weapon's card.
  static void SetTechUI(int32_t techLevel, const Ref<Label>& level, const Ref<SpriteWidget>& spQuality,
                        int32_t weaponId);
  /// The same at the level at which the player may use it, at least 1.
  static void SetTechUI(int32_t weaponId, const Ref<Label>& level, const Ref<SpriteWidget>& spQuality);
  /// Leaves the widgets alone for a policy that he hasn't learnt.
  static void SetPolicyUI(int32_t policyId, const Ref<Label>& level, const Ref<SpriteWidget>& quality);

 private:
  void Wake() override;

  template <CardKind kind, class Reply>
  void OnTreeRep(const Reply& reply);
  template <CardKind kind, class Reply>
  void OnLevelUpRep(const Reply& reply);
  template <class Reply>
  void OnGetSaleOrFreeLimitInfos(const Reply& reply);
  template <class Reply>
  void OnLobbySynPoolRep(const Reply& reply);

  AnswerOrder _techOrder, _policyOrder;
};

}  // namespace kx
