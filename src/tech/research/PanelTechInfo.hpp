#pragma once

#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/tech_state.hpp"
#include "tech/research/TechnologyManager.hpp"

namespace kx {

class PanelTechLevelInfoItem;
class PanelTechTree;

/// The page of one technology of a battle's research, where its study is begun or stopped. Neither has an answer that
/// counts: the page asks how the technology stands after each.
class PanelTechInfo : public Component {
  COMPONENT_CLASS(PanelTechInfo);

 public:
  /// Takes the tree's place until the player goes back. `techId` is a level of the technology.
  void Init(Ref<PanelTechTree> tree, int32_t techId);
  /// The level above or below; null where there is none.
  static const TechInfo* GetTechInfoByLevel(int32_t nodeId, int32_t level, bool isNext);

 private:
  using Check = ls::protocol::army::CheckStudyTechRes::Data;

  void Wake() override;
  void SendCheckCurrStudyTechReq();
  void CheckSoon();
  void OnCheckStudyTechRes(const Check& check);
  void ShowPrerequisites(const TechInfo& row);
  bool LacksPrerequisite(const TechInfo& row) const;
  void ShowStart(const protocol::common::TechStudyState& study);
  void ShowStatus(const TechInfo& row);

  void OnStartClick();
  void OnConfirm();
  void CancelProject();
  void OnBack();

  Ref<PanelTechTree> _contentTree;
  Ref<PanelTechLevelInfoItem> _ptliPre;
  Ref<Object> _objContent, _objKnown, _lbNoNext;
  Ref<Button> _objStart;
  Ref<Label> _lbStart, _lbTimeLeft, _lbStatus, _lbStudy, _lbPreTechName, _lbMoney;
  Ref<SpriteWidget> _spTechIcon;
  int32_t _currTechId = 0;
  TechState _state = TechState::eGray;
};

}  // namespace kx
