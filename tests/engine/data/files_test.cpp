/*
 * Tests how files and preferences survive bad names, full disks, cut-off writes and flipped bits.
 * DataFolder is used through its own methods, while ReadFile, WriteFile and plain streams go round
 * it to look at or spoil what lies on disk. Preferences are mostly written by one object and read
 * by a new one, so that values come from the file and not from memory. A full disk is played by a
 * limit on file size that holds for the whole process while a FullDisk lives.
 */
#include "engine/data/files.hpp"

#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>

#include "base/log.hpp"
#include "engine/data/preferences.hpp"
#include "tests/engine/data/temp_folder.hpp"

namespace engine {
namespace {

namespace fs = std::filesystem;
using namespace std::string_literals;
using testing::HasSubstr;

/// While it lives, no file can grow beyond `bytes`, as on a full disk.
struct FullDisk {
  // Writing past the limit raises SIGXFSZ, which by default ends the process; when it is ignored,
  // the write fails with an error instead. The former handler is kept for the destructor.
  explicit FullDisk(rlim_t bytes) : handler(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered. The hard one stays, as an ordinary process could not raise
    // it again afterwards.
    const rlimit now = {bytes, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &now);
  }
  ~FullDisk() {
    // The limit goes first, so that no write can meet it once the signal has its former handler.
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
  }
  rlimit before{};
  void (*handler)(int);
};

// The temporary folder is declared first because the path of the other one is made from it, and so
// it is also destroyed last.
struct FilesTest : testing::Test {
  TempFolder temp;
  DataFolder folder{temp / "files"};
};

TEST_F(FilesTest, WritesReadsAndRemovesWholeFiles) {
  const std::string bytes = "a\0\xFF\n"s;
  folder.Write("maps/坦克.dat", "longer than what follows");
  // The second text is shorter, so anything left over from the first would show. The bytes include
  // a zero, which must not end them.
  folder.Write("maps/坦克.dat", bytes);
  EXPECT_EQ(folder.Read("maps/坦克.dat"), bytes);
  EXPECT_EQ(folder.Size("maps/坦克.dat"), 4);
  // The file holds four bytes and the caller allows three: this is an error, not a shortened
  // result.
  EXPECT_THROW(folder.Read("maps/坦克.dat", 3), FileError);
  folder.Remove("maps/坦克.dat");
  // Removing what is already gone is no error.
  folder.Remove("maps/坦克.dat");
  EXPECT_FALSE(folder.Has("maps/坦克.dat"));
  EXPECT_THROW(folder.Read("maps/坦克.dat"), FileError);
  EXPECT_THROW(folder.Read("maps"), FileError);
}

TEST_F(FilesTest, KeepsToItsFolder) {
  std::ofstream(temp / "outside") << "safe";
  // Names that are empty, absolute or lead upwards are refused by all three methods, also with a
  // backslash or with the ".." behind a folder. Two dots inside a name, as in "c..d" below, are
  // fine.
  for (const char* name : {"", "/tmp/x", "../outside", "a/../../outside", "..\\outside", ".."}) {
    EXPECT_THROW(folder.Write(name, "x"), FileError) << name;
    EXPECT_THROW(folder.Read(name), FileError) << name;
    EXPECT_THROW(folder.Remove(name), FileError) << name;
  }
  folder.Write("a/b/c..d", "x");
  // The link leads to the parent folder. Clearing must remove the link itself and not follow it,
  // or the file outside would go too.
  fs::create_directory_symlink(temp.path, folder.Root() / "link");
  folder.Clear();
  EXPECT_TRUE(folder.IsEmpty());
  EXPECT_EQ(ReadFile(temp / "outside"), "safe");
}

TEST_F(FilesTest, KeepsTheOldFileWhenTheDiskIsFull) {
  folder.Write("cache", "old");
  {
    FullDisk full(1000);
    try {
      folder.Write("cache", std::string(5000, 'x'));
      FAIL();
    } catch (const FileError& error) {
      // "File too large" is the system's text for a write beyond the limit, here 5000 bytes
      // against 1000.
      EXPECT_THAT(error.what(), HasSubstr("cache: File too large"));
    }
  }
  EXPECT_EQ(folder.Read("cache"), "old");
  // One entry means that the failed write left no partial file beside the old one.
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.Root()), {}), 1);
}

TEST_F(FilesTest, AFlippedBitIsNoticed) {
  folder.Write("cache", "tank 7");
  const std::string whole = ReadFile(folder.Root() / "cache");
  for (size_t bit = 0; bit < 6 * 8; ++bit) {
    std::string damaged = whole;
    // Shifts come before the exclusive or. For bit 13 this is byte 1 and the mask 1 << 5, which
    // turns the 'a' of "tank" into 'A'. Each round starts from the whole file, so one bit at a
    // time is wrong.
    damaged[bit / 8] = static_cast<char>(damaged[bit / 8] ^ 1 << bit % 8);
    WriteFile(folder.Root() / "cache", damaged);
    EXPECT_THROW(folder.Read("cache"), DamagedFile) << bit;
  }
  WriteFile(folder.Root() / "cache", "tank 7");
  EXPECT_EQ(folder.Read("cache"), "tank 7") << "of a version without checksums";
}

TEST_F(FilesTest, SaysWhyNothingCanBeKeptInAFolder) {
  folder.RequireRoom();
  EXPECT_TRUE(folder.IsEmpty());
  const FullDisk full(1000);
  // RequireRoom must try to write more than the 1000 bytes allowed here to notice, and it cleans
  // up after itself, as the empty folder above shows.
  EXPECT_THROW(folder.RequireRoom(), FileError);
}

TEST_F(FilesTest, SaysWhyAFolderCannotBeMade) {
  folder.Write("file", "");
  EXPECT_THROW(DataFolder(folder.Root() / "file" / "folder"), FileError);
  EXPECT_THROW(folder.Write("file/name", ""), FileError);
}

TEST_F(FilesTest, AGrowingFileCanBeReadMeanwhile) {
  std::ofstream log = folder.Create("output.log");
  // Without the flush the text could still wait in the stream's buffer, unseen by a reader.
  log << "one\n" << std::flush;
  EXPECT_EQ(folder.Read("output.log"), "one\n");
  log << "two " << 2 << std::flush;
  EXPECT_EQ(folder.Read("output.log"), "one\ntwo 2");

  // Each write to /dev/full fails for lack of space. An ordinary stream would only set a flag, so
  // Create must hand out one that throws.
  fs::create_symlink("/dev/full", folder.Root() / "full.log");
  std::ofstream full = folder.Create("full.log");
  EXPECT_THROW(full << "one" << std::flush, std::ios::failure);
}

struct PreferencesTest : testing::Test {
  void Cut(const fs::path& path, size_t bytes) { fs::resize_file(path, fs::file_size(path) - bytes); }

  TempFolder temp;
  const fs::path file = temp / "settings/preferences";
};

TEST_F(PreferencesTest, KeepsValuesOfThreeKinds) {
  // Tabs, line ends and backslashes could be mistaken for the file's own marks, so they must come
  // back unchanged. So must bytes that aren't valid UTF-8.
  const std::string text = "tab\t, line\n, back\\n, half \xED\xA0\xBD";
  {
    Preferences preferences(file);
    preferences.SetInt("a key\t1", -2);
    preferences.SetFloat("float", 0.1f);
    preferences.SetFloat("whole", 3);
    preferences.SetText("text", text);
    preferences.SetText("empty", "");
    preferences.SetInt("gone", 1);
    preferences.Remove("gone");
  }
  const Preferences preferences(file);
  EXPECT_EQ(preferences.GetInt("a key\t1"), -2);
  EXPECT_EQ(preferences.GetFloat("float"), 0.1f);
  EXPECT_EQ(preferences.GetFloat("whole"), 3);
  // A value of another kind counts as missing and gives the default, even for a whole number like
  // 3. An empty text, however, is a value.
  EXPECT_EQ(preferences.GetInt("whole", 7), 7);
  EXPECT_EQ(preferences.GetText("text"), text);
  EXPECT_EQ(preferences.GetText("empty", "other"), "");
  EXPECT_EQ(preferences.GetText("gone", "other"), "other");
  EXPECT_FALSE(preferences.Has("gone"));
}

TEST_F(PreferencesTest, ACutOffFileLeavesTheFormerValues) {
  {
    Preferences preferences(file);
    preferences.SetInt("step", 1);
    preferences.SetInt("step", 2);
    preferences.SetInt("step", 33);
  }
  // The cut hits the latest save, so 33 is lost and the 2 saved before it counts again.
  Cut(file, 6);
  {
    Preferences preferences(file);
    EXPECT_EQ(preferences.GetInt("step"), 2);
    preferences.SetInt("other", 1);
  }
  Cut(file, 1);
  EXPECT_EQ(Preferences(file).GetInt("step"), 2);

  fs::remove(file.string() + ".old");
  // Without a former file only complete lines are taken. The second has no line end, so its 34
  // could be the beginning of a longer number.
  std::ofstream(file) << "int\tfirst\t12\nint\tsecond\t34";
  const Preferences preferences(file);
  EXPECT_EQ(preferences.GetInt("first"), 12);
  EXPECT_FALSE(preferences.Has("second"));  // its last digits may be missing
}

TEST_F(PreferencesTest, AFullDiskIsLoggedAndTheValueHolds) {
  Preferences preferences(file);
  preferences.SetInt("step", 1);
  std::vector<std::string> errors;
  // The sink refers to the local list, so it has to be removed before the list goes.
  const int sink = base::Log::AddSink([&](base::LogLevel, const std::string& line) { errors.push_back(line); });
  {
    FullDisk full(10);
    preferences.SetInt("step", 2);
  }
  base::Log::RemoveSink(sink);
  // Exactly one line is logged for the failed save. Afterwards memory holds 2 and the file still
  // 1, until TrySaving succeeds with room again.
  EXPECT_THAT(errors, testing::ElementsAre(HasSubstr("cannot write " + file.string())));
  EXPECT_EQ(preferences.GetInt("step"), 2);
  EXPECT_EQ(Preferences(file).GetInt("step"), 1);
  EXPECT_FALSE(preferences.IsSaved());
  EXPECT_TRUE(preferences.TrySaving());
  EXPECT_EQ(Preferences(file).GetInt("step"), 2);
}

TEST_F(PreferencesTest, AFlippedBitLeavesTheFormerValues) {
  {
    Preferences preferences(file);
    preferences.SetText("key", "1a2b");
    preferences.SetInt("step", 2);
  }
  std::string text = ReadFile(file);
  // Turns 'b' (0x62) into 'c' (0x63), which is still ordinary text, so the damage can't be seen
  // from the form of the line.
  text[text.find('b')] ^= 1;
  WriteFile(file, text);
  {
    Preferences preferences(file);
    EXPECT_EQ(preferences.GetText("key"), "1a2b");
    EXPECT_FALSE(preferences.TakeLoss());
  }

  // Now the file and its former copy are both damaged. What can still be read is used, the loss is
  // reported, and the damaged file is set aside byte for byte.
  WriteFile(file, text);
  WriteFile(file.string() + ".old", text);
  Preferences preferences(file);
  EXPECT_EQ(preferences.GetInt("step"), 2);
  EXPECT_TRUE(preferences.TakeLoss());
  EXPECT_EQ(ReadFile(file.string() + ".damaged"), text);

  WriteFile(file, "text\tkey\told\nend\n");
  EXPECT_EQ(Preferences(file).GetText("key"), "old") << "of a version without checksums";
}

}  // namespace
}  // namespace engine
