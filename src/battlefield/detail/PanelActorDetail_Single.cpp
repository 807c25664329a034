/*
 * Fills a weapon's window from the local tables, without a server reply. The goods row gives title
 * and picture; the weapon row gives description, troop name and figures. If a row is missing, its
 * parts stay as they were.
 */
#include "battlefield/detail/PanelActorDetail_Single.hpp"

#include "base/format.hpp"
#include "battlefield/detail/figure_pages.hpp"
#include "config/combat.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(PanelActorDetail_Single) {
  Bind<&Self::_actorNameLabel, &Self::_actorDesc, &Self::_lblTroopName, &Self::_actorIcon, &Self::_page,
       &Self::OnClose>(type);
}

void PanelActorDetail_Single::Init(int32_t weaponId, bool weaponProduct) {
  const path::Goods* goods = GoodsManager::GetGoods(weaponId);
  if (goods) {
    _actorNameLabel->SetText(goods->name);
    _actorIcon->SetTexture(IconBundleManager::Get(IconBundleType::icon_weapon, goods->icon.Get() + "_b"));
  }
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponId);
  if (!weapon) return;
  _actorDesc->SetText(ActorKinds::DescribeWeapon(*weapon));
  _lblTroopName->SetText(weapon->name);
  // The troop's name is hidden when it would only repeat the title.
  _lblTroopName->GetObject().SetActive(!goods || goods->name.Get() != weapon->name.Get());
  // The page accepts figures only once, so a popup serves a single weapon.
  _page->SetData_Single(*weapon, weaponProduct);
}

void PanelActorDetail_Single::OnClose() { ClosePopup(this); }

}  // namespace kx
