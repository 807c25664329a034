/*
 * Converts between zip archives in memory and their entries, using libzip. Unpack checks each
 * entry's name and declared size before ReadEntry decompresses it and the callback receives it.
 * Pack adds all entries to an archive over a memory source, closes it and reads the finished bytes
 * back from that source. Much of the order follows from libzip's ownership rules: an opened
 * archive takes over its source, while a failed opening leaves it with the caller.
 */
#include "engine/data/archive.hpp"

#include <algorithm>
#include <memory>

#include <fmt/format.h>
#include <zip.h>

#include "engine/data/files.hpp"

namespace engine {
namespace {

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;

/// A libzip error object that cleans up after itself.
struct Problem {
  Problem() { zip_error_init(&error); }
  ~Problem() { zip_error_fini(&error); }
  [[noreturn]] void Throw(std::string_view doing) {
    // The message is copied into the exception before the destructor releases the error that holds
    // it.
    throw ArchiveError(fmt::format("cannot {} the archive: {}", doing, zip_error_strerror(&error)));
  }
  zip_error_t error;
};

std::string ReadEntry(zip_t* archive, zip_uint64_t index, const std::string& name, int64_t size) {
  const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(archive, index, 0), zip_fclose);
  if (!file) throw ArchiveError(fmt::format("cannot unpack \"{}\": {}", name, zip_strerror(archive)));
  std::string bytes;
  // Grows with what really comes: the declared size alone reserves no memory.
  char part[64 << 10];
  // Reading goes on to the end even when the declared size is reached, because libzip compares the
  // checksum only there. A longer entry stops the loop at the first part that exceeds the size, so
  // the excess stays below one part.
  for (;;) {
    const zip_int64_t count = zip_fread(file.get(), part, sizeof(part));
    if (count < 0) throw ArchiveError(fmt::format("\"{}\" is damaged: {}", name, zip_file_strerror(file.get())));
    if (count == 0) break;
    bytes.append(part, static_cast<size_t>(count));
    if (static_cast<int64_t>(bytes.size()) > size) break;
  }
  if (static_cast<int64_t>(bytes.size()) != size) {
    throw ArchiveError(fmt::format("\"{}\" has not the {} bytes that it declares", name, size));
  }
  return bytes;
}

}  // namespace

void Unpack(std::string_view bytes, const std::function<void(const std::string&, std::string)>& take,
            int64_t maxBytes) {
  Problem problem;
  // The 0 means that libzip neither copies nor frees the bytes; they have to stay in place until
  // the archive is discarded.
  zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &problem.error);
  if (!source) problem.Throw("read");
  const Archive archive(zip_open_from_source(source, ZIP_RDONLY, &problem.error), zip_discard);
  if (!archive) {
    // The failed opening did not take the source, so it is released here.
    zip_source_free(source);
    problem.Throw("read");
  }
  int64_t left = maxBytes;
  const zip_int64_t count = zip_get_num_entries(archive.get(), 0);
  for (zip_int64_t i = 0; i < count; ++i) {
    zip_stat_t entry;
    if (zip_stat_index(archive.get(), i, ZIP_FL_ENC_RAW, &entry) != 0) {
      throw ArchiveError(fmt::format("cannot read entry {}: {}", i, zip_strerror(archive.get())));
    }
    const std::string name = entry.name;
    if (name.ends_with('/')) continue;
    if (!IsInnerName(name)) throw ArchiveError(fmt::format("\"{}\" is not a name for a file of this folder", name));
    // Compared before unpacking, and against what is left rather than a sum, so nothing overflows.
    // With maxBytes 100 and entries of 60 and 50, 40 are left after the first and the second is
    // refused.
    if (entry.size > static_cast<zip_uint64_t>(left)) {
      throw ArchiveError(fmt::format("unpacked, the archive has more than {} bytes", maxBytes));
    }
    left -= static_cast<int64_t>(entry.size);
    take(name, ReadEntry(archive.get(), i, name, static_cast<int64_t>(entry.size)));
  }
}

std::string Pack(std::span<const std::pair<std::string, std::string>> entries) {
  Problem problem;
  zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &problem.error);
  if (!target) problem.Throw("write");
  zip_source_keep(target);  // it holds the result after the archive is closed
  const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> keeper(target, zip_source_free);
  // On success the archive takes over one of the two references to the target; the keeper holds
  // the other, from which the result is read.
  Archive archive(zip_open_from_source(target, ZIP_TRUNCATE, &problem.error), zip_discard);
  if (!archive) {
    zip_source_free(target);
    problem.Throw("write");
  }
  for (const auto& [name, bytes] : entries) {
    // The bytes are not copied: libzip reads them only in zip_close, so the entries must live
    // until then.
    zip_source_t* source = zip_source_buffer(archive.get(), bytes.data(), bytes.size(), 0);
    const zip_int64_t index = source ? zip_file_add(archive.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
    // A source that was not added still belongs to this function. A name that occurs twice ends
    // here too, as libzip is not told to overwrite.
    if (index < 0) {
      zip_source_free(source);
      throw ArchiveError(fmt::format("cannot pack \"{}\": {}", name, zip_strerror(archive.get())));
    }
    // The lowest effort: more takes four times as long and saves a hundredth.
    zip_set_file_compression(archive.get(), index, ZIP_CM_DEFLATE, 1);
    // One date for all (1980-01-01), so that the same entries always make the same archive.
    zip_file_set_dostime(archive.get(), index, 0, 0x21, 0);
  }
  if (zip_close(archive.get()) != 0) throw ArchiveError(fmt::format("cannot pack: {}", zip_strerror(archive.get())));
  // A successful zip_close has freed the archive already, so the pointer must let go of it. After
  // a failed one it still owns the archive and discards it.
  archive.release();

  zip_stat_t status;
  std::string packed;
  if (zip_source_stat(target, &status) == 0 && zip_source_open(target) == 0) {
    packed.resize(status.size);
    const zip_int64_t length = zip_source_read(target, packed.data(), packed.size());
    // A failed read returns -1, which becomes an empty string and throws below. An empty result is
    // accepted only when there were no entries.
    packed.resize(std::max<zip_int64_t>(length, 0));
    zip_source_close(target);
  }
  if (packed.empty() && !entries.empty()) throw ArchiveError("cannot read the new archive");
  return packed;
}

}  // namespace engine
