#pragma once

#include <string_view>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/battlefield.hpp"

namespace kx {

/// What a player has achieved and what giving up would bring him. In exile he may begin anew from here.
class panelBattleRebirth : public Component {
  COMPONENT_CLASS(panelBattleRebirth);

 public:
  static void Open();
  /// Under the windows that are open.
  static void OpenBelow();

 private:
  using Exile = ls::protocol::battlefield::BattlefieldSurrenderRewardInfoRep;

  void Wake() override;
  void Frame() override;
  void Fresh(const Exile::Data& exile);
  void RefreshGoods(const Map<int32_t, int32_t>& rewards);
  void OnRebirthClick();
  void OnTouXiangClick();
  void OnDesc1Clicked();
  void OnDesc2Clicked();
  void OnCloseView();

  Ref<Label> _titleLabel, _timeDetailLabel;
  Ref<Label> _gangRankLabel, _gerenRankLabel, _gerenJiFenLabel;
  // Honour and money: in all, and for the alliance's rank, the player's rank and his score.
  Ref<Label> _getGerenJifenLabel, _jifenGangLabel, _jifenGerenRankLabel, _jifenGerenJifenLabel;
  Ref<Label> _getGerenMoneyLabel, _moneyGangLabel, _moneyGerenRankLabel, _moneyGerenJifenLabel;
  Ref<SpriteWidget> _personalEvaluateSprite;
  Ref<Object> _goodTable, _goodTemplate, _noGoods;
  bool _isLiuWang = false;  ///< the player is in exile
};

/// Stays on the screen while the player has no city, tells how long he may wait, and opens that window.
class panelBattleRebirthBtn : public SceneSingleton<panelBattleRebirthBtn> {
  COMPONENT_CLASS(panelBattleRebirthBtn);

 private:
  void Wake() override;
  void Fresh(const ls::protocol::battlefield::BattlefieldSurrenderRewardInfoRep::Data& exile);
  void OnOpenView() { panelBattleRebirth::OpenBelow(); }

  Ref<Label> _timeLabel;
};

}  // namespace kx
