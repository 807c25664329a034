#pragma once

#include "app/session/SocketWorker.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "config/kinds.hpp"
#include "engine/space/camera.hpp"
#include "tests/app/client.hpp"

namespace server {
class Commander;
}

namespace kx {

/// The whole client in a battle of the practice server.
///
///     TEST_F(MarchTest, LeadsAlongTheRoad) {
///       ASSERT_TRUE(EnterBattle());
///       OnServer([](server::Commander& commander) { … });
///       Tap(PixelsOf(Capital() + Vec3{80, 0, 0}));
///       Picture("march");
struct BattleTest : ClientTest {
  // Battlefields, from the smallest map to the largest.
  static constexpr int32_t TRAINING = 10, GANNET_STRAIT = 101, SORREL_PLAIN = 102, THREE_RIVERS = 201;

  /// From before the start of the client or from the lobby, until the loading screen has gone.
  bool EnterBattle(int32_t battlefield = GANNET_STRAIT, Caller caller = Caller::current());
  /// Looks at the player's side of the battle or changes it, while the server stands still. Taps in there land before
  /// it hears of them, and before the client hears of the changes.
  void OnServer(const std::function<void(server::Commander&)>& visit);
  /// Hands a message to its listeners as if the server had sent it.
  template <class Message>
  static void Push(const typename Message::Data& data) {
    SocketWorker::ProcessProtocol(Encode(data).Used(), Message::PROTOCOL_TYPE);
  }

  static TerrainCamera& Eye() { return *TerrainCamera::Instance(); }
  static Vec3 Capital();
  /// Jumps there, tells the server, and waits until ground, roads and borders are built.
  void LookAt(const Vec3& logicPos, int32_t layer, Caller caller = Caller::current());
  using ClientTest::PixelsOf;
  static Vec2 PixelsOf(const Vec3& logicPos) { return PixelsOf(*Eye().RawCamera(), logicPos); }
};

}  // namespace kx
