#pragma once

#include <optional>
#include <vector>

#include "app/Callback.hpp"
#include "protocol/ls/quick.hpp"
#include "troops/queue/PanelQueueItem.hpp"

namespace kx {

namespace ls::protocol::army {
struct QueueInfo;
}

/// The kinds of queues, by their numbers in the requests that finish something at once.
enum class QuickType : int32_t {
  Build = 1,
  BuildUpLevel,
  ArmyForm,
  ArmySupply,
  ArmyAugment,
  Armament,
  Supplies,
  LobbyQuickStart = 19,  ///< those of the lobby lie above it, and have only their texts
  OfficerEquip,
  WeaponComp,
  GangGoods
};

/// A building's queue as its server told it.
struct QueueState {
  MapObjId buildId;
  std::vector<QueueItemData> dataList;
  float passTime = 0;        ///< seconds that the first entry has run
  float totalTime = 0;       ///< seconds that are left for all
  int32_t maxQueueSize = 0;  ///< 0: as before
  bool connected = true;     ///< otherwise it stands still

  /// With entries that have yet to get their names and icons.
  static QueueState Of(const MapObjId& buildId, const ls::protocol::army::QueueInfo& info);
};

/// The queue of every building that makes something: it counts the first entry down, and finishes entries for crystals.
/// It never asks for the queue itself, nor cancels: its owner does, and gives it the new state. It is the piece
/// `ProductionQueue`.
class PanelQueue : public Component {
  COMPONENT_CLASS(PanelQueue);

 public:
  static constexpr int32_t NO_LIMIT = INT32_MAX;

  Callback<const QueueItemData&> onItemCancelBtnClick;
  Callback<> onProgressFinished;  ///< the first entry's time is up
  Callback<> onQuickFinished;

  void SetData(QueueState state);
  int32_t MaxCount() const { return _maxCount; }

  // From the rows.
  void OnItemClick(int32_t index);
  void OnItemCancelBtnClick(int32_t index);

  /// "1h30m": the two largest units.
  static std::string GetDurationStr(int32_t duration);

 private:
  using SingleDiamondRes = ls::protocol::quick::QuickQueueSingleDiamondRes;
  using AllDiamondRes = ls::protocol::quick::QuickQueueAllDiamondRes;

  void Wake() override;
  void Frame() override;

  QuickType Kind() const { return static_cast<QuickType>(_quickType); }
  bool IsLobbyQuick() const { return Kind() > QuickType::LobbyQuickStart; }
  bool CanQuick() const { return Kind() != QuickType::Armament || !_state.buildId.isGang(); }
  /// Null where the queue has no such place, or something else there.
  const QueueItemData* FindEntry(int32_t index, int32_t id) const;

  void RestartCountdown();
  void OnProgressFinished();
  void ShowCount();
  void ShowTimes();

  void OnSingleQuickDiamondRes(const SingleDiamondRes::Data& price);
  void OnSingleQuickConfirm();
  void OnAllQuickBtnClick();
  void OnAllQuickDiamondRes(const AllDiamondRes::Data& price);
  void OnAllQuickConfirm();
  template <class Result>
  void OnQuickRes(const Result& result);

  int32_t _quickType = 0;  ///< a `QuickType`
  Ref<ScrollArea> _dragPanel;
  Ref<Object> _grid, _allQuickBtn, _vipNum, _empty;
  Ref<Label> _countValueLabel, _totalTimeValueLabel, _quickTipsLabel;

  QueueState _state;
  Ref<PanelQueueItem> _head;
  int32_t _maxCount = 10;
  std::optional<int32_t> _lastFinishedId;   ///< of the first entry, from the end of its time until it has gone
  std::optional<QueueItemData> _quickItem;  ///< whose price the player is shown
  int32_t _quickCost = 0;                   ///< the part of that price that his crystals don't cover
};

}  // namespace kx
