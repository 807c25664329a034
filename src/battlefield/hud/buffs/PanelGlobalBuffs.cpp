/*
 * Keeps one grid entry per buff id in step with two server messages: a full list, which rebuilds
 * everything, and a single buff, which adds or renews one entry. Each entry runs its own countdown
 * and calls back into BuffOver when its time is up and into ShowInfo on a tap. _currBuff ties the
 * open explanation to its entry, so the explanation is closed before entries are destroyed.
 */
#include "battlefield/hud/buffs/PanelGlobalBuffs.hpp"

#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"
#include "engine/input/gestures.hpp"
#include "engine/ui/meaning.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {
namespace {

const path::Buff* RowOfBuff(int32_t buffId) {
  return ResourceLoader::ConfigSets().GetConfig<path::TBuff>().Get(buffId);
}

}  // namespace

COMPONENT(PanelGlobalBuffs) {
  Bind<&Self::_normalGrid, &Self::_protoItem, &Self::_spInfo, &Self::_lbInfoTitle, &Self::_lbInfoContent>(type);
  BindOptional<&Self::_btn>(type);
}

void PanelGlobalBuffs::Start() {
  SocketWorker::Send<ls::protocol::buff::RoleBuffListReq>({.roleId = PlayerManager::Instance()->MainPlayer()._id});
  SocketWorker::AddProtListener<RoleBuffList>(this, &Self::OnRoleBuffList);
  SocketWorker::AddProtListener<RoleBuffActive>(this, &Self::OnRoleBuffActive);
  World::Current().Service<Gestures>().OnSimpleTap.Add(this, &Self::OnSimpleTap);
}

void PanelGlobalBuffs::OnRoleBuffList(const RoleBuffList::Data& list) {
  HideInfo();
  // The exchange leaves _buffMap empty before the loop, so ShowBuff makes new copies instead of
  // finding entries that are being destroyed.
  for (const auto& [id, item] : std::exchange(_buffMap, {})) item->GetObject().Destroy();
  EnableBtn(!list.nbuffs.IsEmpty());
  for (const PNBuff& buff : list.nbuffs) ShowBuff(buff);
  _normalGrid->Reposition();
}

void PanelGlobalBuffs::OnRoleBuffActive(const RoleBuffActive::Data& news) {
  EnableBtn(true);
  ShowBuff(news.buff);
  _normalGrid->Reposition();
}

void PanelGlobalBuffs::ShowBuff(const PNBuff& buff) {
  const path::Buff* row = RowOfBuff(buff.buffId);
  if (!row) return;
  // An unknown id gets an empty slot here and its object below. A known id keeps its object and
  // name, and with them its place in the grid.
  Ref<PanelGlobalBuffsItem>& item = _buffMap[buff.buffId];
  if (!item) {
    const auto copy = Object::Copy(_protoItem, &_normalGrid->GetObject());
    // "0Person_500" comes before "1Gang_400": the first digit decides, and the start time counts
    // only within a group.
    copy->name = (row->flag != 0 ? "1Gang_" : "0Person_") + std::to_string(buff.starttime);  // the grid sorts by it
    copy->SetActive(true);
    item = copy->Get<PanelGlobalBuffsItem>();
  }
  // This has to stay the last step: with less than a second left, InitData calls BuffOver at once,
  // which erases the slot that `item` refers to.
  item->InitData(buff, *row, {this, &Self::BuffOver}, {this, &Self::ShowInfo});
}

void PanelGlobalBuffs::BuffOver(PanelGlobalBuffsItem& item) {
  _buffMap.erase(item.BuffId());
  HideInfo();
  item.GetObject().Destroy();
  _normalGrid->Reposition();
  EnableBtn(!_buffMap.empty());
}

void PanelGlobalBuffs::EnableBtn(bool isEnable) {
  if (_btn) SetGreyed(_btn, !isEnable);
}

void PanelGlobalBuffs::ShowInfo(PanelGlobalBuffsItem& item) {
  constexpr float SECONDS = 30;
  constexpr Vec3 BELOW_ITEM{-20, -30, 0};
  // Compared before HideInfo empties _currBuff; otherwise a second tap would open the explanation
  // again instead of closing it.
  const bool wasOpen = _currBuff.Get() == &item;
  ActOnce(item.GetObject());
  HideInfo();
  if (wasOpen) return;

  _currBuff = &item;
  item.ToogleShowSelectedBG(true);
  // The row can't be null, since ShowBuff makes entries only for ids that the table has.
  const path::Buff& row = *RowOfBuff(item.BuffId());
  _lbInfoTitle->SetText(row.name);
  _lbInfoContent->SetText(row.explain);
  _spInfo->SetActive(true);
  World::Current().Service<Screen>().Settle();
  _spInfo->SetWorldPosition(item.GetObject().ToWorld(BELOW_ITEM));
  CallLater(&Self::HideInfo, SECONDS);
}

void PanelGlobalBuffs::HideInfo() {
  // Without this, the timer of an earlier explanation could close a later one before its 30
  // seconds are up.
  CancelCalls(&Self::HideInfo);
  if (const auto item = std::exchange(_currBuff, {})) item->ToogleShowSelectedBG(false);
  _spInfo->SetActive(false);
}

}  // namespace kx
