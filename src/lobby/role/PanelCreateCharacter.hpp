#pragma once

#include "lobby/role/HeadRow.hpp"

namespace kx {

/// Makes a role by hand, with a name and a portrait, for an account that has none. The lobby's own way is to make it
/// without a question and to ask for the name afterwards.
class PanelCreateCharacter : public Component {
  COMPONENT_CLASS(PanelCreateCharacter);

 private:
  void Start() override;
  void OnBtnRandomClick();
  void SendLogin();

  Ref<TextInput> _userName;
  Ref<HeadRow> _heads;
  std::vector<std::string> _firstName;  ///< to draw from
};

}  // namespace kx
