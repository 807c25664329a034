/*
 * Shows one build queue in one of four states: free, blocked, unused or at work. Each Show method
 * goes through SetUIType, which switches the groups of widgets. For work, the countdown calls back
 * to refresh the bar, the time and the price, and both click handlers act on the `_work` that
 * ShowWork stored.
 */
#include "city/affairs/buildings/AffarisBuildQueueItem.hpp"

#include "app/Utility.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/hud/lists/listed.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "resources/Localization.hpp"
#include "ui/boxes/LeftTimeChangeCrystalInfo.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(AffarisBuildQueueItem) {
  Bind<&Self::_workObj, &Self::_freeObj, &Self::_lockObj, &Self::_commonBtn, &Self::_frees_common_btn,
       &Self::_nameLabel, &Self::_stateLabel, &Self::_timeLabel, &Self::_commonMoneyLabel, &Self::_somethingLabel,
       &Self::_iconTex, &Self::_progress, &Self::OnQuickClicked, &Self::OnCanceClicked>(type);
}

void AffarisBuildQueueItem::SetUIType(UIType uitype) {
  _workObj->SetActive(uitype == UIType::LeftTime);
  _freeObj->SetActive(uitype == UIType::Free);
  _lockObj->SetActive(uitype == UIType::BattleNotUse);
  _somethingLabel->GetObject().SetActive(uitype == UIType::DestroyBySomething);
  _frees_common_btn->SetActive(uitype == UIType::DestroyBySomething);
}

void AffarisBuildQueueItem::ShowFree(bool isOwn) {
  SetUIType(UIType::Free);
  // Has to follow SetUIType, which has just switched this button off for the free state.
  _frees_common_btn->SetActive(isOwn);
}

void AffarisBuildQueueItem::ShowBlocked(const std::string& reason) {
  SetUIType(UIType::DestroyBySomething);
  _somethingLabel->SetText(reason);
}

void AffarisBuildQueueItem::ShowWork(const build_lists::CurrBuildInfo& building) {
  // Stored first, because the lines below and FreshDiamond read it.
  _work = {building.mapObjId, NameToShow(building.name), listed::ArmyTypeOf(building.weapType), building.state};
  StandFor(GetObject(), IdentityOf(_work.id), building.currState.type);
  SetUIType(UIType::LeftTime);
  _iconTex->SetTexture(PortraitOf(ActorKinds::FindWeapon(building.weapType)));
  _nameLabel->SetText(_work.name);
  _stateLabel->SetText(build_lists::WorkName(building));
  // The button is hidden for a centre that is being torn down and for anything the player's gang
  // owns.
  const bool isGivenUp =
      ActorKinds::IsCenterBuildingTp(_work.armyType) && MapObjState::Has(_work.state, MapObjState::Destroying);
  _commonBtn->SetActive(!isGivenUp && !ActorKinds::IsMyGangId(_work.id.owner));

  // The total is captured by value, as `building` may be gone when the countdown calls. A
  // tatalTime of 90000 gives 90 seconds; with 30000 milliseconds left the bar stands at two
  // thirds. Less than a full second is cut to 0 and shows "--".
  const auto show = [this, total = static_cast<int32_t>(building.currState.tatalTime / 1000)](int64_t milliseconds) {
    const auto seconds = static_cast<int32_t>(milliseconds / 1000);
    _progress->SetValue(1 - ShareOf(seconds, total));
    FreshDiamond(seconds);
    return seconds > 0 ? Utility::SecondsToTimeLeftString(seconds) : "--";
  };
  Countdown::Until(_timeLabel, building.currState.restTime, {}, show);
}

// Pacifying has a price rule of its own; other work uses the one for buildings.
void AffarisBuildQueueItem::FreshDiamond(int64_t seconds) {
  const bool isPacifying = MapObjState::Has(_work.state, MapObjState::Pacifying);
  const auto rule = LeftTimeChangeCrystalInfo::Of(isPacifying ? CrystalPriceType::RepireLeftTime
                                                              : CrystalPriceType::BuildingLeftTime);
  // Without a rule the label keeps its former text.
  if (!rule) return;
  const int32_t price = rule->GetCost(seconds);
  // A price of 5 reads "x5", while 0 or less reads as free.
  _commonMoneyLabel->SetText(price > 0 ? Format("x{0}", price) : Localization::Get("LobbyOfficerRecruit_Free"));
}

void AffarisBuildQueueItem::OnCanceClicked() {
  // The callback has the page reload once its popups are out of the way.
  AskToCancel(this, _work, {this, [] { PanelInternalAffarisBuild::Instance()->HandleOnCommandConfirm(); }});
}

}  // namespace kx
