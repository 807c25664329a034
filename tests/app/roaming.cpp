/*
 * Gives tests that roam through the game the means to begin afresh, set the scene and notice when
 * something broke. The log's sink gathers errors as they are written, and Judge() later turns them
 * into failures, together with faults and unreadable texts on the screen. Place() names where the
 * player is, and AwaitAnswers() lets frames pass while the waiting mask is up. MakeRichChief() and
 * StageFight() change the server's world directly, so they are to be run through the server's
 * Visit().
 */
#include "tests/app/roaming.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "config/goods.hpp"
#include "engine/device/device.hpp"
#include "resources/Localization.hpp"
#include "server/battle/testers/stage.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/goods.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using engine::Monkey;

/// A key that has no text, a stored text that nobody has translated, or a place that nobody has filled.
bool IsRaw(const std::string& text) {
  if (text.starts_with("##") || text.starts_with("@@")) return true;
  if (text.find("{0}") != text.npos) return true;
  // BTN_START_GAME counts as a key because it has an underscore and no small letters. A text like
  // gang_Badge_1002 counts only if Localization has it, so names with underscores may pass.
  const bool isKey = text.find('_') != text.npos && text.find_first_of(" .,:/") == text.npos;
  return isKey && (Localization::Has(text) || std::ranges::none_of(text, [](char c) { return c >= 'a' && c <= 'z'; }));
}

/// What the network says when a server behaves badly.
bool IsServersFault(const std::string& error) {
  constexpr const char* WORDS[] = {" code:",
                                   "ConnectError",
                                   "Error_",
                                   " is wanted",
                                   "retCode:",
                                   "connect to",
                                   "transfer closed",
                                   "timed out",
                                   "#transaction validate:",
                                   "Send www protocol error",
                                   "Waiting request products",
                                   "Waiting GetDailyBoonUIRep"};
  return std::ranges::any_of(WORDS, [&](auto words) { return error.find(words) != error.npos; });
}

}  // namespace

RoamingTest::RoamingTest()
    : _sink(Log::AddSink([this](LogLevel level, const std::string& line) {
        if (level != LogLevel::Error || IsServersFault(line)) return;
        // The list is shared by the sink and Judge(), and the log may be written from another
        // thread than the test's.
        const std::scoped_lock hold(_lock);
        _errors.push_back(line);
      })) {}

RoamingTest::~RoamingTest() {
  Quit();
  // The sink uses this object's lock and list, so it must be removed before they are destroyed.
  Log::RemoveSink(_sink);
}

void RoamingTest::BeginAnew() {
  // Client and server have to be gone before their folders are deleted, or they could still write
  // into them.
  Quit();
  server = nullptr;
  for (const char* kept : {"client", "server", "server.battles"}) std::filesystem::remove_all(disk / kept);
  StartServer();
}

void RoamingTest::Restart() {
  Start();
  // Start() brings a new device with its usual browser, so the browser has to be shut again each
  // time.
  KeepBrowserShut();
}

void RoamingTest::KeepBrowserShut() {
  World::Current().Service<Device>().browser = [](const std::string&) {};
}

void RoamingTest::MakeRichChief(server::World& world) {
  // Takes the first role and needs at least one, so a player must have signed in before.
  server::Role& role = world.roles.begin()->second;
  role.guideStep = INT32_MAX;
  role.level = 10;
  role.vip = 5;
  role.battleScore = 5000;
  role.money = role.gem = role.crystal = 1'000'000;
  for (const auto& goods : world.tables.GetConfig<path::TGoods>()) Grant(world, role, {{goods.id, 20}});
  server::FoundAlliance(world, role, "Otters", "gang_Badge_1002");
}

void RoamingTest::StageFight(server::World& world) {
  const auto& entry = GameLobbyManager::EnterBattleData;
  // There is nothing to stage in a teaching battle, or when the battle or the player's commander
  // isn't found; each step hands a null on to the check below.
  server::Battle* battle = GameLobbyManager::IsTeachBattle ? nullptr : world.FindBattle(entry.id);
  server::Commander* player = battle ? battle->FindCommander(entry.roleId) : nullptr;
  if (!player) return;
  // Clearing first keeps repeated calls from piling up troops. What remains is eight units: each
  // of the four kinds once for the player with 5 troops and once for the enemy with 3.
  server::ClearStage(*battle);
  for (const int32_t kind : {Kind::RIFLEMEN, Kind::SHERMAN, Kind::FIELD_GUN, Kind::SPITFIRE}) {
    server::Stage(*player, {.kind = kind, .troops = 5});
    server::Stage(*player, {.kind = kind, .troops = 3, .side = server::Side::Enemy, .offset = {100, 50}});
  }
}

std::vector<Ref<Actor>> RoamingTest::FindActors() {
  std::vector<Ref<Actor>> found;
  if (!ActorManager::Instance() || !TerrainCamera::Instance()) return found;
  const Vec2 size = World::Current().Service<Screen>().PixelSize();
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    // Only actors that are exposed and whose position falls within the screen's pixels are of use
    // as targets for taps.
    if (actor->Exposed() && Rect{0, 0, size.x, size.y}.Contains(PixelsOf(actor->TransformPosLogic())))
      found.push_back(actor);
  }
  return found;
}

bool RoamingTest::IsMasked() { return UIManager::Instance() && UIManager::IsWaiting(); }

void RoamingTest::AwaitAnswers() {
  constexpr int LOOK_PERIOD = 60;
  const double start = Clock::RealTime();
  for (int frames = 1; IsMasked(); ++frames) {
    // Every 60th frame it checks whether something can be tapped in spite of the mask, in which
    // case there is no need to wait. Otherwise the wait ends with a failure after LONGEST_WAIT of
    // real time.
    if (frames % LOOK_PERIOD == 0 && !Monkey::Reachable().empty()) return;
    if (Clock::RealTime() - start > LONGEST_WAIT) {
      ADD_FAILURE() << "The waiting mask never ends.";
      return;
    }
    Frame();
  }
}

std::string RoamingTest::Place() {
  std::string place = World::Current().Scene();
  if (!UIManager::Instance()) return place;
  for (const auto& panel : UIManager::FindAllPanelRoot()) {
    const Object& root = panel->GetObject();
    // Message boxes are left out, so a box that opens or closes doesn't count as a change of
    // place.
    if (UIManager::PopupAround(root) && !root.Below<KXMessageBox>()) place += " " + root.name;
  }
  return place;
}

void RoamingTest::Judge(const std::function<bool(const std::string& text)>& hasTyped) {
  if (const std::string fault = FirstFault(); !fault.empty()) ADD_FAILURE() << "It led to a fault: " << fault;
  {
    const std::scoped_lock hold(_lock);
    // The exchange empties the list, so each error is reported once and not again after later
    // steps.
    for (const std::string& error : std::exchange(_errors, {})) ADD_FAILURE() << "It led to an error: " << error;
  }
  for (const std::string& text : ShownTexts()) {
    // A raw text is no fault if it was typed into a field by the one who plays.
    if (IsRaw(text) && !hasTyped(text)) ADD_FAILURE() << "Nobody can read this: " << text;
  }
}

void RoamingTest::Say(const std::string& line) {
  fmt::print("{}\n", line);
  // Flushed at once, so that the last step can still be read if the program crashes during it.
  std::fflush(stdout);
}

}  // namespace kx
