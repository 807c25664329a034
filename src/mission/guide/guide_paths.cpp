/*
 * Builds the full path of a control that guides point at, and finds a policy's entry in a list of
 * entries.
 */
#include "mission/guide/guide_paths.hpp"

#include "tech/policies/PanelPolicesBarItem.hpp"

namespace kx {

std::string GuidePath::Full(std::string_view row) const {
  std::string path = fmt::format("UI Root (2D)/UI Camera/{}/{}(Clone)", anchor, panel);
  for (const std::string_view part : {inside, row}) {
    if (!part.empty()) path.append("/").append(part);
  }
  return path;
}

Ref<Object> FindPolicyEntry(const GuidePath& list, int32_t id) {
  constexpr int32_t POLICIES_OF_A_KIND = 1000;
  const auto entries = list.Find();
  if (!entries) return {};
  for (const auto& entry : entries->AllBelow<PanelPolicesBarItem>()) {
    // With 2015 asked for, an entry whose id is 5015 matches, since both leave 15.
    if (entry->PolicyId() % POLICIES_OF_A_KIND == id % POLICIES_OF_A_KIND) return &entry->GetObject();
  }
  return {};
}

}  // namespace kx
