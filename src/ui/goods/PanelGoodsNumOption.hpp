#pragma once

#include <functional>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Lets the player choose how many of something. Its template hides it; it is seen from `Init` until he confirms.
class PanelGoodsNumOption : public Component {
  COMPONENT_CLASS(PanelGoodsNumOption);

 public:
  /// From 1 to `maxValue`. Nothing happens when there is none at all.
  void Init(int maxValue, std::function<void()> callback);
  int GoodsNum() const { return _goodsNum; }

  void OnSilderChange();
  void OnBuildClick();
  void OnClose();

 private:
  Ref<Slider> _slider;
  Ref<Label> _num;
  std::function<void()> _callback;
  int _goodsNum = 1, _maxValue = 1;
};

}  // namespace kx
