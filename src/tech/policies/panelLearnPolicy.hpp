#pragma once

#include "tech/TechAndPolicyManager.hpp"

namespace kx {

/// The policies that the role has yet to learn, for missions that ask for one. Choosing one leads to its card, where
/// its price stands.
class panelLearnPolicy : public Component {
  COMPONENT_CLASS(panelLearnPolicy);

 private:
  void Start() override;
  void Show(const CardTree& tree);
  void OnClose();

  Ref<Object> _groupItem, _nothing;
};

}  // namespace kx
