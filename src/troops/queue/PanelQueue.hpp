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
class VipBonus;

/// The kinds of queues, by their numbers in the requests that finish something at once.
enum class QuickType : int32_t {
  Build = 1,
  BuildUpLevel,
  ArmyForm,
  ArmySupply,
  ArmyAugment,
  Armament,
  Supplies,
  LobbyQuickStart = 19,  ///< the kinds above it belong to the lobby; the queue has only their texts
  OfficerEquip,
  WeaponComp,
  GangGoods
};

/// The state of a building's queue, as the server has sent it.
struct QueueState {
  MapObjId buildId;
  std::vector<QueueItemData> dataList;
  float passTime = 0;        ///< seconds since the first entry began
  float totalTime = 0;       ///< seconds until all entries are finished
  int32_t maxQueueSize = 0;  ///< 0 leaves the size as it is
  bool connected = true;     ///< otherwise the work is interrupted

  /// The caller fills in the names and icons of the entries.
  static QueueState Of(const MapObjId& buildId, const ls::protocol::army::QueueInfo& info);
};

/// The queue of any building that makes something. It counts down the time of the first entry, and finishes entries for
/// crystals. Its owner requests the queue from the server, cancels entries, and passes each new state to `SetData`. It
/// is the piece `ProductionQueue`.
class PanelQueue : public Component {
  COMPONENT_CLASS(PanelQueue);

 public:
  static constexpr int32_t NO_LIMIT = INT32_MAX;

  Callback<const QueueItemData&> onItemCancelBtnClick;
  Callback<> onProgressFinished;  ///< the time of the first entry is over
  Callback<> onQuickFinished;     ///< the player waits for the queue as it is now

  void SetData(QueueState state);
  int32_t MaxCount() const { return _maxCount; }

  // Called by the rows.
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
  bool HasVipPlaces() const;
  /// Null when this place is empty, or taken by something else. An id of 0 stands for anything.
  const QueueItemData* FindEntry(int32_t index, int32_t id) const;

  /// Whether its first entry isn't the one that is shown first.
  bool HasMovedUp(const QueueState& state);
  void RestartCountdown();
  void OnProgressFinished();
  void TellOfMove();
  void ShowCount();
  void ShowTimes();

  void OnSingleQuickDiamondRes(const SingleDiamondRes::Data& price);
  void OnSingleQuickConfirm();
  void OnAllQuickBtnClick();
  void OnAllQuickDiamondRes(const AllDiamondRes::Data& price);
  void OnAllQuickConfirm();
  template <class Req, class Rep>
  void Finish(typename Req::Data data);
  template <class Result>
  void OnQuickRes(const Result& result);

  int32_t _quickType = 0;  ///< a `QuickType`
  Ref<ScrollArea> _dragPanel;
  Ref<Object> _grid, _allQuickBtn, _empty;
  Ref<VipBonus> _vipBonus;
  Ref<Label> _countValueLabel, _totalTimeValueLabel, _quickTipsLabel;

  QueueState _state;
  Ref<PanelQueueItem> _head;
  int32_t _maxCount = 10;
  int32_t _headNumber = 0;                  ///< counts those that were first: several orders may be of the same goods
  bool _isMovingUp = false;                 ///< the first is done, and the queue without it is awaited
  std::optional<int32_t> _lastFinishedId;   ///< the first entry, when its time is over but the server still lists it
  std::optional<QueueItemData> _quickItem;  ///< the entry whose price is being shown
  int32_t _quickCost = 0;                   ///< the part of that price that exceeds the player's crystals
};

}  // namespace kx
