#pragma once

#include <optional>
#include <vector>

#include "city/affairs/leadership/LeaderStudy.hpp"
#include "city/affairs/leadership/PanelLeaderImprovement_Res.hpp"
#include "ui/lists/CardStrip.hpp"

namespace kx {

/// Where the player turns money, and the resources of one of his cities, into leadership.
class PanelLeaderImprovement : public Component {
  COMPONENT_CLASS(PanelLeaderImprovement);

 public:
  /// Null until the server has answered.
  const LeaderStudy* Study() const { return _study ? &*_study : nullptr; }
  /// Gives how much of it the study takes.
  int32_t Choose(int32_t resId, int32_t num);

 private:
  using LeaderMaxLimitRep = ls::protocol::login::LeaderMaxLimitRep;
  using StudyLeaderRep = ls::protocol::login::StudyLeaderRep;
  using StudyCityInfo = ls::protocol::login::StudyCityInfo;

  void Start() override;
  void OnLeaderImprovementInfoRep(const LeaderMaxLimitRep::Data& reply);
  void OnStudyLeaderRep(const StudyLeaderRep::Data& reply);
  /// Null while there is none.
  const StudyCityInfo* CurCity() const;
  void SetCurCity(int index);
  void ResetResource(PanelLeaderImprovement_Res& control);
  void RefreshLeaderInfo();
  void RefreshPreview();

  void OnCityClick(Ref<Object> card);
  void OnLeftArrowClick() { _cityPanel->Choose(_curCityIdx - 1); }
  void OnRightArrowClick() { _cityPanel->Choose(_curCityIdx + 1); }
  void OnImproveBtnClick();
  void RequestInfo();
  void OnClose();

  static inline auto& _curCityId =
      PerWorld<std::optional<protocol::common::MapObjId>>();  ///< where the next one begins

  Ref<Object> _notOpenObj, _switchObj, _noCityObj, _previewArrowSprite, _previewMaxLabel, _previewAlreadyMaxLabel,
      _cityLeftArrow, _cityRightArrow;
  Ref<Label> _notOpenLabel, _previewCurLevelLabel, _previewNextLevelLabel, _previewExpLabel, _totalLeaderLabel,
      _battleLevelLabel, _battleLevelLeaderLabel, _studyLeaderLabel, _lbl_vip_Label, _lbl_vip_improve;
  Ref<Slider> _previewCurExpSlider, _previewImproveExpSlider;
  Ref<Button> _improveBtn;
  Ref<CardStrip> _cityPanel;
  std::vector<Ref<PanelLeaderImprovement_Res>> _resSlider;

  std::optional<LeaderStudy> _study;
  int _curCityIdx = -1;
};

}  // namespace kx
