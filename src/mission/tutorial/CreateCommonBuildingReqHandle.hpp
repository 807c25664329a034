#pragma once

#include "mission/tutorial/IReqProtocol.hpp"
#include "protocol/client.hpp"

namespace kx {

namespace resouce::tech {
struct WeaponInfoBean;
}

/// Builds in the tutorial, one building at a time.
class CreateCommonBuildingReqHandle : public IReqProtocol {
 public:
  /// At once, and for nothing.
  static void FinishBuild(const MapObjId& id);

  void ProcessRequestProtocol(const SharedRecord& request) override;
  /// Gives a building site its time, from the beginning: also one that was saved, which has lost it.
  void BeginWork(client::protocol::EnterAttr& site);

 private:
  client::protocol::EnterAttr CreateEnterAttr(const resouce::tech::WeaponInfoBean& kind, const Vector2D& place,
                                              const client::protocol::EnterAttr& center);
  MapObjId NextId(int32_t type);
  static Task StartMission(MapObjId id, int32_t seconds);

  int32_t _index = 1;  ///< the next building's number lies so far behind the base's
};

}  // namespace kx
