#pragma once

#include <optional>
#include <string>

#include "app/kx.hpp"
#include "base/any.hpp"

namespace kx {

/// The window of the player's country, resources and buildings. So far its tabs are empty.
class PanelInternalAffaris : public Component {
  COMPONENT_CLASS(PanelInternalAffaris);

 public:
  enum class UIType { Unknow, Country, Resource, Build };
  /// Where the player was when he closed it.
  struct AutoSaveInfo {
    UIType selectType = UIType::Country;
    int32_t id = 0;
    std::string str;
    Any obj;
  };
  static inline auto& _gAutoSaveInfo = PerWorld<OrderedMap<int32_t, AutoSaveInfo>>();  ///< by battlefield

  /// Opens it on a tab. `info` takes the place of what was saved, and `needAuto` goes back to that.
  static Ref<PanelInternalAffaris> OpenUI(UIType type, bool needAuto, const std::optional<AutoSaveInfo>& info);

 private:
  UIType _curUItype = UIType::Unknow;
  bool _needAuto = false;
};

}  // namespace kx
