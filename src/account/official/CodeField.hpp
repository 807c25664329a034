#pragma once

#include "account/official/OfficialManager.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The field for a verification code, with the button that has one sent and then counts down to the next. It stands
/// on the piece `CodeField`.
class CodeField : public Component {
  COMPONENT_CLASS(CodeField);

 public:
  void Init(GetYZMType type, GetYZMFunction function = GetYZMFunction::Validate);
  /// Has a code sent to a phone number or a mail address.
  void Send(const std::string& address);
  std::string Code() const;

 private:
  void FreshYZM();
  void ShowFree();
  void OnOutboxClicked();

  Ref<TextInput> _yzmInput;
  Ref<Button> _yzmButton;
  Ref<Object> _outbox;  ///< for servers that show what they would send on a page
  GetYZMType _type = GetYZMType::None;
  GetYZMFunction _function = GetYZMFunction::Validate;
};

}  // namespace kx
