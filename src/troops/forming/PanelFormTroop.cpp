/*
 * Lets the player pick weapons from a strip of cards and shows price, limits and obstacles for the
 * chosen one. SetData keeps a trimmed copy of the base's list and InitView builds the strip from
 * it, or explains why it is empty. Clicks and arrows just tell the strip what to choose; the
 * details follow in OnCardInMiddle, which the strip calls through onChosen. The last choice is
 * kept per world and so outlives the window.
 */
#include "troops/forming/PanelFormTroop.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/construction/shortage.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "resources/Localization.hpp"
#include "troops/forming/PanelFormTroopItem.hpp"
#include "troops/production.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/CardStrip.hpp"

namespace kx {
namespace {

/// The picture of the base that forms such a troop.
std::string BaseIconFor(int32_t weaponType) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponType);
  // The picture number is the service type plus one: type 1 gives "wBuilding_2_b". An unknown
  // weapon is treated as type 0.
  return Format("wBuilding_{0}_b", (weapon ? weapon->serviceType : 0) + 1);
}

}  // namespace

COMPONENT(PanelFormTroop) {
  type.Extends<PanelTroopMain>();
  Bind<&Self::_cards, &Self::_content, &Self::_res, &Self::_tip, &Self::_queueTipsLabel, &Self::_previous, &Self::_next,
       &Self::_lbLargest, &Self::OnItemClick, &Self::OnPrevious, &Self::OnNext>(type);
}

/// Tells where what is formed here comes from.
void PanelFormTroop::ShowNothing() {
  const CityInfo* city = PlayerManager::Instance()->GetOwnerCityInfo(BaseId());
  const std::vector<BuildingKind> beside = BuildingsBeside(BaseId());
  // The first case that fits wins, so the order counts: a naval base gets its own text even when
  // it also lies outside the city or has no arsenal beside it.
  const char* key = "FORM_TROOP_NO_WEAPONS";
  if (BaseType() == Kind::NAVAL_BASE) {
    key = "FORM_TROOP_NO_SHIPS";
  } else if (city && !city->affiliatedBuilds.Contains(BaseId().instance)) {
    key = "FORM_TROOP_NO_WEAPONS_IN_CITY";
  } else if (city && !beside.empty() &&
             std::ranges::find(beside, Kind::ARSENAL, &BuildingKind::weaponType) == beside.end()) {
    key = "FORM_TROOP_NO_ARSENAL";
  } else if (BaseType() == Kind::AIR_BASE) {
    key = "FORM_TROOP_NO_AIRCRAFT";
  }
  _queueTipsLabel->AllBelow<Label>(true).front()->SetText(
      Format(Localization::Get(key), city ? NameToShow(city->name) : ""));
}

void PanelFormTroop::SetData(const BuildList& data) {
  _list = data;
  // The rows are copied before some are removed, so the caller's list keeps them all.
  _list.buildList = data.buildList.Copy();
  // One piece in stock is enough for a card, even if a unit takes more: with 2 in stock and 3
  // needed, the card stays and shows a count of 0.
  _list.buildList.RemoveIf([&](const CreateArmyInfo& row) { return AmountOf(data.ress, row.goodsId) < 1; });
  InitView();
}

void PanelFormTroop::InitView() {
  const auto& rows = _list.buildList;
  _content->SetActive(!rows.IsEmpty());
  _queueTipsLabel->SetActive(rows.IsEmpty());
  if (rows.IsEmpty()) return ShowNothing();
  // InitView runs again with each new list. Without the removal, a choice would be handled once
  // for every time the view was built.
  _cards->onChosen.Remove(this, &Self::OnCardInMiddle);
  _cards->onChosen.Add(this, &Self::OnCardInMiddle);
  const auto last = std::ranges::find(rows, _preGoodID, &CreateArmyInfo::goodsId);
  _cards->Show<PanelFormTroopItem>(rows, static_cast<int>(last - rows.begin()), [this](auto& card, const auto& row) {
    card.SetData(row, _list.money, _list.people, AmountOf(_list.ress, row.goodsId));
  });
}

void PanelFormTroop::OnCardInMiddle(int index) {
  const CreateArmyInfo& row = _list.buildList[index];
  _preGoodID = row.goodsId;
  _previous->SetActive(index > 0);
  _next->SetActive(index + 1 < std::ssize(_list.buildList));
  _res->SetActive(row.unLock);
  _tip->SetActive(!row.unLock);
  _tip->Below<Label>(true)->SetText(PanelFormTroopItem::NeededBuilding(row));
  _tip->Below<TextureWidget>(true)->SetTexture(
      IconBundleManager::Get(IconBundleType::icon_build, BaseIconFor(row.type)));
  UpdateInfo(_list, row);
  ShowLargest(row.type);
  // Checks the price of a single unit. The weapons are left out, since rows without any in stock
  // have no card.
  const std::string lack =
      ExplainShortage(BaseId(), StocksOf(row.money, row.people, {}), StocksOf(_list.money, _list.people, {}));
  // _lbLargest holds one message and the later write wins: first the size limit from ShowLargest,
  // then a lack of money or people, and last the reached number of troops.
  if (!lack.empty()) _lbLargest->SetText(lack);
  if (!PlayerManager::Instance()->MainPlayer().HasRoomForTroop()) _lbLargest->SetKey("PanelSplitArmy_ReachLimit");
}

/// Names the limit that holds. In the tutorial, only the stock sets one.
void PanelFormTroop::ShowLargest(int32_t weaponType) {
  const int32_t ofTroop = GetMaxBuildTroopValue(weaponType), ofBase = GetMaxSliderNum();
  // With 20 for the base and 50 for the troop, the text names 20 and this base. When both are
  // equal, the general text is used.
  const char* key = ofBase < ofTroop ? "FORM_TROOP_LARGEST_HERE" : "FORM_TROOP_LARGEST";
  _lbLargest->SetText(GameLobbyManager::IsTeachBattle ? "" : Format(Localization::Get(key), std::min(ofBase, ofTroop)));
}

void PanelFormTroop::OnItemClick(Ref<Object> card) { _cards->Choose(static_cast<int>(*RowOf(card))); }

// OnCardInMiddle hides the arrow at either end of the row, which keeps this index and the one in
// OnNext within the list.
void PanelFormTroop::OnPrevious() { _cards->Choose(_cards->Chosen() - 1); }

void PanelFormTroop::OnNext() { _cards->Choose(_cards->Chosen() + 1); }

bool PanelFormTroop::GuideResetView(int32_t goodsID) {
  // The exchange returns the old flag and sets it, so repeated calls from a guide don't pull the
  // strip back from what the player has chosen since.
  if (!std::exchange(_isGuide, true)) {
    _preGoodID = goodsID;
    InitView();
  }
  const auto row = std::ranges::find(_list.buildList, goodsID, &CreateArmyInfo::goodsId);
  // False needs both: no card for these goods, and the goods in the base's queue. Goods found in
  // neither place give true.
  return row != _list.buildList.end() || !_list.queueinfo.buildList.Contains(goodsID);
}

}  // namespace kx
