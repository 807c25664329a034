#pragma once

#include "app/Callback.hpp"
#include "config/tech.hpp"
#include "tech/CardFace.hpp"

namespace kx {

/// Stands at the bottom of the screen while the player chooses a policy's target on the map. Its owner removes it.
class PanelSelectToReleasePolicy : public Component {
  COMPONENT_CLASS(PanelSelectToReleasePolicy);

 public:
  void InitData(const std::string& info, const path::Policy& p, Callback<> cancelAction, Callback<> commitAction);
  void SetTitle(const std::string& label) { _label->SetText(label); }

 private:
  void ShowEffects(const path::Policy& policy);
  void OnCommit() { _commitAction(); }
  void OnCancel() { _cancelAction(); }

  Ref<CardFace> _face;
  Ref<Label> _label, _name, _des, _costVal;
  Ref<Object> _freeObj, _item;
  Callback<> _cancelAction, _commitAction;
};

}  // namespace kx
