#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "protocol/common.hpp"
#include "protocol/diplomacy_type.hpp"

namespace kx {

namespace client::protocol {
struct ExecuteListBean;
}
class Actor;

/// What the player has picked: a map object, or a point on the ground, which is what the defaults describe.
struct PickInfo {
  std::optional<MapObjId> _id;
  std::string _name;  ///< kept current by the selection
  Vec3 _logicPos;
  float _pickRange = 0;  ///< -1 for picks from lists and groups
  int32_t _weaponType = -1;
  int32_t _armyType = -1;
  int64_t _gangId = -1;  ///< kept current by the selection
  int32_t _campId = 0;
  int32_t _state = 0;          ///< kept current by the selection
  bool _pickedInScene = true;  ///< by touching the map
  int32_t _num = 0;            ///< kept current by the selection, for when they are out of sight
  int32_t _hp = 0;             ///< kept current by the selection

  /// As a tap on its model picks it.
  static PickInfo Of(const Actor& actor);

  Vector2D LogicPos2D() const { return {_logicPos.x, _logicPos.z}; }
  /// None for the ground, and for an object that is out of view.
  Ref<Actor> FindActor() const;
  /// The orders that it has queued; null without any.
  const List<client::protocol::ExecuteListBean>* QueuedOrders() const;
  /// The player's own object.
  bool IsMy() const;
  /// How its owner stands to the player; not for the ground.
  DiplomacyType Relation() const;
  /// Its state and place of this moment: the actor's, or else as last seen.
  int32_t StateNow() const;
  Vec3 LogicPosNow() const;
};

using Picks = std::vector<PickInfo>;

/// For what acts on a selection: a tap that was meant for the former one does nothing. Losses don't change a group.
void StandForPicks(Object& object, const Picks& picks);

/// The first pick shows the way and the flags of its orders, and orders to a mixed group are mostly for land troops.
void PutShipsLast(Picks& picks);

}  // namespace kx
