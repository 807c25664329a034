#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/login.hpp"

namespace kx {

class TabStrip;
class VipProgress;

/// The pages of the game store.
enum class StoreTab : int32_t {
  panelPayStore,  ///< diamonds for money
  panelGiftStore,
  panelLobbyRandomStore,
  panelGoodsStore,
  panelBaggage
};

/// The one store, in the lobby and in battles. `UIManager::ShowPayStore` opens it. Each page has a class of its own,
/// which asks the lobby when it is first shown.
class PanelGameStore : public LatestInstance<PanelGameStore> {
  COMPONENT_CLASS(PanelGameStore);

 public:
  using TabName = StoreTab;

  void JumpToTab(TabName tab);
  /// `price` is what the role has paid so far.
  void UpdateVipLevel(int32_t vipLevl, double price);

  void OpenVipPanel();
  void OnBtnClose();

 private:
  void Wake() override;
  void Frame() override { UpdateGem(); }
  void OnToggleCheck(int tab);
  void OnLobbySynRoleInfoRep(const lobby::protocol::login::LobbySynRoleInfoRep::Data& reply);
  void UpdateGem();
  void FreshRandomShopRed();

  Ref<TabStrip> _tabs;
  std::vector<Ref<Object>> _pages;  ///< in the order of the tabs
  Ref<Label> _lbl_gemNum, _lbl_coinNum;
  Ref<Object> _coinObj, _payNote, _randomShopRedObj;
  Ref<VipProgress> _vipObj;
};

}  // namespace kx
