/*
 * Lists the policies that a role has used most, each with its share of all uses. The shares are
 * measured against every use in the reply, not just those listed, so they needn't add up to 100%.
 */
#include "lobby/role/pages/PanelCharacterInfoSub3.hpp"

#include <fmt/format.h>

#include "config/tech.hpp"
#include "protocol/lobby/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

using lobby::protocol::role::PolicyInfoBean;

// `title` already has the place in front, as in "1. " and the name.
struct PolicyUse {
  int32_t id = 0, count = 0;
  std::string title;
};

/// The first five places. One whose policy the table doesn't know stays vacant.
std::vector<PolicyUse> MostUsedPolicies(const PolicyInfoBean& bean) {
  constexpr size_t PLACES = 5;
  std::vector<PolicyUse> uses, shown;
  for (const auto& [id, count] : bean.policyUseNum) uses.push_back({id, count});
  // Stable, so policies with equal counts keep the order they have in the map.
  std::ranges::stable_sort(uses, std::greater(), &PolicyUse::count);
  // The place is counted for unknown policies too: if the second is unknown, the titles go from
  // "1." to "3.", and the sixth doesn't move up.
  for (size_t place = 0; place < std::min(PLACES, uses.size()); ++place) {
    const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TPolicyInfo>().Get(uses[place].id);
    if (row) shown.push_back({row->id, uses[place].count, Format("{0}. {1}", place + 1, row->name.Get())});
  }
  return shown;
}

}  // namespace

COMPONENT(PanelCharacterInfoSub3) {
  Bind<&Self::_learn, &Self::_count, &Self::_point, &Self::_guid, &Self::_item, &Self::_nothing>(type);
}

void PanelCharacterInfoSub3::UpdateInfo(const Any& data) {
  if (!data.Is<PolicyInfoBean>()) return;
  const auto& bean = data.As<PolicyInfoBean>();
  int32_t total = 0;
  for (const auto& [id, count] : bean.policyUseNum) total += count;

  const auto uses = MostUsedPolicies(bean);
  FillRows(_guid, _item, uses, [total](const Ref<Object>& row, const PolicyUse& use) {
    // 30 uses of 120 set the slider to 0.25 and the label to "25.0%".
    const float share = ShareOf(use.count, total);
    row->Find("name")->Get<Label>()->SetText(use.title);
    row->Find("num")->Get<Label>()->SetText(std::to_string(use.count));
    row->Find("process")->Get<Slider>()->SetValue(share);
    row->Find("percentage")->Get<Label>()->SetText(fmt::format("{:.1f}%", share * 100));
  });
  // Goes by the rows made, so it also appears when the table knows none of the leading policies.
  _nothing->SetActive(uses.empty());
  _count->SetText(std::to_string(total));
  _point->SetText(std::to_string(bean.usePolicyPointCount));
  _learn->SetText(std::to_string(bean.learnedPolicyNum));
}

}  // namespace kx
