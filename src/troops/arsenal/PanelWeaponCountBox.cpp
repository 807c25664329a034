/*
 * Turns an `Offer` into a dialog that either picks a count to produce or points to what blocks the
 * weapon. `Init` shows the hindrance and the free time, then reads the price of one weapon into
 * `_price`, on which the count's upper bound, the shortage text and the cost lines all depend. One
 * callback carries both outcomes, an order or a wish for a technology, and the dialog closes after
 * it.
 */
#include "troops/arsenal/PanelWeaponCountBox.hpp"

#include "app/Utility.hpp"
#include "city/construction/shortage.hpp"
#include "config/kinds.hpp"
#include "config/production.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "troops/CountPicker.hpp"
#include "troops/production.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {

COMPONENT(PanelWeaponCountBox) {
  Bind<&Self::_count, &Self::_texIcon, &Self::_lblEquipName, &Self::_lblEquipCount, &Self::_lbNeedLevel,
       &Self::_lbTroopSize, &Self::_lbShortage, &Self::_freeTime, &Self::_btnProduce, &Self::_cost, &Self::_lock,
       &Self::_freeObj, &Self::_canceObj, &Self::_unlockObj, &Self::OnClickProduceBtn, &Self::OnClickeUnlock,
       &Self::OnClose>(type);
}

void PanelWeaponCountBox::Init(Offer offer, Callback<bool, int32_t> callBack) {
  _offer = std::move(offer);
  _onClickProduce = std::move(callBack);
  _lblEquipName->SetText(NameOfGoods(_offer.weaponId));
  _lblEquipCount->SetText(ToText(_offer.ownCount));
  _lbTroopSize->SetText(Format(Localization::Get("PanelWeaponCountBox_TroopSize"), _offer.troopSize));
  _texIcon->SetTexture(IconBundleManager::Get(IconBundleType::icon_weapon, IconNameOfGoods(_offer.weaponId)));
  ShowHindrance();
  ShowFreeTime();

  // `InitMaterials` has to run before `Warning` and `UpdateConsumeInfo`, since both read the
  // `_price` that it fills. A hindered weapon gets a maximum of 0, however much the stock would
  // pay for.
  const int32_t affordable = InitMaterials(), most = _offer.hindrance.IsThere() ? 0 : affordable;
  _count->onChange.Add(this, &Self::UpdateConsumeInfo);
  // The count starts at 1 even when the maximum is 0, so the costs are those of one weapon and not
  // zeros. The listener is added before this, so a change reported from here finds it in place.
  _count->Offer({.count = std::max(1, most), .most = most, .scale = _offer.limitNum});
  // Only the skin changes: without a hindrance, `ShowHindrance` has left the button enabled, and a
  // click still passes the count on.
  if (affordable < 1 && !_offer.hindrance.IsThere()) _btnProduce->SetSkin("button.idle");
  _lbShortage->SetText(_offer.hindrance.IsThere() ? "" : Warning());
  _lbShortage->GetObject().SetActive(!_lbShortage->Text().empty());
  _lbTroopSize->GetObject().SetActive(_lbShortage->Text().empty());
}

std::string PanelWeaponCountBox::Warning() const {
  const std::string shortage = ExplainShortage(_offer.factory, _price, _offer.held);
  // A shortage takes precedence. The lack of room for another troop is mentioned only when the
  // stock and the factory give nothing to complain of.
  return shortage.empty() && _offer.troopSize < 1 ? Localization::Get("PanelWeaponCountBox_NoPlace") : shortage;
}

int32_t PanelWeaponCountBox::InitMaterials() {
  const auto* cost = ResourceLoader::ConfigSets().GetConfig<path::TWeaponProductCost>().Get(_offer.weaponId);
  if (!cost) {
    UIManager::ShowErrorMessage(Format("no config with id {0}", _offer.weaponId));
    return 0;
  }
  int32_t most = _offer.limitNum;
  for (const auto& [goods, amount] : {std::pair{Good::MONEY, ToInt(cost->costMoney)},
                                      {Good::PEOPLE, ToInt(cost->costPeople)},
                                      {cost->resId1, cost->num1},
                                      {cost->resId2, cost->num2},
                                      {cost->resId3, cost->num3},
                                      {cost->resId4, cost->num4}}) {
    // Unused slots of the table have no amount. Skipping them also keeps the division below from
    // dividing by zero.
    if (amount < 1) continue;
    _price.Set(goods, amount);
    // The scarcest good decides, rounded down: with an order limit of 100, 900 money at 20 each
    // allows 45 and 300 of a material at 10 each allows 30, so the result is 30.
    most = std::min(most, AmountOf(_offer.held, goods) / amount);
  }
  return most;
}

void PanelWeaponCountBox::ShowHindrance() {
  const WeaponHindrance& hindrance = _offer.hindrance;
  const bool needsLevel = hindrance.needLevel > 0, needsTech = hindrance.needTechId > 0;
  _lock->SetActive(hindrance.IsThere());
  _count->GetObject().SetActive(!hindrance.IsThere());
  SetGreyed(&_texIcon->GetObject(), hindrance.IsThere());
  _lbNeedLevel->SetText(needsLevel
                            ? Format(Localization::Get("MANUFACTURE_TIP"), hindrance.needLevelTip, hindrance.needLevel)
                            : Localization::Get("MESSAGEBOX_NEED_SCIENCE"));
  _btnProduce->GetObject().Below<Label>()->SetKey(needsTech ? "BTN_TO_UNLOCK" : "PanelWeaponCountBox_Produce");
  // A missing technology keeps the button usable, because the click then asks to unlock it. A
  // missing level alone disables it, as nothing in this dialog can raise a level.
  _btnProduce->SetEnabled(needsTech || !needsLevel);
}

void PanelWeaponCountBox::ShowFreeTime() {
  const bool isFree = _offer.freeTime > 0;
  _freeObj->SetActive(isFree);
  _unlockObj->SetActive(isFree);
  _canceObj->SetActive(!isFree);
  if (!isFree) return;
  Countdown::Until(_freeTime, _offer.freeTime, {this, &Self::OnFreeTimeOver},
                   [](int64_t milliseconds) { return Utility::SecondsToTimeLeftString(milliseconds / 1000); });
}

void PanelWeaponCountBox::OnFreeTimeOver() {
  // The offer rested on the free technology, so the dialog closes instead of letting the weapon be
  // ordered after the time is over.
  OnClose();
  UIManager::ShowErrorMessage(Localization::Get("Freetech_timeout"));
}

void PanelWeaponCountBox::UpdateConsumeInfo() {
  const int32_t count = _count->Count();
  std::vector<CostLine> lines;
  for (const auto& [goods, amount] : _price) {
    // The product is taken in 64 bits, since 50,000 at a count of 50,000 is 2,500,000,000, more
    // than an `int32_t` holds.
    lines.push_back({SignOfGoods(goods), NeedText(int64_t{amount} * count, AmountOf(_offer.held, goods))});
  }
  // The added half rounds to the nearest second: 2.5 seconds for each of 3 weapons make 7.5, shown
  // as 8. Very short orders still show 1 second.
  const int32_t seconds = ToInt(_offer.secondsForOne * static_cast<float>(count) + 0.5f);
  lines.push_back({"gTime_s", UtilityTools::TimeParseToHmOrMs(std::max(1, seconds))});
  FillCosts(_cost->Parent(), _cost, lines);
}

void PanelWeaponCountBox::OnClickProduceBtn() {
  const int32_t techId = _offer.hindrance.needTechId;
  // The flag tells the receiver how to read the number: 12 weapons arrive as false and 12, a
  // needed technology 7 as true and 7.
  _onClickProduce(techId > 0, techId > 0 ? techId : _count->Count());
  OnClose();
}

void PanelWeaponCountBox::OnClickeUnlock() {
  PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btTech, {}, _offer.weaponId);
  OnClose();
}

void PanelWeaponCountBox::OnClose() { ClosePopup(this); }

}  // namespace kx
