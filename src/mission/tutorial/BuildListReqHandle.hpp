#pragma once

#include "mission/tutorial/IReqProtocol.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

/// The army base of the tutorial: what it can form, and its queue. Finished troops appear on the map at once.
class BuildListReqHandle : public IReqProtocol {
 public:
  /// Finishes everything in the queue, for free, and updates the base's window.
  static void diamondSpend();

  void SetData(std::span<const uint8_t> bytes) override;
  SharedRecord SaveData() override { return _resData; }
  void ProcessRequestProtocol(const SharedRecord& request) override;

  /// Puts this many of a weapon into stock, so that the base can form troops of it. The tutorial has four weapons;
  /// others are ignored.
  void AddBuildListById(int32_t id, int32_t goodNum);
  /// Queues a troop if there are enough weapons, and sends the window the queue in any case.
  void Order(int32_t type, int32_t count);
  /// The reply for the base's window: just the queue, since no troops are stationed in the tutorial's base.
  ls::protocol::army::StockInfoRep::Data StockOf(const MapObjId& base) const;

 private:
  using CreateArmyInfo = ls::protocol::army::CreateArmyInfo;

  void Wake() override;
  const CreateArmyInfo* FindKind(int32_t type) const;
  Task reduceTime();
  void DeliverFirst();
  void FinishQueue();

  ls::protocol::army::BuildListRes::Data _resData;
  Task _timer;  ///< runs while anything is queued
};

}  // namespace kx
