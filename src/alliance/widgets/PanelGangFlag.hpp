#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/common.hpp"

namespace kx {

/// An alliance's flag: its badge, a cloth that tells how it did in the league, and stars for its score.
class PanelGangFlag : public Component {
  COMPONENT_CLASS(PanelGangFlag);

 public:
  void UpdateView(const protocol::common::GangFlagBean& bean, bool isNeedClick);

  /// The cloth of a flag level, and whether it shines.
  static std::string GetFlagNameById(int32_t id, bool& isShowEffect);
  static TexturePtr BadgePicture(const std::string& badge);

 private:
  void ShowGangPanel();

  Ref<SpriteWidget> _bgBadage;
  Ref<TextureWidget> _gangIcon;
  Ref<Object> _starts, _effect, _empty;
  Ref<Object> _touch;  ///< active only where the flag is a button; otherwise taps reach the row behind it
};

}  // namespace kx
