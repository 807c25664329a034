#pragma once

#include "battlefield/arrows/ArrowCreator.hpp"
#include "battlefield/command/PickInfo.hpp"
#include "protocol/client.hpp"

namespace kx {

using ArrowType = ArrowCreator::ArrowType;

/// Where an order leads. It is taken at the moment of the pick, and holds while the player answers a warning.
class Aim {
 public:
  explicit Aim(const Picks& pis);

  const Vec3& Point() const { return _point; }
  Vector2D Ground() const { return {_point.x, _point.z}; }
  /// A place near it, another one at each call; the more are selected, the farther they spread.
  Vector2D Spot() const;
  /// Shows the player that the order is out.
  void PlayArrow(ArrowType type) const;

 private:
  Vec3 _point;
  float _spread;
};

/// What an order asks of a unit.
enum class Ability { Move, AttackAndMove };
/// The executors that no buff keeps from it. The player is told why the others stay behind, once for each reason.
std::vector<const PickInfo*> ExecutorsAbleTo(Ability ability);

/// The start of a request to queue an order; it begins where the unit's last one ends.
client::protocol::AddExecuteListReq::Data QueueEntry(const PickInfo& unit, int32_t eventType);

}  // namespace kx
