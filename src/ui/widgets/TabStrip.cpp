#include "ui/widgets/TabStrip.hpp"

#include <algorithm>

namespace kx {

COMPONENT(TabStrip) {}

void TabStrip::Wake() {
  for (auto& tab : Tabs()) tab->onChange.Add(this, &Self::OnChange);
}

// Of the two tabs that change, only the one that goes on is told.
void TabStrip::OnChange(Arguments change) {
  if (std::any_cast<bool>(change.value)) onSelect(Selected());
}

int TabStrip::Selected() const {
  const auto tabs = Tabs();
  const auto found = std::find_if(tabs.begin(), tabs.end(), [](auto& tab) { return tab->IsOn(); });
  return found == tabs.end() ? -1 : static_cast<int>(found - tabs.begin());
}

Ref<Toggle> TabStrip::Tab(int tab) const {
  const auto tabs = Tabs();
  return tab >= 0 && tab < static_cast<int>(tabs.size()) ? tabs[static_cast<size_t>(tab)] : nullptr;
}

void TabStrip::Select(int tab) {
  const auto chosen = Tab(tab);
  if (!chosen) return;
  // Before their first frame toggles don't take turns by themselves.
  for (auto& other : Tabs()) {
    if (other != chosen) other->Set(false);
  }
  chosen->Set(true);
}

void TabStrip::Select(std::string_view name) {
  const auto tabs = Tabs();
  const auto found = std::ranges::find(tabs, name, [](auto& tab) { return tab->GetObject().name; });
  Select(static_cast<int>(found - tabs.begin()));
}

}  // namespace kx
