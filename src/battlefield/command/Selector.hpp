#pragma once

#include <functional>
#include <vector>

#include "battlefield/command/PickInfo.hpp"

namespace engine {
struct Gesture;
}

namespace kx {

/// Turns touches on the battlefield into picks, and keeps what is selected. A new selection is offered to `OnSelecting`
/// first: the running command takes it as its target by skipping the offer, and the selection stays as it was.
class Selector : public SceneSingleton<Selector> {
  COMPONENT_CLASS(Selector);

 public:
  using Picks = std::vector<PickInfo>;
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
  Event<> OnSelectionStateChange;  ///< a pick's state or hit points
  Event<Ref<Actor>> OnActorDoubleTap;
  /// The camera follows a swipe that nobody skips.
  Event<const Gesture&, EventBroadcast&> OnSwipeStart, OnSwipe, OnSwipeEnd;

  const Picks& Selections() const { return _selections; }
  /// The first one; null before the first pick.
  const PickInfo* ActiveSelection() const { return _selections.empty() ? nullptr : &_selections.front(); }
  const Vec2& PickScreenPos() const { return _pickScreenPos; }

  void SetSingleSelection(const PickInfo& pick) { SetMultiSelections({pick}); }
  /// At least one.
  void SetMultiSelections(Picks picks);
  /// Selects the ground in the middle of the screen.
  void ClearSelection();

  /// An empty one brings the default back.
  void SetSelectSortor(Sortor sortor) { _sortor = std::move(sortor); }
  void EnablePick(bool enable) { _enablePick = enable; }
  bool PickBlocked() const;

 private:
  void PickGround(Vec2 screen);
  void MarkActors(bool selected) const;

  Picks _selections;
  Sortor _sortor;
  Vec2 _pickScreenPos;
  bool _enablePick = true;
};

}  // namespace kx
