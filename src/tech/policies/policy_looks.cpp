/*
 * Gathers the rows, pictures and texts that the policy lists share. The rows are pointers into the
 * config table and hold only as long as it does. A policy's quality is found by way of its card
 * and that card's goods, and colours its name.
 */
#include "tech/policies/policy_looks.hpp"

#include "app/Utility.hpp"
#include "config/cards.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/CardFace.hpp"
#include "tech/card_values.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

PolicyRows ListedPolicies() {
  PolicyRows rows;
  for (const path::Policy& policy : ResourceLoader::ConfigSets()._configPolicy) {
    if (policy.flag == 0) rows.push_back(&policy);
  }
  // Rows with the same `idX` keep the order of the table.
  std::ranges::stable_sort(rows, {}, &path::Policy::idX);
  return rows;
}

std::vector<PolicyRows> GroupsOfThree(const PolicyRows& policies) {
  std::vector<PolicyRows> groups;
  for (const path::Policy* policy : policies) {
    // Seven policies give groups of 3, 3 and 1. No policies give no groups, so a group is never
    // empty, and `PanelLearnPolicyGroupItem` can read its first row.
    if (groups.empty() || groups.back().size() == 3) groups.emplace_back();
    groups.back().push_back(policy);
  }
  return groups;
}

TexturePtr PictureOfPolicy(const path::Policy& policy) {
  return IconBundleManager::Get(IconBundleType::icon_policy, policy.icon.Stored());
}

int32_t QualityOfPolicy(int32_t policyId) {
  const auto card = FindCard(ResourceLoader::ConfigSets(), CardKind::Policy, policyId);
  // A card whose goods row is missing counts like no card.
  const path::Goods* goods = card ? GoodsManager::GetTGoods().Get(card->itemId) : nullptr;
  return goods ? goods->quality : 1;
}

std::string ColouredNameOfPolicy(const path::Policy& policy) {
  // The "[-]" ends the colour that `GetQualityColor` begins.
  return UIManager::GetQualityColor(QualityOfPolicy(policy.id)) + policy.name.Get() + "[-]";
}

void ShowPolicyFacts(Object& card, const path::Policy& policy) {
  const auto write = [&](const char* label, const std::string& text) {
    card.FindDeep(label)->Get<Label>()->SetText(text);
  };
  card.Below<CardFace>(true)->Show(PictureOfPolicy(policy), QualityOfPolicy(policy.id), policy.level);
  write("name", policy.name);
  write("des", policy.describe);
  write("costVal", Format(Localization::Get("POLICY_COST_VALUE"), policy.battleCostPoint));
  write("rangeVal", policy.range);
  write("coldTimeVal", Utility::SecondsToTimeLeftString(policy.coolingTime));
  const auto values = GetPolicyValues(policy, true);
  // Only the first value is shown. Without values the empty text still has to be written, to
  // replace what the label held before.
  write("effect", values.empty() ? "" : values[0].caption + " " + values[0].now);
}

}  // namespace kx
