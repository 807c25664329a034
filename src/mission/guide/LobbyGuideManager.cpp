#include "mission/guide/LobbyGuideManager.hpp"

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "protocol/lobby/login.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

int32_t BitOf(GuideStepEnum step) { return static_cast<int32_t>(step) << 1; }

Preference<int32_t> OfUser(const char* key) {
  return Preference<int32_t>(key).For(GameLobbyManager::EnterBattleData.userId);
}
Preference<int32_t> StoredSteps() { return OfUser("{0}GuideStepValue"); }

}  // namespace

COMPONENT(LobbyGuideManager) {}

bool LobbyGuideManager::IsBeginner() {
  constexpr int32_t FEWEST_STEPS = 5;
  return GameLobbyManager::IsTeachBattle || Instance()->GuideStep() < FEWEST_STEPS;
}

bool LobbyGuideManager::CanSituationGuide() {
  return !Instance()->IsDone(GuideStepEnum::Step13) && OfUser("CanSituationGuide_{0}") == 0 &&
         GameLobbyManager::IsNewbieBattlefield2();
}

void LobbyGuideManager::SetGuideStep(int32_t steps) { _guideStep = steps | StoredSteps(); }

bool LobbyGuideManager::IsDone(GuideStepEnum step) const { return (_guideStep & BitOf(step)) != 0; }

void LobbyGuideManager::RequestSaveStep(GuideStepEnum step) {
  _guideStep |= BitOf(step);
  Tell<lobby::protocol::login::LobbyGuideStepSaveReq>({.step = _guideStep});
  StoredSteps() = _guideStep;
}

}  // namespace kx
