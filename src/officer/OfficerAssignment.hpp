#pragma once

#include <vector>

#include "protocol/ls/officer.hpp"

namespace kx {

/// The officers of a city's troops, as the player is choosing them.
class OfficerAssignment {
 public:
  using Troop = ls::protocol::officer::OfficerDistributeTroopBean;
  using Officer = ls::protocol::officer::OfficerDistributeOfficerBean;
  static constexpr int32_t ALL_SERVICES = 0;

  OfficerAssignment() = default;
  explicit OfficerAssignment(const ls::protocol::officer::OfficerDistributeInfoRep::Data& data);

  /// The troops of a service, those of the highest level and strength first.
  std::vector<Troop*> TroopsOf(int32_t serviceType);
  /// Null when the troop has no officer.
  const Officer* OfficerOf(const Troop& troop) const;
  bool IsLocal(const Officer& officer) const { return officer.belong == _currCityId.instance; }
  /// How many of the city's officers are taken, and how many it has.
  std::pair<size_t, size_t> Count() const;

  /// Gives troops without an officer the strongest free one of their service, and the rest any that is left.
  void Distribute(int32_t serviceType);
  void Relieve(Troop& troop);
  void Clear();
  /// Whether an officer of another city was taken off his troop.
  bool HasRelievedStranger() const { return _bOprateNotLocalOffice; }

  ls::protocol::officer::OfficerDistributeReq::Data ToRequest() const;

 private:
  std::vector<const Officer*> FreeOfficers() const;

  MapObjId _currCityId;
  std::vector<Troop> _allTroops;
  std::vector<Officer> _allOfficers;  ///< the strongest first
  bool _bOprateNotLocalOffice = false;
};

}  // namespace kx
