#pragma once

#include <map>
#include <string>

#include "app/kx.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/login.hpp"

namespace kx {

using client::protocol::CityAttr;
using ls::protocol::login::CityInfo;

/// The player's role in the running battle.
class PlayerInfo {
 public:
  bool _hasBorn = false;  ///< has been placed on the map
  int64_t _id = 0;
  int64_t _ganId = 0;  ///< the alliance; 0 or less for none
  int32_t _campId = 0;
  std::string _name;
  int32_t _level = 0, _curXp = 0, _maxXp = 0;
  int32_t _capitalId = 0;  ///< the instance in the capital's id
  Text _capitalName;
  int32_t _money = 0, _crystal = 0, _gold = 0;
  Text _rank;
  int32_t _moneyRate = 0;
  bool _haveTers = false;
  int32_t _curArmyNum = 0, _maxArmyNum = 0;
  int32_t _curLeaderPower = 0, _maxLeaderPower = 0;
  int64_t _totalPrize = 0;
  List<CityAttr> _cities;      ///< by instance, with those of the alliance
  List<CityAttr> _citiesMine;  ///< without them
  List<CityInfo> _cityinfos;
  std::map<int32_t, int64_t> _cityProtectTimes;  ///< until when each protected city is so, by the server's clock
  int32_t _curPolicyPoint = 0, _maxPolicyPoint = 0;
  Map<int32_t, ls::protocol::login::PolicyInfo> PolicyInfos;  ///< by policy

  bool HasRoomForTroop() const { return _curArmyNum < _maxArmyNum; }

  int32_t _diamond() const { return _diamonds; }
  void _diamond(int32_t count);
  Event<int32_t> OnDiamondChanged;

  // Null for what is no city of the player.
  const CityAttr* TryGetCity(const MapObjId& id) const;
  const CityInfo* TryGetCityInfo(const MapObjId& id) const;

  bool HasProtectCity() const;
  /// Reads the protections out of `_cities`, and tells the player of one that has ended since the last time.
  void InitCityProtectTime();

 private:
  const CityAttr* FindUnprotected(const std::vector<int32_t>& formerlyProtected) const;

  int32_t _diamonds = 0;
};

}  // namespace kx
