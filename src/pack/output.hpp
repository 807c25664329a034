#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "pack/packed.hpp"

namespace pack {

/// Files in memory: names and bytes.
using Files = std::vector<std::pair<std::string, std::string>>;

/// The folder of what was made. It remembers from what, and makes nothing twice.
class Output {
 public:
  /// A thing to make: one or more files, and what others want to know of them.
  struct Product {
    Files files;  ///< by path below the folder
    std::string note;
    std::vector<std::string> warnings;
  };

  explicit Output(std::filesystem::path folder);

  /// Makes a product unless these very `sources` made it before. Gives its note.
  std::string Make(const std::string& name, const Files& sources, const std::function<Product()>& make);

  /// Removes what was not asked for this time.
  Packed Finish();

 private:
  struct Record {
    std::string from;  ///< the digest of the sources
    std::vector<std::string> files;
    std::string note;
    std::vector<std::string> warnings;
  };

  bool IsThere(const Record& record) const;

  const std::filesystem::path _folder;
  std::map<std::string, Record> _before, _now;
  Packed _packed;
};

}  // namespace pack
