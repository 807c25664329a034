/*
 * Sends troops to occupy centres, starting either from the centre or from the troops. With a
 * centre active, the command opens a dialog and is done. With own troops active, it takes a
 * target, looks for a centre at that place and chooses the nearest troop that can capture. The
 * order then joins that troop's queue on the server or goes out at once through `OrderCapture`,
 * which asks first where protection would end. A queued order given with several troops selected
 * is remembered until the server's report of the queue confirms it, and is then announced.
 */
#include "battlefield/command/troops/capture.hpp"

#include <ranges>

#include "analytics/Monitor.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/command/CommandConfig.hpp"
#include "battlefield/command/SelectHandler.hpp"
#include "battlefield/command/TargetCommand.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "battlefield/command/orders/Aim.hpp"
#include "battlefield/command/troops/PanelCapture.hpp"
#include "battlefield/map/PassableGround.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/ConfigSets.hpp"
#include "config/production.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "protocol/ls/army.hpp"
#include "pushes/PanelPushNotify.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// Taking another player's ruin does.
static bool CaptureEndsProtection(Actor& centre) {
  // Each part has to hold: a player without protection has none to lose, and a centre that no
  // player owns, or that is his own or a fellow member's, doesn't cost it.
  return PlayerManager::Instance()->HasProtectCity() && Actor::CanActorBeCaptured(&centre) && centre.IsPlayer() &&
         !centre.IsMy() && !centre.IsMyGangMember();
}

bool IsCaptor(int32_t armyType, int32_t state) {
  return Actor::IsArmyTp(armyType) && CommandConfig::ContainsMapObjCommands(armyType, state, CommandConfig::CAPTURE);
}

static bool IsOwnCaptor(const PickInfo& pick) { return pick.IsMy() && IsCaptor(pick._armyType, pick.StateNow()); }

// The row is found by battlefield, kind and level together, so the cost follows the centre's level
// at the time of the call.
std::optional<int32_t> LeadershipCostOf(const Actor& centre) {
  const auto& rates = ResourceLoader::ConfigSets().GetConfig<path::TCityProductRate>();
  const auto* row = rates.Get(GameLobbyManager::CurrentBattlefield(), centre.WeaponType(), centre.InstLevel());
  return row ? std::optional(row->costLeaderShip) : std::nullopt;
}

// With a maximum of 100 and 80 in use, 20 are left: a cost of 20 still fits, 21 doesn't. An
// unknown cost counts as 0, so it stops only a player who is already over his maximum.
bool LacksLeadershipFor(const Actor& centre) {
  const PlayerInfo& player = PlayerManager::Instance()->MainPlayer();
  return player._maxLeaderPower - player._curLeaderPower < LeadershipCostOf(centre).value_or(0);
}

void OrderCapture(const MapObjId& troop, Actor& centre) {
  const bool isGuideStep = !centre.IsMy() && !centre.IsMyGangMember() && centre.Hp() == 0;
  // Holds copies instead of the centre itself, because the player may answer the question long
  // after this method has returned.
  const auto occupy = [troop, isGuideStep, target = centre.Id(), weapon = centre.WeaponType(),
                       place = centre.ServerPosLogic()] {
    Monitor::Occupy(weapon);
    SocketWorker::Send<ls::protocol::army::OccupyReq>({.srcid = troop, .dstid = target});
    PanelPushNotify::WithdrawRuin(place);
    SelectHandler::Instance()->ClearFlagTarget();
    if (isGuideStep) LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step9);
  };
  CaptureEndsProtection(centre) ? UIManager::ShowAttackRemoveProtectMsgBox({nullptr, occupy}) : occupy();
}

/// On another's centre it asks who is to take it; on own troops it asks which centre they are to take.
class CmdCapture : public TargetCommand {
 public:
  CmdCapture() : TargetCommand("CAPTURE") {}

 private:
  bool CanRun() override {
    const PickInfo* pick = ActivePick();
    if (!pick || !pick->_id) return false;
    // One able troop anywhere in the selection is enough, even if the active one can't capture;
    // `Take` leaves out the others.
    if (!Actor::IsCenterBuildingTp(pick->_armyType)) return std::ranges::any_of(Selections(), IsOwnCaptor);
    if (!CommandConfig::ContainsMapObjCommands(pick->_armyType, pick->_state, CommandConfig::CAPTURE)) return false;
    return !GameLobbyManager::IsTeachBattle && !IsFriendly(pick->Relation());  // no server would list the troops
  }

  // The dialog is built on the centre's actor, while troops are ordered by their ids.
  bool NeedsView() const override { return ActivePick() && Actor::IsCenterBuildingTp(ActivePick()->_armyType); }

  void Run() override {
    if (!Actor::IsCenterBuildingTp(ActivePick()->_armyType)) return TargetCommand::Run();
    if (const auto centre = ActiveActor()) OpenPopup<PanelCapture>({.isDimming = false})->Init(centre);
    Finish();
  }

  // Without a centre near the pick it returns unfinished, so the player can pick again. With one
  // it finishes, and at most one troop is sent however many are selected.
  void Take(const Picks& pis) override {
    const auto centre = CentreAt(pis);
    if (!centre) return;
    auto captors = Executors() | std::views::filter(IsOwnCaptor);
    // Who stands across the water is last.
    const auto nearest = std::ranges::min_element(captors, {}, [&](const PickInfo& unit) {
      const Vec3 place = unit.LogicPosNow();
      // Pairs compare their first part first, and false comes before true: a troop 50 away on the
      // same side goes before one 10 away across the water. The squared length decides just
      // between troops on equal terms.
      return std::pair(_ground.AreApart(unit._armyType, {place.x, place.z}, centre->ServerPosLogic()),
                       SqrLength(place - centre->TransformPosLogic()));
    });
    if (nearest != captors.end()) Send(*nearest, *centre);
    Finish();
  }

  /// What was picked, or stands close to it. The troops that have stormed a place lie on it.
  static Ref<Actor> CentreAt(const Picks& pis) {
    constexpr float NEAR = 30;
    // The first centre within range is taken, which needn't be the closest. The limit itself is
    // outside: offsets of 18 and 24 make exactly 30 and don't match.
    for (const PickInfo& pick : Selector::Instance()->TargetsOf(pis)) {
      for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
        const Vector2D& stand = actor->ServerPosLogic();
        // The server's flat position has as y what the pick has as z.
        const float distance = std::hypot(stand.x - pick._logicPos.x, stand.y - pick._logicPos.z);
        if (actor->IsCenterBuilding() && distance < NEAR) return actor;
      }
    }
    return {};
  }

  void Send(const PickInfo& troop, Actor& centre) {
    // Forgets an earlier order first, so that its message can't appear for this one.
    _toAnnounce = {};
    // A capture that ends protection passes by the queue, since the question is asked in
    // `OrderCapture`.
    if (CaptureEndsProtection(centre) || !PanelExecuteQueue::CanAddToQueue()) return OrderCapture(*troop._id, centre);
    // `OrderCapture` reports the occupation itself, so this line counts the queued ones.
    Monitor::Occupy(centre.WeaponType());
    auto entry = QueueEntry(troop, ExecuteListBean::Capture);
    entry.targetId = centre.Id();
    SocketWorker::Send<client::protocol::AddExecuteListReq>(entry);
    // The queue in the bar is what all of the selected have in common, and doesn't show it.
    if (Selections().size() > 1) {
      _toAnnounce = {*troop._id, centre.Id(),
                     Format(Localization::Get("CAPTURE_QUEUED"), troop._name, centre.InstName())};
    }
  }

  void Start() override {
    SocketWorker::AddProtListener<client::protocol::AddExecuteListRep>(this, &CmdCapture::OnQueueChanged);
  }

  void OnQueueChanged(const client::protocol::AddExecuteListRep::Data& queue) {
    const auto isMeant = [this](const ExecuteListBean& order) {
      return order.eventType == ExecuteListBean::Capture && order.targetId == _toAnnounce.centre;
    };
    // Another troop's queue, or one without this capture, leaves the announcement waiting for a
    // later report.
    if (queue.id != _toAnnounce.troop || std::ranges::none_of(queue.eventList, isMeant)) return;
    // Taking the text out empties the announcement, so the next report of the same queue doesn't
    // repeat it.
    UIManager::ShowErrorMessage(std::exchange(_toAnnounce, {}).text, true);
  }

  /// A queued capture that the server hasn't confirmed yet. The troop may be out of view, with nobody to ask its name.
  struct Announcement {
    MapObjId troop, centre;
    std::string text;
  } _toAnnounce;
  PassableGround _ground;
};
COMMAND(CmdCapture);

}  // namespace kx
