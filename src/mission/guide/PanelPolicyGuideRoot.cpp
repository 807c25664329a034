/*
 * Runs a four-screen lesson on the battle map, with one screen active at a time. Wake freezes the
 * camera and OnClose thaws it again. The Go methods, bound as handlers, lead from screen to
 * screen, while Late hides the lot during trips and popups and keeps the pointer on a button of
 * the screens. The last screen has no further step: it sets off the effect and closes the panel by
 * a timer.
 */
#include "mission/guide/PanelPolicyGuideRoot.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "mission/guide/GuidePointer.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/guide_map.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(PanelPolicyGuideRoot) {
  Bind<&Self::_screens, &Self::_firstGuide, &Self::_secondGuide, &Self::_thirdGuide, &Self::_fourGuide, &Self::_target,
       &Self::_policyIcon, &Self::_pointer, &Self::GoSecondGuide, &Self::GoThirdGuide, &Self::GoFourGuide>(type);
}

Ref<Object> PanelPolicyGuideRoot::InitPanel() {
  // The flag goes up with the first call, so later calls return none until something clears it.
  if (std::exchange(isInit, true)) return {};
  return UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelPolicyGuideRoot");
}

void PanelPolicyGuideRoot::Wake() {
  if (const auto camera = TerrainCamera::Instance()) camera->FreezingCamera(true);
}

void PanelPolicyGuideRoot::Gone() {
  // The circle is never put below this panel, so it has to be removed here when the lesson ends
  // before the fourth screen.
  if (_circleObj) _circleObj->Destroy();
}

void PanelPolicyGuideRoot::Late() {
  if (!TerrainCamera::Instance()) return;
  _screens->SetActive(!CameraTripManage::IsAnyPlaying() && PanelStartGame::IsStartGame && !UIManager::Popuping());
  if (_thirdGuide->IsActive()) {
    // Projected anew in each frame, so that the button stays over the circle wherever the view
    // moves.
    const Vec2 place = GuidePointer::PlaceOf(effectPos);
    _target->SetWorldPosition({place.x, place.y, 0});
  }
  const auto button = _screens->Below<Button>();
  _pointer->Show(button ? std::optional(GuidePointer::Around(button->GetObject())) : std::nullopt);
}

void PanelPolicyGuideRoot::ShowOnly(const Ref<Object>& screen) {
  for (const auto& each : {_firstGuide, _secondGuide, _thirdGuide, _fourGuide}) each->SetActive(each == screen);
}

void PanelPolicyGuideRoot::GoSecondGuide() {
  ShowOnly(_secondGuide);
  _policyIcon->SetTexture(IconBundleManager::Get(IconBundleType::icon_policy, "barrage"));
}

void PanelPolicyGuideRoot::GoThirdGuide() {
  ShowOnly(_thirdGuide);
  LookFromGuidesLayer(effectPos);
  ShowCircle();
}

void PanelPolicyGuideRoot::GoFourGuide() {
  constexpr float STRIKE_SECONDS = 3;
  PanelGuide::FinshGuideByTask();
  ShowOnly(_fourGuide);
  ShowEffect();
  if (_circleObj) _circleObj->Destroy();
  // Stays up for the 3 seconds of the strike at most, since OnClose clears it in any case.
  IsDoingAttack = true;
  CallLater(&Self::OnClose, STRIKE_SECONDS);
}

void PanelPolicyGuideRoot::ShowCircle() {
  constexpr float RADIUS = 110, CIRCLE_SCALE = 130;  // the model's own radius
  const Ref<Object> model = ResourceLoader::LoadFromKernelBundle("Effect", "Circle");
  if (!model) return;
  _circleObj = Object::Copy(model);
  // With a scale of 1 the child gets 110 / 130, about 0.85, which shrinks its radius from 130 to
  // 110.
  _circleObj->Find("Circle")->SetScale(_circleObj->Scale() * (RADIUS / CIRCLE_SCALE));
  _circleObj->SetPosition(effectPos);
}

void PanelPolicyGuideRoot::ShowEffect() {
  if (const Ref<Object> model = ResourceLoader::LoadFromKernelBundle("zhengce", "buffeffect_s_8"))
    Object::Copy(model)->SetPosition(effectPos);
}

void PanelPolicyGuideRoot::OnClose() {
  IsDoingAttack = false;
  GetObject().Destroy();
  TerrainCamera::Instance()->FreezingCamera(false);
  Selector::Instance()->EnablePick(true);
}

}  // namespace kx
