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
  /// Finishes a building at once, for free.
  static void FinishBuild(const MapObjId& id);

  void ProcessRequestProtocol(const SharedRecord& request) override;
  /// Starts the work on a building site. One that was loaded from a save starts from the beginning, too.
  void BeginWork(client::protocol::EnterAttr& site);

 private:
  client::protocol::EnterAttr CreateEnterAttr(const resouce::tech::WeaponInfoBean& kind, const Vector2D& place,
                                              const client::protocol::EnterAttr& center);
  MapObjId NextId(int32_t type);
  static Task StartMission(MapObjId id, int32_t seconds);

  int32_t _index = 1;  ///< the number of the next building, counted from that of the base
};

}  // namespace kx
