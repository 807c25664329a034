#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/kx.hpp"
#include "config/mission.hpp"
#include "mission/guide/guide_paths.hpp"
#include "protocol/client.hpp"

namespace kx {

class Actor;
class ExtMission;
class GuidePointer;

/// The values of `GuideConfig::type`.
enum class GuideType {
  Build = 1,
  Upgrade,
  DestoryBuilding,
  Occupy,
  Maufacture,
  Troop,
  DestoryArmy,
  Supply,
  Policy,
  UpgradeOutBuilding,
  PolicyChooseCity,
  PortectCity
};

/// Shows the way to one task of a battle: the hand points at a place of the map, and then at one button after the
/// other. It covers nothing. Any press takes it on to its next step, and it goes when the player turns elsewhere or
/// leaves a button unpressed.
///
///     PanelMissionGuide::Open()->InitForMission(mission);
class PanelMissionGuide : public LatestInstance<PanelMissionGuide> {
  COMPONENT_CLASS(PanelMissionGuide);

 public:
  static constexpr float TIME_OUT = 5;  ///< seconds

  /// Replaces the guide that runs. The caller starts the new one at once, by one of the methods below.
  static Ref<PanelMissionGuide> Open();

  /// By the id of a row of "tguide_config".
  void Init(int32_t id);
  /// Leads to the place that the mission is about, where the server has named one.
  void InitForMission(const ExtMission& mission);
  /// Without a city, the guide is about the capital.
  void Init(const path::GuideConfig& config, const client::protocol::CityAttr* cityAttr = nullptr);
  void ShowBuildTroopGuide();
  void ShowTroopPolicyGuide();
  void ShowProtectCityGuide(const std::shared_ptr<client::protocol::CityAttr>& city);
  /// The id of the mission that it was opened for; 0 for none.
  int32_t Mission() const { return _mission; }
  /// Whether one runs that shows its hand, or will in a moment. Who has gone another way may come back to it, but
  /// nothing else has to wait for that.
  static bool IsPointing() { return Instance() && Instance()->_secondsHidden < TIME_OUT; }
  /// The same for its tip, which stays until it is tapped.
  static bool IsLeading() { return IsPointing() || (Instance() && Instance()->_tip->IsActiveSelf()); }

 private:
  struct Step {
    enum Kind { Place, Target, Command, Control, Policy, Form } kind = Control;
    GuidePath path;
    std::string row;         ///< of the list at `path`
    bool isPatient = false;  ///< the hand stays until it is followed, as it does on the map
  };

  void Frame() override;
  GuideType Type() const { return GuideType{_data.type}; }
  std::vector<Step> PlanSteps() const;
  bool IsAboutEnemy() const;
  int32_t SubBuildingId() const;
  int32_t ArmyGroup() const;

  Task CheckState();
  Task LoadPosition();
  void GetCircleMapObjectsReqCallback(int32_t relatinoType);
  void OnGetCircleMapObjectsRep(const client::protocol::GetCircleMapObjectsRep::Data& data);
  Task FindBuilding();
  Ref<Actor> GetSubBuilding(const Ref<Actor>& centre) const;
  Task PlanAttack(std::vector<Step>& steps);
  Task LookAtTroops();
  void EndWith(std::string_view reason);

  /// Until the player has followed it, or the guide ends there, which sets `_isOver`.
  Task PlayStep(const Step& step);
  Task PointAtPlace();
  Task PointAtTarget();
  Task PointAtControl(Step step);
  Task ShowForm();
  bool WasFollowed();
  Ref<Object> ControlOf(const Step& step) const;
  bool HasStrayed(const Step& step, const Ref<Object>& control, bool wasFound) const;
  bool IsReadyFor(const Step& step) const;
  void BringIntoView(const Object& control) const;
  void HideTip() { _tip->SetActive(false); }

  Ref<GuidePointer> _hand;
  Ref<Object> _tip;

  int32_t _mission = 0;
  path::GuideConfig _data;
  client::protocol::CityAttr _capital;
  std::optional<client::protocol::SimpleMapObject>
      _named;                          ///< where it leads; without an id when there is no such place
  protocol::common::MapObjId _target;  ///< the building there
  std::optional<Vec3> _place;          ///< of the target; once it is known, there are steps to show
  Vec2 _followed;                      ///< where the press was that has ended the latest step
  double _followedAt = -1;
  float _secondsHidden = 0;  ///< since the hand was last seen
  bool _isUnderWay = false;  ///< the hand points at what finishes the task, not at what begins it
  bool _isOver = false;
};

}  // namespace kx
