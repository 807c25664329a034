#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"

namespace kx {

/// The role's technology and policy cards. So far it shows none.
class PanelTechAndPolicy : public Component {
  COMPONENT_CLASS(PanelTechAndPolicy);

 public:
  enum TabType { btTech, btPolicy };
  static constexpr int32_t FIRST_CARD = -1;

  /// Opens it on a tab, with the card `techid` selected.
  static Ref<PanelTechAndPolicy> OpenUI(TabType uitype, Callback<> callback = {}, int32_t techid = FIRST_CARD);

 private:
  TabType _curTab = btTech;
  Callback<> _callback;
  int32_t _techId = FIRST_CARD;
};

}  // namespace kx
