#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// What all boxes have: a title, a text, and up to two buttons. Each kind says what closing it means.
class BoxWithButtons : public Component {
  COMPONENT_CLASS(BoxWithButtons);

 public:
  /// Adds a line.
  void AppendMsg(const std::string& msg) { _lbMsg->SetText(_lbMsg->Text() + "\n" + msg); }
  /// Shows that the first button would be refused. It can be pressed all the same.
  void DimFirstButton() { _btn1->Get<Button>()->SetSkin("button.idle"); }

  void OnButton1() { CloseDlgInner(0); }
  void OnButton2() { CloseDlgInner(1); }
  void OnButtonClose() { CloseDlgInner(-1); }
  void Close() { CloseDlgInner(-1); }
  /// Does what the close button does, and nothing where the player has to choose.
  void OnBackKey();
  /// Presses the first button.
  void OnEnterKey();

 protected:
  /// Puts it over the waiting mask. Buttons without a name are left out.
  void Fill(const std::string& title, const std::string& msg, const std::string& btName1, const std::string& btName2);
  void ShowClose(bool show) { _btClose->SetActive(show); }
  /// 0 or 1 for the buttons, −1 for the close button.
  virtual void CloseDlgInner(int btIndex) = 0;

 private:
  Ref<Object> _btClose, _btn1, _btn2;
  Ref<Label> _lbMsg, _lbTitle;
};

}  // namespace kx
