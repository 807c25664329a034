#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Something in a model's text that makes no sense. It reads "file:line: what".
class ModelError : public std::runtime_error {
 public:
  ModelError(std::string_view place, std::string_view what)
      : std::runtime_error(std::string(place) + ": " + std::string(what)) {}
};

/// The models as people write them (assets/models/README.md). It writes each out as a text that stands by itself,
/// without pieces, formulas and names of colours, which is what clients download and build.
class ModelLibrary {
 public:
  /// Of the files that hold a model written out.
  static constexpr std::string_view Ending = ".model";
  /// The attribute that tells where an element was written.
  static constexpr const char* Place = "writtenAt";

  ModelLibrary();
  /// All files in a folder and below it. Throws ModelError.
  explicit ModelLibrary(const std::filesystem::path& folder);
  ~ModelLibrary();

  /// Takes up the colours, pieces and models of a file. Throws ModelError.
  void Add(const std::string& file, std::string_view text);

  struct Entry {
    std::string name, file;
  };
  /// In the order in which they were written.
  const std::vector<Entry>& Entries() const { return _entries; }
  bool Has(std::string_view name) const;
  /// Throws ModelError.
  std::string WriteOut(std::string_view name) const;

 private:
  class Shelf;

  std::unique_ptr<Shelf> _shelf;
  std::vector<Entry> _entries;
};

}  // namespace engine
