#pragma once

#include "tech/CardFace.hpp"

namespace kx {

/// Presents a technology that was unlocked in the tree, and has the player take it into service.
class panelTechOpenConfirm : public Component {
  COMPONENT_CLASS(panelTechOpenConfirm);

 public:
  void Init(int32_t weaponid);

 private:
  void Start() override;
  void OnClickButton();
  void OnClose();

  std::string audioClip;
  Ref<CardFace> _Icon;
  Ref<Label> _lbName, _lbPower, _lbIntroduce;
  Ref<SpriteWidget> _spIcon;
  int32_t _weaponId = 0;
};

}  // namespace kx
