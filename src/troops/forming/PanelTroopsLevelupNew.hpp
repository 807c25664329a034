#pragma once

#include "troops/PanelTroopMain.hpp"

namespace kx {

/// Adds men to a troop in the base. Shows the troop before and after.
class PanelTroopsLevelupNew : public PanelTroopMain {
  COMPONENT_CLASS(PanelTroopsLevelupNew);

 public:
  void SetTroop(const ls::protocol::army::StockBean& troop);
  /// Closes the window when the troop is full, or the list has no row for it.
  void SetData(const BuildList& data) override;

 private:
  Ref<TextureWidget> _txOldTroop;
  Ref<Label> _lbOldTroopName, _lbOldTroopNum, _lbTechLevel2;
  Ref<SpriteWidget> _spTechQuality2;
  Ref<TroopSizeBar> _oldSize;
  int32_t _weaponType = 0;
};

}  // namespace kx
