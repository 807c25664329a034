#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/policy.hpp"

namespace kx {

class VipBonus;

/// The player's policy points in a battle, and the three cards that bring more: to use, or to buy with diamonds.
class PanelPolicyCardUse : public Component {
  COMPONENT_CLASS(PanelPolicyCardUse);

 public:
  static void Open();

 private:
  using Stock = ls::protocol::policy::CheckPolicyItemRep::Data;
  /// A card that was asked for. It counts as used once the server has answered.
  struct Deal {
    int32_t goodsId = 0, price = 0;
  };

  void Start() override;
  void RequestStock();
  void ShowCards(const Stock* stock);
  void ShowPoints(const Stock& stock);
  void OnRecvPolicyInfo(const Stock& stock);
  void TryRequest(Deal deal, bool isBought);
  void OnClickPurchaseBtn(Ref<Object> button);
  void OnClickUseBtn(Ref<Object> button);
  void OnClickCloseBtn();

  Ref<Object> _item;
  Ref<VipBonus> _vipBonus;
  Ref<Slider> _sliderOwnCard;
  Ref<Label> _lblOwnCard;
};

}  // namespace kx
