#pragma once

#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "base/any.hpp"
#include "ui/boxes/BoxWithButtons.hpp"

namespace kx {

/// What a box tells when it closes: the caller's own data, and the button: 0, 1, or −1 for the close button.
using KXMessageBoxDelegate = Callback<const Any& /*userData*/, int /*btIndex*/>;

/// What a message box says, as people read it.
struct MessageBoxText {
  std::string title;
  std::string text;
  std::vector<std::string> buttons;  ///< one or two; none for "OK" alone
  bool showClose = false;            ///< with a close button, which answers −1
  bool autoClose = true;             ///< it goes when it is answered
};

/// Lets the player read or confirm something. `UIManager::ShowMessageBox` opens one.
class KXMessageBox : public BoxWithButtons {
  COMPONENT_CLASS(KXMessageBox);

 public:
  /// Buttons without a name are left out. With `autoClose` the box goes when one is pressed.
  void Init(KXMessageBoxDelegate onClose, bool showClose, Any userData, const std::string& title,
            const std::string& msg, const std::string& btName1, const std::string& btName2, bool autoClose);

 private:
  void CloseDlgInner(int btIndex) override;

  Any _userData;
  KXMessageBoxDelegate _onClose;
  bool _autoClose = true;
};

}  // namespace kx
