/*
 * Times one request for role information in the lobby by wall clock. Server, player and sign-in
 * are ready before the loop begins.
 */
#include <benchmark/benchmark.h>

#include "tests/server/player.hpp"

namespace server {
namespace {

void LobbyRequest(benchmark::State& state) {
  PracticeServer server;
  Player player(server);
  player.SignIn("D@1");
  for (auto _ : state) player.Ask<LobbySynRoleInfoReq, LobbySynRoleInfoRep>({.sessionId = player.role.sessionId});
}
BENCHMARK(LobbyRequest)->Unit(benchmark::kMicrosecond)->UseRealTime();

}  // namespace
}  // namespace server
