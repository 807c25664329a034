#pragma once

#include <string>

#include "battlefield/command/PickInfo.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/globallist.hpp"

// What the lists of cities and troops have in common.
namespace kx::listed {

using ls::protocol::globallist::AnnexeInfo;
using ls::protocol::globallist::CityListArea;
using ls::protocol::globallist::GroupArmy;

/// 0 for a weapon that the tables don't know.
int32_t ArmyTypeOf(int32_t weapType);

/// Cities by their age, then what has no city, then the alliance's. In each the city comes first.
void Sort(List<CityListArea>& areas);
void Sort(List<AnnexeInfo>& annexes);
/// Army, air force and navy, each by kind; of one kind the seasoned ones first, and then those with an officer.
void Sort(List<GroupArmy>& troops);

PickInfo OwnPick(const MapObjId& id, const std::string& name, int32_t weapType, const Vector2D& pos, int32_t state);
/// One of the player's objects as a list picks it.
template <class Row>
PickInfo PickOf(const Row& row) {
  return OwnPick(row.id, row.name, row.weapType, row.pos, row.state);
}
/// The camera stays where it is when a running command takes the pick as its target.
void SelectAndLook(const PickInfo& pick);

// The widgets of a line, by their names.
inline Label& LabelIn(Object& line, std::string_view name) { return *line.FindDeep(name)->Get<Label>(); }
inline SpriteWidget& SpriteIn(Object& line, std::string_view name) { return *line.FindDeep(name)->Get<SpriteWidget>(); }
inline void ShowIn(Object& line, std::string_view name, bool isShown) { line.FindDeep(name)->SetActive(isShown); }
/// The portrait of a building or a troop.
void ShowPicture(Object& line, int32_t weapType);

/// Lifts the lower edge of a page of the drawer.
void LeaveRoomBelow(Object& page, int32_t height);

}  // namespace kx::listed
