/*
 * Fills one card from what the server tells of a kind of building. SetData also keeps the type and
 * the price, which the menu reads back to mark the chosen card and to explain a shortage. Whether
 * the card can be tapped depends on the offer alone; a price that is too high shows only in its
 * cost lines.
 */
#include "city/construction/PanelConstructItem.hpp"

#include "battlefield/detail/unit_looks.hpp"
#include "config/combat.hpp"
#include "ui/UIManager.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {

COMPONENT(PanelConstructItem) {
  Bind<&Self::_lbName, &Self::_lbCondition, &Self::_lbTime, &Self::_lbHad, &Self::_texIcon, &Self::_bg, &Self::_go_res,
       &Self::_priceLines, &Self::OnShowDetail>(type);
}

void PanelConstructItem::SetData(const ls::protocol::army::CreateUnitInfo& info, const Stocks& held) {
  _type = info.type;
  GetObject().name = std::to_string(_type);
  _lbName->SetText(ActorKinds::GetArmyTypeString(_type));
  _texIcon->SetTexture(PortraitOf(ActorKinds::FindWeapon(_type)));
  _lbHad->SetText(BuiltCount(info));
  _lbTime->SetText(BuildingTime(info));

  // The map sorts the goods by id, and where an id comes twice the later amount replaces the
  // earlier.
  std::map<int32_t, int32_t> byGoods;
  for (const auto& [goods, amount] : info.ress) byGoods[goods] = amount;
  _price = StocksOf(info.money, 0, {});
  for (const auto& [goods, amount] : byGoods) _price.Set(goods, amount);
  ShowPrice(CostLines(_price, held));

  const bool isLocked = info.state.value == ls::protocol::army::ToBuildState::locked;
  _lbCondition->SetText(isLocked ? UnmetConditions(info.conditions) : "");
  // The label's parent goes with it, so no empty frame is left where nothing is unmet.
  _lbCondition->GetObject().Parent()->SetActive(!_lbCondition->Text().empty());
  SetCanBuild(info.IsOffered());
}

/// On two lines where one would be too narrow to be read.
void PanelConstructItem::ShowPrice(const std::vector<CostLine>& costs) {
  constexpr size_t MOST_IN_ONE = 2;
  // Rounded up, so the first line gets the odd one: 5 costs are split into 3 and 2. Up to 2 stay
  // together, and the second line is then filled with an empty list.
  const size_t inFirst = costs.size() > MOST_IN_ONE ? (costs.size() + 1) / 2 : costs.size();
  const auto end = costs.begin() + static_cast<std::ptrdiff_t>(inFirst);
  FillCosts(_priceLines[0], _go_res, {costs.begin(), end});
  FillCosts(_priceLines[1], _go_res, {end, costs.end()});
}

void PanelConstructItem::SetCanBuild(bool canBuild) {
  SetGreyed(&_texIcon->GetObject(), !canBuild);
  _texIcon->SetAlpha(canBuild ? 1 : 0.45f);
  GetObject().Get<Button>()->SetEnabled(canBuild);
}

void PanelConstructItem::OnShowDetail() {
  const WeaponInfoBean* building = ActorKinds::FindWeapon(_type);
  if (building) UIManager::ShowInfo(building->explain);
}

}  // namespace kx
