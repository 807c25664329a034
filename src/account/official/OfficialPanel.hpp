#pragma once

#include "account/official/OfficialManager.hpp"
#include "engine/ui.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// A popup on the way into one of the game's own accounts. It goes when somebody has signed in.
class OfficialPanel : public Component {
 public:
  template <class T>
  static Ref<T> Open() {
    return OpenPopup<T>({.isDimming = false});
  }

 protected:
  void Wake() override;
  virtual void OnSignedIn() { ClosePopup(this); }

  /// Out of the way of a panel that it opens, and back.
  void StepAside();
  void SetObjActive();

  /// What was typed, without blanks around it.
  static std::string Typed(const Ref<TextInput>& input);
  /// Otherwise the player is told that the field with the name of this key is empty.
  static bool IsFilled(const std::string& text, std::string_view fieldKey);

 private:
  void OnAuthRep(const protocol::auth::AuthRep::Data& reply);
};

}  // namespace kx
