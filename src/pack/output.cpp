/*
 * Keeps a folder of made files in step with their sources. The constructor reads the records of
 * the last run, Make compares digests and either takes over the old record or makes and writes the
 * files, and Finish removes what no record of this run names and saves the new records. Everything
 * still wanted must therefore go through Make before Finish, even if it has not changed.
 */
#include "pack/output.hpp"

#include <algorithm>
#include <set>

#include <fmt/format.h>

#include "base/log.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/files.hpp"
#include "engine/data/json.hpp"

namespace pack {

namespace fs = std::filesystem;
using engine::Json;

static constexpr const char* RECORDS = ".made";

/// Another program may pack in another way. Linked anew, it may be the same.
static const std::string& DigestOfThisProgram() {
  static const std::string digest = [] {
    const fs::path program = fs::read_symlink("/proc/self/exe");
    return engine::Md5(engine::ReadFile(program, fs::file_size(program)));
  }();
  return digest;
}

Output::Output(fs::path folder) : _folder(std::move(folder)) {
  fs::create_directories(_folder);
  if (!fs::exists(_folder / RECORDS)) return;
  base::Guard("pack", [&] {
    const Json records = engine::ParseJson(engine::ReadFile(_folder / RECORDS));
    for (const auto& [name, record] : records.items()) {
      _before[name] = {record.at("from"), record.at("files"), record.at("note"), record.at("warnings")};
    }
  });
}

std::string Output::Make(const std::string& name, const Files& sources, const std::function<Product()>& make) {
  std::string all = DigestOfThisProgram();
  // Names count as well as bytes, and so does the order of the sources: callers must pass them in
  // a steady order, or the product is made again.
  for (const auto& [path, bytes] : sources) all += fmt::format("\n{} {}", path, engine::Md5(bytes));
  const std::string from = engine::Md5(all);
  Record& record = _now[name];
  // An equal digest is not enough: if somebody deleted one of the files, the whole product is made
  // again.
  if (const auto before = _before.find(name);
      before != _before.end() && before->second.from == from && IsThere(before->second)) {
    record = before->second;
  } else {
    const Product product = make();
    record = {from, {}, product.note, product.warnings};
    for (const auto& [path, bytes] : product.files) {
      fs::create_directories((_folder / path).parent_path());
      engine::WriteFile(_folder / path, bytes);
      record.files.push_back(path);
      _packed.made.push_back(path);
    }
  }
  // Warnings come from the record, so they are repeated in each run until the sources change.
  _packed.warnings.insert(_packed.warnings.end(), record.warnings.begin(), record.warnings.end());
  return record.note;
}

bool Output::IsThere(const Record& record) const {
  return std::all_of(record.files.begin(), record.files.end(),
                     [&](const std::string& file) { return fs::exists(_folder / file); });
}

Packed Output::Finish() {
  std::set<std::string> wanted;
  Json records = Json::object();
  for (const auto& [name, record] : _now) {
    wanted.insert(record.files.begin(), record.files.end());
    records[name] = {
        {"from", record.from}, {"files", record.files}, {"note", record.note}, {"warnings", record.warnings}};
  }
  for (const auto& [name, record] : _before) {
    for (const std::string& file : record.files) {
      if (wanted.contains(file)) continue;
      fs::remove(_folder / file);
      // A folder goes with its last file.
      std::error_code filled;
      // Removing a folder that still holds something fails with an error code instead of throwing,
      // and that ends the climb.
      for (fs::path above = fs::path(file).parent_path(); !above.empty() && fs::remove(_folder / above, filled);) {
        above = above.parent_path();
      }
    }
  }
  // Saved at the very end: a run that throws earlier leaves the old records in place.
  engine::WriteFile(_folder / RECORDS, records.dump(1));
  return _packed;
}

}  // namespace pack
