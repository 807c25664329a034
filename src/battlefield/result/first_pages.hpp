#pragma once

#include "battlefield/result/ResultHeading.hpp"

/// The two pages that every result of a battle has.
namespace kx {

/// The player's place, what he has earned, and the button that collects it.
class PanelNewBattlefieldResult_Page1 : public Component {
  COMPONENT_CLASS(PanelNewBattlefieldResult_Page1);

 public:
  /// `data` is the window's, and outlives the page.
  void SetData(const BattleResultData& data, bool hasRankLists);
  void RefreshReceiveState();
  Ref<Object> ReceiveButton() const { return _receiveBtnObj; }

 private:
  void ShowIncomes();
  void RefreshGoods();
  void OnReceiveBtnClick();
  void OnRankBtnClick();

  const BattleResultData* _data = nullptr;
  Ref<ResultHeading> _heading;
  Ref<SpriteWidget> _personalRankFirst, _personalEvaluateSprite;
  Ref<Label> _personalRankLabel, _personalPointsLabel, _goodTitleLabel;
  Ref<Label> _getGerenJifenLabel, _jifenGangLabel, _jifenGerenRankLabel, _jifenGerenJifenLabel;  ///< of honour
  Ref<Label> _getGerenMoneyLabel, _moneyGangLabel, _moneyGerenRankLabel, _moneyGerenJifenLabel;
  Ref<Object> _vipRow;
  Ref<Label> _jifenVipLabel, _moneyVipLabel;
  Ref<Object> _goodTable, _goodTemplate, _noGoods, _notInRankObj, _receiveBtnObj, _hasReceivedLabel, _rankBtn;
};

/// The place, score and cups of the player's alliance.
class PanelNewBattlefieldResult_Page1_Gang : public Component {
  COMPONENT_CLASS(PanelNewBattlefieldResult_Page1_Gang);

 public:
  void SetData(const BattleResultData& data);

 private:
  void SetGangCup(const BattleResultData& data);

  Ref<ResultHeading> _heading;
  Ref<Object> _whiteFlag, _gangInfoObj, _gangCupObj;
  Ref<UIGangFlag> _myGangFlag;
  Ref<SpriteWidget> _gangRankFirst, _gangCupSprite;
  Ref<Label> _gangNameLabel, _gangRankLabel, _gangScoreLabel, _gangZhanJiLabel, _gangCupLabel;
};

}  // namespace kx
