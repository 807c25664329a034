/*
 * Fills a scroll view with a card for each listed policy. The rows stay in `_policies` because the
 * fill callback looks them up by index when a card needs its content.
 */
#include "tech/policies/PanelPolicyTree.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelPolicyTree) { Bind<&Self::_groupGrid, &Self::OnCloseBtnClick>(type); }

void PanelPolicyTree::LoadPolicies() {
  _policies = ListedPolicies();
  const auto fill = [this](Ref<Object> card, int index) {
    ShowPolicyFacts(*card, *_policies[static_cast<size_t>(index)]);
  };
  _groupGrid->Init({}, static_cast<int>(_policies.size()), fill, true);
}

void PanelPolicyTree::OnCloseBtnClick() { ClosePopup(this); }

}  // namespace kx
