#pragma once

#include <vector>

#include "app/kx.hpp"
#include "base/delegate.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Tabs of which one is on, by their numbers from 0. It stands on the object that holds the tabs; what a tab shows is
/// its own `page`.
///
///     <Tabs class="TabStrip" field="_tabs"><Tab text="ARMY" page="Army" on="true"/><Tab text="FLEET"
///     page="Fleet"/></Tabs>
///
///     _tabs->onSelect.Add(this, &Self::OnTab);  // void OnTab(int tab)
class TabStrip : public Component {
  COMPONENT_CLASS(TabStrip);

 public:
  Event<int> onSelect;  ///< told once for each change, and for the tab that is on at the start

  /// −1 while none is on.
  int Selected() const;
  void Select(int tab);
  /// By the name of the tab's object.
  void Select(std::string_view name);
  Ref<Toggle> Tab(int tab) const;

 private:
  void Wake() override;
  void OnChange(Arguments change);
  std::vector<Ref<Toggle>> Tabs() const { return GetObject().AllBelow<Toggle>(true); }
};

}  // namespace kx
