#pragma once

#include "app/kx.hpp"
#include "battlefield/map/decorations/IActiveDeco.hpp"

namespace kx {

/// An arrow on the map that grows at a moment of a camera trip, stays a while, and is gone for good.
class BattleFieldStaticDeco : public Component, public IActiveDeco {
  COMPONENT_CLASS(BattleFieldStaticDeco);

 public:
  /// "anim_id" is the trip, "start_time" the second of it, and "end_time" how much longer than usual the arrow stays.
  void InitActiveDeco(const Map<Text, Text>& attributes, const path::Vec3& scale) override;

  Ref<Object> m_Arrow;

 private:
  static constexpr int32_t NO_TRIP = -2;

  Task execute();
  bool IsDue() const;

  Vec3 m_wocao{1, 1, 1};  ///< the scale that the arrow grows to
  float m_StartTime = 0, m_EndTime = 0;
  int32_t m_AnimID = NO_TRIP;
};

}  // namespace kx
