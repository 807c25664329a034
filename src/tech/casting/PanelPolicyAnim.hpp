#pragma once

#include "config/tech.hpp"
#include "tech/CardFace.hpp"

namespace kx {

/// Shows the card of a policy that was just cast, with a sound, and removes itself.
class PanelPolicyAnim : public Component {
  COMPONENT_CLASS(PanelPolicyAnim);

 public:
  void Set(const path::Policy& policy);

 private:
  void Start() override;

  Ref<CardFace> _face;
  Ref<Label> _nameLabel;
  float _duration = 1;  ///< seconds
  std::string _sound;
};

}  // namespace kx
