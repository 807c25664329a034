#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class VipProgress;

/// Tells the player that he has a higher VIP level, or how near he has come to the next one.
class PanelVipLevelUp : public Component {
  COMPONENT_CLASS(PanelVipLevelUp);

 public:
  /// Above all other popups, and with an open store brought up to date. Nothing where VIP levels are hidden.
  static void Open(int32_t level, double curExp, bool isLevelUp);
  void Init(int32_t level, double curExp, bool isLevelUp);

  void OnClose();

 private:
  void Frame() override;

  Ref<Object> _view1;
  Ref<Label> _lbVipLevel;
  Ref<VipProgress> _view2;
};

}  // namespace kx
