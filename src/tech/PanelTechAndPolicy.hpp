#pragma once

#include <vector>

#include "app/Callback.hpp"
#include "tech/CardState.hpp"

namespace kx {

class CardDetail;
class TabStrip;
class TechAndPolicyItem;

/// The role's technology and policy cards, in the lobby and in battles: all of one kind in groups, and beside them the
/// selected one with the button for its next step.
class PanelTechAndPolicy : public Component {
  COMPONENT_CLASS(PanelTechAndPolicy);

 public:
  using TabType = CardKind;
  static constexpr TabType btTech = CardKind::Tech, btPolicy = CardKind::Policy;
  static constexpr int32_t FIRST_CARD = -1;
  enum class OrderType : int32_t { Phase = 1, Lock, Type, Quality };

  /// Opens it on a tab, with the card `techid` selected. `callback` is called when the player closes it.
  static Ref<PanelTechAndPolicy> OpenUI(TabType uitype, Callback<> callback = {}, int32_t techid = FIRST_CARD);
  void SetCurId(TabType tableType, int32_t techId, Callback<> callback);

  // Each unlocks a card or raises it by a level, behind the waiting mask. The reply goes to `TechAndPolicyManager`.
  // When none comes, the tree is asked anew, and `onLost` is called.
  static void SendLobbyTechInfoLevelUpReq(int32_t techId, const Callback<>& onLost = {});
  static void SendLobbyLearnPolicyReq(int32_t policyId, const Callback<>& onLost = {});

  /// The role's money, as the window last heard it.
  static inline auto& _curGold = PerWorld<int32_t>();

 private:
  void Wake() override;
  void RequestTree();
  void OnToggleCatalog(int tab);
  void OnSaleOrFreeTimeChanged(SaleOrFreeLimiteMsgType type);
  template <TabType tab>
  void OnTreeChange(const CardTree& tree);
  template <TabType tab>
  void OnLevelUpChange(const CardTree& tree);
  void TakeTree(TabType tab, const CardTree& tree);

  void UpdateView();
  void ChooseFirstCard();
  void OrderItems();
  void ShowSelection();
  void FreshTechPanelPos();
  const CardState* Selected() const;
  void ShowRedPoint(TabType tab, bool isOn);

  void OnDetailClick(Ref<Object> go);
  void OnUpdateClick();
  void PopUpList(Ref<Object> button);
  void PopItemListChange(OrderType order);
  void OnTreeClick();
  void OnClose();

  Ref<TabStrip> _tabBtns;
  Ref<ScrollArea> _listPanel;
  Ref<Object> _phaseItem;  ///< the sample of a group, which holds that of a card
  Ref<Label> _curOrderTypeLb;
  Ref<CardDetail> _detail;

  TabType _curTab = btTech;
  OrderType _curOrderType = OrderType::Quality;
  Callback<> _callback;
  bool _hasTree[2] = {};    ///< by tab: it has come since the window was opened
  bool _isSendMsg = false;  ///< a tab waits for its offers
  std::vector<CardState> _cards;
  std::vector<Ref<TechAndPolicyItem>> _items;
  int32_t _techId = FIRST_CARD;  ///< to select when none is
  int32_t _curId = 0;            ///< of the selected card; 0 for none
  int32_t _newId = 0;            ///< of the one that was just unlocked
};

}  // namespace kx
