// The steps of the operation guide that are done on the map and on the command bar.

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/mission.hpp"
#include "engine/input/input.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/guide_map.hpp"
#include "mission/guide/guide_paths.hpp"
#include "mission/trips/CameraTripManage.hpp"

namespace kx {
namespace {

/// Logs the complaint and gives nothing when the parameter is no number.
template <class T>
std::optional<T> NumberOrComplaint(const Text& parameter, const char* complaint) {
  const auto number = TryParse<T>(parameter.Get());
  if (!number) Log::Error("{}", complaint);
  return number;
}

int64_t OwnerOrPlayer(int64_t owner) { return owner != 0 ? owner : PlayerManager::Instance()->MainPlayer()._id; }

void LookAtEndOfTrip() {
  const Vec3 end = CameraTripManage::Instance()->GetTripLastPoint();
  TerrainCamera::Instance()->LookAtLogicPosImmediate({end.x, 0, end.z});
}

/// The server tells only of what is in view.
void LookAtOwnGoal() {
  const ExtMission* goal = BattleMissionManager::Instance()->CurGoalMission();
  const auto id = goal ? BattleMissionManager::GetMapObjId(goal->Id(), 0) : std::nullopt;
  const bool isOwn = id && id->owner == PlayerManager::Instance()->MainPlayer()._id;
  if (isOwn) TerrainCamera::Instance()->LookAtLogicPosImmediate(BattleMissionManager::PlaceOfGoal().value());
}

bool IsTouched(const Actor& actor) {
  const std::vector<Touch>& touches = World::Current().Service<Input>().Touches();
  if (touches.size() != 1 || touches[0].isOnWidget) return false;
  const Vec3 ground = TerrainCamera::Instance()->ScreenToGroundPoint(touches[0].position);
  return Flat(ground - actor.TransformPos()).Length() < PanelGuide::DISTANCE;
}

bool IsRunningCommand(int32_t id) { return CommandManager::Instance()->RunningCommandId() == id; }

}  // namespace

/// Tap an object, by its id.
Task PanelGuide::executePlayType1(const Step& stp) {
  Selector::Instance()->ClearSelection();
  _allowsPick = false;
  co_await NextFrame();
  LookAtEndOfTrip();
  const auto owner = NumberOrComplaint<int64_t>(stp.param1, "the ower id is wrong");
  const auto instance = owner ? NumberOrComplaint<int32_t>(stp.param2, "the Instance id is wrong") : std::nullopt;
  if (!instance) co_return;
  PointAtActor([id = MapObjId{OwnerOrPlayer(*owner), *instance}](const Actor& actor) { return actor.Id() == id; });
  co_await WaitForTapOnActor();
  RecordProgress(stp);
}

/// Tap an object, by its kind and owner.
Task PanelGuide::executePlayType15(const Step& stp) {
  constexpr int32_t FIRST_AT_HOME = 3, LAST_AT_HOME = 6;  // guides
  const auto kind = NumberOrComplaint<int32_t>(stp.param1, "the weapon type is wrong");
  const auto owner = NumberOrComplaint<int64_t>(stp.param2, "the ower id is wrong");
  if (!kind || !owner) co_return;
  const auto isMeant = [kind, id = OwnerOrPlayer(*owner)](const Actor& actor) {
    return actor.PlayerId() == id && actor.WeaponType() == kind;
  };
  Selector::Instance()->ClearSelection();
  _allowsPick = false;
  co_await NextFrame();
  if (m_Level >= FIRST_AT_HOME && m_Level <= LAST_AT_HOME) LookAtEndOfTrip();
  if (!GameLobbyManager::IsTeachBattle && !_isOnHisOwn && !FirstActorWhere(isMeant)) LookAtOwnGoal();
  PointAtActor(isMeant);
  co_await WaitForTapOnActor();
}

/// The guide selects the object itself, since the map would select whatever stands in front of it. Who has been let go
/// may have done so as well.
Task PanelGuide::WaitForTapOnActor() {
  do {
    co_await Until([this] { return m_Actor && (m_Actor->IsSelected() || IsTouched(*m_Actor)); });
    if (!m_Actor->IsSelected()) SelectForPlayer(*m_Actor);
    co_await Frames(2);
  } while (!guide_paths::COMMAND_BAR.Find());
}

/// Press a command. `_hasCommandFinished` is for commands that only open a window: they end in the frame of the press.
Task PanelGuide::executePlayType2(const Step& stp) {
  const auto id = NumberOrComplaint<int32_t>(stp.param1, "the CmdId is not right");
  if (!id) co_return;
  CommandManager& commands = *CommandManager::Instance();
  _allowsPick = _hasCommandFinished = false;
  commands.OnCommandConfirm.Add(this, &Self::OnCommandConfirm);
  PointAtFirst({guide_paths::COMMANDS.Full(stp.param1.Get())});
  const auto isChosen = [&] { return IsRunningCommand(*id) || commands.isShowCancel || _hasCommandFinished; };
  do {
    co_await NextFrame();
    _isCalledOff = !isChosen() && Selector::Instance()->Selections().empty();
  } while (!isChosen() && !_isCalledOff);
  commands.OnCommandConfirm.Remove(this, &Self::OnCommandConfirm);
  _allowsPick = true;
  if (!_isCalledOff) RecordProgress(stp);
}

/// Give the running command an object as its target. The step ends with the command, even if the object has gone. A
/// step that names none means the target of the goal, which lies elsewhere for each player.
Task PanelGuide::executePlayType3(const Step& stp) {
  const auto command = NumberOrComplaint<int32_t>(stp.param1, "the command_id is wrong");
  if (!command) co_return;
  if (const auto id = ParseGuideObject(stp.param2.Get())) {
    PointAtActor([id](const Actor& actor) { return actor.Id() == id; });
  } else {
    PointBy([] { return Target{.place = BattleMissionManager::PlaceOfGoal()}; });
  }
  co_await WaitForOrder(*command);
  if (!_isCalledOff) RecordProgress(stp);
}

/// Give the running command a place as its target.
Task PanelGuide::executePlayType4(const Step& stp) {
  const auto command = NumberOrComplaint<int32_t>(stp.param1, "the command_id is wrong");
  const auto place = ParseGuidePlace(stp.param2.Get());
  if (!command || !place) co_return;
  PointAtPlace(*place);
  co_await WaitForOrder(*command);
  if (!_isCalledOff) RecordProgress(stp);
}

/// Until the command has its target, or is called off.
Task PanelGuide::WaitForOrder(int32_t command) {
  if (!IsRunningCommand(command)) co_return;
  CommandManager& commands = *CommandManager::Instance();
  _hasCommandFinished = false;
  commands.OnCommandConfirm.Add(this, &Self::OnCommandConfirm);
  co_await Until([command] { return !IsRunningCommand(command); });
  commands.OnCommandConfirm.Remove(this, &Self::OnCommandConfirm);
  _isCalledOff = !_hasCommandFinished;
}

/// Draw a box over own troops.
Task PanelGuide::executePlayType7(const Step& stp) {
  const auto from = ParseGuidePlace(stp.param1.Get()), to = ParseGuidePlace(stp.param2.Get());
  if (!from || !to) co_return;
  _allowsPick = true;
  PointBy([from, to] { return Target{.place = from, .corner = to}; });
  Picks own;
  while (own.size() < 2) {
    co_await NextFrame();
    own = Selector::Instance()->Selections();
    std::erase_if(own, [](const PickInfo& pick) { return pick._id && !pick.IsMy(); });
  }
  Selector::Instance()->SetMultiSelections(std::move(own));
  RecordProgress(stp);
}

/// Select all troops. The button selects those in view: where a trip ends, there are none of a player who has begun
/// elsewhere.
Task PanelGuide::executePlayType16(const Step& stp) {
  constexpr double PATIENCE_SECONDS = 1;  // for the server to tell what is in view
  if (!_isOnHisOwn) {
    Selector::Instance()->ClearSelection();
    LookAtEndOfTrip();
  }
  PointBy([] {  // who looks around elsewhere may come back to his troops
    return GameLobbyManager::IsTeachBattle || SeesOwnTroops() ? Target{guide_paths::SELECT_ALL.Find()} : Target{};
  });
  std::vector<Vec3> otherPlaces;
  if (const CityAttr* capital = PlayerManager::Instance()->GetCapitalCityAttr())
    otherPlaces.push_back({capital->pos.x, 0, capital->pos.y});
  if (const auto place = BattleMissionManager::PlaceOfGoal()) otherPlaces.push_back(*place);
  double nextLook = World::Current().GameTime() + PATIENCE_SECONDS;
  const auto isChosen = [this] {  // who has only one troop left gets no more of them
    const size_t count = Selector::Instance()->Selections().size();
    return count > 1 || (count == 1 && !GameLobbyManager::IsTeachBattle && WasFollowed());
  };
  while (!isChosen()) {
    const bool hasLookedEverywhere = otherPlaces.empty() && World::Current().GameTime() > nextLook && !_isOnHisOwn;
    if (hasLookedEverywhere && !GameLobbyManager::IsTeachBattle && !SeesOwnTroops()) End();  // he has none to order
    if (!otherPlaces.empty() && !_isOnHisOwn && World::Current().GameTime() > nextLook) {
      if (!SeesOwnTroops()) TerrainCamera::Instance()->LookAtLogicPosImmediate(otherPlaces.back());
      otherPlaces.pop_back();
      nextLook += PATIENCE_SECONDS;
    }
    co_await NextFrame();
  }
  RecordProgress(stp);
}

}  // namespace kx
