/*
 * Keeps the last known state of one arsenal and lets the player order, cancel and unlock weapons
 * there. Start notes the arsenal, adds the listeners and asks for the state; the reply lands in
 * OnManufactureInfoRes, which stores it in _data and redraws the cards, the stock and the queue
 * from it. The methods that draw read _data without a check, so they may run only after a first
 * reply. The reply to an unlocking is worked into _data by hand instead. _places holds the order
 * of the cards between replies, and emptying it brings about a new sort.
 */
#include "troops/arsenal/PanelManufacture.hpp"

#include "analytics/Monitor.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/PickInfo.hpp"
#include "battlefield/detail/PanelActorDetail_Single.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "protocol/client.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "troops/PanelTroopMain.hpp"
#include "troops/arsenal/PanelManufactureUnlockConfirm.hpp"
#include "troops/arsenal/PanelWeaponCountBox.hpp"
#include "troops/arsenal/weapon_prices.hpp"
#include "troops/production.hpp"
#include "troops/queue/PanelQueue.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

using namespace ls::protocol::army;

constexpr int32_t WEAPON_GOODS = 3;  ///< a `GoodsType`
enum Catalog { ARMY, AIR, NAVY };

// True only for a condition that is listed and not met; a weapon without a condition of this type
// lacks nothing.
bool LacksCondition(const CreateUnitInfo& weapon, int32_t type) {
  return std::ranges::any_of(weapon.conditions, [&](auto& each) { return each.type.value == type && !each.state; });
}

/// Without a base that makes troops of the weapon, only the player's level sets a limit.
int32_t LargestNewTroop(const MapObjId& arsenal, int32_t weaponId) {
  if (!PlayerManager::Instance()->MainPlayer().HasRoomForTroop()) return 0;
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponId);
  // Relies on the base types following one another in the order of the service types: a service
  // type one above eArmy gives the base type one above ArmyBase.
  const int32_t baseType =
      path::eArmyType::ArmyBase + (weapon ? weapon->serviceType : 0) - path::CombatServicesType::eArmy;
  // The best suitable base counts, not the sum: limits of 20 and 35 give 35, which the limit of
  // the troop may then lower. 0 means that no suitable base was found.
  int32_t ofBase = 0;
  for (const BuildingKind& building : BuildingsBeside(arsenal)) {
    const WeaponInfoBean* kind = ActorKinds::FindWeapon(building.weaponType);
    if (kind && kind->armyType == baseType)
      ofBase = std::max(ofBase, GetFormingLimit(building.weaponType, building.level, weaponId));
  }
  const int32_t ofTroop = PanelTroopMain::GetMaxBuildTroopValue(weaponId);
  return ofBase > 0 ? std::min(ofBase, ofTroop) : ofTroop;
}

}  // namespace

COMPONENT(PanelManufacture) {
  Bind<&Self::_content, &Self::_typeProto, &Self::_nothing, &Self::_catalogPane, &Self::_tabs, &Self::_queue,
       &Self::_tips, &Self::_lbMoney, &Self::_lbSteel, &Self::_lbOil, &Self::_lbRubber, &Self::_lbRareMetal,
       &Self::OnCatalogClick, &Self::OnShowDetail, &Self::OnClose>(type);
}

void PanelManufacture::Start() {
  const PickInfo* pick = SelectedObject();
  // Without a selection nothing is set up or requested, and _data stays empty.
  if (!pick) return;
  _factory = *pick->_id;
  _needFactoryLevelDic = GetNeedFactoryLevels(pick->_weaponType);
  _queue->onProgressFinished = {this, &Self::Follow};
  _queue->onQuickFinished = {this, &Self::SendInfoReq};
  _queue->onItemCancelBtnClick = {this, &Self::OnItemCancel};
  _tabs->onSelect.Add(this, &Self::OnToggleCatalog);
  // The listeners come before the request at the end, as the answer reaches the window through
  // them.
  SocketWorker::AddProtListener<ManufactureInfoRes>(this, &Self::OnManufactureInfoRes);
  SocketWorker::AddProtListener<UnlockWeaponRes>(this, &Self::OnUnlockWeaponRes);
  SocketWorker::AddProtListener<client::protocol::SynCityList>(this, &Self::OnSynCityList);
  OnTopAgain.Add(this, &Self::Follow);  // a weapon that was on trial may have been unlocked
  SendInfoReq();
}

void PanelManufacture::SendInfoReq() { AskForState<ManufactureInfoReq, ManufactureInfoRes>(this, {_factory}); }

void PanelManufacture::Follow() { FollowState<ManufactureInfoReq, ManufactureInfoRes>(this, {_factory}, _isLost); }

/// An upgrade brings new weapons, also while the window is open.
void PanelManufacture::Frame() {
  if (_watch.HasLeft(_factory, *this)) return OnClose();
  const auto factory = KindOfBuilding(_factory);
  if (!_data || !factory) return;
  // The exchange stores the current level and returns the one of the last frame. The first time
  // there is none, so the level is compared with itself and nothing is sent; a step from 2 to 3
  // sends one request.
  if (std::exchange(_level, factory->level).value_or(factory->level) != factory->level) Follow();
}

void PanelManufacture::OnManufactureInfoRes(const ManufactureInfoRes::Data& reply) {
  // The listener isn't bound to one arsenal, so a reply about another one is dropped here.
  if (reply.factoryId != _factory) return;
  _isLost = false;
  _data = reply;
  _content->SetActive(true);
  _tips->SetActive(ActorKinds::IsMyId(_factory.owner));
  UpdateCatalog();
  UpdateInfo();
  UpdateQueue();
}

// Works on a copy, so that money and people don't end up among the goods of the stored reply.
Stocks PanelManufacture::Held() const {
  Stocks held = _data->ress.Copy();
  held.Set(Good::MONEY, _data->money);
  held.Set(Good::PEOPLE, _data->people);
  return held;
}

int64_t PanelManufacture::GetTechFreeTime(int32_t id) const {
  const FreeLimitTechData* period = _data->freeLimitTechs.Find(id);
  // A period that has run out counts as not free, even while the stored reply still lists it.
  return period && GameLobbyManager::ServerTime() < period->endTime ? period->endTime : 0;
}

void PanelManufacture::OnToggleCatalog(int) {
  if (!_data) return;
  // UpdateCatalog sorts anew when the number of places differs from that of the weapons. Two tabs
  // with 12 weapons each would look alike to it, so the places of the old tab have to go first.
  _places = {};
  UpdateCatalog();
  _catalogPane->ResetPosition();
}

// With the places emptied first, the answer finds a different count in UpdateCatalog and sorts the
// cards again.
void PanelManufacture::RebuildCatalog() {
  _places = {};
  Follow();
}

/// Weapons that can be made come first, then those to be unlocked, then those that need a higher level of the arsenal.
void PanelManufacture::SortCatalog() {
  // The tuple compares the rank first, then the level that the weapon needs, then its id, so that
  // equal weapons still get a fixed order. An unmet build condition gives 2 even if the weapon is
  // locked too.
  std::ranges::sort(_infos, {}, [this](const CreateUnitInfo& weapon) {
    const int rank = LacksCondition(weapon, UnLockType::build) ? 2 : LacksCondition(weapon, UnLockType::armamentLock);
    return std::tuple(rank, AmountOf(_needFactoryLevelDic, weapon.goodsId), weapon.goodsId);
  });
  _places = {};
  for (int32_t place = 0; const CreateUnitInfo& weapon : _infos) _places.Set(weapon.goodsId, place++);
}

void PanelManufacture::UpdateCatalog() {
  const int tab = _tabs->Selected();
  const List<CreateUnitInfo>& listed = tab == AIR ? _data->airList : tab == NAVY ? _data->navyList : _data->amyList;
  _infos.assign(listed.begin(), listed.end());
  if (_places.Size() != _infos.size()) SortCatalog();
  // The list was just copied in the order of the reply, so the kept places are applied each time,
  // also when no new sort was needed.
  std::ranges::sort(_infos, {}, [this](const CreateUnitInfo& weapon) { return AmountOf(_places, weapon.goodsId); });
  const Stocks held = Held();
  // Row n shows entry n of _infos. The click handlers turn a card back into its weapon by that
  // index, so _infos mustn't change without filling the rows again.
  FillRows<PanelManufactureItem>(_typeProto->Parent(), _typeProto, _infos, [&](auto& card, const CreateUnitInfo& info) {
    card.SetData(info, GetTechFreeTime(info.goodsId) > 0, held);
  });
  _nothing->SetActive(_infos.empty());
  WatchFreeTimes();
}

/// Schedules a new request for the moment after the first free period of these weapons.
void PanelManufacture::WatchFreeTimes() {
  int64_t first = INT64_MAX;
  for (const CreateUnitInfo& weapon : _infos) {
    if (const int64_t end = GetTechFreeTime(weapon.goodsId)) first = std::min(first, end);
  }
  if (first == INT64_MAX) return;
  // This runs with each update of the cards; without the cancelling, calls from earlier updates
  // would pile up and each send a request.
  CancelCalls(&Self::RebuildCatalog);
  // The times are in milliseconds and the delay in seconds. The added second makes up for the
  // fraction lost in the division: 2500 left gives 2 + 1 = 3 seconds, just after the end.
  CallLater(&Self::RebuildCatalog, static_cast<float>((first - GameLobbyManager::ServerTime()) / 1000 + 1));
}

void PanelManufacture::UpdateInfo() {
  const auto show = [this](Label& label, int32_t goods) {
    const int32_t* amount = _data->ress.Find(goods);
    // A good that the reply doesn't list shows dashes, to tell it from a stock of 0.
    label.SetText(amount ? ToText(*amount) : "--");
  };
  _lbMoney->SetText(ToText(_data->money));
  show(*_lbSteel, Good::STEEL);
  show(*_lbOil, Good::OIL);
  show(*_lbRubber, Good::RUBBER);
  show(*_lbRareMetal, Good::RARE_METAL);
}

void PanelManufacture::UpdateQueue() {
  QueueState state = QueueState::Of(_factory, _data->queueinfo);
  state.connected = _data->queueinfo.disconnect == 1;
  for (QueueItemData& entry : state.dataList) {
    entry.name = NameOfGoods(entry.id);
    entry.iconName = IconNameOfGoods(entry.id);
    entry.isFree = GetTechFreeTime(entry.id) > 0;
  }
  _queue->SetData(std::move(state));
}

void PanelManufacture::SetViewPosition(int32_t id) {
  if (!std::exchange(_hasLockedPosition, true)) Run(LockPosition(id));
}

// Waits for the first reply and for the tab of the army, then looks for the card by the name that
// PanelManufactureItem::SetData gives it. If no card has that name, nothing moves.
Task PanelManufacture::LockPosition(int32_t id) {
  while (!_data || _tabs->Selected() != ARMY) co_await NextFrame();
  co_await NextFrame();  // until the cards are laid out
  const auto card = _typeProto->Parent()->Find(std::to_string(id));
  if (!card) co_return;
  const Object& pane = _catalogPane->GetObject();
  // Moves by the distance from the card to the middle of the visible area: with the middle at -200
  // and the card at -650, by 450.
  _catalogPane->Move({0, pane.Get<Panel>()->ClipBox().Center().y - pane.ToLocal(card->WorldPosition()).y});
  _catalogPane->Restrict(true);
}

void PanelManufacture::OnCatalogClick(Ref<Object> card) {
  const CreateUnitInfo& info = _infos.at(RowOf(card).value());
  // Copied, since the callbacks below run later, when a reply may have replaced the contents of
  // _infos that info refers to.
  const int32_t weaponId = info.goodsId;
  const WeaponHindrance hindrance = WeaponHindrance::Of(info);
  if (hindrance.isLocked) {
    const auto unlock = [this, weaponId] {
      Request<UnlockWeaponReq, UnlockWeaponRes>(this, {_factory, weaponId})
          .Always([](const UnlockWeaponRes::Data&) {})  // the listener has got it
          .Else([this](int32_t) { SendInfoReq(); });
    };
    OpenPopup<PanelManufactureUnlockConfirm>({.isDimming = false})->SetData(weaponId, Held(), {this, unlock});
    return;
  }
  const auto factory = KindOfBuilding(_factory);
  if (!factory) return SendInfoReq();  // it was lost meanwhile, as the answer says
  const auto order = [this, weaponId](bool needOpenTech, int32_t num) { OnBuildCallback(weaponId, needOpenTech, num); };
  OpenPopup<PanelWeaponCountBox>({.isDimming = false})
      ->Init({weaponId, hindrance, info.currnum, GetOrderLimit(factory->weaponType, factory->level, weaponId),
              LargestNewTroop(_factory, weaponId), Held(), info.time, GetTechFreeTime(weaponId), _factory},
             {this, order});
}

void PanelManufacture::OnShowDetail(Ref<Object> button) {
  OpenPopup<PanelActorDetail_Single>()->Init(_infos.at(RowOf(button).value()).goodsId, true);
}

void PanelManufacture::OnBuildCallback(int32_t weaponId, bool needOpenTech, int32_t num) {
  // Nothing is ordered in this case; the technology window opens, and its callback has the cards
  // fetched and sorted again.
  if (needOpenTech) {
    PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btTech, {this, &Self::RebuildCatalog}, num);
    return;
  }
  Order<ManufactureReq, ManufactureInfoRes>(this, {_factory, {WEAPON_GOODS}, weaponId, num}, &Self::SendInfoReq);
  Monitor::ProduceWeapon(weaponId);
}

void PanelManufacture::OnItemCancel(const QueueItemData& entry) {
  // The index goes along with the id, which alone couldn't tell two orders for the same weapon
  // apart.
  Order<CancelQueueReq, ManufactureInfoRes>(this, {_factory, {WEAPON_GOODS}, entry.id, entry.index},
                                            &Self::SendInfoReq);
  Monitor::CancelProduceWeapon(entry.id);
}

/// The reply has no new state, so the lock and the price are taken off here.
void PanelManufacture::OnUnlockWeaponRes(const UnlockWeaponRes::Data& reply) {
  if (reply.code != 0 || !_data) return;
  for (List<CreateUnitInfo>* listed : {&_data->amyList, &_data->airList, &_data->navyList}) {
    const auto weapon = std::ranges::find(*listed, reply.weaponId, &CreateUnitInfo::goodsId);
    if (weapon == listed->end()) continue;
    const auto lock = std::ranges::find(weapon->conditions, UnLockType::armamentLock,
                                        [](const UnLockCondition& each) { return each.type.value; });
    // Only the lock goes. Other unmet conditions stay, so the weapon may still need a level or a
    // technology.
    if (lock != weapon->conditions.end()) weapon->conditions.RemoveAt(lock - weapon->conditions.begin());
    break;
  }
  for (const auto& [goods, amount] : GetUnlockCost(reply.weaponId)) {
    // Money is kept apart from the other goods, and a good that isn't in the stock is skipped. The
    // change has to be made in _data, because Held returns a copy.
    if (int32_t* held = goods == Good::MONEY ? &_data->money : _data->ress.Find(goods)) *held -= amount;
  }
  UpdateInfo();
  UpdateCatalog();
  // Comes after UpdateCatalog, which refills the cards and could end the effect on a card that
  // changes its weapon. A weapon of another tab has no card here and gets no effect.
  if (const auto card = _typeProto->Parent()->Find(std::to_string(reply.weaponId))) {
    card->Get<PanelManufactureItem>()->Unlock();
  }
}

void PanelManufacture::OnClose() { ClosePopup(this); }

}  // namespace kx
