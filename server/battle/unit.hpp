#pragma once

#include "config/combat.hpp"
#include "protocol/client.hpp"

namespace server {

using kx::client::protocol::EnterAttr;
using kx::client::protocol::ExecuteListBean;
using kx::protocol::common::MapObjId;
using kx::protocol::common::MapObjState;
using kx::protocol::common::Vector2D;
using kx::resouce::tech::WeaponInfoBean;

/// Something on the map, and what it is about.
struct Unit {
  EnterAttr seen;  ///< what clients see of it
  const WeaponInfoBean& kind;
  int32_t defence = 0;   ///< see CombatDefenceType
  int32_t pathType = 0;  ///< how it moves, see MapTerrainEffect

  kxio::List<ExecuteListBean> orders;  ///< the first is at work
  MapObjId target;                     ///< what it fights; owner and instance 0 for nothing
  double untilShot = 0;                ///< seconds
  double untilGone = 0;                ///< seconds that a dead one still lies there

  const MapObjId& Id() const { return seen.id; }
  bool IsBuilding() const { return kind.armyType > 300; }
  bool Is(int32_t state) const { return seen.objAttr.curState.Has(state); }
  bool IsBeaten() const { return Is(MapObjState::DEAD) || Is(MapObjState::RUIN); }
  bool HasTarget() const { return target != MapObjId(); }
  /// Whether this order, one of those of ExecuteListBean, is at work.
  bool Does(int32_t order) const { return !orders.IsEmpty() && orders.First().eventType == order; }

  /// Its attack on a kind of defence; 0: it can do nothing there.
  float Attack(int32_t defenceType) const;
  /// Takes so much of its strength away; tells how much it took.
  int32_t Weaken(int32_t damage);
  void SetStrength(int32_t strength);
};

}  // namespace server
