/*
 * Runs the window of tech and policy cards. Choosing a tab empties the list and asks for the
 * offers; when they come, the tree is requested, or the list is built at once if the tab's tree
 * has come before. An arriving tree goes through `TakeTree`, and `UpdateView` then makes the
 * states in `_cards` anew, sees to a selection and has `OrderItems` fill the rows. The selection
 * is kept as an id in `_curId`, so it outlasts this rebuilding, while pointers into `_cards`
 * don't.
 */
#include "tech/PanelTechAndPolicy.hpp"

#include <map>

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Preference.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/policy.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/policies/PanelPolicyTree.hpp"
#include "tech/steps/PanelTechAndPolicyUnLock.hpp"
#include "tech/steps/panelTechAndPolicyDiamondLevelUp.hpp"
#include "tech/steps/panelTechAndPolicyDiamondUnlock.hpp"
#include "tech/steps/panelTechAndPolicyLevelUpLock.hpp"
#include "tech/tree/panelTechnologyTree.hpp"
#include "tech/window/CardDetail.hpp"
#include "tech/window/TechAndPolicyItem.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/boxes/PanelCommonPopupMenu.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/RedPoint.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

using CardOrder = PanelTechAndPolicy::OrderType;

const Preference<CardOrder> ChosenCardOrder{"PanelTechAndPolicy_OrderType", CardOrder::Quality};

std::string KeyOfOrder(CardOrder order) { return Format("PanelTechAndPolicy_Popup_{0}", static_cast<int32_t>(order)); }

SaleOrFreeLimiteMsgType OffersOfTab(CardKind tab) {
  return tab == CardKind::Tech ? SaleOrFreeLimiteMsgType::Tech : SaleOrFreeLimiteMsgType::Policy;
}

/// The place and the title of the group that a card stands in.
std::pair<int32_t, std::string> GroupOfCard(const CardState& state, CardOrder order) {
  // The number comes first in the key and so decides the place of the group: unlocked cards, with
  // 0, stand before locked ones, with 1. The title goes along to be shown.
  switch (order) {
    case CardOrder::Phase:
      return {state.card.phase, toRoman(state.card.phase)};
    case CardOrder::Lock:
      return {state.IsLock(),
              Localization::Get(state.IsLock() ? "PanelTechAndPolicy_Lock" : "PanelTechAndPolicy_UnLock")};
    case CardOrder::Type:
      return {state.card.type, GetTypeName(state.card)};
    default:
      return {state.Goods().quality, GetQualityName(state.Goods().quality)};
  }
}

}  // namespace

COMPONENT(PanelTechAndPolicy) {
  Bind<&Self::_tabBtns, &Self::_listPanel, &Self::_phaseItem, &Self::_curOrderTypeLb, &Self::_detail,
       &Self::OnDetailClick, &Self::OnUpdateClick, &Self::PopUpList, &Self::OnTreeClick, &Self::OnClose>(type);
}

Ref<PanelTechAndPolicy> PanelTechAndPolicy::OpenUI(TabType uitype, Callback<> callback, int32_t techid) {
  uitype == btTech ? TechAndPolicyManager::ClickedLobbyTech() : TechAndPolicyManager::ClickedLobbyPolicy();
  const auto panel = OpenPopup<PanelTechAndPolicy>();
  panel->SetCurId(uitype, techid, std::move(callback));
  return panel;
}

void PanelTechAndPolicy::SetCurId(TabType tableType, int32_t techId, Callback<> callback) {
  using lobby::protocol::common::RemindKey;
  _callback = std::move(callback);
  // Set before the tab is chosen, as the first choice of a card uses it up.
  _techId = techId;
  _tabBtns->Select(static_cast<int>(tableType));
  // These stand until a tree arrives for the open tab; `TakeTree` then works out that tab's point
  // from the cards.
  ShowRedPoint(btTech, RedPoint::IsOn(RemindKey::Tech));
  ShowRedPoint(btPolicy, RedPoint::IsOn(RemindKey::Policy));
}

/// The manager takes up the reply, and explains it. Without one, the step may have been done all the same.
template <class Req, class Rep>
static void AskForStep(CardKind kind, const typename Req::Data& step, const Callback<>& onLost) {
  Request<Req, Rep>(TechAndPolicyManager::Instance().Get(), step)
      .Always([](const typename Rep::Data&) {})
      .Else([kind, onLost](int32_t code) {
        // A refusal ends here; `onLost` is for the case that no answer came.
        if (code != NO_ANSWER) return;
        TechAndPolicyManager::RequestTree(kind);
        onLost();
      });
}

void PanelTechAndPolicy::SendLobbyTechInfoLevelUpReq(int32_t techId, const Callback<>& onLost) {
  using namespace lobby::protocol::gang;
  AskForStep<LobbyTechInfoLevelUpReq, LobbyTechInfoLevelUpRep>(btTech, {.techId = techId}, onLost);
}

void PanelTechAndPolicy::SendLobbyLearnPolicyReq(int32_t policyId, const Callback<>& onLost) {
  using namespace lobby::protocol::policy;
  AskForStep<LobbyLearnPolicyReq, LobbyLearnPolicyRep>(btPolicy, {.policyId = policyId}, onLost);
}

// From the lobby: a tab asks for its offers, and then for its tree unless it has that.

template <CardKind tab>
void PanelTechAndPolicy::OnTreeChange(const CardTree& tree) {
  // Has to be read before `TakeTree`, which fills the list.
  const bool isFirst = _cards.empty();
  _newId = 0;
  TakeTree(tab, tree);
  if (isFirst && tab == btTech && _curTab == btTech) FreshTechPanelPos();  // later ones leave the list in its place
}

template <CardKind tab>
void PanelTechAndPolicy::OnLevelUpChange(const CardTree& tree) {
  // Only a level that has risen is news, whatever was asked for or refused before.
  const CardState* before = tab == _curTab ? Selected() : nullptr;
  // `before` points into `_cards`, which `TakeTree` empties, so whatever is needed of the old
  // state is read ahead of that call. A card at 2 that the tree has at 3 has risen; for a tree of
  // the other tab `before` is null, and nothing has.
  const bool hasRisen = before && tree.LevelOf(before->card.id) > before->level;
  if (hasRisen) Monitor::Use(before->card.itemId, before->cost.weaponCost);
  // Marked as new when it has just been unlocked, not when it went from 2 to 3.
  _newId = hasRisen && before->IsLock() ? _curId : 0;
  TakeTree(tab, tree);
  if (!hasRisen) return;
  // `Selected` now finds the rebuilt state of the same card, with its new level.
  OpenPopup<PanelTechAndPolicyUnLock>({.isDimming = false})->SetData(*Selected());
  panelTechAndPolicyDiamondUnlock::UnlockSaveTD();
}

void PanelTechAndPolicy::Wake() {
  // A stored number outside the known orders becomes the nearer end of the range.
  _curOrderType = std::clamp(ChosenCardOrder.Get(), OrderType::Phase, OrderType::Quality);
  _curOrderTypeLb->SetKey(KeyOfOrder(_curOrderType));
  _tabBtns->onSelect.Add(this, &Self::OnToggleCatalog);
  TechAndPolicyManager::OnTechChange.Add(this, &Self::OnTreeChange<btTech>);
  TechAndPolicyManager::OnPolicyDataChange.Add(this, &Self::OnTreeChange<btPolicy>);
  TechAndPolicyManager::OnTechLevelUpChange.Add(this, &Self::OnLevelUpChange<btTech>);
  TechAndPolicyManager::OnPolicyDataLevelUpChange.Add(this, &Self::OnLevelUpChange<btPolicy>);
  TechAndPolicyManager::OnOffersChange.Add(this, &Self::OnSaleOrFreeTimeChanged);
  OnTopAgain.Add(this, &Self::RequestTree);
  panelTechAndPolicyDiamondUnlock::_tdInfo.reset();
}

/// What a step lacks is paid in diamonds without a further question, so the window has to know what he has.
void PanelTechAndPolicy::RequestTree() {
  // While the list is empty, the tab is still waiting for its offers or its tree.
  if (!_cards.empty()) TechAndPolicyManager::RequestTree(_curTab);
}

void PanelTechAndPolicy::OnToggleCatalog(int tab) {
  _curTab = static_cast<TabType>(tab);
  // 0 stands for no selection, so `UpdateView` will choose a card for the new tab.
  _curId = _newId = 0;
  _cards.clear();
  // With no cards this clears the rows and hides the detail, so nothing of the old tab is left
  // while the lobby is asked.
  OrderItems();
  _listPanel->ResetPosition();
  // Set before the request goes out, so that its answer finds it whenever it comes.
  _isSendMsg = true;
  TechAndPolicyManager::SendGetSaleOrFreeLimitInfos(OffersOfTab(_curTab), true);
}

void PanelTechAndPolicy::OnSaleOrFreeTimeChanged(SaleOrFreeLimiteMsgType type) {
  // The order of the two tests matters: offers for the other tab leave the flag as it is, while
  // those for this tab clear it. Later ones that this tab hasn't asked for then change nothing.
  if (type != OffersOfTab(_curTab) || !std::exchange(_isSendMsg, false)) return;
  if (!_hasTree[static_cast<int>(_curTab)]) return TechAndPolicyManager::RequestTree(_curTab);
  UpdateView();
  if (_curTab == btTech) FreshTechPanelPos();
}

void PanelTechAndPolicy::TakeTree(TabType tab, const CardTree& tree) {
  _hasTree[static_cast<int>(tab)] = true;
  // Both tabs share the gold, so it is taken from either tree, before the one of a hidden tab is
  // put aside.
  _curGold = tree.CountOf(Good::GOLD);
  if (tab != _curTab) return;
  UpdateView();
  // Reads `_cards`, and therefore has to follow `UpdateView`.
  ShowRedPoint(tab, std::ranges::any_of(_cards, &CardState::IsReady));
}

// The list.

void PanelTechAndPolicy::UpdateView() {
  _cards.clear();
  for (const Card& card : AllCards(ResourceLoader::ConfigSets(), _curTab)) {
    // The tree must have come by now: `TakeTree` runs when one arrives, and the path by way of the
    // offers looks at `_hasTree` first.
    _cards.push_back(CardState::Of(card, *TechAndPolicyManager::Tree(_curTab), _curGold));
  }
  if (!Selected()) ChooseFirstCard();
  OrderItems();
}

/// The one that the window was opened for, or the free one that a hint has promised, or simply the first.
void PanelTechAndPolicy::ChooseFirstCard() {
  // The wished id is used up by the first choice, so a later change of tab doesn't look for it
  // again.
  auto chosen =
      std::ranges::find(_cards, std::exchange(_techId, FIRST_CARD), [](auto& state) { return state.card.id; });
  // The hint is cleared on the tech tab even if the wished card was found, since the exchange
  // stands before that test. On the policy tab it is left for later.
  if (_curTab == btTech && std::exchange(TechAndPolicyManager::refreshFreeTechPos, false) && chosen == _cards.end()) {
    chosen = std::ranges::find_if(_cards, &CardState::IsFree);
  }
  if (chosen == _cards.end()) chosen = _cards.begin();
  // In an empty list `chosen` is the end and must not be read.
  _curId = _cards.empty() ? 0 : chosen->card.id;
}

void PanelTechAndPolicy::OrderItems() {
  // Sorted before the groups are made, because they point at the states and sorting moves these.
  // Within a group the cards keep this order, and those with the same `sortNum` the order they
  // had.
  std::ranges::stable_sort(_cards, {}, [](const CardState& state) { return state.card.sortNum; });
  std::map<std::pair<int32_t, std::string>, std::vector<const CardState*>> groups;
  for (const CardState& state : _cards) groups[GroupOfCard(state, _curOrderType)].push_back(&state);

  // Filled again row by row below; what stayed in it would stand there twice.
  _items.clear();
  FillRows(_phaseItem->Parent(), _phaseItem, groups, [this](const Ref<Object>& row, const auto& group) {
    row->FindDeep("lbLevel")->Get<Label>()->SetText(group.first.second);
    const auto grid = row->Find("grid");
    FillRows<TechAndPolicyItem>(grid, grid->Child(0), group.second, [this](auto& item, const CardState* state) {
      item.Init(*state, state->card.id == _newId);
      _items.push_back(&item);
    });
  });
  ShowSelection();
}

void PanelTechAndPolicy::ShowSelection() {
  for (const auto& item : _items) item->SetSelected(item->Id() == _curId);
  const CardState* selected = Selected();
  _detail->GetObject().SetActive(selected != nullptr);
  if (selected) _detail->UpdateDetail(*selected);
}

/// Brings the selected card to the middle of the list.
void PanelTechAndPolicy::FreshTechPanelPos() {
  const auto item = std::ranges::find(_items, _curId, [](const auto& item) { return item->Id(); });
  if (item == _items.end()) return;
  // The rows may have been filled a moment ago, and their positions are read next.
  GetObject().Get<Widget>()->Settle();
  const Object& list = _listPanel->GetObject();
  // With the middle of the view at -50 and the card at -400, the list moves up by 350.
  _listPanel->Move({0, list.Get<Panel>()->clipCenter.y - list.ToLocal((*item)->GetObject().WorldPosition()).y});
  // Near either end the card can't reach the middle without leaving a gap, so the list is held
  // within its bounds.
  _listPanel->Restrict(true);
}

// The pointer holds until `_cards` is next changed or sorted; null if no card has the id.
const CardState* PanelTechAndPolicy::Selected() const {
  const auto found = std::ranges::find(_cards, _curId, [](const CardState& state) { return state.card.id; });
  return found == _cards.end() ? nullptr : &*found;
}

void PanelTechAndPolicy::ShowRedPoint(TabType tab, bool isOn) {
  _tabBtns->Tab(static_cast<int>(tab))->GetObject().Find("pad")->SetActive(isOn);
}

// Buttons.

void PanelTechAndPolicy::OnDetailClick(Ref<Object> go) {
  _curId = go->Get<TechAndPolicyItem>()->Id();
  ShowSelection();
}

void PanelTechAndPolicy::OnUpdateClick() {
  // A card has to be selected. A lack that diamonds can't make up for comes first, for locked and
  // owned cards alike. The other two windows therefore open both when nothing is lacking and when
  // diamonds can cover it.
  const CardState& state = *Selected();
  if (state.LackOfResource() && !state.card.TakesDiamonds(state.level)) {
    panelTechAndPolicyLevelUpLock::OpenUI(state);
  } else if (state.IsLock()) {
    panelTechAndPolicyDiamondUnlock::OpenUI(state);
  } else {
    panelTechAndPolicyDiamondLevelUp::OpenUI(state);
  }
}

void PanelTechAndPolicy::PopUpList(Ref<Object> button) {
  // The menu answers with the place of the entry, so the captions are made from this array in the
  // same order, and the mark is looked up in it too.
  static constexpr OrderType ORDERS[] = {OrderType::Phase, OrderType::Lock, OrderType::Type, OrderType::Quality};
  std::vector<std::string> captions;
  for (const OrderType order : ORDERS) captions.push_back(KeyOfOrder(order));
  UIManager::ShowCommonPopUpMenu(button->WorldPosition(), captions,
                                 {this, [this](int entry) { PopItemListChange(ORDERS[entry]); }}, Pivot::Top)
      ->Mark(static_cast<int>(std::ranges::find(ORDERS, _curOrderType) - ORDERS));
}

void PanelTechAndPolicy::PopItemListChange(OrderType order) {
  ChosenCardOrder = _curOrderType = order;
  _curOrderTypeLb->SetKey(KeyOfOrder(order));
  // The states stay as they are and are just grouped anew, so the selection is kept.
  OrderItems();
}

void PanelTechAndPolicy::OnTreeClick() {
  if (_curTab == btTech) {
    OpenPopup<panelTechnologyTree>();
  } else {
    OpenPopup<PanelPolicyTree>();
  }
}

void PanelTechAndPolicy::OnClose() {
  // Taken out of the window before it closes, as its members may not be used after that. It is
  // called last, when the window is already closed.
  const Callback<> callback = std::move(_callback);
  GameUtils::SynPlayerGem();
  ClosePopup(this);
  callback();
}

}  // namespace kx
