// The steps of the operation guide that cast a policy from the bar.

#include "battlefield/hud/PanelOtherFunc.hpp"
#include "config/mission.hpp"
#include "mission/guide/GuidePointer.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/guide_map.hpp"
#include "mission/guide/guide_paths.hpp"
#include "tech/casting/PanelPolicesBar.hpp"

namespace kx {
namespace {

using namespace guide_paths;

// Both points are compared on the screen, so the tolerance looks the same to the player however
// far away the ground is. A distance of exactly 30 still counts.
bool IsPolicyCircleAt(const Vec3& place) {
  constexpr float NEAR = 30;  // on the screen
  const auto bar = POLICY_BAR.Get<PanelPolicesBar>();
  if (!bar || !bar->CircleObj()) return false;
  return (GuidePointer::PlaceOf(bar->CircleObj()->WorldPosition()) - GuidePointer::PlaceOf(place)).Length() <= NEAR;
}

}  // namespace

/// Choose a policy in the bar.
Task PanelGuide::executePlayType5(const Step& stp) {
  const auto id = TryParse<int32_t>(stp.param1.Get());
  if (!id) co_return Log::Error("executePlayType5_1 is wrong");
  // Leads through up to three presses, by what is open: first the side menu, then the policy bar,
  // then the entry itself.
  PointBy([id] {
    const auto menu = PanelOtherFunc::Instance();
    if (menu && !menu->IsMainMenuOpen()) return Target{SIDE_MENU_SWITCH.Find()};
    const auto bar = POLICY_BAR.Get<PanelPolicesBar>();
    return Target{bar && bar->BShow() ? FindPolicyEntry(POLICY_BAR_LIST, *id) : POLICY_BAR_SWITCH.Find()};
  });
  // Some policies ask a question and others have to be aimed, so either panel shows that the
  // choice was made.
  co_await Until([] { return POLICY_QUESTION.Find() || POLICY_AIMING.Find(); });
  RecordProgress(stp);
}

/// Aim the chosen policy and confirm it.
Task PanelGuide::executePlayType6(const Step& stp) {
  const std::string kind = stp.param1.Get();
  _allowsPick = true;
  if (kind == "circle") {
    const auto place = ParseGuidePlace(stp.param2.Get());
    if (!place) co_return;
    PointBy([place] { return Target{.place = place, .isCovering = false}; });  // the circle is dragged from elsewhere
    // The wait also ends when the aiming panel goes, or a policy that was called off would hold
    // the guide here.
    co_await Until([&] { return IsPolicyCircleAt(*place) || !POLICY_AIMING.Find(); });
  } else if (kind == "area") {
    const auto id = ParseGuideObject(stp.param2.Get());
    if (!id) co_return;
    PointAtActor([id](const Actor& actor) { return actor.Id() == id; });
    co_await Until([this] {
      const auto bar = POLICY_BAR.Get<PanelPolicesBar>();
      // Without the test of m_Actor, no actor chosen and none found would count as a match.
      return !bar || (m_Actor && bar->CurrentActor() == m_Actor) || !POLICY_AIMING.Find();
    });
  }
  // The kind "single" skips both branches above, as it has nothing to aim, and goes straight to
  // the question's button.
  co_await LeadToPress(kind == "single" ? POLICY_CONFIRM : POLICY_COMMIT);
  RecordProgress(stp);
}

}  // namespace kx
