#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "net/protocol.hpp"
#include "protocol/common.hpp"

namespace kx {

/// What screens of the lobby and of battles both ask for: settings of the tables, the marks on the random shop and on
/// centres, and how many are still in the battle. It lasts across scenes.
class CommonInfoManager : public KeptSingleton<CommonInfoManager> {
  COMPONENT_CLASS(CommonInfoManager);

 public:
  /// The role has signed in to the lobby, and doesn't come from a battle.
  static void Init();
  /// An account has signed in.
  static void ReInit() { _isInit = false; }

  /// Whether the numbers over a fight list the goods that it brings.
  static bool ShowDrop();

  // Where buttons stand on screens with a notch.
  static int32_t GetIphoneXRightArrowHeight();
  static int32_t GetIphoneXLeftArrowHeight();
  static int32_t GetIphoneXLeftArrowX();
  static int32_t GetIphoneXTabelX();
  static int32_t GetIphoneXSituationRightX();

  /// The icons of the products that buy the waiting queue, and its price before any sale.
  static std::vector<std::string> GetQueueShopIds();
  static bool GetIsQueueShopItem(const std::string& icon);
  static int32_t GetQueueYuanjia();

  static constexpr int32_t MAKES_WEAPONS = 60, MAKES_TROOPS = 61;
  /// One of those two, by the kind of building.
  static std::map<int32_t, int32_t> GetWeaponProductIds();
  /// The number of plots, by the kind of centre.
  static std::map<int32_t, int32_t> GetCenterCityCanBuildNum();
  /// The build queues of this kind of centre in the present battlefield; 0 where it names none.
  static int32_t GetCurBattleHaveQueueNum(int32_t centerbuildId);

  static bool GetIsFirstOpenAffaris() { return false; }
  static void SetFirstOpenAffaris();

  /// Whether the random shop has something new.
  static bool GetRandomShopRedState() { return _randomShopRed; }
  /// Asks when it will have.
  static void SendGetRandomShopRedState();
  static inline auto& RandomShopRedFresh = PerWorld<Event<>>();

  /// The centres that the server has marked for the player's attention. They are kept for each role and battlefield.
  static const List<MapObjId>& GetInternalAffarisBuildPads() { return _buildPads; }
  static void AddInternalAffarisBuildPads(const List<MapObjId>& infos);
  static void RemoveInternalAffarisBuildPads(const MapObjId& info);
  static void ClearInternalAffarisBuildPads();
  /// Takes up those that were kept, as a battle is entered.
  static void InitInternalAffarisBuildPads();
  static inline auto& AffarisBuildPadChangeFunc = PerWorld<Event<>>();

  /// Who is still in the battle; -1 until its server has told.
  static int32_t LeftGangNum() { return _leftGangNum; }
  static int32_t LeftPlayerNum() { return _leftPlayerNum; }

 private:
  static constexpr int64_t UNKNOWN = -1;

  void Wake() override;
  void OnLobbyRandomShopListRep(const SharedRecord&);
  void RecvGetRandomShopRedState(const SharedRecord& reply);
  void OnLobbySynPoolRep(const SharedRecord&) { FreshRandomShopRed(); }
  void OnUpdateBattlefieldSimpleInfo(const SharedRecord& push);
  void OnAffarisbuildPadChanged(const SharedRecord& push);
  void OnAffairsNews(const SharedRecord& push);

  static void FreshRandomShopRed();
  static void SendToGetRandomShopPush();
  static void SaveBuildPads();

  static inline auto& _isInit = PerWorld<bool>();  ///< the shop's time was asked for since the account signed in
  static inline auto& _randomShopRed = PerWorld<bool>();
  static inline auto& _nextRandomShopFreshTime = PerWorld<int64_t>(UNKNOWN);
  static inline auto& _buildPads = PerWorld<List<MapObjId>>();
  static inline auto& _leftGangNum = PerWorld<int32_t>(UNKNOWN);
  static inline auto& _leftPlayerNum = PerWorld<int32_t>(UNKNOWN);
};

}  // namespace kx
