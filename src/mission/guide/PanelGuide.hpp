#pragma once

#include <functional>
#include <map>
#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace path {
struct InputGuide;
}

class Actor;
class GuideBoxPick;
class GuidePointer;
struct GuidePath;

/// Shows the player step by step how something is done on the battlefield, by the rows of "tinput_guide". A step says
/// what is to be pointed at, and waits until the player has done it; the steps are in `steps/`.
///
/// Meanwhile everything but the target is covered. Whenever the player can't follow the guide, because the target is
/// missing, out of reach or without effect, it removes the covers and waits. A player who would rather do something
/// else than follow it is let go for good; the hand stays, and the tap or drag that has told it counts. Only the
/// tutorial holds him, and freezes the camera, too.
class PanelGuide : public LatestInstance<PanelGuide> {
  COMPONENT_CLASS(PanelGuide);

 public:
  static constexpr float DISTANCE = 25;  ///< in map units, within which a tap or a building counts as being at a place

  /// Begins the guide with this id, in place of one that runs.
  static void Play(int32_t level);
  /// Ends the guide that runs, if any.
  static void FinshGuideByTask();
  /// Leads through the result of the tutorial's battle.
  static void PlayBattleFieldResult();

  /// Whether the order that this guide ends with has been given already.
  static bool IsUnderWay(int32_t level);

  int32_t Level() const { return m_Level; }
  /// Whether the player is held to a hand, and hasn't been let go.
  static bool IsLeading() { return Instance() && !Instance()->_isOnHisOwn; }
  /// Whether there is something to press, or will be in a moment. The target may also never come.
  static bool IsPointing() { return Instance() && Instance()->_secondsMissing < PATIENCE_SECONDS; }

 private:
  using Step = path::InputGuide;
  static constexpr float PATIENCE_SECONDS = 2;  ///< for a window to open, or a server to answer
  static constexpr int32_t MOST_PRESSES = 3;    ///< without effect, until the player is let go

  /// What the player has to press in this frame. Empty while that doesn't exist.
  struct Target {
    Ref<Object> control;
    std::optional<Vec3> place;   ///< on the map
    std::optional<Vec3> corner;  ///< with it, the player is to draw a box from `place` to here
    bool isCovering = true;
  };

  static Ref<PanelGuide> Open();
  void Late() override;
  void Gone() override;
  Task ProcessPlay(int32_t level);
  Task ProcessResult();
  void End();

  // For the steps.
  void PointBy(std::function<Target()> find);
  /// Points at the first of these controls that is shown.
  void PointAtFirst(std::vector<std::string> paths);
  void PointAt(const GuidePath& path);
  void PointAtPlace(const Vec3& place);
  /// Points at the first object that passes the test, and follows it. `m_Actor` is that object.
  void PointAtActor(std::function<bool(const Actor&)> test);
  void SetAllNotClick() { PointBy({}); }
  void RecordProgress(const Step& stp) const;
  static void EnableStripDrag(bool isEnabled);

  // Showing it.
  std::optional<Rect> Reach(const Target& target);
  std::optional<Rect> ReachPlace(const Target& target);
  /// `seen` is where the player saw the target until now.
  void CountPresses(const std::optional<Rect>& seen);
  void ForgetPresses();
  void OnCoverTap();
  static bool BeganIn(const std::optional<Rect>& hole, const Touch& touch);
  bool WasFollowed() const;
  void ShowBoxHint(const std::optional<Rect>& box);
  void PlaceTip(const Rect& hole);
  void Hold(bool isHeld);

  // Steps on the map and the command bar.
  Task executePlayType1(const Step& stp);
  Task executePlayType2(const Step& stp);
  Task executePlayType3(const Step& stp);
  Task executePlayType4(const Step& stp);
  Task executePlayType7(const Step& stp);
  Task executePlayType15(const Step& stp);
  Task executePlayType16(const Step& stp);
  Task WaitForTapOnActor();
  Task WaitForOrder(int32_t command);
  void OnCommandConfirm() { _hasCommandFinished = true; }

  // Steps through panels.
  Task executePlayType5(const Step& stp);
  Task executePlayType6(const Step& stp);
  Task executePlayType8(const Step& stp);
  Task executePlayType9(const Step& stp);
  Task executePlayType10(const Step& stp);
  Task executePlayType11(const Step& stp);
  Task executePlayType12(const Step& stp);
  Task executePlayType13(const Step& stp);
  Task executePlayType14(const Step& stp);
  Task LeadToPress(GuidePath button);
  Task FinishQueue(GuidePath queue, GuidePath finishButton);

  Ref<GuidePointer> _pointer;
  Ref<Object> m_CoverLayer;  ///< holds the covers
  std::vector<Ref<Widget>> _covers;
  float _shade = 0.45f;  ///< of the covers around a control
  Ref<GuideBoxPick> _boxHint;
  Ref<Object> m_TipLabel_Obj;  ///< tells in the first step what the hand means

  int32_t m_Level = 0;
  Ref<Actor> m_Actor;
  bool _allowsPick = true;
  bool _hasCommandFinished = false;
  bool _isCalledOff = false;  ///< the player has dropped his order, or his selection: he is led there anew

  std::function<Target()> _findTarget;
  std::optional<Rect> _hole;  ///< where it can be pressed now
  Ref<Object> _lastControl;
  Ref<Object> _shownControl;         ///< the last one that could be pressed
  std::map<int64_t, bool> _touches;  ///< whether those under way began on this target, by their ids
  int32_t _presses = 0;              ///< on this target
  float _secondsMissing = 0;         ///< since there was last something to press
  bool _hasLooked = false;           ///< the camera was sent to this target
  bool _isOnHisOwn = false;          ///< he has been let go
};

}  // namespace kx
