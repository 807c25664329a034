#pragma once

#include <string>
#include <string_view>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The bubble that explains something. There is one, and the next touch hides it. Buttons show it by a `UITip`.
class TipManager : public SceneSingleton<TipManager> {
  COMPONENT_CLASS(TipManager);

 public:
  /// `key` is that of a text.
  static void ShowTips(std::string_view key, const Vec3& worldPosition);

 private:
  void Late() override;

  Ref<Label> _value;
  uint64_t _pressFrame = 0;  ///< in which it was shown
};

/// Makes a button explain something.
///
///     <IconButton icon="info" class="UITip" key="Tip_CryStal"/>
class UITip : public Component {
  COMPONENT_CLASS(UITip);

 private:
  void Start() override;
  void Show() { TipManager::ShowTips(key, GetObject().WorldPosition()); }

  std::string key;  ///< of the text
};

}  // namespace kx
