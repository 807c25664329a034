#pragma once

#include "tech/policies/policy_looks.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// All policies at all their levels, as the tables have them, three in a line.
class PanelPolicyTree : public Component {
  COMPONENT_CLASS(PanelPolicyTree);

 private:
  void Start() override { LoadPolicies(); }
  void LoadPolicies();
  void OnCloseBtnClick();

  Ref<PanelScrollView> _groupGrid;
  PolicyRows _policies;
};

}  // namespace kx
