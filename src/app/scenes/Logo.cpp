/*
 * Runs the client's start as one coroutine: `Begin` shows the message that a `Reload` left behind,
 * then `ProcessLogin` asks the gateways in turn. `ConnectGateway` sends the request and leaves the
 * outcome in `_answer`; `Read` takes the reply apart and hands the lobby's address, the asset root
 * and the settings to the classes that keep them. After that the client starts anew, shows an
 * error or a notice, or loads the lobby. The message and the redirect flag belong to the world,
 * not to the component, so they outlast the reload of the scene.
 */
#include "app/scenes/Logo.hpp"

#include "account/AccountManager.hpp"
#include "account/ChannelManager.hpp"
#include "analytics/LogHandler.hpp"
#include "analytics/Monitor.hpp"
#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "app/device/AutoLockConfig.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/scenes/Scenes.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "app/testers/Cheater.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "chat/ChatManager.hpp"
#include "engine/device/device.hpp"
#include "engine/program/milestones.hpp"
#include "engine/program/program.hpp"
#include "resources/Downloads.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

/// A gateway that is silent for longer gives way to the next one.
constexpr double GATEWAY_TIMEOUT = 10;  ///< seconds

/// The fields of a gateway's reply.
enum Field { Outcome, Host, Port, Assets, ForumAndSettings, Notice, FIELDS };

}  // namespace

COMPONENT(Logo) {}

// Restarts.

void Logo::Reload() {
  World::Current().LoadScene(Scenes::Start);
  TechAndPolicyManager::Clear();
  ChatManager::Instance()->ReLogin();
  OnReload();
}

void Logo::Reload(const std::string& title, const std::string& msg, const std::string& btnName) {
  // Stored before the scene is loaded again, because the `Begin` of the next start takes the texts
  // from here.
  _message = {title, msg, btnName};
  Reload();
}

// The start.

void Logo::Wake() {
  World::Current().Service<Display>().frameRate = 30;
  SystemInfoConfig::SetAutoLock(SystemInfoConfig::AutoLock());
  AutoLockConfig::Instance()->Init();
  LogHandler::Instance()->Init();
  Cheater::Init();
  Monitor::Init();
  AccountManager::Instance()->Init();
}

void Logo::Start() { Run(Begin()); }

Task Logo::Begin() {
  UIManager::ShowLoadingBkg(0, true);
  World::Current().Service<Milestones>().Reach("logo");
  if (!_message.title.empty() || !_message.msg.empty()) {
    bool isRead = false;
    // Taking the message out empties the shared one, so that the next start doesn't show it again.
    const Message message = std::exchange(_message, {});
    UIManager::ShowMessageBox({.title = message.title, .text = message.msg, .buttons = {message.btnName}},
                              {this, [&isRead](int) { isRead = true; }});
    // `isRead` lives in the coroutine's frame, so the box's callback can still write to it while
    // `Begin` is suspended here.
    co_await Until([&] { return isRead; });
  }
  co_await NextFrame();
  if (Cheater::GetValue(Cheater::KEY_PASSGATEWAY)) {
    GameLobbyManager::ShowDebugServers = true;
    World::Current().LoadScene(Scenes::Lobby);
  } else {
    co_await ProcessLogin();
  }
}

void Logo::EnterLobby() {
  Monitor::ConnectGatewayOK();
  World::Current().LoadScene(Scenes::Lobby);
}

// The gateways.

Task Logo::ProcessLogin() {
  const auto gateways = SplitFilled(CommonConfig::Instance().GateServerPath(), "#");
  // With no gateway configured there is no reply to name the lobby's server, so it is left to be
  // chosen by hand.
  if (gateways.empty()) {
    GameLobbyManager::ShowDebugServers = true;
    EnterLobby();
    co_return;
  }
  UIManager::BeginWaiting(this, UIWaitingEndType::Never);
  for (const std::string& gateway : gateways) {
    co_await ConnectGateway(std::string(Trim(gateway)));
    // A notice ends the search too, as only an error leads on to the next gateway. When all of
    // them fail, `_answer` holds the error of the last.
    if (_answer.error.empty()) break;
  }
  UIManager::EndWaiting(this);

  const bool wantsRedirect = GameUtils::TryGetValueInGameJson<bool>("gateway_redirect").value_or(false);
  // The first time the settings ask for a redirect, the exchange gives false and the client starts
  // anew, now asking with its store channel. The second time it gives true and the answer counts;
  // without the flag the client would reload for ever. As this comes first, an error or notice of
  // the first round isn't shown.
  if (wantsRedirect && !std::exchange(_gateway_redirect, true)) {
    Reload();
  } else if (!_answer.error.empty()) {
    UIManager::ShowMessageBox({nullptr, [](const Any&, int) { Reload(); }}, false, {}, Localization::Get("ERROR"),
                              _answer.error, Localization::Get("LOGO_RETRY"), "", true);
  } else if (!_answer.notice.empty()) {
    ShowNotice(_answer.notice);
  } else {
    EnterLobby();
  }
}

Task Logo::ConnectGateway(std::string gateway) {
  const std::string suffix = _gateway_redirect ? "." + ChannelManager::Instance().GetStoreChannel() : "";
  Log::Info("ConnectGateway:{}", suffix);
  // With version "1.2" and channel "x", "ver" is "1.2.a" at first and "1.2.a.x" after a redirect.
  const web::Fields form = {{"id", Utility::GetDeviceUniqueIdentifier()},
                            {"ver", CommonConfig::Instance().Version() + ".a" + suffix}};
  const auto query = Downloads::Client().PostForm(gateway, form);
  const double end = Clock::RealTime() + GATEWAY_TIMEOUT;
  // The limit holds for one gateway, so two silent ones cost about 20 seconds. Cancelling doesn't
  // end the wait by itself: the result is read once the query says that it is done.
  co_await Until([&] {
    if (Clock::RealTime() > end) query->Cancel();
    return query->IsDone();
  });
  if (query->Error().empty()) {
    _answer = Read(std::string(query->Text()));
  } else {
    Log::Warning("{}: {}", gateway, query->Error());
    _answer = {.error = Localization::Get("LOGO_ERR_GATEWAY")};
  }
}

/// "outcome|lobby host|lobby port|asset root|forum#{settings}|notice". Nothing is taken from a reply that makes no
/// sense.
Logo::Answer Logo::Read(const std::string& reply) {
  const auto fields = Split(reply, "|");
  // A bar inside the notice would count as a separator, so no field may contain one. The player's
  // error text ends with the number of fields found: "a|b|c|d|e" gives 5.
  if (fields.size() != FIELDS) {
    return {.error = Localization::Get("LOGO_ERR_QUERY") + std::to_string(fields.size())};
  }
  const auto is = [&](const char* outcome) { return fields[Outcome].find(outcome) != std::string::npos; };
  // The outcome need only contain the word, and the order decides: "login" beats "notice", which
  // beats "debug".
  const bool isNotice = !is("login") && is("notice");
  const bool isDebug = !is("login") && !isNotice && is("debug");
  if (!is("login") && !isNotice && !isDebug) {
    return {.error = Localization::Get(is("unkown") ? "LOGO_ERR_VERSION" : "LOGO_ERR_QUERY")};
  }
  const auto port = TryParse<int32_t>(fields[Port]);
  const bool letsThrough = !isNotice || Cheater::GetValue(Cheater::KEY_IGNORESERVERSTOP);
  // A notice that keeps the player out needs no port, since the address isn't used then. Whoever
  // is let through must have one, and `*port` below relies on this check.
  if (letsThrough && !port) return {.error = Localization::Get("LOGO_ERR_QUERY")};

  const std::string& more = fields[ForumAndSettings];
  const size_t hash = more.find('#');
  ForumUrl = more.substr(0, hash);
  if (hash != std::string::npos) {
    // The settings end at "}#" or with the field. A '#' inside them, as in a colour, belongs to them.
    const size_t begin = hash + 1, end = more.find("}#", begin);
    // In "f#{a}#x" the '#' is at 1, so `begin` is 2 and "}#" is found at 4; 4 + 1 - 2 = 3
    // characters give "{a}", with its closing brace.
    GameUtils::SetGameJson(more.substr(begin, end == std::string::npos ? end : end + 1 - begin));
  }
  // The settings are taken in before this return, because `ShowNotice` looks up "updateUrl" in
  // them and `ProcessLogin` "gateway_redirect".
  if (!letsThrough) return {.notice = fields[Notice]};

  // Set on both outcomes, so that a "login" also clears what an earlier start has left.
  GameLobbyManager::ShowDebugServers = isDebug;
  SocketWorker::_ServerIP = fields[Host];
  SocketWorker::_ServerPort = *port;
  if (!fields[Assets].empty()) ResourceLoader::InitAssetRoot(fields[Assets]);
  return {};
}

namespace {

/// Takes the links "<http://…>" and "<market://…>" out of a text and gives the first.
std::string TakeLinks(std::string& text) {
  std::string link, rest;
  for (std::string_view left = text; !left.empty();) {
    const size_t open = std::min(left.find('<'), left.size());
    rest += left.substr(0, open);
    left.remove_prefix(open);
    const size_t close = left.find('>');
    // `left` is empty or begins with '<' here. A '<' that is never closed gives an empty address,
    // which counts as no link.
    const std::string_view url = close == left.npos ? "" : Trim(left.substr(1, close - 1));
    const bool isWeb = url.starts_with("http://") || url.starts_with("https://");
    // A web address with white space inside is taken for ordinary text and stays. Later links are
    // cut out as well, but just the first is kept.
    if (url.starts_with("market://") || (isWeb && url.find_first_of(" \t\r\n") == url.npos)) {
      if (link.empty()) link = url;
      left.remove_prefix(close + 1);
    } else if (!left.empty()) {
      rest += '<';
      left.remove_prefix(1);
    }
  }
  // `left` looks into `text`, so the text may be replaced only after the loop.
  text = std::move(rest);
  return link;
}

void OpenLink(const std::string& url) {
  Device& device = World::Current().Service<Device>();
  if (!url.starts_with("market://")) return device.OpenUrl(url);
  device.OpenStorePage(url);
  UIManager::ShowErrorMessage(Localization::Get("LOGO_UPDATE_IN_STORE"), true);  // in case that nothing opens
}

}  // namespace

/// What the operators tell instead of letting the player in. "<http://…>" in it is a page to read, "<market://…>" the
/// place of an update.
void Logo::ShowNotice(std::string notice) {
  std::string url = TakeLinks(notice);
  MessageBoxText box = {.title = Localization::Get("LOGO_NOTICE"),
                        .text = std::string(Trim(notice)),
                        .buttons = {Localization::Get("LOGO_RETRY")},
                        .autoClose = false};
  const bool isUpdate = url.starts_with("market");  // this version won't get in, however often it asks
  if (isUpdate) {
    // The settings' address goes before the one in the notice. It may be a web page, which is why
    // `isUpdate` was decided earlier and `OpenLink` looks at the address again.
    url = GameUtils::TryGetValueInGameJson<std::string>("updateUrl").value_or(url);
    box.buttons = {Localization::Get("LOGO_UPDATE")};
  } else if (!url.empty()) {
    box.buttons.push_back(Localization::Get("LOGO_VISIT"));
  }
  // Button 0 opens the link for an update and otherwise starts anew; button 1 exists only beside a
  // web link. The callback holds copies, as it runs after this method has returned.
  UIManager::ShowMessageBox(box, {nullptr, [url, isUpdate](int button) {
                                    if (button == 0 && !isUpdate) return Reload();
                                    OpenLink(url);
                                  }});
}

}  // namespace kx
