/*
 * Shows a building's present level beside the next one and orders the upgrade. Init stores the
 * pick and requests the figures, the reply fills the sheet and releases the commit button, and
 * CommitUpgrade sends the order and closes. When work is done the button is locked and the figures
 * are requested again, so the same reply handler runs more than once and sets every part anew.
 */
#include "city/construction/PanelUpgradeCommonBuilding.hpp"

#include "city/construction/building_orders.hpp"
#include "config/production.hpp"
#include "engine/ui/meaning.hpp"
#include "protocol/ls/globallist.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelUpgradeCommonBuilding) {
  type.Extends<BuildingLevelSheet>();
  Bind<&Self::CommitUpgrade, &Self::OnCancel>(type);
}

void PanelUpgradeCommonBuilding::Init(const PickInfo& info, Callback<> onOrdered) {
  _pickInfo = info;
  _onOrdered = std::move(onOrdered);
  // Until the first reply `_targetLevel` is 0 and no price is shown, so nothing may be ordered
  // yet.
  _btnCommit->SetEnabled(false);
  ShowBuilding(info._weaponType, Verbatim(info._name), info.LogicPos2D());
  SocketWorker::AddProtListener<LevelUpInfoRes>(this, &Self::OnCommonBuildLevelUpInfoRes);
  SocketWorker::AddProtListener<ls::protocol::globallist::InternalAffairsRequestRes>(this, &Self::OnWorkDone);
  RequestInfo({});
}

/// An upgrade that was waiting may have run meanwhile, and the order names no level: it would cost more than is shown.
void PanelUpgradeCommonBuilding::OnWorkDone(const SharedRecord&) {
  _btnCommit->SetEnabled(false);
  RequestInfo({.isMasked = false, .isRepeated = true});
}

void PanelUpgradeCommonBuilding::RequestInfo(const RequestOptions& options) {
  Request<ls::protocol::army::CommonBuildLevelupInfoReq, LevelUpInfoRes>(this, {*_pickInfo._id}, options)
      .Else([this](int32_t) { OnCancel(); });
}

void PanelUpgradeCommonBuilding::OnCommonBuildLevelUpInfoRes(const LevelUpInfoRes::Data& reply) {
  // The listener gets each reply of this type, also one for another building.
  if (reply.id != _pickInfo._id) return;
  const Stocks held = StocksOf(reply.currMoney, reply.currPeople, reply.currReses);
  _stocks->Show(held);
  _targetLevel = reply.level + 1;
  const bool isHighest = reply.level == reply.maxlevel;
  // With a highest level of 5, level 5 reads as Lv.5 (MAX), level 4 as Lv.4 → Lv.5 (MAX) and level
  // 3 as Lv.3 → Lv.4.
  _lbLevel->SetText(Format(isHighest                        ? "Lv.{0}[FF0000](MAX)"
                           : _targetLevel == reply.maxlevel ? "Lv.{0} [00ff00] → Lv.{1}[00ff00](MAX)"
                                                            : "Lv.{0} [00ff00] → Lv.{1}",
                           reply.level, _targetLevel));
  StandFor(_btnCommit->GetObject(), _targetLevel);
  _btnCommit->SetEnabled(!isHighest);
  _btnCommit->GetObject().SetActive(!isHighest);

  // The row is that of the present level: it holds the gains of the next step and the requirement
  // for it.
  const path::BuildingCost* row = ShowFigures(reply.level, true);
  const bool isBarred = isHighest || !std::ranges::all_of(reply.conditions, &UnLockCondition::state);
  const std::string requirement = row ? row->levelUpRequirement.Get() : "";
  ShowRequirement(isBarred && !requirement.empty() ? "[FF0000]" + requirement : requirement);
  isHighest ? HidePrice() : ShowPrice(reply.time, StocksOf(reply.money, reply.people, reply.ress), held, reply.id);
  // This must follow ShowPrice, which picks the skin by its own hindrance and could make a barred
  // button look ready. At the highest level the button is hidden anyway.
  if (isBarred) _btnCommit->SetSkin("button.idle");
}

void PanelUpgradeCommonBuilding::CommitUpgrade() {
  // The level goes only into the report, as the order itself carries none.
  OrderUpgrade(*_pickInfo._id, _pickInfo._weaponType, _targetLevel);
  _onOrdered();
  ClosePopup(this);
}

void PanelUpgradeCommonBuilding::OnCancel() { ClosePopup(this); }

}  // namespace kx
