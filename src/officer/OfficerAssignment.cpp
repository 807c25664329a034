/*
 * Holds a working copy of a city's troops and officers, on which the player's choices are made
 * before anything is sent. The constructor sorts both lists, and the later steps rely on that
 * order to serve strong troops first and with strong officers. The only link between the two is a
 * troop's officerId, where an empty id means no officer; who is free is worked out from it each
 * time.
 */
#include "officer/OfficerAssignment.hpp"

#include <algorithm>
#include <tuple>

#include "battlefield/actors/ActorKinds.hpp"
#include "config/combat.hpp"
#include "officer/officer_looks.hpp"

namespace kx {
namespace {

int32_t ServiceOfTroop(const OfficerAssignment::Troop& troop) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(troop.beanId);
  return weapon ? weapon->serviceType : 0;
}

}  // namespace

OfficerAssignment::OfficerAssignment(const ls::protocol::officer::OfficerDistributeInfoRep::Data& data)
    : _currCityId(data.cityId),
      _allTroops(data.allTroops.begin(), data.allTroops.end()),
      _allOfficers(data.allOfficers.begin(), data.allOfficers.end()) {
  // Compares power first, then rank, then beanId, all descending: power 900 with rank 2 comes
  // before power 900 with rank 1.
  std::ranges::stable_sort(_allOfficers, std::greater(),
                           [](const Officer& one) { return std::tuple(one.power, one.rankId, one.beanId); });
  std::ranges::stable_sort(_allTroops, std::greater(),
                           [](const Troop& one) { return std::tuple(one.armyLevel, one.currHp, one.beanId); });
}

std::vector<OfficerAssignment::Troop*> OfficerAssignment::TroopsOf(int32_t serviceType) {
  std::vector<Troop*> troops;
  for (Troop& troop : _allTroops) {
    // The pointers lead into _allTroops, so changes through them reach the request. They hold only
    // as long as this object and its list.
    if (serviceType == ALL_SERVICES || ServiceOfTroop(troop) == serviceType) troops.push_back(&troop);
  }
  return troops;
}

const OfficerAssignment::Officer* OfficerAssignment::OfficerOf(const Troop& troop) const {
  const auto found = std::ranges::find(_allOfficers, troop.officerId, &Officer::officerId);
  return troop.officerId == MapObjId() || found == _allOfficers.end() ? nullptr : &*found;
}

std::vector<const OfficerAssignment::Officer*> OfficerAssignment::FreeOfficers() const {
  std::vector<const Officer*> free;
  for (const Officer& officer : _allOfficers) {
    if (IsLocal(officer) && officer.status == 0 &&
        std::ranges::count(_allTroops, officer.officerId, &Troop::officerId) == 0) {
      free.push_back(&officer);
    }
  }
  return free;
}

std::pair<size_t, size_t> OfficerAssignment::Count() const {
  const size_t local = std::ranges::count_if(_allOfficers, [this](const Officer& one) { return IsLocal(one); });
  // A local officer whose status isn't 0 is not free, so he counts as taken even without a troop
  // here: of 5 local ones with 3 free, the result is 2 and 5.
  return {local - FreeOfficers().size(), local};
}

void OfficerAssignment::Distribute(int32_t serviceType) {
  std::vector<const Officer*> free = FreeOfficers();
  const auto appoint = [&](const auto& suits) {
    for (Troop* troop : TroopsOf(serviceType)) {
      const auto found = std::ranges::find_if(free, [&](const Officer* officer) { return suits(*officer, *troop); });
      if (troop->officerId != MapObjId() || found == free.end()) continue;
      troop->officerId = (*found)->officerId;
      free.erase(found);
    }
  };
  // Matching services go first over all troops, so that the second round can't give away an
  // officer who suits a later troop. Both rounds share `free`, and an appointed officer leaves it
  // at once.
  appoint([](const Officer& officer, const Troop& troop) {
    const path::Officer* row = FindOfficerRow(officer.beanId);
    return row && row->serviceType == ServiceOfTroop(troop);
  });
  appoint([](const Officer&, const Troop&) { return true; });
}

void OfficerAssignment::Relieve(Troop& troop) {
  // The officer must be looked up before the id is cleared. The mark stays set, even if troops get
  // officers again later.
  if (const Officer* officer = OfficerOf(troop); officer && !IsLocal(*officer)) _bOprateNotLocalOffice = true;
  troop.officerId = {};
}

void OfficerAssignment::Clear() {
  for (Troop& troop : _allTroops) Relieve(troop);
}

ls::protocol::officer::OfficerDistributeReq::Data OfficerAssignment::ToRequest() const {
  ls::protocol::officer::OfficerDistributeReq::Data request{.cityId = _currCityId};
  for (const Troop& troop : _allTroops) request.disedMap.Set(troop.objId, troop.officerId);
  return request;
}

}  // namespace kx
