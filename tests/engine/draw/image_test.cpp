/*
 * Checks that a picture survives being written as PNG and read back, and that a file which can't
 * be decoded or opened gives the shared missing texture and one log line, caught through a
 * temporary sink.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "base/log.hpp"
#include "engine/draw/texture.hpp"

namespace engine {
namespace {

TEST(ImageTest, ComesBackFromPngAsItWas) {
  Image image(3, 2, {10, 20, 30, 255});
  image.At(2, 1) = {200, 100, 50, 7};
  EXPECT_EQ(Image::Decode(image.EncodePng()), image);
  EXPECT_THROW(image.At(3, 0), std::out_of_range);
}

TEST(ImageTest, AnUnreadablePictureIsLoggedAndSeen) {
  const auto broken = std::filesystem::temp_directory_path() / "image_test_broken.png";
  // The PNG signature and header chunk fill 33 bytes, so 40 leave a file that begins rightly but
  // holds no pixels.
  std::ofstream(broken) << Image(8, 8).EncodePng().substr(0, 40);
  std::vector<std::string> lines;
  const int sink = base::Log::AddSink([&](base::LogLevel, const std::string& line) { lines.push_back(line); });
  EXPECT_EQ(Texture::Load(broken), Texture::Missing());
  EXPECT_EQ(Texture::Load("no/such.png"), Texture::Missing());
  // The sink writes into `lines` by reference, so it has to go before `lines` does.
  base::Log::RemoveSink(sink);
  EXPECT_THAT(lines, testing::ElementsAre(testing::HasSubstr("image_test_broken.png"),
                                          testing::HasSubstr("no/such.png: No such file")));
  std::filesystem::remove(broken);
}

}  // namespace
}  // namespace engine
