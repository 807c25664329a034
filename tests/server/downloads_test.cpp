#include "tests/server/player.hpp"

#include <filesystem>

#include "pack/pack.hpp"

namespace server {
namespace {

/// What players download, made from the project's own assets.
std::string PackOwnAssets() {
  const std::string folder = testing::TempDir() + "practice_assets";
  pack::PackAssets("assets", folder);
  return folder;
}

TEST(Downloads, AreServedWhereTheRepliesSay) {
  PracticeServer server({.assets = PackOwnAssets()});
  Player player(server);
  const DataURLRep::Data data = player.Ask<DataURLReq, DataURLRep>({});
  web::Client web;
  for (const kxio::Text& name : {data.dataFolder, data.translateFolder}) {
    const auto archive = player.Wait(web.Get(data.urlPrefix.Stored() + name.Stored()));
    EXPECT_EQ("", archive->Error());
    EXPECT_TRUE(archive->Bytes().starts_with("PK"));
  }
  const std::string root = player.AskGateway(server)[3];
  EXPECT_EQ("", player.Wait(web.Get(root + "android/hd/index.txt"))->Error());
  EXPECT_EQ(404, player.Wait(web.Get(root + "../CMakeLists.txt"))->Status());
}

}  // namespace
}  // namespace server
