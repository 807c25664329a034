/*
 * Lists the policies that the role hasn't learnt, in groups of three, and leads from a chosen one
 * to its card. `Start` subscribes to both events before it requests the tree, and each event makes
 * `Show` rebuild the list.
 */
#include "tech/policies/panelLearnPolicy.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "tech/policies/PanelLearnPolicyGroupItem.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(panelLearnPolicy) { Bind<&Self::_groupItem, &Self::_nothing, &Self::OnClose>(type); }

void panelLearnPolicy::Start() {
  TechAndPolicyManager::OnPolicyDataChange.Add(this, &Self::Show);
  TechAndPolicyManager::OnPolicyDataLevelUpChange.Add(this, &Self::Show);
  TechAndPolicyManager::RequestTree(CardKind::Policy);
}

void panelLearnPolicy::Show(const CardTree& tree) {
  PolicyRows policies = ListedPolicies();
  // Keeps only the first level of each policy, and only while the tree gives it level 0.
  std::erase_if(policies,
                [&](const path::Policy* policy) { return policy->level != 1 || tree.LevelOf(policy->id) > 0; });
  _nothing->SetActive(policies.empty());
  FillRows<PanelLearnPolicyGroupItem>(
      _groupItem->Parent(), _groupItem, GroupsOfThree(policies), [](PanelLearnPolicyGroupItem& row, auto& group) {
        row.InitData(GameLobbyManager::RoleData.level, group);
        // Nothing listed here is learnt. The empty array becomes all false, which brings the open
        // cards out of the grey that `InitData` leaves.
        row.ResetData({});
        row.SetDetailCallBack([](int32_t id) { PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btPolicy, {}, id); });
      });
}

void panelLearnPolicy::OnClose() { ClosePopup(this); }

}  // namespace kx
