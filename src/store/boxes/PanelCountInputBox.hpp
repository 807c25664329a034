#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A field for a count with one or two buttons that act on it. It is part of another window, as the piece `CountInput`,
/// and stays when a button is pressed. The buttons are named by the keys of their texts.
class PanelCountInputBox : public Component {
  COMPONENT_CLASS(PanelCountInputBox);

 public:
  using Action = Callback<int32_t>;

  /// With one button, from 0 on.
  void Init(Action Action1, std::string_view btn1Name, int32_t maxNumber);
  void Init(Action Action1, std::string_view btn1Name, Action Action2, std::string_view btn2Name, int32_t maxNumber,
            int32_t minNumber, Action OnChange);

  Ref<TextInput> Input_number() const { return _input_number; }
  int32_t MaxNumber = 0, MinNumber = 0;  ///< where they cross, the minimum holds

  void OnChange_Input();
  void OnBtn1() { Act(_Action1); }
  void OnBtn2() { Act(_Action2); }
  void OnLess();
  void OnAdd();
  void OnMax() { Write(MaxNumber); }

 private:
  void Write(int64_t count) { _input_number->SetText(std::to_string(count)); }
  void Act(Action action);

  Ref<TextInput> _input_number;
  Ref<Object> _btn1, _btn2;
  Action _Action1, _Action2, _OnChange;
};

}  // namespace kx
