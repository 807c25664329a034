#pragma once

#include "app/kx.hpp"
#include "protocol/ls/gang.hpp"

namespace kx {

/// A button that lights up when the battle has taken over news from the lobby, and then opens the window about them.
class PanelBattleUpdateFlag : public Component {
  COMPONENT_CLASS(PanelBattleUpdateFlag);

 public:
  bool HasUpdated() const { return _hasUpdated; }
  void SetHasUpdated(bool hasUpdated);

 private:
  using LCNewBattleUpdateInfo = ls::protocol::gang::LCNewBattleUpdateInfo;

  void Wake() override;
  void OnNewBattleUpdateRes(const LCNewBattleUpdateInfo::Data&) { SetHasUpdated(true); }
  void OnClick();

  Ref<Object> _redPoint;
  bool _hasUpdated = false;
};

}  // namespace kx
