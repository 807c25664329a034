/*
 * Keeps a server-sent queue on screen, counts down its first entry and sells early finishing for
 * crystals. Each new state enters through SetData, which compares it with the old one, replaces
 * it, restarts the countdown and refills the rows. Nothing is removed locally: when time runs out
 * or a purchase is answered, the owner is called back and is expected to bring the next state. A
 * purchase goes from click to price request, price box, confirmation and finishing request, and
 * the queue may change at each pause. So _headNumber, _isMovingUp and the entry's place and id are
 * checked again before anything is sent.
 */
#include "troops/queue/PanelQueue.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/device/AudioManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "mission/tutorial/BuildListReqHandle.hpp"
#include "protocol/ls/army.hpp"
#include "resources/Localization.hpp"
#include "store/vip/VipBonus.hpp"
#include "troops/production.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/UIQueueProcesses.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

using namespace ls::protocol::quick;
using Purchase = Monitor::PurchaseType;

/// The keys of the questions about a queue, and the name of a payment for it in analytics.
struct QueueWords {
  std::string_view finishOne, finishAll;
  Purchase purchase = Purchase::None;
  // Stands for the kinds whose case in WordsOf names no cancel text, such as Armament and
  // Supplies.
  std::string_view cancel = "MANUFACTURE_CANCEL_QUEUE_CONFIRM";
};

// Members that a case leaves out keep their defaults. A kind without a case gets empty questions
// and Purchase::None, but still the general cancel text.
QueueWords WordsOf(QuickType kind) {
  switch (kind) {
    case QuickType::ArmyForm:
      return {"FORM_TROOP_SINGLE_QUICK_DIAMOND_COST", "FORM_TROOP_ALL_QUICK_DIAMOND_COST", Purchase::finishTrain,
              "FORM_TROOP_CANCEL_QUEUE_CONFIRM"};
    case QuickType::ArmySupply:
      return {"TROOP_INFO_FILL_UP_DIAMOND_COST", "TROOP_INFO_FILL_UP_ALL_QUICK", Purchase::finishSupply,
              "TROOP_INFO_FILL_UP_CANCEL_QUEUE_CONFIRM"};
    case QuickType::ArmyAugment:
      return {"TROOP_INFO_LEVEL_UP_DIAMOND_COST", "TROOP_INFO_LEVEL_UP_ALL_QUICK", Purchase::finishArmament,
              "TROOP_INFO_LEVEL_UP_CANCEL_QUEUE_CONFIRM"};
    case QuickType::Armament:
      return {"MANUFACTURE_SINGLE_QUICK_DIAMOND", "MANUFACTURE_ALL_QUICK_DIAMOND", Purchase::finishArmament};
    case QuickType::Supplies:
      return {"MAKE_SUPPLY_SINGLE_QUICK_DIAMOND", "MAKE_SUPPLY_ALL_QUICK_DIAMOND", Purchase::finishSupply};
    case QuickType::OfficerEquip:
    case QuickType::WeaponComp:
    case QuickType::GangGoods:
      return {"GangWorkShop_SpeedUp", "GangWorkShop_SpeedUp_All"};
    default:
      return {};
  }
}

// An empty key, as WordsOf gives for kinds without a case, yields an empty text without a lookup.
std::string Question(std::string_view key, const std::string& name = {}) {
  return key.empty() ? "" : Format(Localization::Get(key), name);
}

}  // namespace

// The server sends milliseconds, and curTime is what is left of the first entry: a curTotalTime of
// 60000 with a curTime of 45000 gives a passTime of 15 seconds. Each entry gets the first one's
// cost, which does no harm because the countdown reads only the front.
QueueState QueueState::Of(const MapObjId& buildId, const ls::protocol::army::QueueInfo& info) {
  // The cast comes before the division, so that 1500 becomes 1.5 and not 1.
  const auto seconds = [](int64_t milliseconds) { return static_cast<float>(milliseconds) / 1000; };
  QueueState state{buildId, {}, seconds(info.curTotalTime - info.curTime), seconds(info.totalTime), info.maxQueueCount};
  // The list of numbers may be shorter than that of goods; an entry without one is kept and gets
  // 0.
  for (size_t i = 0; i < info.buildList.Size(); ++i) {
    state.dataList.push_back({.id = info.buildList[i],
                              .num = i < info.buildListNum.Size() ? ToInt(info.buildListNum[i]) : 0,
                              .costTime = seconds(info.curTotalTime)});
  }
  return state;
}

COMPONENT(PanelQueue) {
  Bind<&Self::_quickType, &Self::_dragPanel, &Self::_grid, &Self::_allQuickBtn, &Self::_vipBonus, &Self::_empty,
       &Self::_countValueLabel, &Self::_totalTimeValueLabel, &Self::_quickTipsLabel, &Self::OnAllQuickBtnClick>(type);
}

void PanelQueue::Wake() {
  // Lobby kinds can't request prices here either, since both click handlers return early for them.
  if (IsLobbyQuick()) return;
  SocketWorker::AddProtListener<SingleDiamondRes>(this, &Self::OnSingleQuickDiamondRes);
  SocketWorker::AddProtListener<AllDiamondRes>(this, &Self::OnAllQuickDiamondRes);
  SocketWorker::AddProtListener<QuickQueueSingleRes>(this, &Self::OnQuickRes<QuickQueueSingleRes::Data>);
  SocketWorker::AddProtListener<QuickQueueAllRes>(this, &Self::OnQuickRes<QuickQueueAllRes::Data>);
}

void PanelQueue::SetData(QueueState state) {
  // Finished entries leave at the head, so the entry whose price is being shown moves up. New entries come at the end.
  const auto gone = static_cast<int32_t>(std::ssize(_state.dataList) - std::ssize(state.dataList));
  // When five entries become three, the one at place 4 is now at 2. If it has left itself, its
  // place turns negative, and FindEntry refuses it on confirmation.
  if (_quickItem && gone > 0) _quickItem->index -= gone;
  // This must precede the replacement of _state and the new countdown, because it reads the old
  // list and the time that the old countdown has run.
  if (HasMovedUp(state)) ++_headNumber;
  _isMovingUp = false;
  const bool wasEmpty = _state.dataList.empty();

  _state = std::move(state);
  // A negative value would make the countdown longer than the entry's whole cost.
  _state.passTime = std::max(0.0f, _state.passTime);
  if (_state.maxQueueSize > 0) _maxCount = _state.maxQueueSize;
  for (int32_t index = 0; QueueItemData & entry : _state.dataList) entry.index = index++;
  RestartCountdown();

  // It is set again only by a row at place 0, so below this a null _head means that the queue is
  // empty.
  _head = {};
  FillRows<PanelQueueItem>(_grid, _grid->Child(0), _state.dataList,
                           [this](PanelQueueItem& row, const QueueItemData& entry) {
                             row.SetData(entry);
                             // The last number stays with an entry when the one before it
                             // finishes: 3 + 2 is 5, and after the move 4 + 1 is 5 again.
                             StandFor(row.GetObject(), entry.id, entry.num, _headNumber + entry.index);
                             if (entry.index == 0) _head = &row;
                           });
  // Later updates leave the scroll position where the player has put it.
  if (wasEmpty) _dragPanel->ResetPosition();
  _empty->SetActive(!_head);
  _allQuickBtn->SetActive(CanQuick());
  _allQuickBtn->Get<Button>()->SetEnabled(bool(_head));
  _quickTipsLabel->SetText(_head ? Localization::Get(CanQuick() ? "QUEUE_QUICK_TIPS" : "QUEUE_CANNOT_QUICK_TIPS") : "");
  ShowCount();
  ShowTimes();
}

const QueueItemData* PanelQueue::FindEntry(int32_t index, int32_t id) const {
  if (index < 0 || index >= std::ssize(_state.dataList)) return nullptr;
  const QueueItemData& entry = _state.dataList[index];
  return id == 0 || entry.id == id ? &entry : nullptr;
}

// Equal id and number don't prove that it is the same order, so the time decides. If 60 seconds
// should have passed and the new state says 1, then 1 + 2 < 60 and another order has begun; at 59
// it is still the same one. An empty list on either side counts as a move.
bool PanelQueue::HasMovedUp(const QueueState& state) {
  constexpr float DELAY = 2;  // answers are under way for up to so many seconds
  if (_state.dataList.empty() || state.dataList.empty()) return true;
  const QueueItemData &shown = _state.dataList.front(), &first = state.dataList.front();
  const float passed = _state.passTime + UIQueueProcesses::Instance()->GetProcessPassTime(this);
  return first.id != shown.id || first.num != shown.num || state.passTime + DELAY < passed;
}

/// Does nothing while the server still lists an entry whose time is over: its owner would be called again and again.
void PanelQueue::RestartCountdown() {
  const QueueItemData* finished = _lastFinishedId ? FindEntry(0, *_lastFinishedId) : nullptr;
  // The next order may be of the same goods, so the id isn't enough. With a cost of 30, a passTime
  // of 30 means the finished entry, and 0 its successor.
  const bool isStillThere = finished && _state.passTime >= finished->costTime;
  // The exchange clears the id as it tests it, so the sound plays once, when the finished entry
  // has really gone.
  if (!isStillThere && std::exchange(_lastFinishedId, {})) AudioManager::Play("menu_progress_end");

  UIQueueProcesses& processes = *UIQueueProcesses::Instance();
  if (_state.dataList.empty() || !_state.connected) {
    processes.RemoveProcess(this);
  } else if (!isStillThere) {
    processes.AddProcess(this, _state.dataList.front().costTime - _state.passTime, [this] { OnProgressFinished(); });
  }
}

// The entry stays in the list. Both marks are set before the owner is called, because the state it
// fetches comes back through SetData, which reads the id and clears _isMovingUp. The list can't be
// empty here, since SetData removes the countdown of an empty queue.
void PanelQueue::OnProgressFinished() {
  _lastFinishedId = _state.dataList.front().id;
  _isMovingUp = true;
  onProgressFinished();
}

/// A base fills up and trains troops in its own places alone.
bool PanelQueue::HasVipPlaces() const {
  return Kind() != QuickType::ArmySupply && Kind() != QuickType::ArmyAugment &&
         ActorKinds::IsMyId(_state.buildId.owner) && !GameLobbyManager::IsHideVip();
}

void PanelQueue::ShowCount() {
  // The bonus isn't added to the limit, which the owner must pass with the bonus included. It only
  // colours it: 3 entries of 12 read "3/[66CC00]12[-]".
  const int32_t bonus = HasVipPlaces() ? VipQueueBonus() : 0;
  const char* format = _maxCount == NO_LIMIT ? "{0}" : bonus > 0 ? "{0}/[66CC00]{1}[-]" : "{0}/{1}";
  _countValueLabel->SetText(Format(format, static_cast<int32_t>(_state.dataList.size()), _maxCount));
  _vipBonus->Show(bonus);
}

void PanelQueue::Frame() {
  if (_head) ShowTimes();
}

void PanelQueue::ShowTimes() {
  const float passed = UIQueueProcesses::Instance()->GetProcessPassTime(this);
  // Rounded up, so that 69.5 seconds show as 70, and 0 appears only when nothing is left.
  const auto total = static_cast<int32_t>(std::ceil(std::max(0.0f, _state.totalTime - passed)));
  _totalTimeValueLabel->SetText(InRed(GetDurationStr(total), !_state.connected));
  // While the work is interrupted, the first row keeps the blank time and empty bar from its own
  // SetData.
  if (!_head || !_state.connected) return;
  // Capped at the whole, because the countdown may run on while the next state is awaited: 15 + 50
  // of 60 gives 60, with 0 left. An entry that costs no time gets a full bar instead of a division
  // by zero.
  const float whole = _state.dataList.front().costTime, done = std::min(whole, _state.passTime + passed);
  _head->RefreshProgress(whole - done, whole > 0 ? done / whole : 1);
}

std::string PanelQueue::GetDurationStr(int32_t duration) { return UtilityTools::SetTimeText(duration); }

/// What the player has pressed isn't what he has seen there, or won't be when the server hears of it.
void PanelQueue::TellOfMove() {
  constexpr int32_t QUEUE_HAS_MOVED = 1301;
  ErrCodeManager::ShowServerError(QUEUE_HAS_MOVED, false);
  onQuickFinished();
}

void PanelQueue::OnItemCancelBtnClick(int32_t index) {
  if (_isMovingUp) return TellOfMove();
  // A copy, since SetData may replace the list while the question is open.
  const QueueItemData entry = _state.dataList.at(index);
  // Only the first entry, whose work has begun, needs a confirmation.
  if (entry.index != 0) return onItemCancelBtnClick(entry);
  const auto cancel = [this, entry, head = _headNumber, count = _state.dataList.size()] {
    // Orders added behind don't matter, so a growth from 3 to 4 passes. A smaller count or another
    // head means that the place may now hold something else.
    const bool isStillThere = _headNumber == head && _state.dataList.size() >= count && !_isMovingUp;
    isStillThere ? onItemCancelBtnClick(entry) : TellOfMove();
  };
  UIManager::Confirm({.title = Localization::Get("MESSAGE_BOX_TITLE"),
                      .text = Question(WordsOf(Kind()).cancel, entry.name),
                      .buttons = {Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel")}},
                     {this, cancel});
}

void PanelQueue::OnItemClick(int32_t index) {
  if (!CanQuick() || IsLobbyQuick()) return;
  if (_isMovingUp) return TellOfMove();
  const QueueItemData& entry = _state.dataList.at(index);
  Request<QuickQueueSingleDiamondReq, SingleDiamondRes>(this, {_state.buildId, entry.index, entry.id, {_quickType}});
}

// Only the price is handled here. Answers for another kind, another building or an entry no longer
// at that place are dropped without a message.
void PanelQueue::OnSingleQuickDiamondRes(const SingleDiamondRes::Data& price) {
  const QueueItemData* entry = FindEntry(price.index, price.id);
  if (price.qucickFunction.type != _quickType || IsOfOther(price.buildId, _state.buildId) || !entry) return;
  _quickItem = *entry;
  // A price of 50 with 30 crystals owned gives 20. With 80 owned it is -30, which OnQuickRes
  // raises to 0.
  _quickCost = price.diamond - GameUtils::CrystalNum();
  UIManager::ShowCrystalCostBox(Question(WordsOf(Kind()).finishOne, _quickItem->name), price.diamond,
                                {this, &Self::OnSingleQuickConfirm});
}

void PanelQueue::OnSingleQuickConfirm() {
  // Taken out at once, so one price box can pay only once. Its place has been kept up to date by
  // SetData.
  const auto entry = std::exchange(_quickItem, {});
  if (!entry || !FindEntry(entry->index, entry->id) || _isMovingUp) return TellOfMove();
  Finish<QuickQueueSingleReq, QuickQueueSingleRes>({_state.buildId, entry->index, entry->id, {_quickType}});
}

void PanelQueue::OnAllQuickBtnClick() {
  if (_state.dataList.empty() || IsLobbyQuick()) return;
  if (!GameLobbyManager::IsTeachBattle) {
    Request<QuickQueueAllDiamondReq, AllDiamondRes>(this, {_state.buildId, {_quickType}});
    return;
  }
  // A teaching battle asks the server for no price: the box shows 0, with the text for forming
  // troops whatever the kind.
  UIManager::ShowCrystalCostBox(Question(WordsOf(QuickType::ArmyForm).finishAll), 0, {this, &Self::OnAllQuickConfirm});
}

void PanelQueue::OnAllQuickDiamondRes(const AllDiamondRes::Data& price) {
  if (price.qucickFunction.type != _quickType || IsOfOther(price.buildId, _state.buildId)) return;
  _quickCost = price.diamond - GameUtils::CrystalNum();
  // At an alliance's building fellow officers may order more meanwhile, which this price isn't for.
  const auto pay = [this, head = _headNumber, count = std::ssize(_state.dataList)] {
    // Moves of the head are added back, so finished entries don't hide new ones. From 3 entries,
    // one finished and one added gives 3 + 1 > 3, a refusal; one finished alone gives 2 + 1, which
    // may be paid.
    const bool hasGrown = std::ssize(_state.dataList) + _headNumber - head > count;
    hasGrown ? TellOfMove() : OnAllQuickConfirm();
  };
  UIManager::ShowCrystalCostBox(Question(WordsOf(Kind()).finishAll), price.diamond, {this, pay});
}

void PanelQueue::OnAllQuickConfirm() {
  if (!GameLobbyManager::IsTeachBattle)
    return Finish<QuickQueueAllReq, QuickQueueAllRes>({_state.buildId, {_quickType}});
  AudioManager::Play("menu_pay");
  BuildListReqHandle::diamondSpend();
}

/// The listener tells the result. When none comes, the owner asks for the queue as after a success.
template <class Req, class Rep>
void PanelQueue::Finish(typename Req::Data data) {
  Request<Req, Rep>(this, std::move(data)).Always([](const typename Rep::Data&) {}).Else([this](int32_t) {
    onQuickFinished();
  });
}

// Serves the answers for one entry and for all, which share the fields read here. After a refusal
// only the error is shown: the owner isn't called and no purchase is counted.
template <class Result>
void PanelQueue::OnQuickRes(const Result& result) {
  if (result.qucickFunction.type != _quickType) return;
  if (result.retCode != 0) return ErrCodeManager::ShowServerError(result.retCode, false);
  AudioManager::Play("menu_pay");
  onQuickFinished();
  Monitor::Purchase(WordsOf(Kind()).purchase, 1, std::max(0, _quickCost));
}

}  // namespace kx
