#include "ui/goods/PanelGoodsNumOption.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelGoodsNumOption) {
  Bind<&Self::_slider, &Self::_num, &Self::OnSilderChange, &Self::OnBuildClick, &Self::OnClose>(type);
}

void PanelGoodsNumOption::Init(int maxValue, std::function<void()> callback) {
  if (maxValue < 1) return;
  _maxValue = maxValue;
  _callback = std::move(callback);
  GetObject().SetActive(true);
  OnSilderChange();  // the slider stands where it stood, but the most may be another
}

void PanelGoodsNumOption::OnSilderChange() {
  _goodsNum = std::max(1, static_cast<int>(_slider->Value() * static_cast<float>(_maxValue)));
  _num->SetText(std::to_string(_goodsNum));
}

void PanelGoodsNumOption::OnBuildClick() {
  GetObject().SetActive(false);
  if (_callback) _callback();
  ClosePopup(this);  // also when its owner has gone meanwhile: a hidden popup would keep all touches from the map
}

void PanelGoodsNumOption::OnClose() { ClosePopup(this); }

}  // namespace kx
