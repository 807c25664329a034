/*
 * Translates the tutorial's world between the current record and the older layout. Reading decodes
 * the old layout and then converts it, writing converts first and then encodes. Both directions
 * share the same templates, so each field named in them must exist in both layouts, and one that
 * only the current layout has comes back from a save with its default value.
 */
#include "mission/tutorial/saved_world.hpp"

namespace kx {

using namespace client::protocol;

namespace {

/// Copies what both layouts have, in either direction. Lists are shared.
template <class From, class To>
void CopyObjAttr(const From& from, To& to) {
  to.speed = from.speed;
  to.range = from.range;
  to.viewRadius = from.viewRadius;
  to.coliRadius = from.coliRadius;
  to.awareRadius = from.awareRadius;
  to.weaType = from.weaType;
  to.orgType = from.orgType;
  to.curState = from.curState;
  to.curHp = from.curHp;
  to.maxHp = from.maxHp;
  to.morale = from.morale;
  to.buffs = from.buffs;
  to.nbuffs = from.nbuffs;
  to.officerPrototypeId = from.officerPrototypeId;
  to.sumHp = from.sumHp;
  to.extState = from.extState;
  to.extTime = from.extTime;
  to.extStartTime = from.extStartTime;
}

template <class From, class To>
void CopyEnterAttr(const From& from, To& to) {
  to.id = from.id;
  to.pName = from.pName.Get();
  to.rank = from.rank;
  to.name = from.name.Get();
  to.gangId = from.gangId;
  to.gangName = from.gangName.Get();
  to.gangIcon = from.gangIcon.Get();
  to.level = from.level;
  to.curpos = from.curpos;
  to.curposOnRoad = from.curposOnRoad;
  CopyObjAttr(from.objAttr, to.objAttr);
  to.lastUpdateTime = from.lastUpdateTime;
  to.destList = from.destList;
  to.destListOnRoad = from.destListOnRoad;
  to.orientation = from.orientation;
  to.campId = from.campId;
  to.curNum = from.curNum;
}

// `To` comes first so that callers name only the result, while `From` is deduced.
template <class To, class From>
To Convert(const From& from) {
  To to;
  to.enterList.Reserve(from.enterList.Size());
  for (const auto& each : from.enterList) CopyEnterAttr(each, to.enterList.Add());
  // Unlike the objects above, this list is assigned whole, without a conversion of its elements.
  to.fightObjList = from.fightObjList;
  return to;
}

}  // namespace

MoveToEnter::Data UnmarshalMoveToEnterOld(std::span<const uint8_t> bytes) {
  return Convert<MoveToEnter::Data>(Decode<MoveToEnterOld::Data>(bytes));
}

Octets MarshalMoveToEnterOld(const MoveToEnter::Data& data) { return Encode(Convert<MoveToEnterOld::Data>(data)); }

}  // namespace kx
