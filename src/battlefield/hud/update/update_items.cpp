/*
 * Fills cards for effects, weapons and policies from ids and the config tables. Each SetData looks
 * its row up first and returns if there is none. Effects and policies share ShowPolicyIcon, which
 * sets the icon and hands the row back for the other widgets.
 */
#include "battlefield/hud/update/update_items.hpp"

#include "battlefield/actors/ActorKinds.hpp"
#include "config/combat.hpp"
#include "config/tech.hpp"
#include "protocol/ls/gang.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {
namespace {

/// Gives the policy's first level, if there is one.
const path::Policy* ShowPolicyIcon(TextureWidget& icon, int32_t policyId) {
  const path::Policy* policy = ResourceLoader::ConfigSets()._configPolicy.Get(policyId, 1);
  if (policy) icon.SetTexture(IconBundleManager::Get(IconBundleType::icon_policy, policy->icon.Stored()));
  return policy;
}

}  // namespace

COMPONENT(PanelBattleUpdate_Effect) { Bind<&Self::_icon, &Self::_newFlag, &Self::_nameLabel>(type); }
COMPONENT(PanelBattleUpdate_Equip) { Bind<&Self::_icon, &Self::_arrow>(type); }
COMPONENT(PanelBattleUpdate_Policy) { Bind<&Self::_icon, &Self::_newFlag, &Self::_pointLabel>(type); }

void PanelBattleUpdate_Effect::SetData(int32_t effectId, bool isNew) {
  // Effects live in the policy table as well, so the effect's id is looked up as a policy's.
  const path::Policy* policy = ShowPolicyIcon(*_icon, effectId);
  if (!policy) return;
  _nameLabel->SetText(policy->name);
  _newFlag->SetActive(isNew);
}

void PanelBattleUpdate_Equip::SetData(const Any& data) {
  const auto& change = data.As<ls::protocol::gang::PBEquipUpdate>();
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(change.weaponId);
  if (!weapon) return;
  _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_weapon, weapon->artPrefix.Stored() + "_b"));
  // There are just two arrows: whatever is not marked as stronger is shown as weaker.
  _arrow->SetSprite(change.isStronger ? "arrow_up2" : "arrow_down3");
}

void PanelBattleUpdate_Policy::SetData(const Any& data) {
  const auto& change = data.As<ls::protocol::gang::PBPolicyUpdate>();
  const path::Policy* policy = ShowPolicyIcon(*_icon, change.policyId);
  if (!policy) return;
  // The price is that of level 1, the level of the row that ShowPolicyIcon returns.
  _pointLabel->SetText(std::to_string(policy->battleCostPoint));
  _newFlag->SetActive(change.isNew);
}

}  // namespace kx
