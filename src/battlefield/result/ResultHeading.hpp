#pragma once

#include "battlefield/result/BattleResultData.hpp"
#include "engine/ui.hpp"

namespace kx {

class UIGangFlag;

/// The picture over the first pages of a battle's result: won or lost, which battle, how long, and who is champion.
class ResultHeading : public Component {
  COMPONENT_CLASS(ResultHeading);

 public:
  void SetData(const BattleResultData& data);

 private:
  void ShowResult(BattleResult result, bool isNewbie);
  void ShowChampion(const BattleResultData::ClientVPointDetail& champion);

  Ref<TextureWidget> _topIcon;
  Ref<Label> _resultLabel, _battleIdLabel, _timeLabel, _championGangNameLabel, _championGangScoreLabel;
  Ref<UIGangFlag> _championGangFlag;
  Ref<Object> _commonObj, _newbiedesc, _newbiedesc1;
};

}  // namespace kx
