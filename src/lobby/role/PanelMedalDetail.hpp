#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A medal with its name and what it is for. So far the player's own can't be worn or shared from here.
class PanelMedalDetail : public Component {
  COMPONENT_CLASS(PanelMedalDetail);

 public:
  /// Closes at once for a medal that the tables don't know. `onClose` learns whether it was put on (1), taken down (0)
  /// or neither (−1).
  void SetData(int32_t medalId, bool isOwn, Callback<int> onClose);

 private:
  void OnClose();

  Ref<Label> _nameLabel, _descLabel;
  Ref<TextureWidget> _icon;
  Callback<int> _onClose;
  bool _isSelf = false;
};

}  // namespace kx
