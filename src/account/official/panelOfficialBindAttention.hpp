#pragma once

#include "account/official/OfficialPanel.hpp"

namespace kx {

/// Asks a guest who comes back to bind a phone before he goes on.
class panelOfficialBindAttention : public OfficialPanel {
  COMPONENT_CLASS(panelOfficialBindAttention);

 private:
  void Start() override;
  void RecvBind();
  void OnBindClicked();
  void OnNotBindClicked();
};

}  // namespace kx
