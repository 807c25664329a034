#include "server/practice_server.hpp"

#include <map>
#include <mutex>
#include <set>

#include <fmt/format.h>

#include "base/log.hpp"
#include "base/text.hpp"
#include "net/wire.hpp"
#include "protocol/registry.hpp"
#include "server/handlers.hpp"
#include "server/http_service.hpp"

namespace server {
namespace {

/// The names of all messages, for logs and tests.
const std::map<int32_t, std::string>& MessageNames() {
  static const std::map<int32_t, std::string> names = [] {
    std::vector<kxio::ProtocolItem> all;
    kxio::ProtocolConfig::LoadPrococols(all);
    std::map<int32_t, std::string> found;
    for (const kxio::ProtocolItem& item : all) found.emplace(item.id, item.name);
    return found;
  }();
  return names;
}

std::string NameOf(int32_t message) {
  const auto found = MessageNames().find(message);
  return found == MessageNames().end() ? fmt::format("message {:#x}", message) : found->second;
}

/// A whole frame. Requests, unlike replies, may have an empty body.
kxio::Frame ParseRequest(std::string_view bytes) {
  kxio::Reader in({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
  if (bytes.size() < kxio::FRAME_HEADER || int64_t(in.Int()) + 4 != int64_t(bytes.size())) {
    throw kxio::FrameError("a request of " + std::to_string(bytes.size()) + " bytes is not one frame");
  }
  const int32_t id = in.Int();
  return {id, {bytes.begin() + kxio::FRAME_HEADER, bytes.end()}};
}

std::string Address(uint16_t port) { return "127.0.0.1:" + std::to_string(port); }

}  // namespace

struct PracticeServer::Core {
  explicit Core(const Options& options) : options(options) {
    web.OnPost("/gateway", [this](const HttpService::Request& request) { return AnswerGateway(request); });
    if (!options.assets.empty()) web.ServeFolder("/assets", options.assets);
    for (HttpService* service : {&lobby, &loop}) {
      service->OnPost("/", [this](const HttpService::Request& request) { return AnswerLobby(request); });
    }
    // Nobody knows these two before the gateway is there.
    lobby.Start(0);
    loop.Start(0);
    web.Start(options.port);
    const Downloads downloads(options.assets, "http://" + Address(web.Port()) + "/assets/");
    std::lock_guard hold(lock);
    world = std::make_unique<World>(options.speed, downloads, Addresses{Address(lobby.Port()), Address(loop.Port())});
  }

  ~Core() {
    web.Stop();
    lobby.Stop();
    loop.Stop();
  }

  /// "kind|lobby host|lobby port|asset root|forum#{settings}|notice"
  HttpService::Reply AnswerGateway(const HttpService::Request& request) {
    std::lock_guard hold(lock);
    const char* kind = !notice.empty() ? "notice" : IsTooOld(request.field("ver")) ? "unkown" : "login";
    return {fmt::format("{}|127.0.0.1|{}|{}|#{}|{}", kind, lobby.Port(), world->downloads.Root(), options.settings, notice),
            true, TroubleWith("Gateway")};
  }

  /// Versions are numbers with dots between them. "1.10.2.a" is above "1.9".
  bool IsTooOld(const std::string& version) const {
    return base::ParseNumbers(version, ".") < base::ParseNumbers(oldestVersion, ".");
  }

  HttpService::Reply AnswerLobby(const HttpService::Request& request) {
    const kxio::Frame ask = ParseRequest(request.body);
    std::lock_guard hold(lock);
    const Trouble trouble = TroubleWith(NameOf(ask.id));
    Asker asker{*world, trouble.code};
    const kxio::Frame reply = Answer(asker, ask);
    std::string bytes;
    kxio::AppendFrame(bytes, reply.id, reply.body);
    return {bytes, false, trouble};
  }

  kxio::Frame Answer(Asker& asker, const kxio::Frame& ask) {
    if (const Handler* handler = Handlers::Find(ask.id)) return handler->answer(asker, ask.body);
    if (missing.insert(ask.id).second) base::Log::Warning("practice server: nothing answers {} yet", NameOf(ask.id));
    return MakeResult(ask.id, NotBuiltYet);
  }

  Trouble TroubleWith(const std::string& request) const {
    const auto found = troubles.find(request);
    return found == troubles.end() ? Trouble() : found->second;
  }

  const Options options;
  HttpService web, lobby, loop;

  std::mutex lock;  // guards all that follows
  std::unique_ptr<World> world;
  std::map<std::string, Trouble> troubles;
  std::string notice;
  std::string oldestVersion;
  std::set<int32_t> missing;  ///< requests that the log has named
};

PracticeServer::PracticeServer(Options options) : _core(std::make_unique<Core>(options)) {}
PracticeServer::~PracticeServer() = default;

std::string PracticeServer::GatewayUrl() const { return "http://" + Address(_core->web.Port()) + "/gateway"; }

void PracticeServer::Visit(const std::function<void(World& world)>& visit) {
  std::lock_guard hold(_core->lock);
  visit(*_core->world);
}

void PracticeServer::Break(const std::string& request, Trouble trouble) {
  std::lock_guard hold(_core->lock);
  _core->troubles[request] = trouble;
}

void PracticeServer::SetNotice(std::string notice) {
  std::lock_guard hold(_core->lock);
  _core->notice = std::move(notice);
}

void PracticeServer::SetOldestVersion(std::string version) {
  std::lock_guard hold(_core->lock);
  _core->oldestVersion = std::move(version);
}

void PracticeServer::Mend() {
  std::lock_guard hold(_core->lock);
  _core->troubles.clear();
  _core->notice.clear();
  _core->oldestVersion.clear();
}

}  // namespace server
