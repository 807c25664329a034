/*
 * Brings the player from the lobby into a battle and passes his other wishes about battles on to
 * the lobby and the battle cards. A request either finds the role already in the copy and goes
 * straight on, or asks the lobby and stops at a summary popup. Entering writes
 * `GameLobbyManager::EnterBattleData`, connects the copy's server, asks it for the map's address,
 * loads the assets and changes the scene; the later steps read that shared entry, so it has to be
 * filled first. The tutorial joins at the loading step. Calls to the cards do nothing, or tell of
 * nothing, while no cards exist.
 */
#include "app/session/LobbyBattles.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/scenes/Logo.hpp"
#include "app/scenes/Scenes.hpp"
#include "app/session/ConnectErrorCode.hpp"
#include "app/session/GameDataManager.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "battlefield/result/PanelNewBattlefieldResult.hpp"
#include "city/CommonInfoManager.hpp"
#include "engine/ui/screen.hpp"
#include "lobby/battle/PanelEnterBattleSummary.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "mission/guide/UIGuide.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/push.hpp"
#include "protocol/ls/login.hpp"
#include "pushes/push_actions.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::gang;
using lobby::protocol::battle::EnterBattlecopyRep;
using lobby::protocol::battle::EnterBattlecopyReq;
using lobby::protocol::battle::LobbyBattlecopyBean;
using lobby::protocol::battle::LobbyJoinRoomRep;
using lobby::protocol::battle::LobbyJoinRoomReq;
using ls::protocol::login::MapDataURLRep;
using ls::protocol::login::MapDataURLReq;

/// Over all flat panels; the progress of the download lies over it, and boxes over both.
constexpr int LOADING_DEPTH = 19;

/// Seconds that a player may be away from a battle.
constexpr double MAXPAUSETIME = 15;

/// None when the reply names no "host:port".
std::optional<LobbyBattlecopyBean> CopyIn(const EnterBattlecopyRep::Data& reply) {
  // Anything but two parts counts as no address, so a text with a second colon is turned down as
  // well.
  const auto address = Split(reply.addr.Stored(), ":");
  if (address.size() != 2) return {};
  // `startTime` isn't taken from the reply, so it keeps its default in such a copy.
  LobbyBattlecopyBean copy{.id = reply.id, .battleId = reply.battleId};
  copy.ip = address[0];
  copy.port = address[1];
  return copy;
}

}  // namespace

/// Leads into a battle, step by step.
class BattleEntry : public SceneSingleton<BattleEntry> {
  COMPONENT_CLASS(BattleEntry);

 public:
  static BattleEntry& Get() {
    // The result of `Instance()` is dereferenced right after this, so adding the component has to
    // register it at once.
    if (!Instance()) Object::Create("BattleEntry")->Add<BattleEntry>();
    return *Instance();
  }

  /// Whether the role may enter. Where the copy runs is taken from the reply only when the caller holds none.
  void Ask(int32_t id, std::optional<LobbyBattlecopyBean> held);
  // Accepts a call to a battle. Goes straight in when the client has just started over, and
  // through `RequestEnterBattle` otherwise.
  void Return(int32_t id);
  void Enter(const LobbyBattlecopyBean& copy);
  // Expects `EnterBattleData.battleId` to be set, as that tells which map is loaded from the url.
  void Load(const std::string& url);

 private:
  Task Connect();
  Task ChangeScene();
  // Takes back what `Enter` has changed: the waiting, the connection, the loading background and
  // the halted pool sync.
  void StayInLobby();
};
COMPONENT(BattleEntry) {}

// The way in.

void LobbyBattles::RequestEnterBattle(const LobbyBattlecopyBean& copy) {
  const auto cards = PanelGameLobbyReturnBtn::Instance();
  // A role that already has its place needs neither the lobby's consent nor the summary.
  if (cards && cards->CheckIsInBattle(copy)) return EnterBattleScene(copy);
  BattleEntry::Get().Ask(copy.id, copy);
}

void LobbyBattles::RequestEnterBattle(int32_t id) {
  const auto cards = PanelGameLobbyReturnBtn::Instance();
  const BattleCopy copy = cards ? cards->FindCopy(id) : nullptr;
  // A copy can be found only where there are cards, so a copy that isn't null also vouches for
  // `cards`.
  if (copy && cards->CheckIsInBattle(*copy)) return EnterBattleScene(*copy);
  BattleEntry::Get().Ask(id, std::nullopt);
}

void BattleEntry::Ask(int32_t id, std::optional<LobbyBattlecopyBean> held) {
  // A success ends at the summary popup; no connection is made here yet.
  Request<EnterBattlecopyReq, EnterBattlecopyRep>(this, {.id = id})
      .Then([held](const EnterBattlecopyRep::Data& reply) {
        // `held` is captured by value because the reply comes long after `Ask` has returned. It
        // wins over the reply, whose address is then not even read.
        const auto copy = held ? held : CopyIn(reply);
        if (!copy) {
          Log::Error("GM enter battle {} faild,addr:{},", reply.id, reply.addr.Stored());
          return UIManager::ShowErrorMessage(Localization::Get(ConnectErrorCode::NoConnection));
        }
        if (const auto summary = OpenPopup<PanelEnterBattleSummary>({.isDimming = false}))
          summary->SetData(*copy, {}, 0);
      })
      .Else(&LobbyBattles::AskAfterLoss);
}

void LobbyBattles::HandleMeetBattle(bool isAccept, int32_t battleInstanceId) {
  // Declining needs no battle entry and waits for no reply. Accepting goes through `Return`, since
  // the reply carries the copy to enter.
  if (!isAccept) return Tell<LobbyHandleMeetBattleReq>({.instanceId = battleInstanceId, .join = false});
  BattleEntry::Get().Return(battleInstanceId);
}

void BattleEntry::Return(int32_t id) {
  // Read once, before the request, and captured: the mask, the repeating and the way taken after
  // the reply must all follow the same answer.
  const bool isReturning = GameDataManager::IsInBattle();
  // Right after the sign-in there is no lobby yet that the player could stay in.
  if (isReturning) UIManager::BeginWaiting(this, UIWaitingEndType::Login, ConnectErrorCode::WaitingTimeOut);
  Request<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>(this, {.instanceId = id},
                                                              {.isMasked = !isReturning, .isRepeated = isReturning})
      .Then([this, isReturning](const LobbyHandleMeetBattleRep::Data& reply) {
        // On a return the copy is entered at once. Otherwise the cards are asked first whether the
        // role already has its place.
        isReturning ? Enter(reply.battleDetail) : LobbyBattles::RequestEnterBattle(reply.battleDetail);
      });
}

void LobbyBattles::EnterBattleScene(const LobbyBattlecopyBean& copy) { BattleEntry::Get().Enter(copy); }

void BattleEntry::Enter(const LobbyBattlecopyBean& copy) {
  // A reference to the shared entry, which `Connect` and `Load` read after this method has
  // returned.
  auto& entry = GameLobbyManager::EnterBattleData;
  entry.ip = fmt::format("{}:{}", copy.ip.Stored(), copy.port.Stored());
  entry.startTime = copy.startTime;
  entry.id = copy.id;
  entry.battleId = copy.battleId;
  // Without a host or an id there is nothing to connect to. The client starts over instead of
  // staying, as this is tested before anything of the lobby has been closed.
  if (copy.ip.IsEmpty() || copy.id == 0) {
    Log::Error("error battle ip {} battle id {}", entry.ip.Stored(), copy.id);
    return Logo::Reload();
  }
  CommonInfoManager::InitInternalAffarisBuildPads();
  // Raised before the popups are removed, so that listeners still find the windows open.
  LobbyBattles::OnEnterBattle();
  while (UIManager::PopupNum() > 0) UIManager::RemovePopupPanel();
  UIManager::ShowLoadingBkg(LOADING_DEPTH, false);
  // `StayInLobby` switches this on again when the entry fails.
  GameLobbyManager::ToggleSyncPool(false);
  GameDataManager::BattleInstanceId = copy.id;
  GameDataManager::SetIsInBattle(false);
  LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step4);
  UIGuide::SetRunningId(LobbyGuideManager::Instance()->GuideStep());  // a first battle may end before the next sign-in
  // Has to come before `Connect` runs: its wait also ends on an idle channel and would take one
  // that hasn't started for a lost one.
  SocketWorker::Instance()->ConnectBattleField(entry.ip.Stored());
  Run(Connect());
}

/// The battle's server knows where its map is.
Task BattleEntry::Connect() {
  // `Return` may have begun a waiting for the same owner. It is ended here, so that the connection
  // gets one of its own.
  UIManager::EndWaiting(this);
  UIManager::BeginWaiting(this, UIWaitingEndType::Login, ConnectErrorCode::WaitingTimeOut);
  const auto hub = SocketWorker::Instance();
  // Waits for either outcome; with the first alone, a refused connection would hold the task here.
  co_await Until([&] { return hub->BattleConnected() || hub->IsBattleLost(); });
  if (!hub->BattleConnected()) {
    UIManager::ShowErrorMessage(Localization::Get(ConnectErrorCode::NoConnection));
    StayInLobby();
    co_return;
  }
  // The map belongs to the battlefield, so `battleId` is sent and not the copy's `id`.
  Request<MapDataURLReq, MapDataURLRep>(this, {.battlefieldId = GameLobbyManager::EnterBattleData.battleId},
                                        {.isMasked = false})
      .Then([this](const MapDataURLRep::Data& reply) { Load(reply.urlPrefix.Stored()); })
      .Else([this](int32_t code) {
        // Silence is shown as a connection error and leaves the entry as it stands; a refusal by
        // the server leads back to the lobby.
        if (code == NO_ANSWER) return UIManager::ShowConnectionError(ConnectErrorCode::WaitingTimeOut);
        ErrCodeManager::ShowServerError(code);
        StayInLobby();
      });
}

void BattleEntry::Load(const std::string& url) {
  UIManager::EndWaiting(this);
  const int32_t battleId = GameLobbyManager::EnterBattleData.battleId;
  Log::Info("EnterBattle: LoadBattleAssets");
  // The download may outlast this component, so the callback holds a `Ref` and gives up when the
  // component is gone.
  ResourceLoader::LoadBattleAssets(url, battleId, [self = Ref<BattleEntry>(this)](bool isLoaded) {
    if (!self) return;
    if (isLoaded) {
      self->Run(self->ChangeScene());
    } else if (GameLobbyManager::IsTeachBattle) {
      // The tutorial came here without a server connection and without halting the pool sync, so
      // there is nothing for `StayInLobby` to take back.
      Logo::Reload();
    } else {
      self->StayInLobby();
    }
  });
}

/// Battles are seen on screens that are wider than high.
Task BattleEntry::ChangeScene() {
  // Asked again in every frame, so turning the device is enough to go on. A width equal to
  // `Screen::HEIGHT` already passes.
  const Screen& screen = World::Current().Service<Screen>();
  while (screen.Width() < Screen::HEIGHT) co_await NextFrame();
  World::Current().LoadScene(Scenes::Battle);
}

void BattleEntry::StayInLobby() {
  UIManager::EndWaiting(this);
  SocketWorker::Instance()->DisconnectBattleField();
  UIManager::HideLoadingBkg();
  // After a return right behind the sign-in the lobby may not be open. There is then nothing to
  // stay in, and the client starts over.
  if (GameLobbyManager::IsOpen()) {
    GameLobbyManager::ToggleSyncPool(true);
  } else {
    Logo::Reload();
  }
}

bool LobbyBattles::RestartAfterAbsence(double seconds) {
  // The game's settings may replace the limit. With the default, 15 seconds are still allowed and
  // 15.5 are too many.
  const double limit = GameUtils::TryGetValueInGameJson<double>("pauseTime").value_or(MAXPAUSETIME);
  const bool mayReload = !GameUtils::TryGetValueInGameJson<bool>("notReload").value_or(false);
  // Asks `GameUtils`, not the flag in `GameDataManager`, which `Enter` clears on the way in. The
  // tutorial's battle doesn't go on without the player, so it is left out.
  const bool isAtWar = GameUtils::IsInBattle() && !GameLobbyManager::IsTeachBattle;
  if (seconds <= limit || !ResourceLoader::IsReady() || !mayReload || !isAtWar) return false;
  GameDataManager::SetIsInBattle(true);  // also when he was only on his way there
  GameDataManager::TryEnterTime = 0;     // a try that was cut short isn't one in vain
  Logo::Reload();
  return true;
}

void LobbyBattles::EnterTeachBattle() {
  constexpr int32_t TEACH_BATTLE = 10;
  // From here on `SocketWorker` hands battle, lobby and chat messages to the tutorial instead of
  // sending them.
  GameLobbyManager::IsTeachBattle = true;
  GameLobbyManager::EnterBattleData.battleId = TEACH_BATTLE;
  GameLobbyManager::Avater = "role_icon_1";
  UIManager::ShowLoadingBkg(0, true);
  // The number serves as battlefield id and as key of the map's url, which is why no server has to
  // be asked for it.
  const auto* map = Localization::AllMapUrl().Find(TEACH_BATTLE);
  if (!map) return GameLobbyManager::ReLoginForError(ConnectErrorCode::DownloadMapTransErr);
  BattleEntry::Get().Load(map->url.Stored());
}

// Answers to push messages.

/// The lobby may refuse, as when the challenger is busy. Then the question still stands, and the list is to show it
/// again.
template <class Answer>
static void AnswerChallenge(int64_t pushMsgId) {
  // Owned by the UI manager, as these answers can be given without any battle entry.
  Request<Answer>(UIManager::Instance().Get(), {.id = pushMsgId}, {.isMasked = false}).Else([](int32_t) {
    AskForPushes();
  });
}

void LobbyBattles::AcceptMeetBattle(int64_t pushMsgId) {
  AnswerChallenge<LobbyMeetbattleAcceptChallengeReq>(pushMsgId);
  // Counted when the player decides, whatever the lobby makes of it.
  Monitor::ExamineChallenge(true);
}

void LobbyBattles::RefuseMeetBattle(int64_t pushMsgId) {
  AnswerChallenge<LobbyMeetbattleRefuseChallengeReq>(pushMsgId);
  Monitor::ExamineChallenge(false);
}

/// The lobby's answer only says that it was taken; the role's figures tell of the alliance.
void LobbyBattles::HandleInviteGang(bool isAccept, int64_t pushMsgId) {
  Request<LobbyHandleGangInviteReq>(UIManager::Instance().Get(), {.id = pushMsgId, .agree = isAccept},
                                    {.isMasked = false})
      .Then([isAccept] {
        // A refusal changes nothing about the role, so only an accepted invitation asks for new
        // figures.
        if (isAccept) GameLobbyManager::RequestSynRoleInfo();
      })
      .Else([](int32_t) {  // whether the question still stands, and whether he is a member
        AskForPushes();
        GameLobbyManager::RequestSynRoleInfo();
      });
}

// Rooms and rewards.

/// The cards hear the reply, and open the room.
void LobbyBattles::ApplyJoinRoom(int32_t battlePrototypeId) {
  Request<LobbyJoinRoomReq, LobbyJoinRoomRep>(UIManager::Instance().Get(), {.battlePrototypeId = battlePrototypeId})
      .Else(&LobbyBattles::AskAfterLoss);
}

void LobbyBattles::ReceiveBattleReward(const LobbyBattlecopyBean& copy, Callback<> callback) {
  const auto result = PanelNewBattlefieldResult::Open();
  // Set before `Init`, so that the panel has its listener by the time it is filled.
  result->onCollectReward = {nullptr, [callback](int32_t) { callback(); }};
  result->Init(copy.id, copy.battleId);
}

// The cards.

void LobbyBattles::RequestDoingBattleCopy() {
  if (const auto cards = PanelGameLobbyReturnBtn::Instance()) cards->RequestDoingBattleCopy();
}

void LobbyBattles::AskAfterLoss(int32_t code) {
  // Other codes are real answers, after which the cards hold nothing doubtful.
  if (code == NO_ANSWER) RequestDoingBattleCopy();
}

LobbyBattles::BattleCopy LobbyBattles::GetBattleState(int32_t type) {
  const auto cards = PanelGameLobbyReturnBtn::Instance();
  return cards ? cards->GetBattleState(type) : nullptr;
}

bool LobbyBattles::ReturnBattleByInstanceID(int32_t id) {
  const auto cards = PanelGameLobbyReturnBtn::Instance();
  return cards && cards->ReturnBattleByInstanceID(id);
}

void LobbyBattles::SetCardMenuPos(int32_t type) {
  const auto cards = PanelGameLobbyReturnBtn::Instance();
  if (!cards) return;
  // Steps back first, so that the card is turned in the view that this leads to.
  OnReturnBtnClick();
  cards->LoacationCardMenu(type);
}

}  // namespace kx
