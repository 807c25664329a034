/*
 * Runs the game's services around one world, which the desk holds. Request handlers, a ticker and
 * the public methods all reach that world, and desk.lock lets one of them at a time change it. A
 * request goes from its HTTP service to a handler of Core, which first asks the desk what trouble
 * is set for it and then answers, refuses or loses it. Every 50 ms the ticker moves world, battles
 * and chat on, and at times saves them. Saved roles and battles are loaded before the first
 * request is let in, and saved once more when the server ends.
 */
#include "server/practice_server.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <deque>

#include "base/clock.hpp"
#include "base/clock_hands.hpp"
#include "base/log.hpp"
#include "base/text.hpp"
#include "engine/data/folder_lock.hpp"
#include "net/wire.hpp"
#include "protocol/common.hpp"
#include "server/battle/saving/saved_battles.hpp"
#include "server/battle_service.hpp"
#include "server/desk.hpp"
#include "server/http_service.hpp"
#include "server/lobby/accounts/outbox.hpp"
#include "server/lobby/store/pay_centre.hpp"
#include "server/messaging/service.hpp"
#include "server/saved_world.hpp"

namespace server {
namespace {

/// Bytes of a form. Only logs are longer, up to 2 MB, and have a port of their own.
constexpr size_t FORM_LIMIT = 16 << 10, UPLOAD_LIMIT = 3 << 20;

constexpr double SAVE_PERIOD = 5;  ///< seconds

/// A whole frame. Requests, unlike replies, may have an empty body.
kxio::Frame ParseRequest(std::string_view bytes) {
  kxio::Reader in(kxio::AsBytes(bytes));
  // The first number counts the bytes after itself: a request of 20 bytes has to begin with 16.
  // The size is tested first, so nothing is read from a shorter text, and the sum is made in 64
  // bits so that a huge number can't overflow.
  if (bytes.size() < kxio::FRAME_HEADER || int64_t(in.Int()) + 4 != int64_t(bytes.size())) {
    throw kxio::FrameError("a request of " + std::to_string(bytes.size()) + " bytes is not one frame");
  }
  const int32_t id = in.Int();
  return {id, {bytes.begin() + kxio::FRAME_HEADER, bytes.end()}};
}

/// HTTP wants a reply where the game has none. No listener hears this one.
kxio::Frame NoAnswer() {
  constexpr int32_t OF_THE_LOBBY = kxio::Id(20, 9999);
  return {OF_THE_LOBBY, kxio::Encode(kx::protocol::common::HttpNoResponse::Data()).GetBytes()};
}

// "world.json" gives "world.json.battles". Without a memory there is no folder either.
std::string BattlesBeside(const std::string& memory) { return memory.empty() ? "" : memory + ".battles"; }

/// Keeps other servers away from what this one keeps, if anything.
std::unique_ptr<engine::FolderLock> TakeMemory(const std::string& memory, const std::string& assets) {
  if (memory.empty()) return nullptr;
  // Thrown before the folder is locked or a saved file is read, so a start without tables leaves
  // them as they were.
  if (assets.empty())
    throw std::runtime_error("the game's tables are missing, and without them nothing in " + memory + " can go on");
  auto lock = std::make_unique<engine::FolderLock>(BattlesBeside(memory));
  if (!lock->IsHeld()) throw std::runtime_error("another practice server keeps its world in " + memory);
  return lock;
}

std::string Address(uint16_t port) { return "127.0.0.1:" + std::to_string(port); }

}  // namespace

// The order of the fields matters: web comes before desk, whose download address needs its port,
// and desk before all that is built on it. The destructor's body runs before any field goes, so
// memoryLock is still held during the last save.
struct PracticeServer::Core {
  explicit Core(const Options& options)
      : options(options),
        web(options.port, FORM_LIMIT),
        uploads(0, UPLOAD_LIMIT),
        desk(options, Downloads(options.assets, "http://" + Address(web.Port()) + "/assets/")),
        battles(desk),
        chat(desk),
        saved(options.memory),
        savedBattles(BattlesBeside(options.memory)) {
    // Roles come first, since battles name them.
    saved.Load(desk.world);
    savedBattles.Load(desk.world);
    // This replaces all addresses at once, so pages has to be set after it.
    desk.world.addresses = {Address(lobby.Port()), Address(loop.Port()), Address(battles.Port()), Address(web.Port()),
                            chat.AppId()};
    desk.world.addresses.pages = "http://" + Address(web.Port()) + "/pages";
    desk.world.Step();  // today begins before anybody asks
    for (const char* path : {"/", "/gateway"}) {
      web.OnPost(path, [this](const HttpService::Request& request) { return AnswerGateway(request); });
    }
    web.OnPost("/order/register", [this](const HttpService::Request& request) {
      const PayForm form(request.field("protocol"));
      return AnswerPayCentre("PayOrder", [&] { return RegisterOrder(desk.world, form); });
    });
    web.OnPost("/notify/*", [this](const HttpService::Request& request) {
      const PayForm form(request.field("protocol"));
      return AnswerPayCentre("PayReceipt", [&] { return CheckReceipt(desk.world, form, request.field("roleId")); });
    });
    uploads.OnPost("/upload.php", [this](const HttpService::Request& request) { return KeepLogs(request); });
    uploads.OnGet("/logs/", [this](const std::string& name) { return FindLog(name); });
    web.OnPage("/pages/outbox.html", [this] {
      std::lock_guard hold(desk.lock);
      return OutboxPage(desk.world);
    });
    if (!options.assets.empty()) web.ServeFolder("/assets", options.assets);
    web.ServeFolder("/pages", options.pages);
    for (HttpService* service : {&lobby, &loop}) {
      service->OnPost("/", [this](const HttpService::Request& request) { return AnswerLobby(request); });
    }
    // Only now, with handlers, addresses and world in place, may requests come in. The ticker
    // follows last.
    for (HttpService* service : {&lobby, &loop, &uploads, &web}) service->Start();
    time.emplace(std::chrono::milliseconds(50), [this] { PassTime(); });
  }

  ~Core() {
    // With the services stopped and the ticker gone, the last save sees the final state. The
    // ticker is ended before the lock is taken, because PassTime takes the same one.
    for (HttpService* service : {&web, &uploads, &lobby, &loop}) service->Stop();
    time.reset();
    std::lock_guard hold(desk.lock);
    base::Guard("practice server", [&] {
      saved.Save(desk.world);
      savedBattles.SaveAndWait(desk.world);
    });
  }

  /// "kind|lobby host|lobby port|asset root|forum#{settings}|notice"
  HttpService::Reply AnswerGateway(const HttpService::Request& request) {
    std::lock_guard hold(desk.lock);
    // A notice goes before the version: while one is set, even clients that are new enough get
    // "notice".
    const char* kind = !notice.empty() ? "notice" : IsTooOld(request.field("ver")) ? "unkown" : "login";
    const std::string& pages = desk.world.addresses.pages;
    return {fmt::format("{}|127.0.0.1|{}|{}|{}/forum.html#{}|{}", kind, lobby.Port(), desk.world.downloads.Root(),
                        pages, base::Replace(options.settings, "PAGES", pages), notice),
            true, desk.TroubleWith("Gateway")};
  }

  HttpService::Reply AnswerPayCentre(const std::string& route, const std::function<std::string()>& answer) {
    std::lock_guard hold(desk.lock);
    const Trouble trouble = desk.TroubleWith(route);
    // A lost request returns before answer is called, so no order is registered and no receipt
    // checked. A refusal skips it as well: code 7 gives {"state_code": 7}. With a lost answer the
    // work is done, and the trouble goes along with the reply.
    if (trouble.loss == Trouble::Loss::Request) return {"", true, trouble};
    return {trouble.code == 0 ? answer() : fmt::format(R"({{"state_code": {}}})", trouble.code), true, trouble};
  }

  HttpService::Reply KeepLogs(const HttpService::Request& request) {
    constexpr size_t MOST_LOGS = 20;
    std::lock_guard hold(desk.lock);
    // Added first and trimmed after: with 20 kept and 3 new ones, the 3 oldest go.
    for (const HttpService::File& file : request.files) logs.push_back(file);
    while (logs.size() > MOST_LOGS) logs.pop_front();
    return {"", true, desk.TroubleWith("Log")};
  }

  std::optional<std::string> FindLog(const std::string& name) {
    std::lock_guard hold(desk.lock);
    const auto found = std::ranges::find(logs, name, &HttpService::File::name);
    // The bytes are copied under the lock, since a later upload may drop the file from logs.
    return found == logs.end() ? std::nullopt : std::optional(found->bytes);
  }

  /// Versions are numbers with dots between them. "1.10.2.a" is above "1.9".
  bool IsTooOld(const std::string& version) const {
    // Compared number by number: 9 is below 10, so "1.9" is older than "1.10", though as text it
    // would come after it.
    return base::ParseNumbers(version, ".") < base::ParseNumbers(oldestVersion, ".");
  }

  HttpService::Reply AnswerLobby(const HttpService::Request& request) {
    const kxio::Frame ask = ParseRequest(request.body);
    // Made here but locked only after Read, which therefore runs without the lock. Being older
    // than question, it is released after question is destroyed.
    std::unique_lock hold(desk.lock, std::defer_lock);
    const Question question = desk.Read(ask);
    hold.lock();
    const Trouble trouble = desk.TroubleWith(ask.id);
    // Returns before the desk answers, so the lost request changes nothing.
    if (trouble.loss == Trouble::Loss::Request) return {"", false, trouble};
    const kxio::Frame reply = desk.Answer(question, trouble).value_or(NoAnswer());
    std::string bytes;
    kxio::AppendFrame(bytes, reply.id, reply.body);
    return {bytes, false, trouble};
  }

  void PassTime() {
    std::lock_guard hold(desk.lock);
    // Each by itself: what fails in every round must not keep the others from their turn, least of all from saving.
    base::Guard("practice server", [&] { desk.world.Step(); });
    base::Guard("practice server", [&] { battles.Work(); });
    base::Guard("practice server", [&] { chat.Work(); });
    for (HttpService* service : {&web, &uploads, &lobby, &loop}) service->Work();
    // Measured in real time, so a server with a higher speed doesn't save more often. At 50 ms a
    // round, about 100 rounds pass between two saves.
    if (base::Clock::RealTime() < nextSave) return;
    // Set before saving, so that a save that fails is tried again after the full period and not in
    // every round.
    nextSave = base::Clock::RealTime() + SAVE_PERIOD;
    // False as soon as one of the two throws. When the first does, the battles are not written in
    // this round.
    desk.world.isKept = base::Guard("practice server", [&] {
      saved.Save(desk.world);  // first: battles name its roles
      savedBattles.Save(desk.world);
    });
  }

  const Options options;
  HttpService web, uploads, lobby, loop;
  Desk desk;
  /// Taken once the desk's world has its tables: before that, nothing that was saved is touched.
  const std::unique_ptr<engine::FolderLock> memoryLock = TakeMemory(options.memory, options.assets);
  BattleService battles;
  messaging::Service chat;
  SavedWorld saved;
  SavedBattles savedBattles;
  // Empty until the constructor's last step, so PassTime never meets a half-made Core.
  std::optional<base::Ticker> time;

  // Guarded by the desk's lock.
  double nextSave = base::Clock::RealTime() + SAVE_PERIOD;
  std::deque<HttpService::File> logs;
  std::string notice;
  std::string oldestVersion;
};

PracticeServer::PracticeServer(Options options) : _core(std::make_unique<Core>(options)) {}
// Stands here because Core is complete only in this file, and unique_ptr needs that to delete it.
PracticeServer::~PracticeServer() = default;

// Asks web for the port, since the one in the options may be 0.
std::string PracticeServer::GatewayUrl() const { return "http://" + Address(_core->web.Port()) + "/gateway"; }

std::string PracticeServer::LogUrl() const { return "http://" + Address(_core->uploads.Port()) + "/"; }

// Requests and the ticker wait until visit returns, so it should be short, and the reference must
// not be used after it.
void PracticeServer::Visit(const std::function<void(World& world)>& visit) {
  std::lock_guard hold(_core->desk.lock);
  visit(_core->desk.world);
}

void PracticeServer::Break(const std::string& request, Trouble trouble) {
  std::lock_guard hold(_core->desk.lock);
  // A second call for the same request replaces the first. The name isn't checked, so a misspelt
  // one raises no error.
  _core->desk.troubles[request] = trouble;
}

void PracticeServer::BreakByChance(std::function<Trouble(const std::string& request)> choose) {
  std::lock_guard hold(_core->desk.lock);
  _core->desk.troublemaker = std::move(choose);
}

void PracticeServer::SetNotice(std::string notice) {
  std::lock_guard hold(_core->desk.lock);
  _core->notice = std::move(notice);
}

void PracticeServer::SetOldestVersion(std::string version) {
  std::lock_guard hold(_core->desk.lock);
  _core->oldestVersion = std::move(version);
}

void PracticeServer::EndSessions() {
  std::lock_guard hold(_core->desk.lock);
  // EndSession must not add or remove roles, as the loop is walking through them. It is called for
  // each role, signed in or not.
  for (const auto& [id, role] : _core->desk.world.roles) _core->desk.world.EndSession(id);
}

void PracticeServer::Mend() {
  std::lock_guard hold(_core->desk.lock);
  _core->desk.troubles.clear();
  _core->desk.troublemaker = {};
  _core->notice.clear();
  _core->oldestVersion.clear();
}

}  // namespace server
