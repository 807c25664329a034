#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Offers the kinds of battles over places of the lobby's scenery. An item is named after its kind.
class panelGameMode : public Component {
  COMPONENT_CLASS(panelGameMode);

 private:
  void Frame() override;
  void OnItemClick(Ref<Object> item);
  void OnReturnBtnClick();

  std::vector<Ref<Object>> _itemTrans;
  std::vector<std::string> _places;  ///< names of the objects that the items stand over
};

}  // namespace kx
