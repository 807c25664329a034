/*
 * Checks the data helpers against fixed inputs: digests, base64, AES, archives, JSON and a
 * size-limited store of bundles on disk. The first four kinds work purely in memory, so a round
 * trip or a known result is enough to judge them. The store is tested through its folder instead:
 * tests reopen it, cut its file or change file times, then ask a store what it still has. Damaged
 * input must end in the expected exception or an empty result.
 */
#include <gmock/gmock.h>

#include <chrono>
#include <limits>

#include "engine/data/archive.hpp"
#include "engine/data/bundle_store.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/files.hpp"
#include "engine/data/json.hpp"
#include "tests/engine/data/temp_folder.hpp"

namespace engine {
namespace {

namespace fs = std::filesystem;
using namespace std::string_literals;
using testing::HasSubstr;

using Entries = std::vector<std::pair<std::string, std::string>>;

// Collects entries in the order in which Unpack hands them to the callback, so comparing the
// result also checks the order. A limit broken midway leaves by exception, and the entries
// gathered so far are lost.
Entries UnpackAll(std::string_view archive, int64_t maxBytes = MAX_ARCHIVE_BYTES) {
  Entries entries;
  const auto take = [&](const std::string& name, std::string bytes) { entries.emplace_back(name, std::move(bytes)); };
  Unpack(archive, take, maxBytes);
  return entries;
}

TEST(DigestTest, GivesTheKnownDigests) {
  EXPECT_EQ(Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Md5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
  EXPECT_EQ(Crc32(""), 0u);
  EXPECT_EQ(Crc32("123456789"), 0xCBF43926u);
}

TEST(DigestTest, WritesAndReadsBase64) {
  const std::pair<std::string, std::string> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\0\xFF\0"s, "AP8A"}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  // These fail by missing padding, by padding that is too long or stands before further text, and
  // by a character outside the alphabet.
  for (const char* bad : {"Zg", "Zg=", "Z===", "Zg==Zg==", "Z*9v", "===="}) {
    EXPECT_THROW(FromBase64(bad), std::invalid_argument) << bad;
  }
}

TEST(DigestTest, EncryptsWithAes) {
  const std::string key = "0123456789abcdef0123456789abcdef";
  // The same from `openssl enc -aes-256-ecb`.
  EXPECT_EQ(ToBase64(Encrypt("sixteen letters!", key)), "FLznO9j6xo4fnqeoP6V93IqjYkH96N8FTcMlxsaVuJ4=");
  // An empty text still encrypts to something Decrypt accepts. In the same way the 16 letters
  // above become 32 bytes, since the padding adds a whole block when the text already fills one.
  EXPECT_EQ(Decrypt(Encrypt("", key), key), "");
  // Five bytes are no whole number of 16-byte blocks.
  EXPECT_THROW(Decrypt("short", key), std::invalid_argument);
  // The cipher text doesn't name its key, so a wrong one shows only by malformed padding after
  // decryption. Key and text are fixed, which makes the outcome the same on each run.
  EXPECT_THROW(Decrypt(Encrypt("text", key), std::string(32, 'x')), std::invalid_argument);
  EXPECT_THROW(Encrypt("text", "short key"), std::invalid_argument);
}

TEST(ArchiveTest, UnpacksInOrder) {
  const Entries entries = {
      {"z.csv", "last by name"}, {"坦克/a", std::string(100'000, 'x')}, {"empty", ""}, {"dir/", ""}};
  const std::string archive = Pack(entries);
  // An empty file is handed on but the folder entry "dir/" is not, hence the comparison without
  // the last entry.
  EXPECT_EQ(UnpackAll(archive), Entries(entries.begin(), entries.end() - 1));
  // Packing the same entries twice must give the same bytes, so nothing like the current time may
  // get into an archive.
  EXPECT_EQ(Pack(entries), archive);
  EXPECT_LT(archive.size(), 2000u);
  EXPECT_TRUE(UnpackAll(Pack({})).empty());
}

TEST(ArchiveTest, RefusesWhatIsDamagedOrDangerous) {
  const std::string good = Pack(Entries{{"first", "1"}, {"second", std::string(5000, 'x')}});
  // Replaces each occurrence, because an archive repeats names and sizes in its directory. The
  // replacements used here are as long as what they replace, so offsets in the archive still hold
  // and only the intended field is wrong.
  const auto with = [&](std::string_view from, std::string_view to) {
    std::string bytes = good;
    for (size_t at = 0; (at = bytes.find(from, at)) != bytes.npos; at += to.size()) bytes.replace(at, from.size(), to);
    return bytes;
  };
  // The size 5000 is 0x1388, stored lowest byte first as 88 13 00 00. Changing 88 to 87 declares
  // 4999 bytes, while 00 00 00 3F declares about a billion and 00 00 00 7F about two billion,
  // which must be refused as over the limit.
  const struct {
    std::string bytes;
    std::string error;
  } cases[] = {
      {"no archive", "archive"},
      {good.substr(0, good.size() / 2), "archive"},
      {with("second", "../cnd"), "../cnd"},
      {with("second", "/econd"), "/econd"},
      {with("\x88\x13\0\0"s, "\x87\x13\0\0"s), "second"},  // declares a byte less than it has
      {with("\x88\x13\0\0"s, "\0\0\0\x3F"s), "second"},    // and many more
      {with("\x88\x13\0\0"s, "\0\0\0\x7F"s), "more than"},
  };
  for (const auto& c : cases) {
    try {
      UnpackAll(c.bytes);
      ADD_FAILURE() << c.error;
    } catch (const ArchiveError& error) {
      EXPECT_THAT(error.what(), HasSubstr(c.error));
    }
  }
  // The limit counts the unpacked bytes of the entries together: 1 + 5000 = 5001 just fits, and
  // 5000 is one too few.
  EXPECT_THROW(UnpackAll(good, 5000), ArchiveError);
  EXPECT_EQ(UnpackAll(good, 5001).size(), 2u);
}

TEST(JsonTest, KeepsKindsAndOrder) {
  const std::string text =
      R"({"z":15,"a":15.0,"big":9223372036854775807,"list":[true,null,"坦"],"over":9223372036854775808})";
  const Json json = ParseJson(text);
  // The last number is one more than an int64_t can hold. It must be written back unchanged, yet
  // not be found as an int64_t further down.
  EXPECT_EQ(WriteJson(json), text);
  EXPECT_EQ(FindJson<int64_t>(json, "z"), 15);
  EXPECT_EQ(FindJson<double>(json, "z"), std::nullopt);
  EXPECT_EQ(FindJson<double>(json, "a"), 15.0);
  EXPECT_EQ(FindJson<int64_t>(json, "a"), std::nullopt);
  EXPECT_EQ(FindJson<int64_t>(json, "big"), std::numeric_limits<int64_t>::max());
  EXPECT_EQ(FindJson<int64_t>(json, "over"), std::nullopt);
  EXPECT_EQ(FindJson<std::string>(json, "none"), std::nullopt);
  // Looking up a name in a list finds nothing instead of throwing.
  EXPECT_EQ(FindJson<bool>(json["list"], "z"), std::nullopt);
  // The three bytes encode half of a surrogate pair, which is not valid UTF-8. Each byte becomes
  // one replacement character, so writing doesn't fail on such text.
  EXPECT_EQ(WriteJson("half \xED\xA0\xBD"), "\"half \uFFFD\uFFFD\uFFFD\"");
  try {
    ParseJson("{\"a\": }");
    FAIL();
  } catch (const std::invalid_argument& error) {
    EXPECT_THAT(error.what(), testing::StartsWith("not JSON: parse error at line 1, column 7"));
  }
}

struct BundleStoreTest : testing::Test {
  // Keeps a bundle and then dates its file back, so that the order of last use is certain without
  // waiting. It finds the file by its beginning, so no other bundle in the folder may have a name
  // starting the same way.
  void Keep(BundleStore& store, const std::string& name, const std::string& bytes, int hoursAgo) {
    store.Keep(name, Crc32(bytes), bytes);
    for (const auto& entry : fs::directory_iterator(temp / "bundles")) {
      if (!entry.path().filename().string().starts_with(name)) continue;
      fs::last_write_time(entry, fs::file_time_type::clock::now() - std::chrono::hours(hoursAgo));
    }
  }

  TempFolder temp;
  const std::string a = std::string(40, 'a'), b = std::string(40, 'b'), c = std::string(40, 'c');
};

TEST_F(BundleStoreTest, KeepsBundlesByNameAndVersion) {
  {
    BundleStore store(temp / "bundles");
    store.Keep("icons/../x", Crc32(a), a);
    store.Keep("Panels", Crc32(a), a);
    store.Keep("Panels", Crc32(b), b);
    // The checksum doesn't belong to these bytes, so they are refused and, as checked below, not
    // kept.
    EXPECT_THROW(store.Keep("Panels", 1, c), std::invalid_argument);
  }
  // A second store on the same folder knows the bundles only from disk. Both versions of "Panels"
  // are there side by side, and a name with ".." in it is just a name.
  BundleStore store(temp / "bundles");
  EXPECT_EQ(store.Load("icons/../x", Crc32(a)), a);
  EXPECT_EQ(store.Load("Panels", Crc32(b)), b);
  EXPECT_FALSE(store.Has("Panels", 1));
  store.Clear();
  EXPECT_FALSE(store.Has("Panels", Crc32(a)));
}

TEST_F(BundleStoreTest, DropsADamagedBundle) {
  BundleStore store(temp / "bundles");
  store.Keep("Panels", Crc32(a), a);
  // Only one bundle was kept, so the first entry of the folder is its file. Loading it finds the
  // damage, returns nothing and also forgets the bundle, so it can be fetched again.
  fs::resize_file(fs::directory_iterator(temp / "bundles")->path(), 10);
  EXPECT_EQ(store.Load("Panels", Crc32(a)), std::nullopt);
  EXPECT_FALSE(store.Has("Panels", Crc32(a)));
}

TEST_F(BundleStoreTest, TheLongestUnusedMakesRoom) {
  BundleStore store(temp / "bundles", 100);
  Keep(store, "a", a, 2);
  Keep(store, "b", b, 1);
  // Loading counts as use and makes "a" newer than "b". The third bundle would bring the total to
  // 120 of 100 bytes, so "b" goes and 80 remain.
  EXPECT_TRUE(store.Load("a", Crc32(a)));
  store.Keep("c", Crc32(c), c);
  EXPECT_TRUE(store.Has("a", Crc32(a)));
  EXPECT_FALSE(store.Has("b", Crc32(b)));
  EXPECT_TRUE(store.Has("c", Crc32(c)));
  // At 120 bytes this can't fit even into an empty store, and it must be refused before others are
  // dropped for it.
  EXPECT_THROW(store.Keep("d", Crc32(a + b + c), a + b + c), FileError);
  EXPECT_TRUE(store.Has("c", Crc32(c)));
}

}  // namespace
}  // namespace engine
