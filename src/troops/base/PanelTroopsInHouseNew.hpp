#pragma once

#include "app/Callback.hpp"
#include "troops/base/PanelTroopsInHouse.hpp"

namespace kx {

class PanelQueue;
class PanelTroopMain;
struct QueueItemData;

/// The page of the player's own troops. In a base of his it also forms new ones, adds men to them and supplies them.
class PanelTroopsInHouseNew : public PanelTroopsInHouse {
  COMPONENT_CLASS(PanelTroopsInHouseNew);

 public:
  bool isInitTroop = false;  ///< to be set for a window that is opened to form a troop

  void Init(PanelTroopsInfo& parent) override;
  void SetData(const Stock& data) override;

 private:
  using BuildListRes = ls::protocol::army::BuildListRes;

  void Gone() override;
  void FollowBuildList();
  void OnBuildListRes(const BuildListRes::Data& list);
  void UpdateQueue();
  void OnItemCancel(const QueueItemData& entry);

  void OnFormTroop();
  void OnLevelUp();
  /// Asks what the base can form, and opens a window of this class with the answer.
  template <class Window>
  void OpenWithBuildList(std::function<void(Window&)> prepare);
  void OnSupply();
  void ConfirmSupply(const List<MapObjId>& troops);

  Ref<PanelQueue> _queue;
  Ref<Object> _queueArea, _formBtn;

  Callback<> _openCountPanel;
  Ref<PanelTroopMain> _countPanel;
  std::optional<int32_t> _factoryLevel;  ///< from the last such answer
  bool _isRuined = false;                ///< it still tells who is inside, but forms nobody
};

}  // namespace kx
