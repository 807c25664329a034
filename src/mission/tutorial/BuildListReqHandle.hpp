#pragma once

#include "mission/tutorial/IReqProtocol.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

/// The army base of the tutorial: what it can form, and its queue. Finished troops stand on the map at once.
class BuildListReqHandle : public IReqProtocol {
 public:
  /// Finishes all that is in the queue, for nothing, and tells the base's window.
  static void diamondSpend();

  void SetData(std::span<const uint8_t> bytes) override;
  SharedRecord SaveData() override { return _resData; }
  void ProcessRequestProtocol(const SharedRecord& request) override;

  /// Lets the base form so many of a weapon. It knows four weapons, and ignores all others.
  void AddBuildListById(int32_t id, int32_t goodNum);
  /// Queues a troop if there are enough weapons; either way the window hears of the queue.
  void Order(int32_t type, int32_t count);
  /// A base of the tutorial holds no troops, so its stock is its queue.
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
