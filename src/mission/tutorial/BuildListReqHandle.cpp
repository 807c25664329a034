/*
 * Keeps the stock and the queue of the tutorial's army base in one record, which is also what gets
 * saved. Order takes weapons, people and money and adds a troop to the queue; reduceTime counts
 * the queue down once a second and hands finished troops to MoveToEnterHandle through
 * DeliverFirst. When the queue is empty, FinishQueue reports the forming mission as done.
 * diamondSpend takes the same path without the waiting. In the queue, `buildList`, `buildListNum`
 * and `queueinfoLevel` run in parallel, so they must grow and shrink together.
 */
#include "mission/tutorial/BuildListReqHandle.hpp"

#include "config/kinds.hpp"
#include "mission/tutorial/LogicSynMissionDataReqHandle.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/state_handlers.hpp"

namespace kx {

using ls::protocol::army::StockInfoRep;

namespace {

/// The price of one man, vehicle or gun.
struct FormingPrice {
  int32_t weapon, money, people;
};
constexpr FormingPrice FORMING_PRICES[] = {
    {Kind::RIFLEMEN, 708, 332}, {Kind::STUART, 859, 316}, {Kind::FIELD_GUN, 656, 314}, {Kind::BOFORS, 677, 264}};

constexpr int64_t QUEUE_TICK = 1000, FORMING_TIME = 480'000;  // milliseconds; the same for a troop of any size

}  // namespace

void BuildListReqHandle::Wake() { _resData = {.factoryId = tutorial::FACTORY, .factoryLevel = 1}; }

/// A queue that was saved goes on.
void BuildListReqHandle::SetData(std::span<const uint8_t> bytes) {
  _resData = Decode<ls::protocol::army::BuildListRes::Data>(bytes);
  // The timer isn't part of the record, so a loaded queue would stand still without a new one.
  if (!_resData.queueinfo.buildList.IsEmpty()) _timer = Run(reduceTime());
}

void BuildListReqHandle::ProcessRequestProtocol(const SharedRecord&) {
  // SynRoleInfoHandle keeps the real amounts; those in the record are copies, brought up to date
  // for each reply.
  const auto& role = Fellow<SynRoleInfoHandle>();
  _resData.money = role.GetCurMoney();
  _resData.people = role.GetCurPeople();
  TeachBattleManager::SendProtocol<ls::protocol::army::BuildListRes>(_resData);
}

void BuildListReqHandle::AddBuildListById(int32_t id, int32_t goodNum) {
  const FormingPrice* price = std::ranges::find(FORMING_PRICES, id, &FormingPrice::weapon);
  if (price == std::end(FORMING_PRICES)) return;
  _resData.ress.Set(id, goodNum);
  // A weapon that is offered already only has its stock set, so it never gets a second entry in
  // the list.
  if (FindKind(id)) return;
  _resData.buildList.Insert(0, {.type = id,
                                .money = price->money,
                                .people = price->people,
                                .goodsId = id,
                                .goodsNum = 1,
                                .time = FORMING_TIME / QUEUE_TICK,
                                .armyLevel = 1,
                                .unLockLevel = 1});
}

const BuildListReqHandle::CreateArmyInfo* BuildListReqHandle::FindKind(int32_t type) const {
  const CreateArmyInfo* kind = std::ranges::find(_resData.buildList, type, &CreateArmyInfo::type);
  return kind == _resData.buildList.end() ? nullptr : kind;
}

void BuildListReqHandle::Order(int32_t type, int32_t count) {
  const CreateArmyInfo* kind = FindKind(type);
  int32_t* stock = kind ? _resData.ress.Find(kind->goodsId) : nullptr;
  // An unknown type leaves `stock` null and is refused here, as are a count below 1 and one above
  // the stock. Three troops' worth of RIFLEMEN weapons, ordered as a count of 3, cost 996 people
  // and 2124 money.
  if (stock && count >= 1 && count <= *stock) {
    *stock -= count;
    Fellow<SynRoleInfoHandle>().ReducePeople(kind->people * count);
    Fellow<SynRoleInfoHandle>().ReduceMoney(kind->money * count);

    auto& queue = _resData.queueinfo;
    queue.factoryId = tutorial::FACTORY;
    queue.buildList.Add(kind->goodsId);
    queue.buildListNum.Add(static_cast<float>(count));
    _resData.queueinfoLevel.Add(1);
    queue.totalTime += FORMING_TIME;
    // Only the first troop sets the current time. One that joins a running queue just adds to
    // `totalTime`, and DeliverFirst starts its countdown when its turn comes.
    if (!_timer.IsRunning()) {
      queue.curTime = queue.curTotalTime = FORMING_TIME;
      _timer = Run(reduceTime());
    }
  }
  TeachBattleManager::SendProtocol<StockInfoRep>(StockOf(tutorial::FACTORY));
}

StockInfoRep::Data BuildListReqHandle::StockOf(const MapObjId& base) const {
  return {.mapObjId = base, .queueinfo = _resData.queueinfo};
}

Task BuildListReqHandle::reduceTime() {
  auto& queue = _resData.queueinfo;
  while (!queue.buildList.IsEmpty()) {
    queue.totalTime -= QUEUE_TICK;
    queue.curTime -= QUEUE_TICK;
    // A full countdown of 480,000 falls below one tick on the 480th pass. If the world isn't
    // loaded by then, the troop stays first in the queue, and each later pass tries again.
    if (queue.curTime < QUEUE_TICK && Fellow<MoveToEnterHandle>().IsLoaded()) DeliverFirst();
    // After the last troop there is no wait, so the mission is reported in the same step.
    if (!queue.buildList.IsEmpty()) co_await Seconds(1);
  }
  FinishQueue();
}

void BuildListReqHandle::DeliverFirst() {
  auto& queue = _resData.queueinfo;
  // Must come before the removals, as it reads the first entries.
  Fellow<MoveToEnterHandle>().UpdateArmyActor(queue.buildList.First(), ToInt(queue.buildListNum.First()));
  queue.buildList.RemoveAt(0);
  queue.buildListNum.RemoveAt(0);
  _resData.queueinfoLevel.RemoveAt(0);
  queue.curTime = FORMING_TIME;
}

void BuildListReqHandle::FinishQueue() {
  // A fresh queue also clears the times, which DeliverFirst leaves at a full countdown for a troop
  // that doesn't exist.
  _resData.queueinfo = {.factoryId = tutorial::FACTORY};
  Fellow<LogicSynMissionDataReqHandle>().RunNextMission(tutorial::FORM_TROOP);
}

void BuildListReqHandle::diamondSpend() {
  const auto self = TeachBattleManager::GetTeachBattleProtocol<BuildListReqHandle>();
  if (!self) return;
  if (self->_timer.IsRunning()) {
    // Stopped before the queue is emptied; otherwise the countdown would wake to an empty queue
    // and call FinishQueue a second time.
    std::exchange(self->_timer, {}).Stop();
    while (!self->_resData.queueinfo.buildList.IsEmpty()) self->DeliverFirst();
    self->FinishQueue();
  }
  TeachBattleManager::SendProtocol<StockInfoRep>(self->StockOf(tutorial::FACTORY));
}

}  // namespace kx
