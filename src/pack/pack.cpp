#include "pack/pack.hpp"

#include <algorithm>
#include <set>

#include <fmt/format.h>

#include "base/text.hpp"
#include "base/translations.hpp"
#include "battlefield/map/MapDataSet.hpp"
#include "config/content.hpp"
#include "engine/data/archive.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/files.hpp"
#include "engine/data/json.hpp"
#include "net/json.hpp"
#include "pack/output.hpp"

namespace pack {
namespace {

namespace fs = std::filesystem;
using engine::Json;

constexpr const char* BUNDLES = "android/hd/";

/// The files of a folder that end so, in the order of their names, which are relative to the assets.
Files ReadFolder(const fs::path& assets, const fs::path& folder, std::string_view ending = "", bool isDeep = true) {
  Files files;
  if (!fs::is_directory(assets / folder)) return files;
  for (fs::recursive_directory_iterator at(assets / folder), end; at != end; ++at) {
    if (at->is_directory() && !isDeep) at.disable_recursion_pending();
    const std::string name = at->path().filename();
    if (!at->is_regular_file() || !name.ends_with(ending) || name.starts_with('.')) continue;
    files.emplace_back(at->path().lexically_relative(assets), engine::ReadFile(at->path()));
  }
  std::sort(files.begin(), files.end());
  return files;
}

std::string ToBytes(const kxio::Octets& octets) {
  const auto bytes = octets.Used();
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// Texts.

/// All texts of some files, each key once. Those that come with the program are not sent, those of the tables apart.
class Book {
 public:
  using Translations = std::vector<base::Translation>;

  void Add(const std::string& file, std::string_view text) {
    const auto translations = base::ReadTranslations(text, [&](int line, const std::string& fault) {
      throw PackError(fmt::format("{}:{}: {}", file, line, fault));
    });
    Translations& shelf = file.starts_with("builtin/") ? _core : file.starts_with("texts/tables/") ? data : client;
    for (const base::Translation& translation : translations) {
      const std::string place = fmt::format("{}:{}", file, translation.line);
      const auto [known, isNew] = _places.emplace(translation.key, place);
      if (!isNew) throw PackError(fmt::format("{}: {} is in {} already", place, translation.key, known->second));
      for (const auto& [language, words] : translation.texts) languages.insert(language);
      shelf.push_back(translation);
    }
  }
  bool Has(const std::string& key) const { return _places.contains(key); }

  Translations client, data;
  std::set<std::string> languages;

 private:
  Translations _core;
  std::map<std::string, std::string> _places;
};

std::string ToCsv(const Book::Translations& translations, std::string_view language) {
  std::string lines;
  for (const base::Translation& translation : translations) {
    lines += translation.key + "," + base::Replace(translation.In(language), "\n", "\\n") + "\n";
  }
  return lines;
}

Output::Product PackTexts(const Files& sources) {
  Book book;
  for (const auto& [name, text] : sources) book.Add(name, text);
  Files files;
  for (const std::string& language : book.languages) {
    files.emplace_back(fmt::format("txt_client_{}.csv", language), ToCsv(book.client, language));
    files.emplace_back(fmt::format("txt_data_{}.csv", language), ToCsv(book.data, language));
  }
  const std::string archive = engine::Pack(files);
  return {{{fmt::format("data/{}_texts.zip", engine::Md5(archive)), archive}}, "", {}};
}

// Tables.

Output::Product PackTables(const fs::path& assets, const Files& sources) {
  kx::ConfigSets sets;
  for (const auto& [path, text] : sources) {
    if (!sets._mapTable.Contains(fs::path(path).stem().string())) throw PackError(path + ": there is no such table");
  }
  try {
    kx::ReadTables(assets / "tables", sets);
  } catch (const std::exception& error) {
    throw PackError(std::string("tables/") + error.what());
  }
  Files files;
  for (const auto& [name, table] : sets._mapTable) {
    kxio::Octets bytes;
    kxio::Write(table.GetType(), table.Get(), bytes);
    files.emplace_back(name, ToBytes(bytes));
  }
  const std::string archive = engine::Pack(files);
  return {{{fmt::format("data/{}_tables.zip", engine::Md5(archive)), archive}}, "", {}};
}

/// The keys that tables name and nobody has written a text for.
Output::Product CheckKeys(const Files& tables, const Files& texts) {
  Book book;
  for (const auto& [name, text] : texts) book.Add(name, text);
  Output::Product product;
  for (const auto& [path, text] : tables) {
    for (size_t at = text.find("\"##"); at != text.npos; at = text.find("\"##", at)) {
      const std::string key = text.substr(at + 3, text.find('"', at + 1) - at - 3);
      at += 3;
      if (!book.Has(key)) product.warnings.push_back(fmt::format("{}: there is no text {}", path, key));
    }
  }
  return product;
}

// Maps.

void PackMap(const std::string& name, const Files& sources, Output& output) {
  output.Make("maps/" + name, sources, [&] {
    Files files;
    for (const auto& [path, text] : sources) {
      if (path.ends_with(".json")) {
        kx::path::MapDataSet map;
        try {
          kxio::ReadJson(kxio::TypeOf<kx::path::MapDataSet>(), &map, std::string_view(text));
        } catch (const std::exception& error) {
          throw PackError(path + error.what());
        }
        files.emplace_back(name + ".zip", engine::Pack(Files{{name + ".bytes", ToBytes(kxio::Encode(map))}}));
      } else {
        Book book;
        book.Add(path, text);
        Files languages;
        for (const std::string& language : book.languages) {
          languages.emplace_back(fmt::format("txt_{}_{}.csv", name, language), ToCsv(book.client, language));
        }
        files.emplace_back("localization.zip", engine::Pack(languages));
      }
    }
    // A number, as clients want it.
    std::string all;
    for (const auto& [file, bytes] : files) all += bytes;
    const std::string folder = fmt::format("maps/{}/{}/", name, engine::Crc32(all));
    for (auto& [file, bytes] : files) file = folder + file;
    return Output::Product{files, "", {}};
  });
}

// Packages.

/// One package of the index.
Json PackPackage(const std::string& name, const Files& sources, Output& output) {
  const std::string note = output.Make("bundles/" + name, sources, [&] {
    const std::string archive = engine::Pack(sources);
    Json package = {{"name", name}, {"version", engine::Crc32(archive)}, {"size", archive.size()}, {"assets", Json::array()}};
    for (const auto& [asset, bytes] : sources) package["assets"].push_back(asset);
    return Output::Product{{{BUNDLES + name + ".kelbrin", archive}}, package.dump(), {}};
  });
  return engine::ParseJson(note);
}

void PackIndex(const std::vector<Json>& packages, Output& output) {
  std::string index;
  Json sizes = Json::array();
  for (const Json& package : packages) {
    const auto name = package.at("name").get<std::string>();
    index += fmt::format("#Package {} {}\n", name, package.at("version").get<uint32_t>());
    for (const auto& asset : package.at("assets")) index += "-m " + asset.get<std::string>() + "\n";
    index += "##\n";
    sizes.push_back({{"packageName", name}, {"size", package.at("size")}});
  }
  output.Make("bundles", {{"index", index}}, [&] {
    const std::string folder = BUNDLES;
    return Output::Product{{{folder + "size_txt.kelbrin", sizes.dump(1)},
                            {folder + "index.txt", index},
                            {folder + "index.ver", engine::Md5(index)}},  // last: it makes the others known
                           "", {}};
  });
}

/// Assets go by their file names, and only shared pieces of panels by their folder, too.
Files NameAssets(Files files, const std::string& folder) {
  std::set<std::string> names;
  for (auto& [name, bytes] : files) {
    const std::string path = name;
    const bool isPiece = name.starts_with(folder + "/pieces/");
    name = isPiece ? name.substr(folder.size() + 1) : fs::path(name).filename().string();
    if (!names.insert(name).second) throw PackError(path + ": another file of the package " + folder + " has this name");
    if (!std::isalnum(static_cast<unsigned char>(name[0])) && name[0] != '_') {
      throw PackError(path + ": the name of an asset begins with a letter or a digit");
    }
  }
  return files;
}

}  // namespace

Packed PackAssets(const fs::path& assets, const fs::path& folder) {
  Output output(folder);

  Files texts = ReadFolder(assets, "builtin", "texts.txt", false);
  for (auto& file : ReadFolder(assets, "texts", ".txt")) texts.push_back(std::move(file));
  const Files tables = ReadFolder(assets, "tables", ".json");
  output.Make("texts", texts, [&] { return PackTexts(texts); });
  output.Make("tables", tables, [&] { return PackTables(assets, tables); });

  std::map<std::string, Files> maps;
  Files allTexts = texts;
  for (auto& file : ReadFolder(assets, "maps")) {
    if (file.first.ends_with(".txt")) allTexts.push_back(file);
    maps[fs::path(file.first).stem()].push_back(std::move(file));
  }
  for (const auto& [name, files] : maps) PackMap(name, files, output);

  Files both = tables;
  both.insert(both.end(), allTexts.begin(), allTexts.end());
  output.Make("keys", both, [&] { return CheckKeys(tables, allTexts); });

  std::vector<Json> packages;
  packages.push_back(PackPackage("Panels", NameAssets(ReadFolder(assets, "panels", ".xml"), "panels"), output));
  for (const char* kind : {"icons", "models", "sounds"}) {
    if (!fs::is_directory(assets / kind)) continue;
    std::set<fs::path> folders;
    for (const auto& entry : fs::directory_iterator(assets / kind)) {
      if (entry.is_directory()) folders.insert(entry.path().lexically_relative(assets));
    }
    for (const fs::path& package : folders) {
      packages.push_back(PackPackage(package.filename(), NameAssets(ReadFolder(assets, package), package.filename()), output));
    }
  }
  PackIndex(packages, output);
  return output.Finish();
}

}  // namespace pack
