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
  /// A target is chosen. Before that, the button only tells that one is needed.
  void SetReady() { _commit->SetSkin("button.primary"); }

 private:
  void ShowEffects(const path::Policy& policy);
  void OnCommit() { _commitAction(); }
  void OnCancel() { _cancelAction(); }

  Ref<CardFace> _face;
  Ref<Label> _label, _name, _des, _costVal;
  Ref<Object> _freeObj, _item;
  Ref<Button> _commit;
  Callback<> _cancelAction, _commitAction;
};

}  // namespace kx
