#pragma once

#include "app/kx.hpp"

namespace kx {

/// The buttons of a battle's screen that lead to rewards. So far there are none for the battlefield's gift packs.
class PanelDailyRewardEntry : public Component {
  COMPONENT_CLASS(PanelDailyRewardEntry);

 public:
  void SetAccountBtn(bool isShow) { _btn_account->SetActive(isShow); }

 private:
  Ref<Object> _btn_account;
};

}  // namespace kx
