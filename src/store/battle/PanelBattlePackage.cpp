/*
 * Shows one capital package with its rewards, price and time left, and sends the order to unlock
 * it. Both the query in Shown and the order are answered by L2CGiftNewRep, so
 * OnRecvBattlePackageInfo is where the window's state is taken from the server. It stores the
 * reply, lets CheckPackageData put another package in its place where the capital's level has
 * none, and then has InitUI draw everything from the stored fields. InitUI runs again when the
 * countdown ends, without a new reply. The static functions read the config tables and need no
 * open window.
 */
#include "store/battle/PanelBattlePackage.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "base/format.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "config/kinds.hpp"
#include "config/store.hpp"
#include "events/PanelEvents.hpp"
#include "events/rewards.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

using namespace ls::protocol::bubble;

COMPONENT(PanelBattlePackage) {
  Bind<&Self::_rootNode, &Self::_nothing, &Self::_objUnlockBtn, &Self::_rewardItems, &Self::_rewardItem,
       &Self::_lblUnlockBtn, &Self::_lblLevel, &Self::_lblPriceOrig, &Self::_lblPriceNow, &Self::_lblCountDown,
       &Self::_lblTip, &Self::_lblName, &Self::_unlockIcon, &Self::OnClickUnlockBtn>(type);
}

// The tables.

const path::BattlefieldGiftpackage* PanelBattlePackage::GetRewardConf(int32_t rewardId) {
  const auto* conf = ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldGiftpackage>().Get(rewardId);
  if (!conf) Log::Error("cannot find conf in battlefieldgiftpackage {}", rewardId);
  return conf;
}

// The table's time limit is in seconds, and an unknown id counts as a limit of 0, so the start
// itself comes back. The factor is 64 bits wide because 30 days, or 2,592,000 seconds, make
// 2,592,000,000 milliseconds, more than a signed 32-bit number holds.
int64_t PanelBattlePackage::GetEndTime(int32_t rewardId, int64_t timeBegan) {
  const auto* conf = GetRewardConf(rewardId);
  return timeBegan + (conf ? conf->timeLimit : 0) * int64_t{1000};
}

// Relies on the order of the rows, since it takes the scene's first row after the one with
// curLevel. With rows for levels 3, 6 and 10, level 6 gives the gift of level 10, while 10 itself
// and a level without a row, such as 4, give nothing.
std::optional<int32_t> PanelBattlePackage::TryGetNextLevel(int32_t sceneID, int32_t curLevel) {
  bool isNext = false;
  for (const auto& offer : ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldGiftpackagenew>()) {
    if (offer.sceneId != sceneID) continue;
    if (isNext) return offer.giftId;
    isNext = offer.capitalLevel == curLevel;
  }
  return {};
}

/// Where the capital's level has no package, the nearest below it is shown, or else the nearest above.
void PanelBattlePackage::CheckPackageData() {
  constexpr int32_t MAX_LEVEL = 50;
  const auto& offers = ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldGiftpackagenew>();
  const int32_t scene = GameLobbyManager::CurrentBattlefield();
  if (offers.Get(_myCapitalLv, scene)) {
    _packageState = ePackageState::Curr;
    return;
  }
  const path::BattlefieldGiftpackagenew* offer = nullptr;
  const int32_t own = std::clamp(_myCapitalLv, 0, MAX_LEVEL);
  // With packages at levels 5 and 10, a capital of level 7 tries 7, 6 and 5 and ends as Past. A
  // capital of level 3 finds nothing down to 1, goes on with 4 and 5, and ends as Future.
  for (int32_t level = own; level >= 1 && !offer; --level) offer = offers.Get(level, scene);
  for (int32_t level = own + 1; level < MAX_LEVEL && !offer; ++level) offer = offers.Get(level, scene);
  if (!offer) return;
  _packageCapitalLevel = offer->capitalLevel;
  _rewardId = offer->giftId;
  _packageState = offer->capitalLevel < _myCapitalLv ? ePackageState::Past : ePackageState::Future;
  // A past package keeps the end time and the bought flag of the reply. For a future one both are
  // cleared, so that the reply's countdown isn't shown for it.
  if (_packageState == ePackageState::Past) return;
  _endTime = 0;
  _isBought = false;
}

// The offer.

void PanelBattlePackage::Start() {
  SocketWorker::AddProtListener<L2CGiftNewRep>(this, &Self::OnRecvBattlePackageInfo);
  OnTopAgain.Add(this, &Self::Shown);
}

/// What unlocks it may have been bought elsewhere since, and diamonds stand in only for what is missing.
void PanelBattlePackage::Shown() { Request<L2CGiftNewReq, L2CGiftNewRep>(this, {}, {.isRepeated = true}); }

void PanelBattlePackage::OnRecvBattlePackageInfo(const L2CGiftNewRep::Data& info) {
  PanelEvents::TryUpdateRedOnMainUI(PanelEvents::BattlePackage, false);
  if (const auto head = PanelCharacterHead::Instance()) head->SetIsCheckGift(false);
  if (info.success && info.giftId > 0)
    UIManager::ShowErrorMessage(Localization::Get("PanelBattlePackage_UnlockSuccess"), true);
  _packageCapitalLevel = _myCapitalLv = info.level;
  _rewardId = info.giftId;
  _ownConsumeInfo = info.goodsMap;
  _isBought = info.buyType;
  // The reply's startTime is used as the milliseconds still to go: 90,000 puts the end 90 seconds
  // after the present game time. This has to come before CheckPackageData, which may reset the
  // end.
  _endTime = World::Current().GameTime() + static_cast<double>(info.startTime / 1000);
  CheckPackageData();
  InitUI();
}

// Rounded to whole seconds, so less than half a second counts as 0. The callers treat a result
// below 1 as over.
double PanelBattlePackage::SecondsLeft() const { return std::nearbyint(_endTime - World::Current().GameTime()); }

int32_t PanelBattlePackage::Owned(int32_t goods) const {
  const int32_t* count = _ownConsumeInfo.Find(goods);
  return count ? *count : 0;
}

void PanelBattlePackage::InitUI() {
  const auto* conf = GetRewardConf(_rewardId);
  _rootNode->SetActive(conf != nullptr);
  _nothing->SetActive(!conf);
  if (!conf) return;
  PanelPart_Reward::Fill(_rewardItems, _rewardItem, ParseRewards(conf->goods, ";"));
  _lblName->SetText(conf->name);
  _lblLevel->SetText(std::to_string(_packageCapitalLevel));
  _lblTip->SetText(Format(Localization::Get("PanelEvents_Tab_BattlePackageExplain"), _packageCapitalLevel));
  const int32_t own = Owned(conf->itemId);
  _unlockIcon->SetTexture(GoodsManager::GetGoodsTexture(conf->itemId));
  _lblPriceNow->SetText(Format(own >= conf->itemNum ? "{0}/{1}" : "[ff0000]{0}[-]/{1}", own, conf->itemNum));
  _lblPriceOrig->SetText(std::to_string(conf->fake));
  ShowUnlockButton();
  TryRefreshPackageRedUI();
  TryBeginTimeLeftCountDown();
}

void PanelBattlePackage::ShowUnlockButton() {
  // The first case that fits gives the text, so a package that was bought and has since run out
  // still reads as bought.
  const bool isFuture = _packageState == ePackageState::Future, isOver = SecondsLeft() < 1;
  _lblUnlockBtn->SetText(Localization::Get(isFuture    ? "PanelBattlePackage_Unlocked"
                                           : _isBought ? "PanelBattlePackage_Bought"
                                           : isOver    ? "PanelBattlePackage_TimeOut"
                                                       : "PanelBattlePackage_Unlock"));
  GameUtils::SetButtonState(_objUnlockBtn, !isFuture && !_isBought && !isOver);
}

void PanelBattlePackage::TryRefreshPackageRedUI() {
  if (!GameUtils::IsInBattle()) return;
  // A package that stands in for a missing level has a _packageCapitalLevel other than the
  // player's, so it leaves the dot off.
  const bool isRed = _packageCapitalLevel == _myCapitalLv && !_isBought && SecondsLeft() >= 1;
  PanelEvents::TryUpdateRedOnMainUI(PanelEvents::BattlePackage, false);
  if (const auto events = PanelEvents::Instance()) events->UpdateRed(PanelEvents::BattlePackage, isRed);
}

void PanelBattlePackage::TryBeginTimeLeftCountDown() {
  const double seconds = SecondsLeft();
  _lblCountDown->GetObject().Parent()->SetActive(seconds >= 1);
  // InitUI is also the callback of the countdown, so at the end of the time this branch stops the
  // label instead of starting another round.
  if (seconds < 1) return Countdown::Stop(_lblCountDown);
  Countdown::Start(_lblCountDown, _endTime - World::Current().GameTime(), {this, &Self::InitUI});
}

void PanelBattlePackage::OnClickUnlockBtn() {
  const path::BattlefieldGiftpackage& conf = *GetRewardConf(_rewardId);
  const int32_t item = conf.itemId, count = conf.itemNum, own = Owned(item), missing = count - own;
  // The id, the goods and the count are copied at the click, because the cost box may be confirmed
  // after a new reply has changed _rewardId.
  const auto unlock = [this, giftId = _rewardId, item, count](const Map<int32_t, int32_t>& paid) {
    Request<GiftPackageNewBuyReq, L2CGiftNewRep>(this, {giftId, paid}).Else([this](int32_t) { Shown(); });
    Monitor::Use(item, count);
    GameLobbyManager::RemindMap.Set(lobby::protocol::common::RemindKey::MessageNotice, false);
  };
  if (missing <= 0) return unlock({{item, count}});

  const auto* ware = ResourceLoader::ConfigSets().GetConfig<path::TLobbyShop>().Get(item);
  if (!ware) return UIManager::ShowErrorMessage(Localization::Get("PanelBattlePackage_NotSold"));
  // With 10 needed, 4 owned and a price of 50, 6 are missing and cost 300 diamonds. The order then
  // pays with the 4 owned goods and the 300 diamonds.
  const int32_t price = ware->originalPrice, cost = price * missing;
  UIManager::ShowDiamondCostBox(Format(Localization::Get("PanelBattlePackage_DiamondPurchaseTip"), missing), cost,
                                {this, [=] {
                                   Monitor::Purchase(item, missing, price);
                                   unlock({{item, own}, {Good::DIAMONDS, cost}});
                                 }});
}

}  // namespace kx
