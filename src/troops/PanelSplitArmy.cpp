#include "troops/PanelSplitArmy.hpp"

#include "base/text.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "config/combat.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "troops/PanelTroopMain.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelSplitArmy) {
  Bind<&Self::_left, &Self::_right, &Self::_sliderChangeNum, &Self::_input, &Self::OnSliderDrag, &Self::OnInputSubmit,
       &Self::OnClickSubBtn, &Self::OnClickAddBtn, &Self::OnPressSubBtn, &Self::OnPressAddBtn,
       &Self::OnSeparateArmyBtnClick, &Self::Close>(type);
}

void PanelSplitArmy::Init(int32_t troopId, int32_t troopNum, const std::string&, Callback<int32_t> callback,
                          int32_t woundNum) {
  _armyId = troopId;
  _armyCountTotal = troopNum;
  _woundNum = woundNum;
  _onSeparateCallBack = std::move(callback);
  SetCount(troopNum / 2);

  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(troopId);
  if (!weapon) return;
  for (const Ref<Object>& side : {_left, _right}) {
    const auto icon = side->FindDeep("icon")->Get<TextureWidget>();
    icon->SetTexture(PortraitOf(weapon));
    TechAndPolicyManager::SetTechUI(troopId, side->FindDeep("level")->Get<Label>(),
                                    side->FindDeep("quality")->Get<SpriteWidget>());
  }
}

void PanelSplitArmy::SetCount(int32_t count) {
  ShowCount(count);
  _sliderChangeNum->SetSilently(static_cast<float>(_armyCountR) / static_cast<float>(std::max(_armyCountTotal, 1)));
}

/// Each side keeps at least one, and its share of the wounded.
void PanelSplitArmy::ShowCount(int32_t count) {
  _armyCountR = std::max(std::min(count, _armyCountTotal - 1), 1);
  const int32_t staying = _armyCountTotal - _armyCountR;
  const int32_t stayingWounded = _woundNum * staying / std::max(_armyCountTotal, 1);
  _input->SetText(std::to_string(_armyCountR));
  ShowSide(*_left, staying, stayingWounded);
  ShowSide(*_right, _armyCountR, _woundNum - stayingWounded);
}

void PanelSplitArmy::ShowSide(const Object& side, int32_t count, int32_t wounded) const {
  constexpr float LEAST_PART = 0.05f;
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(_armyId);
  if (!weapon) return;
  const auto fullSize = static_cast<float>(std::max(PanelTroopMain::GetMaxBuildTroopValue(_armyId), 1));
  const auto showBar = [&](std::string_view bar, int32_t soldiers) {
    side.Find(bar)->Get<Slider>()->SetSilently(std::clamp(static_cast<float>(soldiers) / fullSize, LEAST_PART, 1.0f));
  };
  side.Find("name")->Get<Label>()->SetText(TroopTitle(weapon->name, count, _armyId));
  side.Find("count")->Get<Label>()->SetText(std::to_string(count));
  showBar("bars/wounded", count + wounded);
  showBar("bars/fit", count);
}

void PanelSplitArmy::OnSliderDrag() {
  ShowCount(static_cast<int32_t>(std::nearbyint(static_cast<float>(_armyCountTotal) * _sliderChangeNum->Value())));
}

void PanelSplitArmy::OnInputSubmit() { SetCount(std::atoi(_input->Text().c_str())); }

void PanelSplitArmy::Press(bool isPressing, int32_t step) {
  StopTasks();
  if (isPressing) Run(PressingBtns(step));
}

Task PanelSplitArmy::PressingBtns(int32_t step) {
  co_await Seconds(1);
  while (true) {
    co_await NextFrame();
    SetCount(_armyCountR + step);
  }
}

void PanelSplitArmy::OnSeparateArmyBtnClick() {
  OnInputSubmit();  // the field may hold a number that was typed and not confirmed
  if (_armyCountTotal > 1) _onSeparateCallBack(_armyCountR);
  Close();
}

void PanelSplitArmy::Close() { ClosePopup(this); }

}  // namespace kx
