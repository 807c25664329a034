#pragma once

#include "app/kx.hpp"

namespace kx {

/// The pages of the game store.
enum class StoreTab : int32_t {
  panelPayStore,  ///< diamonds for money
  panelGiftStore,
  panelLobbyRandomStore,
  panelGoodsStore,
  panelBaggage
};

/// The one store, in the lobby and in battles. `UIManager::ShowPayStore` opens it. So far its pages are empty.
class PanelGameStore : public Component {
  COMPONENT_CLASS(PanelGameStore);

 public:
  using TabName = StoreTab;

  /// The one that was opened last, while it is open.
  static Ref<PanelGameStore> Instance() { return _instance; }

  void JumpToTab(TabName tab) { _curTab = tab; }

 private:
  void Wake() override { _instance = this; }

  static inline Ref<PanelGameStore> _instance;
  TabName _curTab = TabName::panelPayStore;
};

}  // namespace kx
