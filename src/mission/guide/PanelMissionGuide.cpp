#include "mission/guide/PanelMissionGuide.hpp"

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/CommandConfig.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/command/troops/capture.hpp"
#include "battlefield/hud/lists/PanelCityListTroop.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/construction/PanelConstruct.hpp"
#include "city/construction/building_texts.hpp"
#include "config/ConfigSets.hpp"
#include "config/combat.hpp"
#include "engine/input/input.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/PanelMissionFlag.hpp"
#include "mission/battle/panelCannotWin.hpp"
#include "mission/guide/GuidePointer.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/controls.hpp"
#include "mission/guide/guide_map.hpp"
#include "protocol/ls/army.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/casting/panelpolicy.hpp"
#include "troops/arsenal/PanelManufacture.hpp"
#include "troops/forming/PanelFormTroop.hpp"
#include "troops/production.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using client::protocol::GetCircleMapObjectsRep;
using client::protocol::SimpleMapObject;

using ls::protocol::globallist::ArmyListGroupArmyListReq;
using ls::protocol::globallist::ArmyListGroupArmyListRes;
using ls::protocol::globallist::ArmyShowInfo;
using ls::protocol::globallist::GroupArmy;
using ls::protocol::mission::LogicSynMissionDataRep;
using ls::protocol::mission::LogicSynMissionDataReq;

using ls::protocol::army::BuildListReq;
using ls::protocol::army::BuildListRes;
using ls::protocol::army::CreateArmyInfo;
using ls::protocol::army::CreateUnitInfo;
using ls::protocol::army::ManufactureInfoReq;
using ls::protocol::army::ManufactureInfoRes;

constexpr int32_t AIR_FORCE_GROUP = 5, NAVY_GROUP = 6;
constexpr const char *NEW_TROOP = "61", *TROOPS_INSIDE = "4";  // commands of a base
constexpr int32_t MAKE_WEAPONS = 60;                           // of an arsenal
constexpr int32_t LAND = 17;                                   // of a ship
constexpr int32_t RIFLEMEN = 5402, LIGHT_TANK = 5406, LIBERTY_SHIP = 7211;
const path::GuideConfig FORM_RIFLEMEN{.type = static_cast<int32_t>(GuideType::Troop), .value1 = 61, .value2 = RIFLEMEN};

/// Whether a finger reaches this place of the map without moving it, and no button or bar hides what stands there.
bool IsInReach(const Vec3& place) {
  constexpr Vec2 AROUND[] = {{0, 0}, {0, 30}, {0, -30}, {30, 0}, {-30, 0}};
  const Vec2 middle = GuidePointer::PlaceOf(place);
  return std::ranges::all_of(AROUND, [&](Vec2 aside) {
    return IsOnScreen(middle + aside) && !World::Current().Service<Screen>().At(middle + aside);
  });
}

bool IsNearMiddle(const Vec3& place) {
  const Vec2 at = GuidePointer::PlaceOf(place);
  return std::abs(at.x) < World::Current().Service<Screen>().Width() / 4 && std::abs(at.y) < Screen::HEIGHT / 4;
}

int32_t GroupOf(int32_t weaponId) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponId);
  const auto* kind = weapon ? ResourceLoader::ConfigSets()._configArmy.armyTypeMap.Find(weapon->armyType) : nullptr;
  return kind ? kind->armyGroup : 0;
}

const path::GuideConfig* FindRow(int32_t id) {
  return ResourceLoader::ConfigSets().GetConfig<path::TGuideConfig>().Get(id);
}

bool IsOnFoot(int32_t weaponId) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(weaponId);
  return weapon && weapon->armyType == path::eArmyType::Infantry;
}

/// Men on foot do little against guns and towers.
float StormingStrengthOf(const GroupArmy& army) {
  constexpr float ON_FOOT = 0.5f;
  return panelCannotWin::StrengthOf(army.weapType, army.num) * (IsOnFoot(army.weapType) ? ON_FOOT : 1);
}

/// Not such as trucks.
bool IsForStorming(int32_t weaponId) {
  return !IsOnFoot(weaponId) && ActorKinds::CanDamageTp(weaponId, path::eArmyType::Tower);
}

/// Whether the arsenal could begin to make enough of them for a small troop.
bool CanMake(const ManufactureInfoRes::Data& arsenal, int32_t weapon) {
  constexpr int32_t FEW = 5;
  const auto offer = std::ranges::find(arsenal.amyList, weapon, &CreateUnitInfo::goodsId);
  if (offer == arsenal.amyList.end() || !std::ranges::all_of(offer->conditions, &UnLockCondition::state)) return false;
  Stocks price = StocksOf(offer->money, offer->people, offer->ress).Copy();
  for (auto& [goods, amount] : price) amount *= FEW;
  return CanPay(price, StocksOf(arsenal.money, arsenal.people, arsenal.ress));
}

bool LeadsToEnemy(GuideType type) {
  return type == GuideType::Occupy || type == GuideType::DestoryBuilding || type == GuideType::DestoryArmy;
}

/// A base, a ship or an aircraft.
bool IsInside(const GroupArmy& army) { return army.armyState.show.type == ArmyShowInfo::BeLoading; }
/// Whether it carries others.
bool HasLoad(const GroupArmy& army) { return army.armyState.show.type == ArmyShowInfo::LoadingNum; }

List<ExecuteListBean> OrdersOf(const GroupArmy& army) {
  const auto* queue = ActorManager::Instance()->ExeQueueData().Find(army.id);
  return queue ? *queue : List<ExecuteListBean>();
}

/// Or is on its way to it. "Select troops" leaves it out, too.
bool IsCapturing(const GroupArmy& army) {
  const List<ExecuteListBean> orders = OrdersOf(army);
  return Actor::MatchState(army.state, MapObjState::Occupying) ||
         (!orders.IsEmpty() && orders.First().eventType == ExecuteListBean::Capture);
}

/// Whether it is on its way to the ship, or waits for it at the shore.
bool IsToBoard(const GroupArmy& army, const GroupArmy& ship) {
  return std::ranges::any_of(OrdersOf(army), [&ship](const ExecuteListBean& order) {
    return order.eventType == ExecuteListBean::Enter && order.targetId == ship.id;
  });
}

/// For buildings, whatever their height.
bool IsAtSamePlace(const Vec3& a, const Vec3& b) {
  constexpr float TOLERANCE = 5;
  return std::hypot(a.x - b.x, a.z - b.z) < TOLERANCE;
}

/// Whether a command that waits for its target takes an enemy's place for one.
bool CanAimAtEnemy(int32_t command) {
  constexpr int32_t STRATEGIC_MOVE = 13, DROP = 18, BOMB = 19, CANNONADE = 21;
  constexpr int32_t AIMED[] = {
      ExecuteListBean::Move, ExecuteListBean::Attack, ExecuteListBean::Capture, STRATEGIC_MOVE, DROP, BOMB, CANNONADE};
  return std::ranges::count(AIMED, command) > 0;
}

bool HasRoomForTroops() { return PlayerManager::Instance()->MainPlayer().HasRoomForTroop(); }

bool IsAnyFingerDown() { return !World::Current().Service<Input>().Touches().empty(); }

}  // namespace

COMPONENT(PanelMissionGuide) { Bind<&Self::_hand, &Self::_tip, &Self::HideTip>(type); }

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

void PanelMissionGuide::ShowProtectCityGuide(const std::shared_ptr<CityAttr>& city) {
  constexpr int32_t PROTECT_COMMAND = 77;
  Init({.type = static_cast<int32_t>(GuideType::PortectCity), .value1 = PROTECT_COMMAND}, city.get());
}

void PanelMissionGuide::ShowCaptureGuide(const Actor& centre) {
  constexpr int32_t FORM_A_SHIP = 15;
  _prey = centre.Id();
  _aimName = centre.InstName();
  Init({.type = static_cast<int32_t>(GuideType::Occupy),
        .value1 = ExecuteListBean::Capture,
        .value2 = centre.WeaponType(),
        .value3 = FORM_A_SHIP});
}

void PanelMissionGuide::Init(int32_t id) {
  const path::GuideConfig* row = FindRow(id);
  row ? Init(*row) : GetObject().Destroy();
}

/// Where the mission leads changes with the battle, of which the server tells only the greater turns.
void PanelMissionGuide::InitForMission(const ExtMission& mission) {
  _mission = mission.Id();
  const auto begin = [this, row = &mission.Proto()](auto&&...) { BeginAtPlaceOf(*row); };
  Request<LogicSynMissionDataReq, LogicSynMissionDataRep>(this, {}, {.isMasked = false}).Then(begin).Else(begin);
}

/// The server has named the place where it begins: that tells whether there is any of what the guide is about.
void PanelMissionGuide::BeginAtPlaceOf(const path::Mission& mission) {
  const auto prey = BattleMissionManager::GetMapObjId(mission.id, 0);
  const auto place = BattleMissionManager::GetBattlePosition(mission.id, 0);
  const bool hasPlace = prey && *prey != MapObjId();
  _aimName = BattleMissionManager::GetAreaName(mission.id, 0);
  if (hasPlace) {
    _prey = *prey;
    _preyPlace = Vec3{place->x, 0, place->y};
  } else {
    _overseas = place;
  }
  const path::GuideConfig* row = FindRow(mission.useGuideId);
  if (!row) return GetObject().Destroy();
  const GuideType type{row->type};
  const bool isOthers = hasPlace && prey->owner != PlayerManager::Instance()->MainPlayer()._id;
  const bool isInVain = LeadsToEnemy(type) ? prey && !hasPlace : type == GuideType::UpgradeOutBuilding && isOthers;
  _isBySea = isInVain && LeadsToEnemy(type) && row->value3 != 0;
  Init(isInVain && row->value3 != 0 ? row->value3 : row->id);
}

/// When there is nothing of what the guide is about.
bool PanelMissionGuide::TakeOtherWay() {
  if (_data.value3 == 0) return false;
  Init(_data.value3);
  return true;
}

void PanelMissionGuide::Init(const path::GuideConfig& config, const CityAttr* cityAttr) {
  if (!cityAttr && PlayerManager::Instance()) cityAttr = PlayerManager::Instance()->GetCapitalCityAttr();
  if (!cityAttr || !PlayerManager::Instance()) return GetObject().Destroy();
  _data = config;
  _capital = *cityAttr;
  _tip->SetActive(Type() == GuideType::PortectCity);
  _place = {};
  _isTargetForOrder = _isOver = false;
  StopTasks();
  Run(CheckState());
}

// The plan.

std::vector<PanelMissionGuide::Step> PanelMissionGuide::PlanSteps() const {
  using namespace guide_paths;
  using enum GuideType;
  constexpr int32_t FIRST_CITY_POLICY = 2004, LAST_CITY_POLICY = 2008;
  const Step place{Step::Place}, command{Step::Command, COMMANDS, std::to_string(_data.value1)};
  const auto control = [](const GuidePath& path) { return Step{Step::Control, path}; };
  const auto card = [](const GuidePath& list, int32_t id) { return Step{Step::Control, list, std::to_string(id)}; };

  switch (Type()) {
    case Build:
      return {place, command, card(BUILDING_CARDS, _data.value2), control(CONSTRUCTION_COMMIT)};
    case Maufacture:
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
      return {place, command};
  }
  return {};
}

bool PanelMissionGuide::IsAboutEnemy() const { return LeadsToEnemy(Type()); }

bool PanelMissionGuide::IsAboutShips() const {
  constexpr int32_t NAVAL_BASE = 2009;
  return Type() == GuideType::UpgradeOutBuilding && std::to_string(_data.value1) == NEW_TROOP &&
         _data.value2 == NAVAL_BASE;
}

int32_t PanelMissionGuide::ArmyGroup() const { return GroupOf(_data.value2); }

/// The kind of the building at which the guide begins; 0 for the city itself.
int32_t PanelMissionGuide::SubBuildingId() const {
  constexpr int32_t CITY = 2005, ARSENAL = 2007, BARRACKS = 2008, NAVAL_BASE = 2009, AIR_BASE = 2010, DEPOT = 2022;
  switch (Type()) {
    case GuideType::Upgrade:
      return _data.value2 == CITY ? 0 : _data.value2;
    case GuideType::Maufacture:
      return ARSENAL;
    case GuideType::Troop:
      return ArmyGroup() == NAVY_GROUP ? NAVAL_BASE : ArmyGroup() == AIR_FORCE_GROUP ? AIR_BASE : BARRACKS;
    case GuideType::Supply:
      return DEPOT;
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
      _place = {_capital.pos.x, 0, _capital.pos.y};
      co_return;
    case GuideType::DestoryBuilding:
    case GuideType::Occupy:
    case GuideType::DestoryArmy:
    case GuideType::UpgradeOutBuilding:
      if (const auto prey = ActorManager::Instance()->TryGetActor(_prey))
        co_return SetPosition(prey->TransformPosLogic());
      if (_preyPlace) co_return SetPosition(*_preyPlace);
      GetCircleMapObjectsReqCallback(Type() == GuideType::UpgradeOutBuilding ? OWN : ENEMIES);
      co_await Until([this] { return _place || _isOver; });
      co_return;
    default:
      co_await FindBuilding();
  }
}

/// The camera goes there first: the server sends only what is in view.
Task PanelMissionGuide::FindBuilding() {
  LookFromGuidesLayer({_capital.pos.x, 0, _capital.pos.y});
  const double deadline = World::Current().GameTime() + TIME_OUT;
  Ref<Actor> city;
  while (!(city = ActorManager::Instance()->TryGetActor(_capital.id))) {
    if (World::Current().GameTime() > deadline) co_return;
    co_await NextFrame();
  }
  for (const Ref<Actor>& annex : Actor::GetSubBuildings(city)) {
    const bool isUnderWay = Type() == GuideType::Build && annex->HasState(MapObjState::Buiding);
    if (isUnderWay && annex->WeaponType() == _data.value2) co_return SetPosition(*annex);
  }
  if (SubBuildingId() == 0) co_return SetPosition(*city);
  Ref<Actor> best;  // a ruin can be rebuilt
  for (const Ref<Actor>& annex : Actor::GetSubBuildings(city)) {
    if (annex->WeaponType() != SubBuildingId()) continue;
    const bool isSelected = annex->IsSelected() && !annex->HasState(MapObjState::RUIN);
    if (!best || best->HasState(MapObjState::RUIN) || isSelected) best = annex;
  }
  if (best) co_return SetPosition(*best);
  if (Type() == GuideType::Troop) UIManager::ShowErrorMessage(Localization::Get("PanelSelectArea_Tip3"));
}

void PanelMissionGuide::GetCircleMapObjectsReqCallback(int32_t relatinoType) {
  Request<client::protocol::GetCircleMapObjectsReq, GetCircleMapObjectsRep>(
      this, {_capital.pos, relatinoType, _data.value2}, {.isMasked = false})
      .Then(&Self::OnGetCircleMapObjectsRep)
      .Else([this](int32_t) { _isOver = true; });
}

/// Chooses the weakest object to be captured, the nearest of equal ones; for other guides the farthest object.
void PanelMissionGuide::OnGetCircleMapObjectsRep(const GetCircleMapObjectsRep::Data& data) {
  List<SimpleMapObject> objects = data.toList.Copy();
  // The server would have named a commander's land if he had the means to take it.
  if (_overseas && Type() == GuideType::Occupy)
    objects.RemoveIf([](const SimpleMapObject& object) { return ActorKinds::IsPlayerId(object.id.owner); });
  if (objects.IsEmpty()) {
    if (!TakeOtherWay()) _isOver = true;
    return;
  }
  const SimpleMapObject& best = *std::ranges::min_element(objects, {}, [this](const SimpleMapObject& object) {
    const float distance = std::hypot(object.pos.x - _capital.pos.x, object.pos.y - _capital.pos.y);
    return Type() == GuideType::Occupy ? std::pair(object.level, distance) : std::pair(0, -distance);
  });
  _prey = best.id;
  SetPosition({best.pos.x, 0, best.pos.y});
}

/// What is still defended can't be captured yet: troops have to attack it. The hand shows how, beginning with them.
Task PanelMissionGuide::PlanAttack(std::vector<Step>& steps) {
  const std::string attack = std::to_string(ExecuteListBean::Attack);
  const double deadline = World::Current().GameTime() + TIME_OUT;
  Ref<Actor> prey;
  co_await Until([&] {
    prey = ActorManager::Instance()->TryGetActor(_prey);
    return (prey && prey->scoutInitialized) || World::Current().GameTime() > deadline;
  });
  if (Type() == GuideType::Occupy && prey && LacksLeadershipFor(*prey)) {
    _isOver = true;
    co_return UIManager::ShowErrorMessage(Localization::Get("err_description_956"));
  }
  co_await ListTroops();
  if (_armies->IsEmpty() && FindRow(_data.value3) && IsAcrossSea({_place->x, _place->z}))
    co_return co_await GoBySea(steps);
  if (prey && !prey->IsPlayer()) _garrison = panelCannotWin::GarrisonStrength(prey);
  if (Type() == GuideType::Occupy && prey) {
    const auto isSent = [this](const GroupArmy& army) { return IsSentThere(army, false); };
    const auto standing = Actor::GetStandingBuildings(prey);
    const bool isRuin = standing.empty();
    if (!isRuin) _place = standing.front()->TransformPosLogic();
    const bool isLastStand = prey->HasState(MapObjState::RUIN) && !isRuin;
    const bool areEnough = !isLastStand && Suffice(isSent);  // the last buildings take long
    if (HasSentTroops(isRuin) && (isRuin || areEnough || !AreMostIdle())) {
      co_return isRuin ? EndWithTroopsSent("GUIDE_CAPTURING", {prey})
      : isLastStand    ? EndWithTroopsSent("GUIDE_LAST_STAND", standing)
                       : EndWithTroopsSent();
    }
    if (isRuin && !_armies->IsEmpty()) co_return;
  }
  LeaveOutBusyTroops();
  if (AreTroopsTooWeak()) {
    const bool canOthersWalk = !FindRow(_data.value3) || !IsAcrossSea({_place->x, _place->z});
    if (canOthersWalk) co_return co_await PlanStrongerTroops(steps);
    _areTooFewAshore = !_armies->IsEmpty();
    co_return co_await GoBySea(steps);
  }
  if (!_armies->IsEmpty()) co_await LookAtTroops();
  if (!_armies->IsEmpty() && SeesOwnTroops()) {
    // It is no more than a list of orders, and who reads them takes his time.
    constexpr float A_WHILE = 4 * TIME_OUT;
    steps = {{Step::Control, guide_paths::SELECT_ALL, {}, A_WHILE},
             {Step::Command, guide_paths::COMMANDS, attack, A_WHILE, true},
             {Step::Place}};
    if (!NeedsTroopsElsewhere()) co_return;
    PanelCityListTroop::SelectOnMap(*_armies);
    UIManager::ShowErrorMessage(Localization::Get("GUIDE_TROOPS_SELECTED"), true);
    steps.erase(steps.begin());
  } else {
    co_await PlanTroops(steps);
  }
}

/// New troops wouldn't get there either.
bool PanelMissionGuide::IsAcrossSea(const Vector2D& place) {
  return _ground.AreApart(path::eArmyType::Infantry, _capital.pos, place);
}

Task PanelMissionGuide::GoBySea(std::vector<Step>& steps) {
  _isBySea = true;
  _overseas = {_place->x, _place->z};
  _data = *FindRow(_data.value3);
  _prey = {};
  _preyPlace = {};
  _place = {};
  steps = PlanSteps();
  co_await PlanCrossing(steps);
}

/// To whom the hand shows how he gets a ship, or what he needs for one.
void PanelMissionGuide::TellOfSea() const {
  if (_isBySea && _place) UIManager::ShowErrorMessage(Localization::Get("GUIDE_SHIP_NEEDED"), true);
}

/// New ones can wait while others are inside a base.
Task PanelMissionGuide::PlanReserves(std::vector<Step>& steps) {
  _data = FORM_RIFLEMEN;
  _place = {};
  steps = PlanSteps();
  co_await LoadPosition();
  if (const auto base = FindGarrison()) {
    SetPosition(*base);
    steps = StepsToSendOut();
  }
}

Task PanelMissionGuide::PlanTroops(std::vector<Step>& steps) {
  _isAgainstGuns |= _areTooFewAshore;
  co_await PlanReserves(steps);
  if (!FindGarrison() && !HasRoomForTroops())
    EndWithTroopsSent(_areTooFewAshore ? "GUIDE_TOO_FEW_ASHORE" : "GUIDE_NO_FREE_TROOPS");
}

bool PanelMissionGuide::IsBeingBoarded(const GroupArmy& ship) const {
  return std::ranges::any_of(*_armies, [&ship](const GroupArmy& army) { return IsToBoard(army, ship); });
}

/// Who has a ship needs no other one, but troops in it, and then a shore.
Task PanelMissionGuide::PlanCrossing(std::vector<Step>& steps) {
  constexpr float A_WHILE = 4 * TIME_OUT;
  co_await ListTroops();
  if (!_transport) {
    const bool hasTroops = !_stranded.empty() || !_loaded.empty();
    if (_isBySea && !hasTroops) co_return co_await PlanTroops(steps);
    if (_isBySea && !HasRoomForTroops()) co_return EndWithTroopsSent("GUIDE_NO_ROOM_FOR_SHIP");
    co_await LoadPosition();
    co_return TellOfSea();
  }
  const Vector2D ship = _transport->pos;
  const bool isAtSea = !IsInside(*_transport), isLoaded = HasLoad(*_transport);
  const bool isLanding = Actor::MatchState(_transport->state, MapObjState::UnLoading);
  const bool isUnderWay = isAtSea && (isLanding || !OrdersOf(*_transport).IsEmpty());
  const bool isInVain = _isBySea && _overseas && !IsAcrossSea(*_overseas);
  if (isAtSea && !isLoaded && isInVain) co_return co_await PlanStrongerTroops(steps);
  if (isAtSea && !isLoaded && _armies->IsEmpty() && !ShouldFetchTroops()) {
    if (_areTroopsAtSea && !HasRoomForTroops()) co_return EndWithTroopsSent("GUIDE_AT_SEA");
    if (_areTroopsAtSea) UIManager::ShowErrorMessage(Localization::Get("GUIDE_AT_SEA"), true);  // more can follow
    _transport = {};
    co_return co_await PlanTroops(steps);
  }
  SetPosition({ship.x, 0, ship.y});
  _prey = _transport->id;
  const auto order = [](int32_t command) {
    return Step{Step::Command, guide_paths::COMMANDS, std::to_string(command), A_WHILE, true};
  };
  if (!isAtSea) {
    steps = StepsToSendOut();
  } else if (IsBeingBoarded(*_transport)) {
    EndWithTroopsSent("GUIDE_BOARDING");
  } else if (isUnderWay) {
    EndWithTroopsSent(!isLoaded ? "GUIDE_SHIP_COMES" : _stranded.empty() ? "GUIDE_AT_SEA" : "GUIDE_SOME_AT_SEA");
  } else if (isLoaded) {
    UIManager::ShowErrorMessage(Localization::Get("GUIDE_LAND_TROOPS"), true);
    steps = {{Step::Place}, order(LAND)};
  } else if (_armies->IsEmpty()) {
    UIManager::ShowErrorMessage(Localization::Get("GUIDE_FETCH_TROOPS"), true);
    steps = {{Step::Place}, order(ExecuteListBean::Move)};
  } else {
    UIManager::ShowErrorMessage(Localization::Get("GUIDE_EMBARK_TROOPS"), true);
    LeaveOutBusyTroops();
    co_await LookAtTroops();
    steps = {{Step::Control, guide_paths::SELECT_ALL, {}, A_WHILE}, order(ExecuteListBean::Enter), {Step::Place}};
  }
}

/// Whether the ship does better to go to troops that wait on another shore than to wait for new ones.
bool PanelMissionGuide::ShouldFetchTroops() {
  constexpr size_t FEW = 2;
  const bool canFormOthers =
      HasRoomForTroops() && _ground.CanBoard(path::eArmyType::Infantry, _capital.pos, _transport->pos);
  return _stranded.size() > (canFormOthers ? FEW : 0);
}

/// For an order to a ship that waits for its target: near the land that the goal leads to, or where troops wait for it.
std::optional<Vec3> PanelMissionGuide::FindShore() {
  const CommandManager& commands = *CommandManager::Instance();
  const PickInfo* ship = Selector::Instance()->ActiveSelection();
  const int32_t order = commands.isShowCancel ? commands.RunningCommandId() : 0;
  const bool isFetching = order == ExecuteListBean::Move && !_stranded.empty();
  const bool isLanding = order == LAND && _overseas && IsAcrossSea(*_overseas);  // servers may also name his own land
  if (!ship || !(isFetching || isLanding)) return {};
  const Vec3 at = ship->LogicPosNow();
  const auto shore = _ground.FindShore(ship->_armyType, {at.x, at.z}, isFetching ? _stranded.front() : *_overseas);
  if (!shore) return {};
  const Vector2D& target = isFetching ? shore->berth : shore->beach;
  return Vec3{target.x, 0, target.y};
}

Task PanelMissionGuide::PointOutShore() {
  co_await Until([] { return !IsAnyFingerDown(); });
  _place = FindShore();
  if (!_place) co_return;
  _prey = {};
  if (CommandManager::Instance()->RunningCommandId() == LAND) {
    UIManager::ShowErrorMessage(Format(Localization::Get("GUIDE_LAND_HERE"), _aimName), true);
  }
  LookFromGuidesLayer(*_place);
  co_await PointAtPlace();
}

/// There is nothing to be done for the goal but to wait.
void PanelMissionGuide::EndWithTroopsSent(std::string_view news, const Buildings& aims) {
  _isOver = true;
  std::vector<std::string> names;
  for (const Ref<Actor>& building : aims) names.push_back(building->InstName());
  UIManager::ShowErrorMessage(Format(Localization::Get(news), Localization::List(names)), true);
  if (const auto flag = PanelMissionFlag::Instance()) flag->RestFinge();
}

/// What the base is forming already can be finished in its window. What isn't in stock has to be made first.
Task PanelMissionGuide::PlanFinishing(std::vector<Step>& steps) {
  std::optional<BuildListRes::Data> base;
  Request<BuildListReq, BuildListRes>(this, {_prey}, {.isMasked = false})
      .Then([&base](const BuildListRes::Data& reply) { base = reply; })
      .Else([&base](int32_t) { base.emplace(); });
  co_await Until([&base] { return base.has_value(); });
  const List<int32_t>& queue = base->queueinfo.buildList;
  const bool willAnyDo = IsAboutShips() || _data.value2 == RIFLEMEN;
  const auto isInStock = [&](const CreateArmyInfo& row) {
    const bool willDo = willAnyDo ? !_isAgainstGuns || IsForStorming(row.goodsId) : row.goodsId == _data.value2;
    return willDo && AmountOf(base->ress, row.goodsId) > 0;
  };
  const auto stock = std::ranges::find_if(base->buildList, isInStock);
  const bool hasStock = stock != base->buildList.end();
  const bool isForming =
      IsAboutShips() || _isAgainstGuns ? !queue.IsEmpty() : std::ranges::count(queue, _data.value2) > 0;
  if (isForming && !(_isAgainstGuns && hasStock)) {
    steps = {{Step::Place}, {Step::Command, guide_paths::COMMANDS, TROOPS_INSIDE}};
    co_return;
  }
  if (_isAgainstGuns && hasStock) _data.value2 = stock->goodsId;
  // What the capital makes doesn't come to another city's bases: their window says how to get it there.
  const CityInfo* city = PlayerManager::Instance()->GetOwnerCityInfo(_prey);
  if (hasStock || base->buildList.IsEmpty() || (city && city->id != _capital.id)) co_return;
  const int32_t weapon = IsAboutShips() ? LIBERTY_SHIP : willAnyDo ? LIGHT_TANK : _data.value2;
  const bool hasMen = _isAgainstGuns && AmountOf(base->ress, RIFLEMEN) > 0;
  co_await PlanWeapons(steps, weapon, weapon == LIGHT_TANK && willAnyDo, hasMen);
}

/// The window of an arsenal that is making such a weapon already shows it, and can finish it. When it can't make any,
/// the men that are in stock are better than nothing.
Task PanelMissionGuide::PlanWeapons(std::vector<Step>& steps, int32_t weapon, bool willAnyDo, bool hasMen) {
  _data = {.type = static_cast<int32_t>(GuideType::Maufacture), .value1 = MAKE_WEAPONS, .value2 = weapon};
  _place = {};
  steps = PlanSteps();
  co_await LoadPosition();
  std::optional<ManufactureInfoRes::Data> arsenal;
  if (_place) {
    Request<ManufactureInfoReq, ManufactureInfoRes>(this, {_prey}, {.isMasked = false})
        .Then([&arsenal](const ManufactureInfoRes::Data& reply) { arsenal = reply; })
        .Else([&arsenal](int32_t) { arsenal.emplace(); });
    co_await Until([&arsenal] { return arsenal.has_value(); });
  }
  const bool isUnderWay = arsenal && std::ranges::any_of(arsenal->queueinfo.buildList, [&](int32_t id) {
                            const bool isForLand = GroupOf(id) != NAVY_GROUP && GroupOf(id) != AIR_FORCE_GROUP;
                            return id == weapon || (willAnyDo && isForLand && (!_isAgainstGuns || IsForStorming(id)));
                          });
  if (hasMen && !isUnderWay && !(arsenal && CanMake(*arsenal, weapon))) {
    _data = FORM_RIFLEMEN;
    _place = {};
    steps = PlanSteps();
    co_return co_await LoadPosition();
  }
  UIManager::ShowErrorMessage(Localization::Get(isUnderWay ? "GUIDE_WEAPONS_COME" : "GUIDE_MAKE_WEAPONS"), true);
  if (isUnderWay) steps.resize(2);
}

std::vector<PanelMissionGuide::Step> PanelMissionGuide::StepsToSendOut() {
  return {{Step::Place},
          {Step::Command, guide_paths::COMMANDS, TROOPS_INSIDE},
          {Step::Control, guide_paths::SELECT_ALL_IN_BASE},
          {Step::Control, guide_paths::LAUNCH}};
}

/// A ruin can only be captured.
bool PanelMissionGuide::IsSentThere(const GroupArmy& army, bool isToRuin) const {
  constexpr float AROUND = 150;  // map units: where the guards stand
  return std::ranges::any_of(OrdersOf(army), [&](const ExecuteListBean& order) {
    const bool isAttack = order.eventType == ExecuteListBean::Attack && !isToRuin;
    return (isAttack || order.eventType == ExecuteListBean::Capture) &&
           std::hypot(order.despos.x - _place->x, order.despos.y - _place->z) < AROUND;
  });
}

bool PanelMissionGuide::HasSentTroops(bool isToRuin) const {
  return std::ranges::any_of(*_armies, [&](const GroupArmy& army) { return IsSentThere(army, isToRuin); });
}

/// Then they had better join those who fight already: nothing else waits for them.
bool PanelMissionGuide::AreMostIdle() const {
  float idle = 0, busy = 0;
  for (const GroupArmy& army : *_armies) (OrdersOf(army).IsEmpty() ? idle : busy) += StormingStrengthOf(army);
  return idle > busy;
}

/// Unless all of them are. Who is capturing something isn't called off it.
void PanelMissionGuide::LeaveOutBusyTroops() {
  _armies->RemoveIf(IsCapturing);
  List<GroupArmy> idle = _armies->Copy();
  idle.RemoveIf([](const GroupArmy& army) { return !OrdersOf(army).IsEmpty(); });
  if (idle.IsEmpty()) return;
  for (const GroupArmy& army : *_armies) {
    if (OrdersOf(army).IsEmpty()) continue;
    _busy.push_back(army.pos);
    if (_place && IsSentThere(army, false)) _strengthSent += panelCannotWin::StrengthOf(army.weapType, army.num);
  }
  _armies = idle;
}

/// Whether those of his troops will soon have done with the enemy; false also where nobody knows.
bool PanelMissionGuide::Suffice(const ArmyTest& isSent) const {
  float strength = 0;
  for (const GroupArmy& army : *_armies) strength += isSent(army) ? StormingStrengthOf(army) : 0;
  return _garrison && !panelCannotWin::Judge(strength, *_garrison);
}

/// Who can form more gets some in reserve, since nearly equal armies wear each other down. Others needn't do better
/// than the staff asks.
bool PanelMissionGuide::AreTroopsTooWeak() const {
  constexpr float SAFE = 1.2f;
  float strength = _strengthSent;
  for (const GroupArmy& army : *_armies) strength += panelCannotWin::StrengthOf(army.weapType, army.num);
  return panelCannotWin::Judge(strength, _garrison.value_or(0) * (HasRoomForTroops() ? SAFE : 1)).has_value();
}

/// Where there is no room for more of them, larger ones take their place.
Task PanelMissionGuide::PlanStrongerTroops(std::vector<Step>& steps) {
  _isAgainstGuns = true;
  co_await PlanReserves(steps);
  const bool canSendMore = FindGarrison() || HasRoomForTroops();
  UIManager::ShowErrorMessage(Localization::Get(FindGarrison() ? "GUIDE_SEND_OUT_TROOPS"
                                                : canSendMore  ? "GUIDE_MORE_TROOPS"
                                                               : "GUIDE_COMBINE_TROOPS"),
                              true);
  if (canSendMore) co_return;
  _isOver = true;
  if (_place && !_armies->IsEmpty()) co_await LookAtTroops();
}

/// The army base in view that holds some of the player's troops.
Ref<Actor> PanelMissionGuide::FindGarrison() const {
  return FirstActorWhere([this](const Actor& actor) {
    const Vec3 place = actor.TransformPosLogic();
    return actor.IsMy() && actor.WeaponType() == SubBuildingId() &&
           std::ranges::any_of(_loaded, [&](const Vector2D& army) {
             return std::hypot(army.x - place.x, army.y - place.z) < PanelGuide::DISTANCE;
           });
  });
}

/// Those that can be sent against an enemy on land.
Task PanelMissionGuide::ListTroops() {
  constexpr int32_t ALL = -1;
  _armies = {};
  Request<ArmyListGroupArmyListReq, ArmyListGroupArmyListRes>(this, {.id = ALL}, {.isMasked = false})
      .Then([this](const ArmyListGroupArmyListRes::Data& reply) { _armies = reply.armies.Copy(); })
      .Else([this](int32_t) { _armies.emplace(); });
  co_await Until([this] { return _armies.has_value(); });
  List<GroupArmy> transports = _armies->Copy();
  transports.RemoveIf([](const GroupArmy& army) {
    const WeaponInfoBean* weapon = ActorKinds::FindWeapon(army.weapType);
    return !weapon || weapon->armyType != path::eArmyType::TransportShip;
  });
  _transport = {};
  for (auto* places : {&_busy, &_loaded, &_stranded}) places->clear();
  _armies->RemoveIf([this](const GroupArmy& army) {  // they capture nothing
    const int32_t group = GroupOf(army.weapType);
    if (group != NAVY_GROUP && group != AIR_FORCE_GROUP) return false;
    if (!IsInside(army) && !OrdersOf(army).IsEmpty()) _busy.push_back(army.pos);
    return true;
  });
  _armies->RemoveIf([this](const GroupArmy& army) {
    if (IsInside(army)) _loaded.push_back(army.pos);
    return IsInside(army);
  });
  _strengthSent = 0;
  _areTroopsAtSea =
      std::ranges::any_of(transports, [](const GroupArmy& ship) { return HasLoad(ship) && !OrdersOf(ship).IsEmpty(); });
  if (!transports.IsEmpty()) {
    _transport = *std::ranges::max_element(transports, {}, [this](const GroupArmy& ship) {
      const bool isIdle = OrdersOf(ship).IsEmpty();
      const bool isAtTroops =
          std::ranges::any_of(*_armies, [&](const GroupArmy& army) { return HasWayTo(ship.pos, army); });
      return std::tuple(!IsInside(ship), isIdle && HasLoad(ship), IsBeingBoarded(ship), isIdle, isAtTroops);
    });
  }
  const bool isToLand = IsAboutShips() && _isBySea && _overseas && IsAcrossSea(*_overseas);
  _armies->RemoveIf([&](const GroupArmy& army) {
    if (isToLand && !_ground.AreApart(path::eArmyType::Infantry, army.pos, *_overseas)) return true;  // it is there
    const bool hasWay = IsAboutShips() ? _transport && (IsToBoard(army, *_transport) || HasWayTo(_transport->pos, army))
                                       : HasWayTo({_place->x, _place->z}, army);
    if (!hasWay && OrdersOf(army).IsEmpty()) _stranded.push_back(army.pos);
    return !hasWay;
  });
}

/// Also aboard, for who is to enter a ship there.
bool PanelMissionGuide::HasWayTo(const Vector2D& place, const GroupArmy& army) {
  const WeaponInfoBean* weapon = ActorKinds::FindWeapon(army.weapType);
  if (!weapon) return true;
  return IsAboutShips() ? !IsCapturing(army) && _ground.CanBoard(weapon->armyType, army.pos, place)
                        : !_ground.AreApart(weapon->armyType, army.pos, place);
}

/// Where many of them stand together, or enough for this enemy, since only who is in view gets selected: of such
/// places, the nearest to him.
Task PanelMissionGuide::LookAtTroops() {
  constexpr double PATIENCE_SECONDS = 2;  // for them to come into view
  constexpr float IN_ONE_VIEW = 150;      // map units
  const auto areTogether = [](const GroupArmy& a, const GroupArmy& b) {
    return std::hypot(a.pos.x - b.pos.x, a.pos.y - b.pos.y) < IN_ONE_VIEW;
  };
  const auto count = [&](const GroupArmy& army) {
    return std::ranges::count_if(*_armies, [&](const GroupArmy& other) { return areTogether(army, other); });
  };
  const auto suffice = [&](const GroupArmy& army) {
    return Suffice([&](const GroupArmy& other) { return areTogether(army, other); });
  };
  const auto most = count(*std::ranges::max_element(*_armies, {}, count));
  const GroupArmy& best = *std::ranges::min_element(*_armies, {}, [&](const GroupArmy& army) {
    const bool areFew = count(army) * 2 < most && !suffice(army);
    return std::pair(areFew, std::hypot(army.pos.x - _place->x, army.pos.y - _place->z));
  });
  const Vec3 place{best.pos.x, 0, best.pos.y};
  const auto gain = GainOfView({});
  const bool isNoneJustOutside = GainOfView(BestStepAside()) <= gain;
  if (IsNearMiddle(place) && SeesOwnTroops() && gain >= count(best) && isNoneJustOutside) co_return;
  LookFromGuidesLayer(place);
  LookFromGuidesLayer(place + BestStepAside());
  const double deadline = World::Current().GameTime() + PATIENCE_SECONDS;
  co_await Until([deadline] { return SeesOwnTroops() || World::Current().GameTime() > deadline; });
}

/// Whether those in view, whom the button selects, are too few alone.
bool PanelMissionGuide::NeedsTroopsElsewhere() const {
  const auto isInView = [](const GroupArmy& army) {
    return IsOnScreen(GuidePointer::PlaceOf({army.pos.x, 0, army.pos.y}));
  };
  return !Suffice(isInView) && !std::ranges::all_of(*_armies, isInView);
}

/// How many troops the button would select before the player's eyes if the camera stood so far aside. Each one that has
/// other orders would lose them, which is worse than one that stays behind.
int64_t PanelMissionGuide::GainOfView(const Vec3& aside) const {
  const auto shifted = [&aside](const Vector2D& place) { return Vec3{place.x, 0, place.y} - aside; };
  const auto isSeen = [&](const GroupArmy& army) { return IsClearOfButtons(shifted(army.pos)); };
  const auto isTaken = [&](const Vector2D& place) { return IsOnScreen(GuidePointer::PlaceOf(shifted(place))); };
  const int64_t idle = std::ranges::count_if(*_armies, isSeen);
  return idle == 0 ? INT64_MIN : idle - 2 * std::ranges::count_if(_busy, isTaken);
}

/// Where they are selected, and seen as well.
Vec3 PanelMissionGuide::BestStepAside() const {
  constexpr float STEP = 75, FARTHEST = 300;  // map units
  const auto rank = [this](const Vec3& step) {
    const auto seen = std::ranges::count_if(*_armies, [&](const GroupArmy& army) {
      return IsNearMiddle(Vec3{army.pos.x, 0, army.pos.y} - step);
    });
    return std::tuple(GainOfView(step), seen, -step.Length());
  };
  Vec3 best;
  for (float x = -FARTHEST; x <= FARTHEST; x += STEP) {
    for (float z = -FARTHEST; z <= FARTHEST; z += STEP) {
      if (const Vec3 aside{x, 0, z}; rank(aside) > rank(best)) best = aside;
    }
  }
  return best;
}

/// Clears the selection, since a tap on a selected object would select its neighbour. Troops whose order already waits
/// for an enemy stay selected: the guide only shows their target. So does an own building that is the right one, whose
/// buttons come back when a command waits.
void PanelMissionGuide::SetPosition(const Vec3& actorPos) {
  const CommandManager& commands = *CommandManager::Instance();
  _isTargetForOrder = IsAboutEnemy() && commands.isShowCancel && CanAimAtEnemy(commands.RunningCommandId());
  _place = actorPos;
  if (HasSelectedIt()) {
    CommandManager::Instance()->StopWaiting();
  } else if (!_isTargetForOrder) {
    Selector::Instance()->ClearSelection();
  }
  LookFromGuidesLayer(actorPos);
}

void PanelMissionGuide::SetPosition(const Actor& a) {
  _prey = a.Id();
  SetPosition(a.TransformPosLogic());
}

/// By its place, since what the guide is about may be inside.
bool PanelMissionGuide::HasSelectedIt() const {
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  return _place && pick && pick->IsMy() && Actor::IsBuildingTp(pick->_armyType) && !IsAboutEnemy() &&
         IsAtSamePlace(pick->LogicPosNow(), *_place);
}

// The steps.

Task PanelMissionGuide::CheckState() {
  if (IsAboutShips() && FindShore()) {
    co_await PointOutShore();
    co_return GetObject().Destroy();
  }
  std::vector<Step> steps = PlanSteps();
  if (IsAboutShips()) {
    co_await PlanCrossing(steps);
  } else if (!steps.empty()) {
    co_await LoadPosition();
    TellOfSea();
  }
  if (Type() == GuideType::Occupy && !_place && _isOver) {  // what is left belongs to commanders who are too strong
    _isOver = false;
    _armies.emplace();
    co_await PlanStrongerTroops(steps);
  }
  if (const path::GuideConfig* row = _place || _isOver ? nullptr : FindRow(_data.value3)) {
    _data = *row;
    steps = PlanSteps();
    co_await LoadPosition();
  }
  if (_isTargetForOrder) {
    steps.resize(1);
  } else if (_place && IsAboutEnemy()) {
    co_await PlanAttack(steps);
  }
  if (_place && !_isOver && std::ranges::count(steps, NEW_TROOP, &Step::row) > 0) co_await PlanFinishing(steps);
  const bool beginsWithPlace = !steps.empty() && steps.front().kind == Step::Place;
  if (beginsWithPlace && HasSelectedIt()) steps.erase(steps.begin());
  for (const Step& step : steps) {
    if (!_place || _isOver || _isUnderWay) break;
    do {
      // The press that has ended a step does its work when the finger is lifted.
      co_await Until([] { return !IsAnyFingerDown(); });
      co_await PlayStep(step);
      _hand->Show({});
      if (step.isArming) co_await SeeWhetherArmed(step);
    } while (step.isArming && !_isOver && !CommandManager::Instance()->isShowCancel);
  }
  if (!_isOver && IsAboutEnemy() && !steps.empty() && steps.back().kind == Step::Command) co_await PointOutTarget();
  if (!_isOver && IsAboutShips()) co_await PointOutShore();
  if (_isOver && _tip->IsActiveSelf()) co_await Until([this] { return !_tip->IsActiveSelf(); });
  GetObject().Destroy();
}

/// A troop that stands on a ruin has taken the tap, and asks what to capture.
Task PanelMissionGuide::PointOutTarget() {
  co_await Until([] { return !IsAnyFingerDown(); });
  co_await NextFrame();
  if (!CommandManager::Instance()->isShowCancel) co_return;
  co_await PointAtPlace();
}

/// A press beside the button, such as to look around, chooses nothing: then there is no sense in showing the target.
/// Who has let go of his troops, or gives them another order, has other plans.
Task PanelMissionGuide::SeeWhetherArmed(Step step) {
  co_await Until([] { return !IsAnyFingerDown(); });
  co_await NextFrame();
  const CommandManager& commands = *CommandManager::Instance();
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  _isOver |= commands.isShowCancel ? std::to_string(commands.RunningCommandId()) != step.row : !(pick && pick->IsMy());
}

Task PanelMissionGuide::PlayStep(const Step& step) {
  switch (step.kind) {
    case Step::Place:
      return PointAtPlace();
    case Step::Form:
      return ShowForm();
    default:
      return PointAtControl(step);
  }
}

void PanelMissionGuide::Frame() {
  _secondsHidden = _hand->IsShown() ? 0 : _secondsHidden + World::Current().FrameTime();
}

bool PanelMissionGuide::WasFollowed() const { return _hand->IsShown() && IsAnyFingerDown(); }

/// By the flag of the ruin, which asks who is to capture it.
bool PanelMissionGuide::IsCaptorSent() const {
  return std::ranges::any_of(ActorManager::Instance()->ExeQueueData(), [this](const auto& troop) {
    return std::ranges::any_of(troop.second, [this](const ExecuteListBean& order) {
      return order.eventType == ExecuteListBean::Capture && order.targetId == _prey;
    });
  });
}

/// It is his own by now, and then another object.
bool PanelMissionGuide::IsPreyTaken() const {
  return IsAboutEnemy() && FirstActorWhere([this](const Actor& actor) {
           return actor.IsMy() && actor.IsBuilding() && IsAtSamePlace(actor.TransformPosLogic(), *_place);
         });
}

/// A ship or troops that lie in a base are no objects of their own there: the base is meant.
Ref<Actor> PanelMissionGuide::FindPrey() const {
  if (const auto prey = ActorManager::Instance()->TryGetActor(_prey)) return prey;
  return FirstActorWhere([this](const Actor& actor) {
    return actor.IsMy() && actor.IsBuilding() && IsAtSamePlace(actor.TransformPosLogic(), *_place);
  });
}

/// Others may have destroyed what an attack was to be for: then it is for the next building there, or for none.
void PanelMissionGuide::TurnFromRuins() {
  const auto centre = Type() == GuideType::Occupy ? ActorManager::Instance()->TryGetActor(_prey) : nullptr;
  if (!centre || CommandManager::Instance()->RunningCommandId() != ExecuteListBean::Attack) return;
  const auto standing = Actor::GetStandingBuildings(centre);
  const auto isTarget = [this](const Ref<Actor>& building) {
    return IsAtSamePlace(building->TransformPosLogic(), *_place);
  };
  if (standing.empty()) {
    CommandManager::Instance()->StopWaiting();
  } else if (std::ranges::none_of(standing, isTarget)) {
    _place = standing.front()->TransformPosLogic();
  }
}

/// An order that waits for this target may be called off.
Task PanelMissionGuide::PointAtPlace() {
  constexpr float RADIUS = 18;
  const bool isForOrder = CommandManager::Instance()->isShowCancel;
  const bool isAway = (IsAboutEnemy() || _transport) && !IsInReach(*_place);
  if (isAway) LookFromGuidesLayer(*_place);
  if (_prey != MapObjId() && (isAway || !IsAboutEnemy())) {
    const double deadline = World::Current().GameTime() + TIME_OUT;
    co_await Until([&] {  // before it is seen, a tap would be for the place alone
      const auto prey = FindPrey();
      return (prey && prey->Exposed()) || World::Current().GameTime() > deadline;
    });
  }
  while (!WasFollowed()) {
    if (isForOrder) TurnFromRuins();
    _isOver = (isForOrder && !CommandManager::Instance()->isShowCancel) || IsPreyTaken();
    if (_isOver) co_return;
    _hand->Show(UIManager::Popuping() ? std::nullopt : std::optional(GuidePointer::Around(*_place, RADIUS)));
    co_await NextFrame();
  }
  if (!isForOrder) co_await SelectAfterTap(GuidePointer::Around(*_place, RADIUS));
}

/// The map selects what stands in front, such as a troop in a city.
Task PanelMissionGuide::SelectAfterTap(Rect target) {
  constexpr float STILL_PIXELS = 10;
  _hand->Show({});
  Touch tap;
  while (IsAnyFingerDown()) {
    tap = World::Current().Service<Input>().Touches().front();
    co_await NextFrame();
  }
  const bool isTap = (tap.position - tap.start).Length() < STILL_PIXELS &&
                     target.Contains(World::Current().Service<Screen>().ToUnits(tap.start));
  const auto meant = FindPrey();
  if (isTap && meant && meant->IsMy() && !meant->IsSelected()) SelectForPlayer(*meant);
}

Task PanelMissionGuide::PointAtControl(Step step) {
  bool wasFound = false;
  float secondsPointed = 0;
  while (!WasFollowed()) {
    const auto control = ControlOf(step);
    _isOver = secondsPointed > step.patience || HasStrayed(step, control, wasFound);
    if (_isOver) co_return;
    if (control && wasFound && secondsPointed == 0) BringIntoView(*control);
    wasFound |= bool(control);
    _isUnderWay = control && step.kind == Step::Command && control->name != step.row;
    const auto button = control ? control->Above<Button>(true) : nullptr;
    const bool isDead = button && !button->IsEnabled();  // such as "Select all" before the server has told of whom
    const bool isPointing = control && !isDead && IsReadyFor(step) && CanBePressed(*control);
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
  for (const char* former : {FINISH_NOW, RESTORE_ORDER, REBUILD}) {
    if (!control) control = step.path.Find(former);
  }
  return control;
}

bool PanelMissionGuide::HasStrayed(const Step& step, const Ref<Object>& control, bool wasFound) const {
  if (step.kind != Step::Command) return wasFound && !control;
  if (step.row == std::to_string(CommandConfig::CAPTURE) && IsCaptorSent()) return true;
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  if (Type() == GuideType::Troop && pick && pick->_id && pick->_weaponType != SubBuildingId()) return true;
  return control && UIManager::Popuping();
}

/// Whether the button would do what the guide is about.
bool PanelMissionGuide::IsReadyFor(const Step& step) const {
  if (Type() == GuideType::Upgrade) {
    const PickInfo* pick = Selector::Instance()->ActiveSelection();
    return pick && pick->_weaponType == _data.value2;
  }
  if (step.path.inside != guide_paths::CONSTRUCTION_COMMIT.inside) return true;
  return guide_paths::CONSTRUCTION.Get<PanelConstruct>()->SelectedBuildingId() == _data.value2;
}

void PanelMissionGuide::BringIntoView(const Object& control) const {
  const auto arsenal = control.Above<PanelManufacture>();
  const bool isOfArmy = ArmyGroup() != AIR_FORCE_GROUP && ArmyGroup() != NAVY_GROUP;
  if (arsenal && isOfArmy && !CanBePressed(control)) arsenal->SetViewPosition(_data.value2);
  ScrollIntoView(control);
}

/// The window needs no hand, only the wanted weapons in front.
Task PanelMissionGuide::ShowForm() {
  co_await Until([] { return bool(guide_paths::FORMING.Find()); });
  if (_data.value2 > 0) guide_paths::FORMING.Get<PanelFormTroop>()->GuideResetView(_data.value2);
}

}  // namespace kx
