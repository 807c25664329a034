/*
 * Leads the player with a hand through the presses that a mission asks for, from a place on the
 * map over the command bar to a card or window. Init stores the guide's row and starts CheckState,
 * which plans the steps by guide type, finds the object on the map, adapts the plan when an enemy
 * is to be attacked, and then plays one step after another. The steps share _place and _target,
 * which have to be found first, and the flag _isOver, which stops the sequence. However it ends,
 * CheckState destroys the panel last.
 */
#include "mission/guide/PanelMissionGuide.hpp"

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/CommandConfig.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/hud/lists/PanelCityListTroop.hpp"
#include "battlefield/hud/lists/listed.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/construction/PanelConstruct.hpp"
#include "config/ConfigSets.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "engine/input/input.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/guide/GuidePointer.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/controls.hpp"
#include "mission/guide/guide_map.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/casting/panelpolicy.hpp"
#include "troops/arsenal/PanelManufacture.hpp"
#include "troops/forming/PanelFormTroop.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using client::protocol::ExecuteListBean;
using client::protocol::GetCircleMapObjectsRep;
using client::protocol::SimpleMapObject;

using ls::protocol::globallist::ArmyListGroupArmyListReq;
using ls::protocol::globallist::ArmyListGroupArmyListRes;
using ls::protocol::globallist::ArmyShowInfo;
using ls::protocol::globallist::GroupArmy;
using ls::protocol::mission::LogicSynMissionDataRep;
using ls::protocol::mission::LogicSynMissionDataReq;

constexpr int32_t AIR_FORCE_GROUP = 5, NAVY_GROUP = 6;
constexpr float RADIUS = 18;  ///< of what is pointed at on the map, in map units

bool IsAnyFingerDown() { return !World::Current().Service<Input>().Touches().empty(); }

bool IsLandTroop(const GroupArmy& troop) { return Actor::IsArmyTp(listed::ArmyTypeOf(troop.weapType)); }

/// In no base or ship, and without orders.
bool IsFree(const GroupArmy& troop) {
  // A troop without an entry in the queue counts the same as one whose entry is empty.
  const auto* orders = ActorManager::Instance()->ExeQueueData().Find(troop.id);
  return troop.armyState.show.type != ArmyShowInfo::BeLoading && (!orders || orders->IsEmpty());
}

}  // namespace

COMPONENT(PanelMissionGuide) { Bind<&Self::_hand, &Self::_tip, &Self::HideTip>(type); }

// Replaces a mission guide that is still open. Null when the panel couldn't be added, so callers
// have to check.
Ref<PanelMissionGuide> PanelMissionGuide::Open() {
  if (Instance()) Instance()->GetObject().Destroy();
  PanelGuide::FinshGuideByTask();  // one hand at a time
  const auto root = UIManager::AddFlatPanel(UIManager::Instance()->_anchorLeftBottom, "Panels", "panelMissionGuide");
  if (root) root->SetWorldPosition({});
  return root ? root->Get<PanelMissionGuide>() : nullptr;
}

void PanelMissionGuide::ShowBuildTroopGuide() {
  constexpr int32_t FORM_RIFLEMEN = 6001;
  Init(FORM_RIFLEMEN);
}

void PanelMissionGuide::ShowTroopPolicyGuide() {
  constexpr int32_t RAISE_TROOPS = 2001;
  Init({.type = static_cast<int32_t>(GuideType::Policy), .value1 = RAISE_TROOPS});
}

// The given city takes the part that the capital has in other guides; if it is null, Init falls
// back to the capital.
void PanelMissionGuide::ShowProtectCityGuide(const std::shared_ptr<CityAttr>& city) {
  constexpr int32_t PROTECT_COMMAND = 77;
  Init({.type = static_cast<int32_t>(GuideType::PortectCity), .value1 = PROTECT_COMMAND}, city.get());
}

/// Where the mission leads changes with the battle, of which the server tells only the greater turns. The player waits
/// for the answers: the map moves with them, and would do so under an order that he gives meanwhile.
void PanelMissionGuide::InitForMission(const ExtMission& mission) {
  _mission = mission.Id();
  // Serves success and failure alike, hence the ignored arguments: without an answer the guide
  // still begins, with what is known of the battle. _named has to be set before Init, since
  // LoadPosition searches for an object only while it is empty.
  const auto begin = [this, row = &mission.Proto()](auto&&...) {
    if (const auto object = BattleMissionManager::GetMapObjId(row->id, 0))
      _named = SimpleMapObject{.id = *object, .pos = BattleMissionManager::GetBattlePosition(row->id, 0).value()};
    Init(row->useGuideId);
  };
  Request<LogicSynMissionDataReq, LogicSynMissionDataRep>(this, {}).Then(begin).Else(begin);
}

void PanelMissionGuide::Init(int32_t id) {
  const path::GuideConfig* row = ResourceLoader::ConfigSets().GetConfig<path::TGuideConfig>().Get(id);
  // An id without a row closes the panel at once.
  row ? Init(*row) : GetObject().Destroy();
}

void PanelMissionGuide::Init(const path::GuideConfig& config, const CityAttr* cityAttr) {
  if (!cityAttr && PlayerManager::Instance()) cityAttr = PlayerManager::Instance()->GetCapitalCityAttr();
  // Nothing has been started at this point, so CheckState isn't there to destroy the panel.
  if (!cityAttr || !PlayerManager::Instance()) return GetObject().Destroy();
  _data = config;
  // A copy, so the steps, which run over many frames, don't depend on the caller's pointer.
  _capital = *cityAttr;
  _tip->SetActive(Type() == GuideType::PortectCity);
  Run(CheckState());
}

// The plan.

std::vector<PanelMissionGuide::Step> PanelMissionGuide::PlanSteps() const {
  using namespace guide_paths;
  using enum GuideType;
  // Both ends belong to the range. PolicyChooseCity with 2005 ends with a tap on the city; with
  // 2001 it ends at the policy.
  constexpr int32_t FIRST_CITY_POLICY = 2004, LAST_CITY_POLICY = 2008;
  // Rows of the command bar are found by the order's number as text: a value1 of 77 looks for
  // "77".
  const Step place{Step::Place}, command{Step::Command, COMMANDS, std::to_string(_data.value1)};
  const auto control = [](const GuidePath& path) { return Step{Step::Control, path}; };
  const auto card = [](const GuidePath& list, int32_t id) { return Step{Step::Control, list, std::to_string(id)}; };

  switch (Type()) {
    case Build:
      return {place, command, card(BUILDING_CARDS, _data.value2), control(CONSTRUCTION_COMMIT)};
    case Maufacture:
      // Ships and aircraft get one step more, for the tab that has to be opened before their card
      // can be found.
      if (const int32_t group = ArmyGroup(); group == AIR_FORCE_GROUP || group == NAVY_GROUP)
        return {place, command, control(group == NAVY_GROUP ? NAVY_TAB : AIR_FORCE_TAB),
                card(WEAPON_CARDS, _data.value2)};
      return {place, command, card(WEAPON_CARDS, _data.value2)};
    case Troop:
      return {place, command, {Step::Form}};
    case Supply:
      return {place, command, card(SUPPLY_CARDS, _data.value2)};
    case Policy:
    case PolicyChooseCity: {
      std::vector<Step> steps;
      // Left out while the policies are open already, since there is nothing to open then.
      if (!panelpolicy::_bShow) steps.push_back(control(POLICIES_BUTTON));
      steps.push_back({Step::Policy});
      const bool isForCity = _data.value1 >= FIRST_CITY_POLICY && _data.value1 <= LAST_CITY_POLICY;
      if (Type() == PolicyChooseCity && isForCity) steps.push_back(place);
      return steps;
    }
    case Upgrade:
    case DestoryBuilding:
    case Occupy:
    case DestoryArmy:
    case UpgradeOutBuilding:
    case PortectCity:
      // For guides about enemies this is only the plan for a ruin; PlanAttack replaces it when
      // something has to be attacked.
      return {place, command};
  }
  // Without steps CheckState looks for no place and closes the panel straight away.
  return {};
}

bool PanelMissionGuide::IsAboutEnemy() const {
  return Type() == GuideType::Occupy || Type() == GuideType::DestoryBuilding || Type() == GuideType::DestoryArmy;
}

// Goes from the weapon in value2 over its army type to the group. 0 when either is missing from
// the tables, which callers treat as neither navy nor air force.
int32_t PanelMissionGuide::ArmyGroup() const {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(_data.value2);
  const auto* kind = weapon ? ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(weapon->armyType) : nullptr;
  return kind ? kind->armyGroup : 0;
}

/// The kind of the building at which the guide begins; 0 for the city itself.
int32_t PanelMissionGuide::SubBuildingId() const {
  switch (Type()) {
    case GuideType::Upgrade:
      // The city is upgraded at its centre, and 0 makes GetSubBuilding begin with the centre.
      return _data.value2 == Kind::CITY ? 0 : _data.value2;
    case GuideType::Maufacture:
      return Kind::ARSENAL;
    case GuideType::Troop:
      // Whatever is neither navy nor air force leads to the barracks, an unknown weapon included.
      return ArmyGroup() == NAVY_GROUP        ? Kind::NAVAL_BASE
             : ArmyGroup() == AIR_FORCE_GROUP ? Kind::AIR_BASE
                                              : Kind::BARRACKS;
    case GuideType::Supply:
      return Kind::SUPPLY_DEPOT;
    default:
      return 0;
  }
}

// The place on the map.

Task PanelMissionGuide::LoadPosition() {
  constexpr int32_t ENEMIES = 1, OWN = 4;  // relations
  switch (Type()) {
    case GuideType::Policy:
    case GuideType::PolicyChooseCity:
      // The map's y is the world's z. No object is needed here, so _target stays unset.
      _place = {_capital.pos.x, 0, _capital.pos.y};
      co_return;
    case GuideType::UpgradeOutBuilding:
      // An object named by the mission that belongs to someone else can't be upgraded; a search
      // among the player's own takes its place.
      if (_named && _named->id.owner != _capital.id.owner) _named.reset();
      if (!_named) GetCircleMapObjectsReqCallback(OWN);
      break;
    case GuideType::DestoryBuilding:
    case GuideType::Occupy:
    case GuideType::DestoryArmy:
      if (!_named) GetCircleMapObjectsReqCallback(ENEMIES);
      break;
    default:
      // These guides begin at the city, whatever object the mission has named.
      _named = SimpleMapObject{.id = _capital.id, .pos = _capital.pos};
  }
  // Passes at once if the object was known already. A failed request sets _isOver, and the guide
  // then ends without a message.
  co_await Until([this] { return _named || _isOver; });
  if (_isOver) co_return;
  // The empty id is how OnGetCircleMapObjectsRep reports that the search found nothing.
  if (_named->id == MapObjId()) co_return EndWith(IsAboutEnemy() ? "GUIDE_NO_LAND" : "GUIDE_NO_OWN_LAND");
  co_await FindBuilding();
}

void PanelMissionGuide::GetCircleMapObjectsReqCallback(int32_t relatinoType) {
  Request<client::protocol::GetCircleMapObjectsReq, GetCircleMapObjectsRep>(this,
                                                                            {_capital.pos, relatinoType, _data.value2})
      .Then(&Self::OnGetCircleMapObjectsRep)
      .Else([this](int32_t) { _isOver = true; });
}

/// Chooses the weakest object to be captured, the nearest of equal ones; for other guides the farthest object.
void PanelMissionGuide::OnGetCircleMapObjectsRep(const GetCircleMapObjectsRep::Data& data) {
  // The smallest rank wins. To capture, level 2 at a distance of 90 comes before level 3 at 10.
  // For other guides the distance is negated, so 90 becomes -90 and comes before -10: the farthest
  // wins.
  const auto rank = [this](const SimpleMapObject& object) {
    const float distance = std::hypot(object.pos.x - _capital.pos.x, object.pos.y - _capital.pos.y);
    return Type() == GuideType::Occupy ? std::pair(object.level, distance) : std::pair(0, -distance);
  };
  // An empty list still sets _named, to an object without an id; otherwise LoadPosition would wait
  // forever.
  _named = data.toList.IsEmpty() ? SimpleMapObject() : *std::ranges::min_element(data.toList, {}, rank);
}

/// The camera goes there first: the server sends only what is in view. An order that waits for an enemy is kept, and
/// gets its target. Otherwise nothing stays selected, since a tap on a selected object would select its neighbour.
Task PanelMissionGuide::FindBuilding() {
  // The running command counts only while isShowCancel is set; 0 stands for no order that waits.
  const int32_t order = CommandManager::Instance()->isShowCancel ? CommandManager::Instance()->RunningCommandId() : 0;
  const bool isKept = order == ExecuteListBean::Attack || order == ExecuteListBean::Capture;
  if (!IsAboutEnemy() || !isKept) Selector::Instance()->ClearSelection();
  LookFromGuidesLayer({_named->pos.x, 0, _named->pos.y});
  const double deadline = World::Current().GameTime() + TIME_OUT;
  Ref<Actor> centre;
  // An object may be there before its details are. After the time-out it is taken without them.
  co_await Until([&] {
    centre = ActorManager::Instance()->TryGetActor(_named->id);
    return (centre && centre->scoutInitialized) || World::Current().GameTime() > deadline;
  });
  // Nothing has arrived in time. _place stays empty, so CheckState plays no step and closes the
  // panel without a message.
  if (!centre) co_return;
  // An enemy is attacked or captured as a whole, while the player's own guides need a certain
  // building of the place.
  if (const auto building = IsAboutEnemy() ? centre : GetSubBuilding(centre)) {
    _target = building->Id();
    _place = building->TransformPosLogic();
  } else {
    EndWith(Type() == GuideType::Troop ? "PanelSelectArea_Tip3" : "GUIDE_NO_BUILDING");
  }
}

/// What is still being built can be finished, and a ruin rebuilt.
Ref<Actor> PanelMissionGuide::GetSubBuilding(const Ref<Actor>& centre) const {
  constexpr int32_t CONSTRUCT = 55;
  const bool isForAny = Type() == GuideType::UpgradeOutBuilding;
  // With kind 0 the centre is the answer unless a fitting building is under construction. With
  // another kind the result is null if there is no such building.
  Ref<Actor> best = SubBuildingId() == 0 ? centre : nullptr;
  for (const Ref<Actor>& annex : Actor::GetSubBuildings(centre)) {
    const bool isUnderWay = _data.value1 == CONSTRUCT && annex->HasState(MapObjState::Buiding);
    // Wins over all others, even over a finished building of the wanted kind found earlier.
    if (isUnderWay && (isForAny || annex->WeaponType() == _data.value2)) return annex;
    // The first of the kind is kept, unless it is a ruin and another follows: of a ruin and then
    // an intact one, the intact one is chosen.
    if (annex->WeaponType() == SubBuildingId() && (!best || best->HasState(MapObjState::RUIN))) best = annex;
  }
  return best;
}

/// What still stands has to be attacked before it can be captured.
Task PanelMissionGuide::PlanAttack(std::vector<Step>& steps) {
  const bool isRuin =
      Type() == GuideType::Occupy && Actor::CanActorBeCaptured(ActorManager::Instance()->TryGetActor(_target));
  const int32_t order = isRuin ? ExecuteListBean::Capture : ExecuteListBean::Attack;
  CommandManager& commands = *CommandManager::Instance();
  // The player has given this very order already, so only the tap on its target is left.
  if (commands.isShowCancel && commands.RunningCommandId() == order) {
    steps = {{Step::Target}};
    co_return;
  }
  // An order of another kind that still waits would take the taps of the steps below for itself.
  commands.StopWaiting();
  if (BattleMissionManager::AreTroopsAt(*_place, isRuin)) co_return EndWith("GUIDE_TROOPS_SENT");
  // For a ruin the plan of PlanSteps holds: the place, then the command.
  if (isRuin) co_return;
  // The order matters: the command is offered for selected troops, and the target is tapped for
  // the command that waits. Patient steps have no time-out, since the player may first have to
  // look for his troops.
  steps = {{.kind = Step::Control, .path = guide_paths::SELECT_ALL, .isPatient = true},
           {.kind = Step::Command, .path = guide_paths::COMMANDS, .row = std::to_string(order), .isPatient = true},
           {Step::Target}};
  co_await LookAtTroops();
}

/// "Select troops" takes those in view: the camera goes where most of the free ones stand together, and near the place.
Task PanelMissionGuide::LookAtTroops() {
  constexpr float IN_ONE_VIEW = 150;      // map units
  constexpr double PATIENCE_SECONDS = 2;  // for them to come into view
  std::optional<List<GroupArmy>> troops;
  // The wait below keeps this coroutine, and with it the captured list, until one of the callbacks
  // has filled it. A failure gives an empty list and so ends like having no land troops.
  Request<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>(this, {.id = PanelCityListTroop::ALL_INDEX})
      .Then([&troops](const ArmyListGroupArmyListRes::Data& reply) { troops = reply.armies.Copy(); })
      .Else([&troops](int32_t) { troops.emplace(); });
  co_await Until([&troops] { return troops.has_value(); });
  // Filtered in two goes, so that the player learns whether he has no land troops at all or only
  // none that are free.
  troops->RemoveIf(std::not_fn(IsLandTroop));
  if (troops->IsEmpty()) co_return EndWith("GUIDE_NO_TROOPS");
  troops->RemoveIf(std::not_fn(IsFree));
  if (troops->IsEmpty()) co_return EndWith("GUIDE_NO_FREE_TROOPS");
  // The score is the number of troops around this one, itself included, divided by its distance
  // from the place. Six troops at 300 units score 0.02 and two at 50 score 0.04, so the camera
  // goes to the two.
  const auto& best = *std::ranges::max_element(*troops, {}, [&](const GroupArmy& troop) {
    const auto together = std::ranges::count_if(*troops, [&troop](const GroupArmy& other) {
      return std::hypot(troop.pos.x - other.pos.x, troop.pos.y - other.pos.y) < IN_ONE_VIEW;
    });
    return static_cast<float>(together) / std::hypot(troop.pos.x - _place->x, troop.pos.y - _place->z);
  });
  LookFromGuidesLayer({best.pos.x, 0, best.pos.y});
  const double deadline = World::Current().GameTime() + PATIENCE_SECONDS;
  // If none comes into view in time, the guide goes on all the same, and its first step waits for
  // the button.
  co_await Until([deadline] { return SeesOwnTroops() || World::Current().GameTime() > deadline; });
}

// The steps.

Task PanelMissionGuide::CheckState() {
  std::vector<Step> steps = PlanSteps();
  // Has to come before the attack is planned and any step is played, since both read _place.
  if (!steps.empty()) co_await LoadPosition();
  if (_place && IsAboutEnemy()) co_await PlanAttack(steps);
  for (const Step& step : steps) {
    // _isUnderWay means that the last command pressed was a substitute, such as finishing what is
    // already being built. The cards that were planned after it won't be needed.
    if (!_place || _isOver || _isUnderWay) break;
    // The press that has ended a step does its work when the finger is lifted.
    co_await Until([] { return !IsAnyFingerDown(); });
    co_await NextFrame();
    co_await PlayStep(step);
    // Otherwise the hand would stay on the old target during the waits before the next step.
    _hand->Show({});
  }
  // When the guide ends early, its tip stays until the player has tapped it away, as destroying
  // the panel would take the text with it.
  if (_isOver && _tip->IsActiveSelf()) co_await Until([this] { return !_tip->IsActiveSelf(); });
  GetObject().Destroy();
}

/// There is nothing to be shown, and this is why.
void PanelMissionGuide::EndWith(std::string_view reason) {
  _isOver = true;
  UIManager::ShowErrorMessage(Localization::Get(reason), true);
}

Task PanelMissionGuide::PlayStep(const Step& step) {
  switch (step.kind) {
    case Step::Place:
      return PointAtPlace();
    case Step::Target:
      return PointAtTarget();
    case Step::Form:
      return ShowForm();
    // Control, Command and Policy steps differ only in how ControlOf finds the control.
    default:
      return PointAtControl(step);
  }
}

void PanelMissionGuide::Frame() {
  // Starts again from 0 in each frame in which the hand is shown.
  _secondsHidden = _hand->IsShown() ? 0 : _secondsHidden + World::Current().FrameTime();
}

/// The second click of a double click belongs to the step that the first one has ended.
bool PanelMissionGuide::WasFollowed() {
  constexpr double DOUBLE_CLICK = 0.5;
  constexpr float SAME_PLACE = 20;
  const std::vector<Touch>& touches = World::Current().Service<Input>().Touches();
  // Only a touch that has just gone down counts, not a finger that has been resting on the screen.
  const auto press = std::ranges::find_if(touches, &Touch::wentDown);
  // A press while the hand is hidden ends no step. While it is shown, a press anywhere does: its
  // place isn't compared with the target here.
  if (!_hand->IsShown() || press == touches.end()) return false;
  const Vec2 place = World::Current().Service<Screen>().ToUnits(press->start);
  // A press 0.3 seconds after the last one and 5 units from it is a second click and is ignored;
  // at 60 units it is a new press. An ignored press isn't stored, so a third is still measured
  // from the first.
  const bool isSecond = press->startTime - _followedAt < DOUBLE_CLICK && (place - _followed).Length() < SAME_PLACE;
  if (isSecond) return false;
  _followed = place;
  _followedAt = press->startTime;
  return true;
}

/// The map selects what stands in front, such as a troop in a city.
Task PanelMissionGuide::PointAtPlace() {
  constexpr float STILL_PIXELS = 10;
  Rect frame;
  while (!WasFollowed()) {
    frame = GuidePointer::Around(*_place, RADIUS);
    // Hidden while a window is open, so that presses in the window don't end the step.
    _hand->Show(UIManager::Popuping() ? std::nullopt : std::optional(frame));
    co_await NextFrame();
  }
  _hand->Show({});
  Touch tap;
  // A lifted finger is gone from the list, so its last state is kept to tell a tap from a drag.
  while (IsAnyFingerDown()) {
    tap = World::Current().Service<Input>().Touches().front();
    co_await NextFrame();
  }
  // A finger that has moved 40 pixels has dragged the map, and nothing is selected for it. Nor is
  // it for a press outside the frame.
  const bool isTap = (tap.position - tap.start).Length() < STILL_PIXELS &&
                     frame.Contains(World::Current().Service<Screen>().ToUnits(tap.start));
  const auto meant = ActorManager::Instance()->TryGetActor(_target);
  // Corrects the map's choice once the finger is up, so that the next step's command bar belongs
  // to the object meant.
  if (isTap && meant && !meant->IsSelected()) SelectForPlayer(*meant);
}

/// For the order that waits for it. It may fall or be taken meanwhile.
Task PanelMissionGuide::PointAtTarget() {
  CommandManager& commands = *CommandManager::Instance();
  const int32_t order = commands.RunningCommandId();
  // The player may have called the order off since the last step, and without it a tap on the
  // target would only select.
  _isOver = !commands.isShowCancel || (order != ExecuteListBean::Attack && order != ExecuteListBean::Capture);
  if (_isOver) co_return;
  LookFromGuidesLayer(*_place);
  const double deadline = World::Current().GameTime() + TIME_OUT;
  // Tells a target that has vanished from one that the server hasn't sent yet; only the former
  // ends the step.
  bool wasSeen = false;
  while (!WasFollowed()) {
    const auto target = ActorManager::Instance()->TryGetActor(_target);
    const auto standing = target ? Actor::GetStandingBuildings(target) : std::vector<Ref<Actor>>();
    // With no building left standing there is nothing to attack, so the order is dropped before
    // the check below.
    if (target && standing.empty() && order == ExecuteListBean::Attack) commands.StopWaiting();
    _isOver = !commands.isShowCancel || (wasSeen && !target);
    if (_isOver) co_return;
    wasSeen |= bool(target);
    // The hand moves on to the next building when the first one falls.
    if (!standing.empty()) _place = standing.front()->TransformPosLogic();
    // Before it is seen, a tap would be for the place alone.
    const bool isReady = (target && target->Exposed()) || World::Current().GameTime() > deadline;
    _hand->Show(isReady ? std::optional(GuidePointer::Around(*_place, RADIUS)) : std::nullopt);
    co_await NextFrame();
  }
}

// The step is taken by value because a coroutine outlives the call, and a reference could be left
// dangling.
Task PanelMissionGuide::PointAtControl(Step step) {
  bool wasFound = false;
  float secondsPointed = 0;
  while (!WasFollowed()) {
    const auto control = ControlOf(step);
    // Only time with the hand shown counts, so waiting for a window to open doesn't use up the
    // time-out.
    _isOver = (secondsPointed > TIME_OUT && !step.isPatient) || HasStrayed(step, control, wasFound);
    if (_isOver) co_return;
    // Begins one frame after the control was found and stops once the hand has pointed at it, so
    // that the player can scroll freely from then on.
    if (control && wasFound && secondsPointed == 0) BringIntoView(*control);
    wasFound |= bool(control);
    // Another name than the wanted one means that ControlOf has found a substitute; CheckState
    // then stops after this step.
    _isUnderWay = control && step.kind == Step::Command && control->name != step.row;
    const auto button = control ? control->Above<Button>(true) : nullptr;
    const bool isDead = button && !button->IsEnabled();
    const bool isBehindWindow = control && UIManager::Popuping() && !UIManager::PopupAround(*control);
    // The control has to be known before IsReadyFor is asked, since that may read the window the
    // control is in.
    const bool isPointing = control && !isDead && !isBehindWindow && IsReadyFor(step) && CanBePressed(*control);
    _hand->Show(isPointing ? std::optional(GuidePointer::Around(*control)) : std::nullopt);
    if (isPointing) secondsPointed += World::Current().FrameTime();
    co_await NextFrame();
  }
}

/// What is already being done can only be finished, and what lies in ruins is restored or rebuilt first.
Ref<Object> PanelMissionGuide::ControlOf(const Step& step) const {
  constexpr const char* FINISH_NOW = "74";
  constexpr const char* RESTORE_ORDER = "58";
  constexpr const char* REBUILD = "56";
  if (step.kind == Step::Policy) return FindPolicyEntry(guide_paths::POLICIES, _data.value1);
  auto control = step.path.Find(step.row);
  if (step.kind != Step::Command) return control;
  // Tried in this order, and only when the wanted command isn't offered. If "55" is missing and
  // both "74" and "56" are there, "74" is taken.
  for (const char* former : {FINISH_NOW, RESTORE_ORDER, REBUILD}) {
    if (!control) control = step.path.Find(former);
  }
  return control;
}

bool PanelMissionGuide::HasStrayed(const Step& step, const Ref<Object>& control, bool wasFound) const {
  // A control that was there and is gone means that its window was closed or has changed. One that
  // hasn't appeared yet is waited for.
  if (step.kind != Step::Command) return wasFound && !control;
  // The flag of a ruin asks, too, who is to capture it.
  const bool isAboutRuin = step.row == std::to_string(CommandConfig::CAPTURE);
  // Troops are on their way already, so the order has been given by another way than the command
  // bar.
  if (isAboutRuin && BattleMissionManager::AreTroopsAt(*_place, true)) return true;
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  // Attacking needs troops of the player's own in the selection; without them the button can't
  // come back by itself.
  if (step.row == std::to_string(ExecuteListBean::Attack) && !(pick && pick->IsMy())) return true;
  // The player has selected something else than the base in which this troop is formed.
  if (Type() == GuideType::Troop && pick && pick->_id && pick->_weaponType != SubBuildingId()) return true;
  // A window has opened over the command bar, so the player is busy with something else.
  return control && UIManager::Popuping();
}

/// Whether the button would do what the guide is about.
bool PanelMissionGuide::IsReadyFor(const Step& step) const {
  if (Type() == GuideType::Upgrade) {
    const PickInfo* pick = Selector::Instance()->ActiveSelection();
    // The same button upgrades whatever is selected, so the hand waits until that is of the wanted
    // kind.
    return pick && pick->_weaponType == _data.value2;
  }
  if (step.path.inside != guide_paths::CONSTRUCTION_COMMIT.inside) return true;
  // The button builds the card that is selected. If the player has chosen another, the hand hides
  // until he is back at the right one.
  return guide_paths::CONSTRUCTION.Get<PanelConstruct>()->SelectedBuildingId() == _data.value2;
}

void PanelMissionGuide::BringIntoView(const Object& control) const {
  const auto arsenal = control.Above<PanelManufacture>();
  const bool isOfArmy = ArmyGroup() != AIR_FORCE_GROUP && ArmyGroup() != NAVY_GROUP;
  // A land weapon's card may lie outside the part of the list in view, so the arsenal is moved to
  // it before the general scrolling. Ships and aircraft get by with the scrolling alone.
  if (arsenal && isOfArmy && !CanBePressed(control)) arsenal->SetViewPosition(_data.value2);
  ScrollIntoView(control);
}

/// The window needs no hand, only the wanted weapons in front. Below it, the base shows what it is forming already.
Task PanelMissionGuide::ShowForm() {
  // There is no time-out here: the step lasts until the window opens.
  co_await Until([] { return bool(guide_paths::FORMING.Find()); });
  const auto window = guide_paths::FORMING.Get<PanelFormTroop>();
  // Without a weapon in value2 the open window is all there is to show. Otherwise a false result
  // means that the weapon couldn't be brought to the front, and the guide ends with a message.
  if (_data.value2 <= 0 || window->GuideResetView(_data.value2)) co_return;
  ClosePopup(window);
  EndWith("GUIDE_BEING_FORMED");
}

}  // namespace kx
