#pragma once

#include "app/Callback.hpp"
#include "lobby/role/ArmyChoice.hpp"

namespace kx {

/// Changes what the role's army is called.
class PanelChangeArmyInfo : public Component {
  COMPONENT_CLASS(PanelChangeArmyInfo);

 public:
  using ChangeArmyCallBack = Callback<int32_t, int32_t, int32_t>;

  /// Shows what is chosen now. `callback` gets the new number, branch and grade once the lobby has them.
  void Init(int32_t number, int32_t armyType, int32_t armyGrade, ChangeArmyCallBack callback);

 private:
  void OnConfirm();
  void OnClose();

  Ref<ArmyChoice> _army;
  ChangeArmyCallBack _callback;
};

}  // namespace kx
