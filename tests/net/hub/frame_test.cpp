/*
 * Checks how messages are framed: FrameBytes builds a frame, FrameReader finds frames in a stream
 * that arrives in pieces, and ParseFrame takes one complete reply. Read drives the reader in its
 * two steps, copying into Space and then telling Take the count, and Take hands finished frames to
 * a callback. Text turns each one into "id:body" for comparison.
 */
#include "net/hub/frame.hpp"

#include <gmock/gmock.h>

#include "tests/net/hub/bad_peer.hpp"

namespace kxio {
namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;

std::string Text(const Frame& frame) {
  return std::to_string(frame.id) + ":" + std::string(frame.body.begin(), frame.body.end());
}

/// Gives the reader `bytes`, at most `piece` at a time.
std::vector<std::string> Read(FrameReader& reader, std::string_view bytes, size_t piece = std::string::npos) {
  std::vector<std::string> frames;
  while (!bytes.empty()) {
    const auto space = reader.Space();
    // Space has to offer at least one byte each time, or this loop would never end.
    const size_t count = std::min({piece, space.size(), bytes.size()});
    std::copy_n(bytes.begin(), count, space.begin());
    bytes.remove_prefix(count);
    reader.Take(count, [&](Frame frame) { frames.push_back(Text(frame)); });
  }
  return frames;
}

TEST(FrameTest, HasItsLengthAndIdInFront) {
  // The length counts the four id bytes but not itself: 4 + 10 body bytes = 14, or 0x0E. Both
  // numbers are big-endian.
  EXPECT_EQ(FrameBytes(0x10066, "0123456789"), "\0\0\0\x0E\0\x01\0\x66"s + "0123456789");
  EXPECT_EQ(FrameBytes(-2, ""), "\0\0\0\x04\xFF\xFF\xFF\xFE"s);
  EXPECT_THROW(FrameBytes(1, std::string(MAX_FRAME_BODY + 1, 'x')), FrameError);
}

TEST(FrameTest, IsPutTogetherHoweverItWasCut) {
  const std::string big(10'000, 'x');
  const std::string bytes = FrameBytes(1, "first") + FrameBytes(2, "") + FrameBytes(3, big) + FrameBytes(4, "last") +
                            FrameBytes(5, "cut").substr(0, 9);
  for (const size_t piece : {1, 2, 3, 5, 7, 8, 9, 4095, 4096}) {
    FrameReader reader;
    EXPECT_THAT(Read(reader, bytes, piece), ElementsAre("1:first", "2:", "3:" + big, "4:last")) << piece;
    EXPECT_THAT(Read(reader, "ut"), ElementsAre("5:cut")) << piece;
  }
}

TEST(FrameTest, AnImpossibleLengthEndsTheReadingAfterTheFramesBeforeIt) {
  // Lengths 3 and 0 cannot even hold the id; the others are negative as signed numbers or far too
  // large.
  for (const std::string& length :
       {"\0\0\0\x03"s, "\0\0\0\0"s, "\xFF\xFF\xFF\xFF"s, "\x80\0\0\0"s, "\x7F\xFF\xFF\xFF"s}) {
    FrameReader reader;
    std::vector<std::string> frames;
    const std::string bytes = FrameBytes(1, "good") + length + "\0\x01\0\x66"s;
    std::copy(bytes.begin(), bytes.end(), reader.Space().begin());
    EXPECT_THROW(reader.Take(bytes.size(), [&](Frame frame) { frames.push_back(Text(frame)); }), FrameError);
    EXPECT_THAT(frames, ElementsAre("1:good"));
  }
}

TEST(FrameTest, AReplyIsOneFrameWithABody) {
  EXPECT_EQ(Text(ParseFrame(FrameBytes(7, "body"))), "7:body");
  // An empty body is fine in a stream but not in a reply.
  for (const std::string& bad : {""s, "\0\0"s, FrameBytes(7, ""), FrameBytes(7, "body") + "x",
                                 FrameBytes(7, "body").substr(0, 11), "\x7F\xFF\xFF\xFF\0\0\0\x07x"s}) {
    try {
      ParseFrame(bad);
      ADD_FAILURE() << testing::PrintToString(bad);
    } catch (const FrameError& error) {
      EXPECT_THAT(error.what(), HasSubstr("Bad size"));
    }
  }
}

}  // namespace
}  // namespace kxio
