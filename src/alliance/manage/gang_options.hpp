#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class JoinRule;

/// Changes who may join the alliance. Its opener is told once the lobby has agreed.
class PanelGangApplyOption : public Component {
  COMPONENT_CLASS(PanelGangApplyOption);

 public:
  void Init(int32_t index, int32_t level, Callback<int32_t, int32_t> callback);

 private:
  void OnConfirm();
  void Save();
  void OnClose();

  Ref<JoinRule> _rule;
  int32_t _formerRule = 0, _formerLevel = 0;  ///< as the player began
  Callback<int32_t, int32_t> _callback;
};

/// Changes whether the role is anonymous in its alliance. Its opener is told once the lobby has agreed.
class PanelGangAnonymousOption : public Component {
  COMPONENT_CLASS(PanelGangAnonymousOption);

 public:
  void Init(bool isSelfAnonymous, Callback<bool> callback);

 private:
  void OnConfirm();
  void OnClose();

  Ref<Toggle> _named, _anonymous;
  Callback<bool> _callback;
};

}  // namespace kx
