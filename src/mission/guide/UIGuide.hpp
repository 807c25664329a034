#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "mission/trips/panel_HandMotion.hpp"

namespace kx {

class PanelGuideNew;

enum class GuidePostion { Center, Up, Bottom };
enum class ArrowPostion { Up, Down, Left };

/// One thing that a guide shows: a tip, a framed area, a hand, or several of these.
struct UIGuideData {
  GuidePostion pos = GuidePostion::Center;  ///< of the tip
  std::string description;                  ///< the key of its tip
  std::string faqLabel;                     ///< the key of a link below it
  int32_t faqID = 0;

  Ref<Object> rootArea;  ///< a list whose first cell is the `area`
  Ref<Object> area;
  int32_t areaWidth = 0, areaHeight = 0;
  Vec3 areaOffset;  ///< of frame and hand
  ArrowPostion arrowPos = ArrowPostion::Up;

  Ref<Object> rootHand;  ///< a list whose first cell is the `hand`
  Ref<Object> hand;      ///< what is to be pressed
  panel_HandMotion::EGuide_Motion handType{};
  float shade = 0.55f;               ///< over all but the hand's target, when nothing else can be pressed
  std::function<bool()> isNeedless;  ///< tells that the player has seen to it without the guide

  bool isFinish = false;
  bool isInit = false;  ///< it has been shown
};

/// A guide on the object that it explains. It shows its entries one after the other, from the next frame on, unless
/// the player is through with its step. It keeps out of sight while what it points at can't be pressed, and gives up
/// when that is gone: so it never locks the player in.
class UIGuide : public Component {
  COMPONENT_CLASS(UIGuide);

 public:
  // Ids. Guides below 100 are shown in the order of their ids, the others whenever there is an occasion.
  static constexpr int32_t RESULT_REWARD = 11, RESULT_CLOSE = 12, SUPPLIES = 300, LEADERSHIP = 400, CAPTURE = 500,
                           COMBINE = 700, SITUATION_STRIP = 800, SITUATION_CLOSE = 900, MISSION_TIP = 1000;

  static Ref<UIGuide> Attach(const Ref<Object>& host, int32_t guideId, GuideStepEnum step,
                             std::vector<UIGuideData> entries);
  /// Meanwhile only the target of the entry's hand can be pressed. Does nothing when the entry has no target.
  static void AttachForced(const Ref<Object>& host, int32_t guideId, GuideStepEnum step, UIGuideData entry);
  /// Finds the next of the ordered guides by the steps that the lobby has stored.
  static void SetRunningId(int32_t steps);

  /// The player has read the tip of the entry that is shown.
  void OnTipRead();

  GuideStepEnum step{};
  int32_t guideId = 0;
  std::vector<UIGuideData> _data;
  bool _isForce = false;
  bool isCheckPopMenu = false;  ///< it doesn't come up while a popup is open

 private:
  void Frame() override;
  void Gone() override;
  bool CheckGuide() const;
  void Begin();
  bool IsDue() const;
  bool ShowEntry(UIGuideData& entry);
  void HandClick(const Ref<Object>& go);
  void Finish();

  static inline auto& _runningId = PerWorld<int32_t>();  ///< the last of the ordered guides that is over
  Ref<LobbyGuideManager> _steps;                         ///< none until it has begun
  Ref<PanelGuideNew> _panelGuideNew;
  bool _needSave = false;
  bool _isRead = false;  ///< the player has gone on from its first entry
};

}  // namespace kx
