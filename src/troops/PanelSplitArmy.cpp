/*
 * Lets the player divide a troop in two and shows both parts as the count changes. Init keeps the
 * totals and offers the picker its range; each change then comes back through UpdateSeparateInfo,
 * which redraws both sides. Confirming hands the leaving count to the callback and closes the
 * popup.
 */
#include "troops/PanelSplitArmy.hpp"

#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "config/combat.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "troops/CountPicker.hpp"
#include "troops/PanelTroopMain.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelSplitArmy) {
  Bind<&Self::_left, &Self::_right, &Self::_count, &Self::OnSeparateArmyBtnClick, &Self::Close>(type);
}

void PanelSplitArmy::Init(int32_t troopId, int32_t troopNum, const std::string&, Callback<int32_t> callback,
                          int32_t woundNum) {
  _armyId = troopId;
  _armyCountTotal = troopNum;
  _woundNum = woundNum;
  _onSeparateCallBack = std::move(callback);
  // Added before Offer, whose event fills both sides for the first time. The totals must be set by
  // then.
  _count->onChange.Add(this, &Self::UpdateSeparateInfo);
  // One soldier has to stay: of 7, 3 are offered and at most 6 can leave. A troop of 1 disables
  // the controls.
  _count->Offer({.count = troopNum / 2, .most = troopNum - 1, .scale = troopNum});

  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(troopId);
  if (!weapon) return;
  for (const Ref<Object>& side : {_left, _right}) {
    const auto icon = side->FindDeep("icon")->Get<TextureWidget>();
    icon->SetTexture(PortraitOf(weapon));
    TechAndPolicyManager::SetTechUI(troopId, side->FindDeep("level")->Get<Label>(),
                                    side->FindDeep("quality")->Get<SpriteWidget>());
  }
}

/// The wounded are divided in the same proportion.
void PanelSplitArmy::UpdateSeparateInfo() {
  const int32_t leaving = _count->Count(), staying = _armyCountTotal - leaving;
  // Rounded down, and the rest leaves: with 10 soldiers, 5 wounded and 3 leaving, 5 * 7 / 10 gives
  // 3 staying wounded and 2 leaving.
  const int32_t stayingWounded = _woundNum * staying / std::max(_armyCountTotal, 1);
  ShowSide(*_left, staying, stayingWounded);
  ShowSide(*_right, leaving, _woundNum - stayingWounded);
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
  // Includes the fit, so it exceeds the other bar by the wounded: 40 fit and 10 wounded of 100
  // give 0.5 and 0.4.
  showBar("bars/wounded", count + wounded);
  showBar("bars/fit", count);
}

void PanelSplitArmy::OnSeparateArmyBtnClick() {
  if (_armyCountTotal > 1) _onSeparateCallBack(_count->Count());
  Close();
}

void PanelSplitArmy::Close() { ClosePopup(this); }

}  // namespace kx
