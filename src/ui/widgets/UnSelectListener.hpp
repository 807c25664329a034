#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Notices when the player presses anywhere else, so that menus and small panels can go:
///
///     <Component class="UnSelectListener" onUnSelect="OnHideMenu"/>
class UnSelectListener : public Component {
  COMPONENT_CLASS(UnSelectListener);

 public:
  Signal onUnSelect;
  std::vector<Ref<Object>> _whiteList;  ///< a press on these doesn't count either

 private:
  void Frame() override;
};

/// The same for what knows a method by name alone: it is called on the target, and below it if asked.
class UIUnSelectMessage : public Component {
  COMPONENT_CLASS(UIUnSelectMessage);

 public:
  void Send();

 private:
  void Frame() override;

  Ref<Object> _target;  ///< its own object unless given
  std::string _functionName;
  bool _includeChildren = false;
};

}  // namespace kx
