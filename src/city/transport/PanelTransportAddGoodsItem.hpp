#pragma once

#include "city/transport/ITransportAddHelper.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/widgets/RepeatButton.hpp"

namespace kx {

/// Goods that the source of a line offers: the player selects a count that still fits, and adds it.
class PanelTransportAddGoodsItem : public Component {
  COMPONENT_CLASS(PanelTransportAddGoodsItem);

 public:
  /// `helper` is the window that this row is a part of.
  void SetData(const path::Goods& goods, int32_t offered, ITransportAddHelper& helper);
  /// As many as weigh so much.
  void Select(double weight);

 private:
  void Wake() override;
  void SliderValueChange(int32_t value);
  void OnSliderChange();
  void OnFocus(bool hasFocus);
  void OnSubmit();
  void OnAdd() { SliderValueChange(_value + 1); }
  void OnSub() { SliderValueChange(_value - 1); }
  void OnConfirm();
  size_t Index() const;

  Ref<PanelPart_Good> _picture;
  Ref<Label> _lbName, _lbValueMax;
  Ref<Slider> _sdValue;
  Ref<TextInput> _input;
  Ref<RepeatButton> _plus, _minus;
  Ref<Button> _btnAdd;

  ITransportAddHelper* _helper = nullptr;
  double _loadFactor = 0;
  int32_t _value = 0, _valueMax = 0;
};

}  // namespace kx
