#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/gang.hpp"

namespace kx {

/// A technology of the centre that has levels: what it does now, and what the next level brings and needs.
class PanelGangTechDetail : public Component {
  COMPONENT_CLASS(PanelGangTechDetail);

 public:
  static constexpr int32_t MaxLevel = 5;

  void SetData(const lobby::protocol::gang::GangTechBean& bean);

 private:
  void OnClose();

  Ref<SpriteWidget> _icon;
  Ref<Label> _nameLabel, _level, _curLevelDescLabel, _nextLevelDescLabel, _upgradeDescLabel;
};

}  // namespace kx
