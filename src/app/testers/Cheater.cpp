/*
 * Measures the frame rate, shows logged errors over the game and gives testers a console for
 * commands. Init reads the stored switches and builds the overlay; Frame refreshes it and, if
 * there is a tester code, watches for the stroke or keys that open the console. The log sink and
 * the frame share _logs and _hasNewLogs, both under _lock. Commands go to CheatConfig or a server,
 * whose replies reach the listeners added in Wake.
 */
#include "app/testers/Cheater.hpp"

#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "app/testers/CheatConfig.hpp"
#include "base/clock.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "engine/data/storage.hpp"
#include "engine/input/input.hpp"
#include "engine/template/templates.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using lobby::protocol::gametest::LobbyTestCommand;
using ls::protocol::gametest::TestCommand;

constexpr double PERIOD = 0.5;
constexpr int OVERLAY_DEPTH = 900;
/// Older lines make room.
constexpr size_t MOST_LINES = 40;

}  // namespace

COMPONENT(Cheater) { Bind<&Self::OnClearLog>(type); }

bool Cheater::GetValue(std::string_view key) { return engine::GetPreferences().GetInt(key) == 1; }
void Cheater::SetValue(std::string_view key, bool value) { engine::GetPreferences().SetInt(key, value); }
bool Cheater::HasValue(std::string_view key) { return engine::GetPreferences().Has(key); }

void Cheater::Init() {
  // GetValue gives false both for a missing key and for a stored 0. HasValue tells them apart, so
  // a switch turned off stays off.
  if (!HasValue(KEY_UseMonitor)) SetValue(KEY_UseMonitor, true);
  Cheater& self = *Instance();
  self._showFPS = GetValue(KEY_ShowFPS);
  self._showLog = GetValue(KEY_ShowLog);
  self.ShowOverlay();
}

void Cheater::Wake() {
  SocketWorker::AddProtListener<TestCommandRes>(this, &Self::OnTestCommandRes);
  SocketWorker::AddProtListener<LobbyTestCommandRes>(this, &Self::OnLobbyTestCommandRes);
}

void Cheater::Gone() {
  // The sink holds this object's pointer and must not outlive it.
  if (_sink) Log::RemoveSink(_sink);
}

void Cheater::Frame() {
  Measure();
  // A code of 0 turns off both the stroke and the keys. The overlay is measured before this, so it
  // works regardless.
  if (CommonConfig::Instance().TesterCode() == 0) return;
  FollowStroke();
  const Input& input = World::Current().Service<Input>();
  if (input.IsKeyDown("Left Alt") && input.WasKeyPressed("X")) {
    if (_go_cheater) return _go_cheater->Destroy();
    OpenConsole();
  }
}

void Cheater::Measure() {
  const double now = Clock::RealTime(), passed = now - _time;
  if (passed <= PERIOD) return;
  const uint64_t frame = World::Current().FrameCount();
  // Frames since the last measurement over the seconds passed: 31 frames in 0.62 s give 50. The
  // first pass has no earlier count and only sets the base.
  if (_nFrame > 0) _fps = static_cast<float>(static_cast<double>(frame - _nFrame) / passed);
  _nFrame = frame;
  _time = now;
  if (_showFPS) _lbFPS->SetText(Format("FPS {0:F2}", _fps));

  if (_showLog) ShowNewLogs();
}

void Cheater::ShowNewLogs() {
  std::string lines;
  {
    std::lock_guard hold(_lock);  // not while widgets change: what they log waits for it
    // Without news the label keeps its text and is not laid out again.
    if (!std::exchange(_hasNewLogs, false)) return;
    for (const std::string& line : _logs) lines += line + "\n";
  }
  _lbLog->SetText(lines);
  _overlay->Find("Log")->SetActive(!lines.empty());
}

// The console.

int Cheater::ParsePointToNumber(Vec2 pixels) {
  const Vec2 size = World::Current().Service<Screen>().PixelSize();
  const int column = static_cast<int>(3 * pixels.x / size.x), row = static_cast<int>(3 * pixels.y / size.y);
  // Numbers the nine parts like a keypad: row 0 gives 7, 8, 9, row 1 gives 4, 5, 6 and row 2 gives
  // 1, 2, 3. Column 2 in row 2 is 2 - 6 + 7 = 3.
  return column - 3 * row + 7;
}

void Cheater::FollowStroke() {
  const auto& touches = World::Current().Service<Input>().Touches();
  if (touches.empty()) return;
  const int part = ParsePointToNumber(touches[0].position);
  // A digit is added only when the finger enters another part, so 7, 7, 8, 5 becomes 785. Between
  // strokes _last is 0, which is no part's number, so the first one counts.
  if (part != _last) _pwd = _pwd * 10 + static_cast<uint64_t>(part);
  _last = part;
  if (!touches[0].wasReleased) return;
  if (static_cast<int64_t>(_pwd) == CommonConfig::Instance().TesterCode()) {
    Log::Info("Cheater bingo!!!");
    OpenConsole();
  }
  _last = 0;
  _pwd = 0;
}

void Cheater::OpenConsole() {
  if (!_go_cheater) _go_cheater = Open("panelCheater", UIManager::Instance()->_anchorCenter);
}

/// What is drawn over everything else, in every scene.
void Cheater::ShowOverlay() {
  if (_overlay) _overlay->Destroy();
  if (!_showLog && _sink) {
    // The id is set to 0 as the sink goes, so that switching the log on later adds a new one.
    Log::RemoveSink(std::exchange(_sink, 0));
    OnClearLog();
  }
  if (!_showFPS && !_showLog) return;
  _overlay = Open("panelTesterOverlay", &GetObject());
  int depth = OVERLAY_DEPTH;
  // Counting up from 900 keeps the panels in their order among themselves.
  for (const Ref<Panel>& panel : _overlay->AllBelow<Panel>(true)) panel->depth = depth++;
  _lbFPS = _overlay->FindDeep("FPS")->Get<Label>();
  _lbLog = _overlay->FindDeep("Lines")->Below<Label>(true);
  _lbFPS->GetObject().Parent()->SetActive(_showFPS);
  // A sink from an earlier call stays in use; a second would store each line twice.
  if (!_showLog || _sink) return;
  _sink = Log::AddSink([this](LogLevel level, const std::string& line) {
    if (level < LogLevel::Error) return;
    std::lock_guard hold(_lock);
    if (_logs.size() == MOST_LINES) _logs.erase(_logs.begin());
    _logs.push_back(line);
    _hasNewLogs = true;
  });
}

void Cheater::OnClearLog() {
  std::lock_guard hold(_lock);
  _logs.clear();
  // Makes the next ShowNewLogs empty the label and hide its box.
  _hasNewLogs = true;
}

// Commands.

void Cheater::SendCheatCode(const std::string& line) {
  // "/dl add 5" splits into "/dl" and "add 5". A line without a blank is ignored.
  const size_t blank = line.find(' ');
  if (blank == std::string::npos) return;
  const std::string prefix = line.substr(0, blank), command = line.substr(blank + 1);
  // Outside a battle the prefix does not matter: everything goes to the lobby. In battle "/dl"
  // picks the lobby, and other commands try CheatConfig before the server.
  if (!GameUtils::IsInBattle()) {
    if (!SendLobbyTestCommand(command)) UIManager::ShowErrorMessage("Error! Debug code need run in battle or lobby");
  } else if (prefix == "/dl") {
    SendLobbyTestCommand(command);
  } else if (!CheatConfig::Instance().SetCheatCode(command)) {
    SendTestCommand(command);
  }
}

void Cheater::SendTestCommand(const std::string& command) { SocketWorker::Send<TestCommand>({.command = command}); }

bool Cheater::SendLobbyTestCommand(const std::string& command) {
  // The name is filled in when a role is created or signs in. While it is empty nothing is sent.
  if (GameLobbyManager::EnterBattleData.userName.IsEmpty()) return false;
  Tell<LobbyTestCommand>({.command = command});
  return true;
}

void Cheater::OnTestCommandRes(const TestCommandRes::Data& reply) {
  if (_go_cheater) _go_cheater->Destroy();  // it would cover the answer, and what the command has done
  UIManager::ShowMessageBox(
      {.title = "Command Response", .text = reply.content.Get(), .buttons = {"Close"}, .showClose = true});
}

void Cheater::OnLobbyTestCommandRes(const LobbyTestCommandRes::Data& reply) {
  UIManager::ShowInfo(reply.content.Get());
  GameUtils::SynPlayerGem(true);
}

}  // namespace kx
