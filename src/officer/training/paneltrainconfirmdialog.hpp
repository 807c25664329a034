#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"

namespace kx {

/// Asks before a drill is started with empty places.
class paneltrainconfirmdialog : public Component {
  COMPONENT_CLASS(paneltrainconfirmdialog);

 public:
  void InitData(int32_t nBattleId, Callback<int32_t> onLearnAction);

 private:
  void OnLearnBtnClick();
  void OnCancel();

  int32_t m_nBattleId = 0;
  Callback<int32_t> _onLearnAction;
};

}  // namespace kx
