#pragma once

#include <map>
#include <optional>
#include <vector>

#include "app/kx.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/view.hpp"

namespace kx {

class Actor;

/// Marks on the map where the selected unit goes and what it attacks.
class SelectHandler : public SceneSingleton<SelectHandler> {
  COMPONENT_CLASS(SelectHandler);

 public:
  /// Where an order leads.
  struct DestPoint {
    int32_t pointType;  ///< the command's id
    Vector2D pointPos;
  };
  /// The kinds of the single marker.
  static constexpr int32_t MOVE_TARGET = -1, ATTACK_TARGET = -2, HOLD_TARGET = -3;

  /// A flag for each queued order, if the queue is that of the active pick.
  void ShowExeQueueFlagTarget(const client::protocol::AddExecuteListRep::Data& retData);
  /// The same from the queues that `ActorManager` keeps.
  void RefreshFlagTargetOnChange();
  void ShowFlagOnTargetPos(const std::vector<DestPoint>& pList);

  void ShowFlagTarget(int32_t targetType, const Vector2D& targetPos);
  void ClearFlagTarget();

  /// While one of the player's units is selected, marks what it attacks, anew every second.
  void ShowAttackTarget();
  /// A selected actor keeps its look.
  static void SetActorHighLight(const Ref<Actor>& a, bool highlight);

 private:
  struct Flag {
    int32_t type;
    Ref<Object> object;
  };

  void Wake() override;
  void Start() override;
  void OnSelectionChange();
  void OnLayerChange(int32_t old, int32_t now);
  void OnShortcutInfoRes(const ls::protocol::view::ShortcutInfoRes::Data& info);
  void HandleOnCommandConfirm();

  Ref<Object> MakeMarker(std::string_view name) const;
  Ref<Object> GetFlagObj(int32_t flagType);
  void RecycleFlagObj(Ref<Object> obj);
  void RecycleAllFlagObj();
  Task ShowWhileBusy(Ref<Object> marker, int32_t belowLayer);

  Task UpdateAttackTarget(Ref<Actor> actor);
  std::vector<Ref<Actor>> VictimsOf(const Actor& attacker) const;
  void ShowAttackTargetEffect(bool show);
  void AddAttackEffect(const Actor& victim);
  void RemoveAttackMarks();

  Ref<Object> _markers;  ///< holds the flags and the single markers
  bool _showTarget = false;
  std::map<int32_t, Ref<Object>> _mapTarget;
  Ref<Object> _curTarget;
  std::vector<Flag> _targetFlagPool, _usingFlagPool;
  Task _corRefreshFlag, _corRefreshTarget, _corAttackTarget;

  MapObjId _targetId;           ///< what the selected unit was ordered to attack; 0.0 for nothing
  bool _isOrderedAnew = false;  ///< since it was selected, so the server's answer may be older than the order
  Ref<Actor> _target;
  std::vector<Ref<Actor>> _targetList;  ///< those that carry an effect
  Ref<Object> _protoEffect;
  std::vector<Ref<Object>> _effectPool, _usedPool;  ///< those in use go with the actors that carry them
};

}  // namespace kx
