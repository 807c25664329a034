#pragma once

#include "battlefield/overhead/FloatingWidget.hpp"

namespace kx {

/// An amount that was collected. It rises ever more slowly, and fades.
class PanelCollect : public FloatingWidget {
  COMPONENT_CLASS(PanelCollect);

 public:
  void SetData(int32_t val, const Vec3& pos);

 private:
  void Animate(float age) override;

  Ref<Label> _lbVal;
};

}  // namespace kx
