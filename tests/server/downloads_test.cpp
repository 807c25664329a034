/*
 * Fetches the download archives from the addresses that the server's replies give, then enters a
 * first battle to see that the packed data is enough to set up units, money and a city.
 */
#include "tests/server/soldier.hpp"

/// The project's own assets, as the build packs them.
namespace server {
namespace {

TEST(Downloads, AreServedWhereTheRepliesSay) {
  PracticeServer server;
  Player player(server);
  const DataURLRep::Data data = player.Ask<DataURLReq, DataURLRep>({});
  web::Client web;
  for (const kxio::Text& name : {data.dataFolder, data.translateFolder}) {
    const auto archive = player.Wait(web.Get(data.urlPrefix.Stored() + name.Stored()));
    EXPECT_EQ("", archive->Error());
    // ZIP archives begin with these two letters, so an error page wouldn't pass.
    EXPECT_TRUE(archive->Bytes().starts_with("PK"));
  }
  const std::string root = player.AskGateway(server)[3];
  EXPECT_EQ("", player.Wait(web.Get(root + "android/hd/index.txt"))->Error());
  // A path that climbs out of the download folder is answered with 404.
  EXPECT_EQ(404, player.Wait(web.Get(root + "../CMakeLists.txt"))->Status());
}

TEST(Downloads, HoldWhatAFirstBattleNeeds) {
  PracticeServer server;
  Player player(server);
  player.SignIn("D@1");
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  Soldier soldier(copy);
  int own = 0, others = 0;
  // Sorts the units by owner; the minimums below leave room for more.
  for (const EnterAttr& each : soldier.Enter(player, copy).enterList) ++(each.id.owner == player.roleId ? own : others);
  EXPECT_LE(5, own);
  EXPECT_LE(3, others);
  EXPECT_GT(soldier.info.money, 0);
  EXPECT_EQ(1, soldier.info.cities.Size());
}

}  // namespace
}  // namespace server
