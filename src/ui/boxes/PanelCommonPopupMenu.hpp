#pragma once

#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A column of things to do with what was tapped, beside that place. `UIManager::ShowCommonPopUpMenu` opens one:
///
///     UIManager::ShowCommonPopUpMenu(place, orders, {this, &Self::SetOrder})->Mark(_order);
class PanelCommonPopupMenu : public Component {
  COMPONENT_CLASS(PanelCommonPopupMenu);

 public:
  void InitData(Vec3 pos, const std::vector<std::string>& items, Callback<int> onSelCallback, Pivot pivot);
  /// Shows which entry holds now.
  void Mark(int entry);
  /// Above the entries. It is empty at first.
  void SetTitle(const std::string& title);
  void OnButtonClick(Ref<Object> entry);
  void OnHideMenu() { GetObject().Destroy(); }

 private:
  void SetBackground();

  Callback<int> _onSelCallback;
  Pivot _pivot = Pivot::Center;
  Ref<Widget> _spBg;
  Ref<Label> _title;
  Ref<Grid> _grid;
  Ref<Object> _protoItem;
  Ref<Widget> _spr_arrow_l, _spr_arrow_r;
};

}  // namespace kx
