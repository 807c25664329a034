/*
 * Puts the rows of the city and troop lists in order and turns a row into a selection on the
 * battlefield. Each sort builds a key from fields of the row and of the weapon table and hands it
 * to SortBy, so rows with equal keys keep the order they came in. For a pick, OwnPick adds the
 * main player's gang and camp ids, and SelectAndLook passes it to the selector and moves the
 * camera.
 */
#include "battlefield/hud/lists/listed.hpp"

#include <algorithm>
#include <tuple>

#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"

namespace kx::listed {
namespace {

template <class Row, class Key>
void SortBy(List<Row>& rows, const Key& key) {
  std::stable_sort(rows.begin(), rows.end(), [&](const Row& a, const Row& b) { return key(a) < key(b); });
}

// Only the navy and the air force get fixed ranks; other services keep their own number, and a
// weapon without an entry gets 0.
int RankOfService(int32_t weapType) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weapType);
  const int32_t service = weapon ? weapon->serviceType : 0;
  return service == ActorKinds::SERVICE_NAVY ? 3 : service == ActorKinds::SERVICE_AIR ? 2 : service;
}

}  // namespace

int32_t ArmyTypeOf(int32_t weapType) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weapType);
  return weapon ? weapon->armyType : 0;
}

void Sort(List<CityListArea>& areas) {
  SortBy(areas, [](const CityListArea& area) {
    const int rank = area.type == CityListArea::City ? 1 : area.type == CityListArea::NoOwner ? 2 : 3;
    // The areas are sorted before their centers are, so centers[0] is the first one received. As
    // false sorts before true, a City area without centers precedes those that have one.
    const bool hasCity = area.type == CityListArea::City && !area.centers.IsEmpty();
    return std::tuple(rank, hasCity, hasCity ? area.centers[0].id.instance : 0);
  });
  for (CityListArea& area : areas) {
    SortBy(area.centers, [](const auto& centre) {
      const int32_t armyType = ArmyTypeOf(centre.weapType);
      return std::pair(!ActorKinds::IsCity(armyType), armyType);
    });
  }
}

void Sort(List<AnnexeInfo>& annexes) {
  SortBy(annexes, [](const AnnexeInfo& annex) { return ArmyTypeOf(annex.weapType); });
}

void Sort(List<GroupArmy>& troops) {
  SortBy(troops, [](const GroupArmy& troop) {
    // The level is widened and negated so that the highest comes first: levels 3 and 5 give -3 and
    // -5, and 5 leads.
    return std::tuple(RankOfService(troop.weapType), ArmyTypeOf(troop.weapType), -int64_t(troop.level),
                      troop.officer <= 0);
  });
}

// The y of a list's position becomes z in the pick, whose own y is set to 0.
PickInfo OwnPick(const MapObjId& id, const std::string& name, int32_t weapType, const Vector2D& pos, int32_t state) {
  const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  return {._id = id,
          ._name = name,
          ._logicPos = {pos.x, 0, pos.y},
          ._pickRange = -1,
          ._weaponType = weapType,
          ._armyType = ArmyTypeOf(weapType),
          ._gangId = player._ganId,
          ._campId = player._campId,
          ._state = state,
          ._pickedInScene = false};
}

void SelectAndLook(const PickInfo& pick) {
  Selector& selector = *Selector::Instance();
  selector.SetSingleSelection(pick);
  const PickInfo* selected = selector.ActiveSelection();
  if (selected && selected->_id == pick._id) TerrainCamera::Instance()->LookAtLogicPos(pick._logicPos);
}

void LeaveRoomBelow(Object& page, int32_t height) {
  page.Get<Column>()->padding.bottom = static_cast<float>(height);
  page.Get<Widget>()->Changed();
}

void ShowPicture(Object& line, int32_t weapType) {
  line.FindDeep("picture")->Get<TextureWidget>()->SetTexture(PortraitOf(ActorKinds::FindWeapon(weapType)));
}

}  // namespace kx::listed
