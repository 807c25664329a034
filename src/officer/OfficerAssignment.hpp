#pragma once

#include <vector>

#include "protocol/ls/officer.hpp"

namespace kx {

/// Which officer leads which troop of a city, while the player makes up his mind.
class OfficerAssignment {
 public:
  using Troop = ls::protocol::officer::OfficerDistributeTroopBean;
  using Officer = ls::protocol::officer::OfficerDistributeOfficerBean;
  static constexpr int32_t ALL_SERVICES = 0;

  OfficerAssignment() = default;
  explicit OfficerAssignment(const ls::protocol::officer::OfficerDistributeInfoRep::Data& data);

  /// The seasoned and strong ones first.
  std::vector<Troop*> TroopsOf(int32_t serviceType);
  /// Null for a troop without one.
  const Officer* OfficerOf(const Troop& troop) const;
  bool IsLocal(const Officer& officer) const { return officer.belong == _currCityId.instance; }
  /// The city's officers that aren't free, and all of them.
  std::pair<size_t, size_t> Count() const;

  /// Troops without an officer get the strongest free one of their service, and then whoever is left.
  void Distribute(int32_t serviceType);
  void Relieve(Troop& troop);
  void Clear();
  /// An officer of another city was taken off his troop.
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
