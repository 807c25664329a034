#pragma once

#include "alliance/tech/GangTechFacts.hpp"
#include "app/Callback.hpp"

namespace kx {

/// One technology of the tree, with the button that begins or stops its study.
class PanelGangTechInfo : public Component {
  COMPONENT_CLASS(PanelGangTechInfo);

 public:
  /// `onClosed` is told whether the lobby has changed something.
  void Init(const GangTechTree& data, const GangTech& info, bool canStudy, bool canStop, Callback<bool> onClosed);

 private:
  enum Operation : int32_t { Study = 1, Stop };

  void OnStudy();
  void OnStopYes() { SendOpration(Stop); }
  void OnStopNo();
  void SendOpration(Operation type);
  void Finish(bool modified);
  void OnClose() { Finish(false); }

  Ref<GangTechFacts> _facts;
  Ref<Label> _lbInfo;
  Ref<Object> _btStudy, _confirm;
  GangTech _info;
  bool _canStudy = false;
  Callback<bool> _onClosed;
};

}  // namespace kx
