/*
 * Steps go to a hook in place of the network, to check how they add up for one account and stay
 * apart from another's.
 */
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "protocol/lobby/login.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using GuideSteps = PanelTest;

TEST_F(GuideSteps, AreSentWholeAndOutliveALobbyThatMissedThem) {
  using Save = lobby::protocol::login::LobbyGuideStepSaveReq::Data;
  std::vector<int32_t> saved;
  Object::Create("hub")->Add<SocketWorker>();
  GameLobbyManager::IsTeachBattle = true;  // nothing goes over the network
  SocketWorker::CheckSendProtocol = [&](int32_t, const SharedRecord& data) { saved.push_back(data.As<Save>()->step); };
  const auto guide = LobbyGuideManager::Instance();

  GameLobbyManager::EnterBattleData.userId = 7;
  guide->RequestSaveStep(GuideStepEnum::Step4);
  guide->RequestSaveStep(GuideStepEnum::Step10);
  // Steps are bits: Step4 is 1 << 4 = 16, Step10 is 1 << 10 = 1024. The second request carries
  // both, so losing the first loses nothing.
  EXPECT_THAT(saved, testing::ElementsAre(16, 16 + 1024));
  // The lobby's 128 lacks both bits, yet they stay, as it is merged in.
  guide->SetGuideStep(128);
  EXPECT_EQ(guide->GuideStep(), 16 + 128 + 1024);

  GameLobbyManager::IsTeachBattle = false;
  EXPECT_FALSE(LobbyGuideManager::IsBeginner());
  GameLobbyManager::EnterBattleData.userId = 8;
  guide->SetGuideStep(0);
  EXPECT_TRUE(LobbyGuideManager::IsBeginner()) << "another account on the device has steps of its own";
}

}  // namespace
}  // namespace kx
