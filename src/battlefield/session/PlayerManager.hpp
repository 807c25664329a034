#pragma once

#include <optional>
#include <vector>

#include "battlefield/session/PlayerInfo.hpp"
#include "officer/OfficerAddInfo.hpp"

namespace kx {

/// Keeps the player's role in a battle as the server tells it. It is there exactly as long as a battle runs.
class PlayerManager : public SceneSingleton<PlayerManager> {
  COMPONENT_CLASS(PlayerManager);

 public:
  /// Empty until `OnInitialized`.
  PlayerInfo& MainPlayer() { return _mainPlayer; }
  const PlayerInfo& MainPlayer() const { return _mainPlayer; }
  /// For whoever has changed the record himself.
  void SynMainPlayer() { OnSynMainPlayer(); }

  Event<> OnInitialized;
  Event<> OnSynMainPlayer;
  bool IsFirstLogin = true;  ///< until the first list of cities has come
  /// Offers whoever has a city there the day's events and an alliance. The loading screen runs it when it goes.
  Task Greet();

  /// Whether the player is asked before an attack that ends his own protection. True again with every sign-in.
  static inline auto& _showAttackRemoveProtect = PerWorld<bool>(true);

  // The player's cities. Pointers are null where there is none, and good until the server tells the cities anew.
  bool IsCapital(const MapObjId& id) const;
  bool HasCapital() const { return !_mainPlayer._citiesMine.IsEmpty() && _mainPlayer._capitalId > 0; }
  const CityInfo* GetCapitalCityInfo() const;
  const CityAttr* GetCapitalCityAttr() const;
  const CityAttr* GetCityAttr(const MapObjId& id) const;
  /// The city that is this building, or has it in one of its districts.
  const CityInfo* GetOwnerCityInfo(const MapObjId& buildingId) const;
  bool HasProtectCity() const { return _mainPlayer.HasProtectCity(); }

  /// The cities that were protected when the role last saw them.
  static std::vector<int32_t> GetProtectIds();
  static void SetProtectIds(const std::vector<int32_t>& ids);

  // Settings of the client's table.
  static bool GetOfficerIsOpen();
  /// How often the hand shows what a mission wants.
  static int32_t GetFingeShowTimes();
  static std::optional<OfficerAddInfo> GetOfficerAddInfo();

 private:
  using SynCityList = client::protocol::SynCityList;
  using SynRoleInfo = ls::protocol::login::SynRoleInfo;
  using SynRoleInfoDynamic = ls::protocol::login::SynRoleInfoDynamic;

  void Start() override;
  void OnSynRoleInfo(const SynRoleInfo::Data& info);
  void OnSynRoleInfoDynamic(const SynRoleInfoDynamic::Data& change);
  void OnSynCityList(const SynCityList::Data& list);
  void OfferPlace(bool hasBorn);
  void ReportEntry();

  PlayerInfo _mainPlayer;
  bool _initialized = false;
  bool _hasSendToMonitor = false;
  bool _hasOfferedArea = false;
  bool _isToBeGreeted = false;
  Ref<Object> _rebirthButton;
};

}  // namespace kx
