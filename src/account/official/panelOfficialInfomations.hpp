#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/auth.hpp"

namespace kx {

/// Shows the client's version during the sign-in.
class panelOfficialInfomations : public SceneSingleton<panelOfficialInfomations> {
  COMPONENT_CLASS(panelOfficialInfomations);

 private:
  void Start() override;
  void OnAuthRep(const protocol::auth::AuthRep::Data& reply);

  Ref<Label> _version;
};

}  // namespace kx
