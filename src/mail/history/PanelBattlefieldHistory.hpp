#pragma once

#include "app/kx.hpp"
#include "protocol/lobby/battle.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The battles that the role has taken part in, the latest first: a page of the message centre, or a window by itself.
class PanelBattlefieldHistory : public Component {
  COMPONENT_CLASS(PanelBattlefieldHistory);

 private:
  using Card = lobby::protocol::battle::BattlefieldHistoryCard;

  void Start() override;
  static void Fill(const Ref<Object>& row, const Card& record);
  void OnShowDetailBtnClick(Ref<Object> button);
  void OnCollectReward(int32_t battleInstanceId);
  void OnClose();

  Ref<PanelScrollView> _scrollView;
  Ref<Object> _heads, _emptyDescLabel;
  ShownList<Card> _records;
};

}  // namespace kx
