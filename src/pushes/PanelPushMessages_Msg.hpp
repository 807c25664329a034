#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "pushes/push_kinds.hpp"

namespace kx {

/// Shows one push message, as a row of the list or on the banner. Its buttons call the handlers of whoever holds it.
class PanelPushMessages_Msg : public Component {
  COMPONENT_CLASS(PanelPushMessages_Msg);

 public:
  void SetData(const LobbyPushInfo& data);
  const LobbyPushInfo& Data() const { return _data; }

 private:
  Ref<SpriteWidget> _icon;
  Ref<Label> _titleLabel, _timeLabel, _contentLabel;
  Ref<Object> _lookBtn, _refuseBtn, _acceptBtn, _newFlag;  ///< a template may leave them out

  LobbyPushInfo _data;
};

}  // namespace kx
