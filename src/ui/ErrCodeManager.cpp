/*
 * Turns the result codes in server replies into notices for the player. `Start` registers a
 * handler for each message type with `SocketWorker`; a reply then passes through `Handle` to one
 * of the free functions here, which words its own notice or hands the bare code to
 * `ShowServerError`. The latter drops codes that need no message and turns a lack of diamonds into
 * an offer to buy some. Nothing is remembered between replies, so they may come in any order.
 */
#include "ui/ErrCodeManager.hpp"

#include "analytics/Monitor.hpp"
#include "app/scenes/Game.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/orders/OrderRefusals.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "protocol/client.hpp"
#include "protocol/client/common.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/army/supplyArmy.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/quick.hpp"
#include "protocol/ls/role.hpp"
#include "resources/Localization.hpp"
#include "store/PanelGameStore.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using namespace client::protocol;
using namespace ls::protocol::army;
using namespace ls::protocol::army::supplyArmy;
using client::protocol::common::RequestPosRes;
using lobby::protocol::common::LobbyRequestRes;
using ls::protocol::common::RequestRes;
using ls::protocol::role::EnterBattleFromLobbyRep;

// Codes that get more than their plain message. The last two aren't 0, yet they are shown as a
// success, so a code other than 0 doesn't by itself mean a refusal.
constexpr int32_t SIGNED_OUT = 154, LACK_OF_DIAMONDS = 168, RENAMED = 557, RENAMED_TOO = 558;

// Takes the place of the plain notice. The code's own message becomes the title, so the player
// still reads why the order failed before the pay store is offered.
void OfferDiamonds() {
  UIManager::Confirm({.title = Localization::GetErrMsg(LACK_OF_DIAMONDS),
                      .text = Localization::Get("PayStore_Tip_LackGem"),
                      .buttons = {Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel")}},
                     [] { UIManager::ShowPayStore(StoreTab::panelPayStore, true); });
}

/// Replies that carry nothing but a result worth telling.
template <class Data>
void OnResult(const Data& reply) {
  // Dereferenced without a test, so this handler may be registered only for messages in which
  // `ResultIn` finds a result. Code 0 is passed on as well; `ShowServerError` drops it.
  ErrCodeManager::ShowServerError(*ResultIn(reply));
}
/// The same with all that they say in the log.
template <class Data>
void OnLoggedResult(const Data& reply) {
  // Logged before the code is looked at, so that a success, which shows nothing, leaves a trace,
  // too.
  Log::Info("{}", ToString(reply));
  OnResult(reply);
}

/// The general result of a request.
template <class Message>
void OnRequestResult(const typename Message::Data& reply) {
  // Both come as a result other than 0. Without this flag the player would see the news as an
  // error.
  const bool isGoodNews = reply.ret == RENAMED || reply.ret == RENAMED_TOO;
  if (reply.ret != SIGNED_OUT) return ErrCodeManager::ShowServerError(reply.ret, isGoodNews);
  // The template takes the message rather than its `Data` so that the reason can name which of the
  // general results brought the code, followed by 154.
  UIManager::Restart(fmt::format("{} {}", TypeName<Message>(), SIGNED_OUT), Localization::Get("ERROR"),
                     Localization::GetErrMsg(SIGNED_OUT));
}

// Needs the actor itself. `OnOccupyAfterMove` builds a title of the same form from the fields of
// its message, and so also names troops that are out of view.
std::string TitleOf(const Actor& troop) {
  return TroopTitle(troop.InstName(), troop.Attr().curNum, troop.WeaponType());
}

// Doesn't go through `ShowServerError`, so nothing is filtered here: callers rule out code 0
// first, or it would be told as an error.
void TellError(const std::string& about, int32_t code) {
  UIManager::ShowErrorMessage(Format(Localization::Get("NAMED_VALUE"), about, Localization::GetErrMsg(code)));
}

/// Says which troop it is about, and whom that fights, where they are in view.
void OnFightError(const MapFightErrorResult::Data& reply) {
  Log::Info("{}", ToString(reply));
  // There may be no manager, and either side may be unknown to it; both cases end as null
  // pointers, which the lines below allow for.
  const auto actors = ActorManager::Instance();
  const auto troop = actors ? actors->TryGetActor(reply.attackerId) : nullptr;
  const auto enemy = actors ? actors->TryGetActor(reply.defenderId) : nullptr;
  // With neither side known there is no name to put before the message, so the plain one must do.
  // Code 0 takes the same way and ends in silence.
  if (reply.retCode == 0 || (!troop && !enemy)) return OnResult(reply);
  const std::string attacker = troop ? TitleOf(*troop) : "", defender = enemy ? enemy->InstName() : "";
  // At least one side is known here. With both, the text names attacker and defender; with one,
  // its name stands alone, so that no gap is left in the sentence.
  const std::string fight = !enemy   ? attacker
                            : !troop ? defender
                                     : Format(Localization::Get("FIGHT_SIDES"), attacker, defender);
  TellError(fight, reply.retCode);
}

void TellOccupied(const std::string& troops) {
  UIManager::ShowErrorMessage(Format(Localization::Get("Panelcapture_OccupyAlert"), troops), true);
}

/// Where it stands at the ruin already, the other notice comes at once, and says the same.
void OnOccupy(const OccupyRep::Data& reply) {
  if (reply.code != 0) return;
  const auto actors = ActorManager::Instance();
  const auto troop = actors ? actors->TryGetActor(reply.srcid) : nullptr;
  // The order has succeeded even when the troop can't be found, so the notice then speaks of our
  // troops in general.
  TellOccupied(troop ? TitleOf(*troop) : Localization::Get("Panelcapture_OurTroops"));
}

void OnOccupyAfterMove(const MoveToTargetThenActionStateOfOccupy::Data& reply) {
  const std::string troop = TroopTitle(reply.armyName, reply.armyNum, reply.weapType);
  reply.ret == 0 ? TellOccupied(troop) : TellError(troop, reply.ret);
}

void OnEnterBattle(const EnterBattleFromLobbyRep::Data& reply) {
  if (reply.retCode == 0) return;
  // The callback ignores which button it was: the named one and the close button both lead back to
  // the lobby, as the battle wasn't entered.
  UIManager::ShowMessageBox({.title = Localization::Get("ERROR"),
                             .text = Localization::GetErrMsg(reply.retCode),
                             .buttons = {Localization::Get("SETTING_RETURN_LOBBY")},
                             .showClose = true},
                            [](int) { Game::ReturnLobby(); });
}

}  // namespace

COMPONENT(ErrCodeManager) {}

void ErrCodeManager::ShowServerError(int32_t code, bool success) {
  // `OnResult` passes codes on as they came, so those without a message are sorted out here rather
  // than by the callers.
  if (code == 0 || code == NO_ANSWER) return;  // of the latter the player knows
  if (code == LACK_OF_DIAMONDS) return OfferDiamonds();
  UIManager::ShowErrorMessage(Localization::GetErrMsg(code), success);
}

// The handler is a template argument, so each pair of message and function makes a member function
// of its own. That lets a free function be registered with `this` as the listener.
template <class Message, auto Handler>
void ErrCodeManager::Listen() {
  SocketWorker::AddProtListener<Message>(this, &Self::Handle<typename Message::Data, Handler>);
}

// Unfolds into one `Listen` per message, from left to right, and picks the `OnResult` that fits
// its `Data`.
template <class... Messages>
void ErrCodeManager::ListenForResults() {
  (Listen<Messages, OnResult<typename Messages::Data>>(), ...);
}

void ErrCodeManager::Start() {
  Listen<CreateArmyRes, OnResult<CreateArmyRes::Data>>();
  Listen<CreateBuildRes, OnResult<CreateBuildRes::Data>>();
  Listen<OccupyRep, OnOccupy>();
  // Sits on the same object as this component, so wherever this one is started, the refusals of
  // orders are handled, too.
  GetObject().Add<OrderRefusals>();
  Listen<CreateCityRes, OnResult<CreateCityRes::Data>>();
  Listen<UnloadRep, OnLoggedResult<UnloadRep::Data>>();
  Listen<UnloadToRep, OnLoggedResult<UnloadToRep::Data>>();
  Listen<MapFightErrorResult, OnFightError>();
  // `Requests` listens for these two as well, but on a refusal it only informs the asker and
  // relies on this handler to tell the player.
  Listen<RequestRes, OnRequestResult<RequestRes>>();
  Listen<LobbyRequestRes, OnRequestResult<LobbyRequestRes>>();
  Listen<RequestPosRes, OnResult<RequestPosRes::Data>>();
  Listen<EnterBattleFromLobbyRep, OnEnterBattle>();
  Listen<MoveToTargetThenActionStateOfOccupy, OnOccupyAfterMove>();

  // Orders whose replies no window reads. A server may tell a refusal by them alone, or by the general result as well;
  // the player sees equal messages once.
  ListenForResults<CancelCreateArmyRes, SupplyArmyRep, CancelSupplyArmyRep, UpLevelArmyRep, CancelUpLevelArmyRep,
                   UnlockWeaponRes, StudyTechRes, CancelCurTechRes, RepairRes, CancelProcessRes,
                   ls::protocol::quick::QuickProgressRes, MergeObjectRes, DissolveObjectRes,
                   ls::protocol::gang::CreateGangCityRes, ls::protocol::gang::CreateGangMiracleRes>();
}

}  // namespace kx
