#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "app/kx.hpp"
#include "battlefield/map/PassableGround.hpp"
#include "config/mission.hpp"
#include "mission/battle/panelCannotWin.hpp"
#include "mission/guide/guide_paths.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/globallist.hpp"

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
  /// How this place is captured, which may still be defended.
  void ShowCaptureGuide(const Actor& centre);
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
    enum Kind { Place, Command, Control, Policy, Form } kind = Control;
    GuidePath path;
    std::string row;            ///< of the list at `path`
    float patience = TIME_OUT;  ///< seconds for which it is pointed at
    bool isArming = false;      ///< the command then waits for the target that comes next
  };

  void Frame() override;
  GuideType Type() const { return GuideType{_data.type}; }
  std::vector<Step> PlanSteps() const;
  bool IsAboutEnemy() const;
  bool IsAboutShips() const;
  int32_t SubBuildingId() const;
  int32_t ArmyGroup() const;

  void BeginAtPlaceOf(const path::Mission& mission);
  Task CheckState();
  Task PointOutTarget();
  Task SeeWhetherArmed(Step step);
  Task LoadPosition();
  Task FindBuilding();
  Task PlanAttack(std::vector<Step>& steps);
  Task PlanCrossing(std::vector<Step>& steps);
  bool IsBeingBoarded(const ls::protocol::globallist::GroupArmy& ship) const;
  bool ShouldFetchTroops();
  std::optional<Vec3> FindShore();
  Task PointOutShore();
  bool IsAcrossSea(const Vector2D& place);
  Task GoBySea(std::vector<Step>& steps);
  void TellOfSea() const;
  Task PlanReserves(std::vector<Step>& steps);
  Task PlanTroops(std::vector<Step>& steps);
  Task PlanFinishing(std::vector<Step>& steps);
  Task PlanWeapons(std::vector<Step>& steps, int32_t weapon, bool willAnyDo, bool hasMen);
  using Buildings = std::vector<Ref<Actor>>;
  /// `aims`: the buildings that the news name.
  void EndWithTroopsSent(std::string_view news = "GUIDE_TROOPS_SENT", const Buildings& aims = {});
  static std::vector<Step> StepsToSendOut();
  Task ListTroops();
  bool HasWayTo(const Vector2D& place, const ls::protocol::globallist::GroupArmy& army);
  Task LookAtTroops();
  bool NeedsTroopsElsewhere() const;
  int64_t GainOfView(const Vec3& aside) const;
  Vec3 BestStepAside() const;
  bool IsSentThere(const ls::protocol::globallist::GroupArmy& army, bool isToRuin) const;
  bool HasSentTroops(bool isToRuin) const;
  bool AreMostIdle() const;
  void LeaveOutBusyTroops();
  using ArmyTest = std::function<bool(const ls::protocol::globallist::GroupArmy&)>;
  bool Suffice(const ArmyTest& isSent) const;
  bool AreTroopsTooWeak() const;
  Task PlanStrongerTroops(std::vector<Step>& steps);
  Ref<Actor> FindGarrison() const;
  bool TakeOtherWay();
  void GetCircleMapObjectsReqCallback(int32_t relatinoType);
  void OnGetCircleMapObjectsRep(const client::protocol::GetCircleMapObjectsRep::Data& data);
  void SetPosition(const Vec3& actorPos);
  void SetPosition(const Actor& a);
  bool HasSelectedIt() const;

  /// Until the player has followed it, or the guide ends there, which sets `_isOver`.
  Task PlayStep(const Step& step);
  bool IsPreyTaken() const;
  void TurnFromRuins();
  bool IsCaptorSent() const;
  Ref<Actor> FindPrey() const;
  Task PointAtPlace();
  Task SelectAfterTap(Rect target);
  Task PointAtControl(Step step);
  Task ShowForm();
  bool WasFollowed() const;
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
  std::optional<Vec3> _place;                                        ///< on the map, for the step that points at it
  protocol::common::MapObjId _prey;                                  ///< the object there
  std::optional<Vec3> _preyPlace;                                    ///< where that is, when it is out of view
  std::string _aimName;                                              ///< of the land that it leads to
  std::optional<Vector2D> _overseas;                                 ///< where the server has named land to cross for
  std::optional<List<ls::protocol::globallist::GroupArmy>> _armies;  ///< the player's, once the server has listed them
  std::optional<float> _garrison;   ///< its strength; none for a commander's land, to whose aid his army comes
  float _strengthSent = 0;          ///< that of those who are on their way there already, or fight there
  std::vector<Vector2D> _busy;      ///< where those with other orders are
  std::vector<Vector2D> _stranded;  ///< where idle ones have no way to what it leads to
  std::vector<Vector2D> _loaded;    ///< where others are inside a base or a ship
  std::optional<ls::protocol::globallist::GroupArmy> _transport;  ///< a ship of his that takes troops across the sea
  bool _areTroopsAtSea = false;                                   ///< on their way to a shore
  PassableGround _ground;
  float _secondsHidden = 0;        ///< since the hand was last seen
  bool _isTargetForOrder = false;  ///< the tap on the place gives an order that was chosen before
  bool _isUnderWay = false;        ///< the hand points at what finishes the task, not at what begins it
  bool _isAgainstGuns = false;     ///< new troops are for an enemy against whom men on foot do little
  bool _isBySea = false;           ///< what it leads to lies across the sea
  bool _areTooFewAshore = false;   ///< his troops there can't take it alone
  bool _isOver = false;
};

}  // namespace kx
