#pragma once

#include "ui/widgets/RepeatButton.hpp"

namespace kx {

class PanelTransportAdd;

/// Chooses whether a line runs once or every so many hours, while its own window is collapsed.
class PanelTransportRate : public Component {
  COMPONENT_CLASS(PanelTransportRate);

 public:
  /// `val` below 1 stands for a single transport. The hours offered are those last chosen on this device.
  void Init(const Ref<PanelTransportAdd>& panelTransportAdd, int32_t val);

 private:
  enum class TransRateType { Single, Multi };

  void Wake() override;
  void SetValue(int32_t hours);
  void SetBelong(TransRateType rateType);
  void OnSingleToggle();
  void OnMultiToggle();
  void OnAdd() { SetValue(_value + 1); }
  void OnSub() { SetValue(_value - 1); }
  void OnConfirm();
  void OnClose();

  Ref<Toggle> _toggleSingle, _toggleMulti;
  Ref<Object> _objMultiPanel;
  Ref<Label> _lbValue;
  Ref<RepeatButton> _plus, _minus;

  Ref<PanelTransportAdd> _panelTransportAdd;
  TransRateType _rateType = TransRateType::Single;
  int32_t _value = 1;
};

}  // namespace kx
