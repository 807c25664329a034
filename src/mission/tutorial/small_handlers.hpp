#pragma once

#include <optional>

#include "battlefield/actors/ActorKey.hpp"
#include "mission/tutorial/IReqProtocol.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/login.hpp"
#include "protocol/ls/view.hpp"

// The tutorial's handlers of requests that need little or no state.

namespace kx {

/// Troops of the tutorial march in straight lines, and not at all where something is in the way.
class MoveFindPathReqHandle : public IReqProtocol {
 public:
  void ProcessRequestProtocol(const SharedRecord& request) override;
  static bool CanPass(int32_t armyType, const Vector2D& from, const Vector2D& dest);
};

class AttackToReqHandle : public IReqProtocol {
 public:
  static constexpr MapId SCRIPTED{0, 1000};  ///< marks the orders of scripts, whose way isn't checked
  void ProcessRequestProtocol(const SharedRecord& request) override;
};

class OccupyReqHandle : public IReqProtocol {
 public:
  void ProcessRequestProtocol(const SharedRecord& request) override;
};

/// Answers with an object's name, and with the place that a troop was sent to attack.
class ShortcutInfoReqHandle : public IReqProtocol {
 public:
  using Info = ls::protocol::view::ShortcutInfoRes::Data;

  void ProcessRequestProtocol(const SharedRecord& request) override;
  void SetInfo(const Info& info) { _resData.Set(info.targetId, info); }
  void SaveFlagPoint(const MapObjId& id, const Vector2D& flagPoint);

 private:
  OrderedMap<ActorKey, Info> _resData;
};

class MapDataURLReqHandle : public IReqProtocol {
 public:
  void SetData(std::span<const uint8_t> bytes) override;
  void ProcessRequestProtocol(const SharedRecord& request) override;

 private:
  ls::protocol::login::MapDataURLRep::Data _data;
};

class LogicSubmitMissionReqHandle : public IReqProtocol {
 public:
  void ProcessRequestProtocol(const SharedRecord& request) override;
};

/// The menu of what can be built.
class BuildBuildingListReqHandle : public IReqProtocol {
 public:
  static constexpr int32_t MONEY_COST = 110, STEEL_COST = 100;  ///< of every building
  static int32_t BuildingSeconds(int32_t type);

  void SetData(std::span<const uint8_t> bytes) override;
  SharedRecord SaveData() override { return _resData ? SharedRecord(*_resData) : SharedRecord(); }
  void ProcessRequestProtocol(const SharedRecord& request) override;
  /// Counts one more of this type as built.
  void AddNum(int32_t type);

 private:
  static ls::protocol::army::CreateUnitInfo CreateUnit(int32_t type, int32_t most);

  std::optional<ls::protocol::army::BuildingListRes::Data> _resData;
};

/// Passes an order of troops on to the base, in the next frame.
class CreateArmyHandle : public IReqProtocol {
 public:
  void ProcessRequestProtocol(const SharedRecord& request) override;

 private:
  Task Order(ls::protocol::army::CreateArmy::Data order);
};

class StockInfoReqHandle : public IReqProtocol {
 public:
  /// This save is never read: `BuildListReqHandle` saves the queue.
  SharedRecord SaveData() override;
  void ProcessRequestProtocol(const SharedRecord& request) override;
};

}  // namespace kx
