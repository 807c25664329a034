#pragma once

#include <functional>
#include <vector>

#include "battlefield/command/PickInfo.hpp"
#include "protocol/client.hpp"

namespace engine {
struct Gesture;
}  // namespace engine

namespace kx {

class PanelPickBox;

/// Turns touches on the battlefield into picks, and keeps what is selected. A new selection is offered to `OnSelecting`
/// first: the running command takes it as its target by skipping the offer, and the selection stays as it was.
class Selector : public SceneSingleton<Selector> {
  COMPONENT_CLASS(Selector);

 public:
  using Picks = kx::Picks;
  /// Puts the candidate that is to be picked first.
  using Sortor = std::function<void(Picks&)>;

  /// Goes with an offer to its listeners.
  class EventBroadcast {
   public:
    void SkipEvent() { _skip = true; }
    bool Skipped() const { return _skip; }

   private:
    bool _skip = false;
  };

  Event<const Picks&, EventBroadcast&> OnSelecting;
  Event<> OnSelectionChange;
  Event<> OnSelectionStateChange;  ///< a pick's state, hit points or alliance
  Event<Ref<Actor>> OnActorDoubleTap;
  /// The camera follows a swipe that nobody skips.
  Event<const Gesture&, EventBroadcast&> OnSwipeStart, OnSwipe, OnSwipeEnd;

  const Picks& Selections() const { return _selections; }
  /// The first one; null before the first pick.
  const PickInfo* ActiveSelection() const { return _selections.empty() ? nullptr : &_selections.front(); }
  /// Where the last simple tap landed.
  const Vec2& PickScreenPos() const { return _pickScreenPos; }
  /// The point of the ground that an offer means: under the finger for a tap, else where its first pick stands.
  Vec3 TargetPointOf(const Picks& offered) const;
  /// All that an offer may mean, topmost first: for a tap whatever lies under the finger. Commands look there for what
  /// they need.
  Picks TargetsOf(const Picks& offered) const;

  void SetSingleSelection(const PickInfo& pick) { SetMultiSelections({pick}); }
  /// Without any pick nothing happens.
  void SetMultiSelections(Picks picks);
  /// For what comes up by itself, or what the player only looks at: no command that waits takes it for its target.
  void SelectUnlessAwaited(Picks picks) {
    if (OnSelecting.IsEmpty()) SetMultiSelections(std::move(picks));
  }
  /// Selects the ground in the middle of the screen.
  void ClearSelection();
  /// Whether the last selection has just ended by itself, as its troops fell or boarded a ship. Says so once.
  bool ForgetLostSelection() { return World::Current().GameTime() < std::exchange(_lostSelectionUntil, 0); }
  /// The player's own troops on the screen, of which a bar hides so many pixels at the top.
  void SelectAllVisibleTroops(float hiddenAtTop = 0);
  /// The troops inside a rectangle of pixels; `bLogic2d` takes aircraft by the ground below them.
  void BoxPickTroops(Vec2 bl, Vec2 tr, bool bLogic2d, bool playerOnly);
  static bool IsSentToCapture(const PickInfo& troop);
  /// All troops in view of the pick's weapon and relation.
  Picks GetAllTheSameGroupPickInfos(const PickInfo& info) const;

  /// An empty one brings the default back.
  void SetSelectSortor(Sortor sortor) { _sortor = std::move(sortor); }
  /// Prefers what is the player's, small and long untouched. The active pick comes last, so that repeated taps go round
  /// objects that overlap.
  void DefaultSortor(Picks& selectList) const;
  void EnablePick(bool enable) { _enablePick = enable; }
  bool PickBlocked() const;

 private:
  static constexpr float STATE_SYNC_CD = 1;  ///< seconds between the questions about picks that are out of view

  void Start() override;
  void Frame() override;
  void OnMapObjectsStateRes(const client::protocol::MapObjectsStateRes::Data& reply);
  void OnDelMapObject(const client::protocol::DelMapObject::Data& message) { LetGo(message.leaveList); }
  void LetGo(const List<MapObjId>& lost);
  void Select(Picks picks);
  void MarkActors(bool selected) const;
  void Sort(Picks& picks) const;

  void HandleOn_SimpleTap(const Gesture& gesture);
  void HandleOn_DoubleTap(const Gesture& gesture);
  void HandleOn_LongTapStart(const Gesture& gesture);
  void HandleOn_LongTapEnd(const Gesture& gesture);
  void HandleOn_SwipeStart(const Gesture& gesture);
  void HandleOn_Swipe(const Gesture& gesture);
  void HandleOn_SwipeEnd(const Gesture& gesture);
  /// What lies there, topmost first, each as a tap selects it: alone, or a pile of chips.
  std::vector<Picks> ThingsAt(Vec2 screenPos) const;
  void PickGround(Vec2 scrPos);
  Task WaitAndSetMultiSelections(Picks infos);
  bool IsBoxOpen() const;
  bool IsOnlySelection(const MapObjId& id) const;
  bool IsTargetAgain(Vec2 screenPos) const;

  Picks _selections;
  Sortor _sortor;
  bool _stateDirty = false;
  double _lostSelectionUntil = 0;  ///< in game time
  float _syncCD = STATE_SYNC_CD;

  Vec2 _pickScreenPos;
  double _pickTime = 0;
  bool _enablePick = true;
  bool _tapping = false;      ///< what is offered now comes from a simple tap
  bool _wasTapTaken = false;  ///< a command has taken the latest tap as its target
  bool _swiping = false;
  Ref<PanelPickBox> _panelSelBox;
};

}  // namespace kx
