#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/gametest.hpp"
#include "protocol/ls/gametest.hpp"

namespace kx {

/// What testers have: switches that last across starts, commands for the servers, and a console with both. It opens at
/// a secret stroke over the screen, or by Left Alt and X.
class Cheater : public KeptSingleton<Cheater> {
  COMPONENT_CLASS(Cheater);

 public:
  // The switches. They are off until somebody turns them on.
  static constexpr const char* KEY_PASSGATEWAY = "PassGateway";              ///< asks no gateway
  static constexpr const char* KEY_IGNORESERVERSTOP = "IgnoreServerStop";    ///< signs in during a maintenance
  static constexpr const char* KEY_IGNOREASSETUPDATE = "IgnoreAssetUpdate";  ///< plays with the content that is here
  static constexpr const char* KEY_ShowDebugLogin = "ShowDebugPwsdLogin";
  static constexpr const char* KEY_ShowFPS = "ShowFPS";
  static constexpr const char* KEY_ShowLog = "ShowLog";
  static constexpr const char* KEY_UseMonitor = "UseMonitor";  ///< sends analytics; on from the first start

  static bool GetValue(std::string_view key);
  static void SetValue(std::string_view key, bool value);
  static bool HasValue(std::string_view key);

  /// At every start of the program.
  static void Init();

  /// Frames a second; 0 for the first half second.
  static float FPS() { return Instance()->_fps; }

  /// "prefix command": to the battle's server, or to the lobby's with the prefix "/dl" and outside of battles.
  static void SendCheatCode(const std::string& line);
  static void SendTestCommand(const std::string& command);
  /// False when nobody is signed in.
  static bool SendLobbyTestCommand(const std::string& command);

  /// The part of the screen at a point: 1, 2, 3 from the left at the top, 7, 8, 9 at the bottom.
  static int ParsePointToNumber(Vec2 pixels);

 private:
  using TestCommandRes = ls::protocol::gametest::TestCommandRes;
  using LobbyTestCommandRes = lobby::protocol::gametest::LobbyTestCommandRes;

  void Wake() override;
  void Gone() override;
  void Frame() override;
  void Measure();
  void ShowNewLogs();
  void FollowStroke();
  void OpenConsole();
  void ShowOverlay();
  void OnTestCommandRes(const TestCommandRes::Data& reply);
  void OnLobbyTestCommandRes(const LobbyTestCommandRes::Data& reply);
  void OnClearLog();

  int _last = 0;      ///< where the stroke is
  uint64_t _pwd = 0;  ///< where it was; a long stroke wraps around

  float _fps = 0;
  uint64_t _nFrame = 0;
  double _time = 0;

  bool _showFPS = false, _showLog = false;
  Ref<Object> _go_cheater, _overlay;
  Ref<Label> _lbFPS, _lbLog;

  // Lines come from any thread.
  std::mutex _lock;
  std::vector<std::string> _logs;
  bool _hasNewLogs = false;
  int _sink = 0;
};

}  // namespace kx
