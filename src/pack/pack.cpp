/*
 * Turns the folder of assets into the files that clients load: archives of texts and tables, maps,
 * packages and an index of them. PackAssets reads sources into memory and hands each product to
 * Output::Make, which calls the function that makes it only if the sources have changed. What
 * later steps need travels in the note of a product, such as the folder of a map or the index
 * entry of a package, and so it is known even when nothing is made. The index follows all
 * packages, and Finish follows the index. RecordScore and DrawSketch turn a single file into a
 * sound or a picture without any Output.
 */
#include "pack/pack.hpp"

#include <algorithm>
#include <set>

#include <fmt/format.h>

#include "base/text.hpp"
#include "base/translations.hpp"
#include "battlefield/map/data/MapDataSet.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/content.hpp"
#include "engine/data/archive.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/files.hpp"
#include "engine/data/json.hpp"
#include "engine/models/model_library.hpp"
#include "net/json.hpp"
#include "pack/maps/map_maker.hpp"
#include "pack/maps/map_picture.hpp"
#include "pack/maps/tiles.hpp"
#include "pack/output.hpp"
#include "pack/sounds/sound.hpp"

namespace pack {
namespace {

namespace fs = std::filesystem;
using engine::Json;

constexpr const char* BUNDLES = "android/hd/";
constexpr std::string_view SCORE = ".score";

/// The files of a folder that end so, in the order of their names, which are relative to the assets.
Files ReadFolder(const fs::path& assets, const fs::path& folder, std::string_view ending = "", bool isDeep = true) {
  Files files;
  // A missing folder counts as an empty one.
  if (!fs::is_directory(assets / folder)) return files;
  for (fs::recursive_directory_iterator at(assets / folder), end; at != end; ++at) {
    if (at->is_directory() && !isDeep) at.disable_recursion_pending();
    const std::string name = at->path().filename();
    if (!at->is_regular_file() || !name.ends_with(ending) || name.starts_with('.')) continue;
    files.emplace_back(at->path().lexically_relative(assets), engine::ReadFile(at->path()));
  }
  // Directories are walked in no certain order. Without sorting, the digests in Output::Make and
  // the checksums of archives could differ for the same files.
  std::sort(files.begin(), files.end());
  return files;
}

std::string ToBytes(const kxio::Octets& octets) { return std::string(kxio::AsText(octets.Used())); }

// Texts.

using Translations = std::vector<base::Translation>;

/// All texts of some files, each key once. Those that come with the program are not sent.
class Book {
 public:
  void Add(const std::string& file, std::string_view text) {
    const auto translations = base::ReadTranslations(text, [&](int line, const std::string& fault) {
      throw PackError(fmt::format("{}:{}: {}", file, line, fault));
    });
    // Built-in texts still claim their keys, so that nobody defines them twice and CheckKeys finds
    // them. Their languages count too: a language that only they have gets its files.
    const bool isBuiltIn = file.starts_with("builtin/");
    for (const base::Translation& translation : translations) {
      const std::string place = fmt::format("{}:{}", file, translation.line);
      const auto [known, isNew] = _places.emplace(translation.key, place);
      if (!isNew) throw PackError(fmt::format("{}: {} is in {} already", place, translation.key, known->second));
      for (const auto& [language, words] : translation.texts) languages.insert(language);
      if (!isBuiltIn) sent.push_back(translation);
    }
  }
  bool Has(const std::string& key) const { return _places.contains(key); }

  Translations sent;
  std::set<std::string> languages;

 private:
  std::map<std::string, std::string> _places;
};

std::string ToCsv(const Translations& translations, std::string_view language) {
  std::string lines;
  for (const base::Translation& translation : translations) {
    // One text takes one line, so a line break within it is written as a backslash and an n.
    lines += translation.key + "," + base::Replace(translation.In(language), "\n", "\\n") + "\n";
  }
  return lines;
}

Output::Product PackTexts(const Files& sources) {
  Book book;
  for (const auto& [name, text] : sources) book.Add(name, text);
  Files files;
  for (const std::string& language : book.languages) {
    files.emplace_back(fmt::format("txt_client_{}.csv", language), ToCsv(book.sent, language));
    files.emplace_back(fmt::format("txt_data_{}.csv", language), "");  // clients read a second one on top
  }
  const std::string archive = engine::Pack(files);
  // The digest in the name gives changed texts a new file; Output::Finish then removes the old
  // one.
  return {{{fmt::format("data/{}_texts.zip", engine::Md5(archive)), archive}}, "", {}};
}

// Tables.

void LoadTables(const fs::path& assets, kx::ConfigSets& sets) {
  try {
    kx::ReadTables(assets / "tables", sets);
  } catch (const std::exception& error) {
    throw PackError(std::string("tables/") + error.what());
  }
}

Output::Product PackTables(const fs::path& assets, const Files& sources) {
  kx::ConfigSets sets;
  LoadTables(assets, sets);
  // The sources serve only to check the names here, as LoadTables has read the tables from the
  // disk itself. A file with a misspelt name stops the packing.
  for (const auto& [path, text] : sources) {
    if (!sets._mapTable.Contains(fs::path(path).stem().string())) throw PackError(path + ": there is no such table");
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
  // Makes no files, only warnings. Output keeps them in its record and repeats them while tables
  // and texts stay the same.
  Book book;
  for (const auto& [name, text] : texts) book.Add(name, text);
  Output::Product product;
  for (const auto& [path, text] : tables) {
    for (size_t at = text.find("\"##"); at != text.npos; at = text.find("\"##", at)) {
      // The key lies between the two hashes and the closing quote. In "##a.b" at position 0 the
      // next quote is at 6, which leaves 6 - 0 - 3 = 3 characters, a.b.
      const std::string key = text.substr(at + 3, text.find('"', at + 1) - at - 3);
      at += 3;
      if (!book.Has(key)) product.warnings.push_back(fmt::format("{}: there is no text {}", path, key));
    }
  }
  return product;
}

// Maps.

constexpr int SITUATION_SIDE = 1024, CAMPAIGN_HEIGHT = 640;
const std::string SITUATION = "situation-", CAMPAIGN = "campaign-";

/// What every battlefield needs to know of the ground: the terrain models, and who can pass where.
Files PackTerrain(const fs::path& assets) {
  kx::ConfigSets tables;
  LoadTables(assets, tables);
  std::string ways = "army type;path kind\n", passes = "path kind;passability type;pass\n";
  for (const auto& [id, type] : tables.GetConfig<kx::path::TCombatArmyType>().armyTypeMap) {
    // Army types with path type 0 get no line.
    if (type.pathType != 0) ways += fmt::format("{};{}\n", id, type.pathType);
  }
  for (const auto& effect : tables.GetConfig<kx::path::TMapTerrainEffect>()) {
    passes += fmt::format("{};{};{}\n", effect.pathType, effect.terrainType, effect.pass);
  }
  // The models come from the program and not from the assets. A change to them still has this made
  // again, because Output counts the digest of the program among the sources.
  return {{"tiles.bytes", ToBytes(kxio::Encode(Tiles::All().Set()))},
          {"army_path.csv", ways},
          {"path_passability.csv", passes}};
}

/// The packed map, its texts, and the pictures that other packages take up. Gives the folder where they lie.
std::string PackMap(const std::string& name, const std::string& path, const std::string& text, Output& output) {
  return output.Make("maps/" + name, {{path, text}}, [&] {
    const Sketch sketch = ReadSketch(path, name, text);
    const kx::path::MapDataSet map = MakeMap(sketch);
    Files languages;
    for (const std::string language : {"en", "tc"}) {
      languages.emplace_back(fmt::format("txt_{}_{}.csv", name, language), ToCsv(sketch.Texts(), language));
    }
    const Picture picture = DrawMap(map, Tiles::All().Set(), SITUATION_SIDE);
    // The middle strip of the square: 192 rows are left out above and 192 below, and 640 remain.
    const Picture middle = picture.Cut(0, (SITUATION_SIDE - CAMPAIGN_HEIGHT) / 2, SITUATION_SIDE, CAMPAIGN_HEIGHT);
    // The map and its texts must stay the first two, since the number of the folder is reckoned
    // from them. The pictures do not count in it.
    Files files = {{name + ".zip", engine::Pack(Files{{name + ".bytes", ToBytes(kxio::Encode(map))}})},
                   {"localization.zip", engine::Pack(languages)},
                   {SITUATION + name + ".png", picture.ToPng()},
                   {CAMPAIGN + name + ".png", middle.Shrink(2).ToPng()},
                   {CAMPAIGN + name + "_b.png", picture.Shrink(4).ToPng()}};
    // A number, as clients want it.
    const std::string folder = fmt::format("maps/{}/{}/", name, engine::Crc32(files[0].second + files[1].second));
    for (auto& [file, bytes] : files) file = folder + file;
    // The folder is the note, so PackAssets finds the pictures there whether or not the map was
    // made in this run.
    return Output::Product{files, folder, {}};
  });
}

// Packages.

/// One package of the index, of these files or of what is made from them.
Json PackPackage(const std::string& name, const Files& sources, Output& output,
                 const std::function<Files()>& make = {}) {
  // The index entry is stored as the note and parsed again below, so a package that was not made
  // anew still has its version, size and assets for PackIndex.
  const std::string note = output.Make("bundles/" + name, sources, [&] {
    // Without `make` the sources go into the archive as they are.
    const Files files = make ? make() : sources;
    const std::string archive = engine::Pack(files);
    Json package = {
        {"name", name}, {"version", engine::Crc32(archive)}, {"size", archive.size()}, {"assets", Json::array()}};
    for (const auto& [asset, bytes] : files) package["assets"].push_back(asset);
    return Output::Product{{{BUNDLES + name + ".kelbrin", archive}}, package.dump(), {}};
  });
  return engine::ParseJson(note);
}

// Writes for each package a line with name and version, one line for each asset and a closing
// mark. A package Map of version 7 begins with "#Package Map 7", then "-m tiles.bytes".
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
  // The text of the index is its own source. Sizes need not be in it: they come from the same
  // archives as the versions, which are checksums of them.
  output.Make("bundles", {{"index", index}}, [&] {
    const std::string folder = BUNDLES;
    return Output::Product{{{folder + "size_txt.kelbrin", sizes.dump(1)},
                            {folder + "index.txt", index},
                            {folder + "index.ver", engine::Md5(index)}},  // last: it makes the others known
                           "",
                           {}};
  });
}

/// Assets go by their file names, and only shared pieces of panels by their folder, too.
Files NameAssets(Files files, const std::string& folder) {
  std::set<std::string> names;
  for (auto& [name, bytes] : files) {
    const std::string path = name;
    const bool isPiece = name.starts_with(folder + "/pieces/");
    // In the folder panels, panels/pieces/a.xml becomes pieces/a.xml, while panels/b/c.xml becomes
    // c.xml.
    name = isPiece ? name.substr(folder.size() + 1) : fs::path(name).filename().string();
    // Files from different folders can end up with one name here. The message gives the path from
    // before, as the short name would not tell which file is meant.
    if (!names.insert(name).second)
      throw PackError(path + ": another file of the package " + folder + " has this name");
    if (!std::isalnum(static_cast<unsigned char>(name[0])) && name[0] != '_') {
      throw PackError(path + ": the name of an asset begins with a letter or a digit");
    }
  }
  return files;
}

/// Scores become recordings; everything else stays as it is.
Files RecordScores(Files files) {
  for (auto& [name, bytes] : files) {
    if (!name.ends_with(SCORE)) continue;
    bytes = ToOgg(PlayScore(ReadScore(name, bytes)));
    // Only the ending changes: a.score becomes a.ogg, and the index lists it under that name.
    name.replace(name.size() - SCORE.size(), SCORE.size(), ".ogg");
  }
  return files;
}

/// Every folder of models is a package, in which each model is written out as a file of its own.
std::vector<Json> PackModels(const fs::path& assets, Output& output) try {
  const Files sources = ReadFolder(assets, "models", ".xml");
  engine::ModelLibrary library;
  // The library takes in all files before anything is written out, and a ModelError from any step
  // leaves this function as a PackError.
  for (const auto& [path, text] : sources) library.Add(path, text);
  std::map<std::string, std::vector<std::string>> folders;
  // The folder right above the file names the package, however deep it lies: models/a/b.xml and
  // models/c/a/d.xml both go into a.
  for (const auto& [name, path] : library.Entries()) folders[fs::path(path).parent_path().filename()].push_back(name);

  std::vector<Json> packages;
  for (const auto& [folder, names] : folders) {
    // Each package has all model files as its sources, not just its own, so a change to one model
    // makes every package of models anew.
    packages.push_back(PackPackage(folder, sources, output, [&, &names = names] {
      Files files;
      for (const std::string& name : names) {
        files.emplace_back(name + std::string(engine::ModelLibrary::Ending), library.WriteOut(name));
      }
      return NameAssets(std::move(files), folder);
    }));
  }
  return packages;
} catch (const engine::ModelError& error) {
  throw PackError(error.what());
}

}  // namespace

std::string RecordScore(const fs::path& file) { return ToOgg(PlayScore(ReadScore(file, engine::ReadFile(file)))); }

std::string DrawSketch(const fs::path& file) {
  const Sketch sketch = ReadSketch(file, file.stem(), engine::ReadFile(file));
  // The map is drawn from its encoded bytes, so the picture shows what a reader of the packed map
  // gets.
  const kxio::Octets bytes = kxio::Encode(MakeMap(sketch));
  return DrawMap(kxio::Decode<kx::path::MapDataSet>(bytes.Used()), Tiles::All().Set(), SITUATION_SIDE).ToPng();
}

Packed PackAssets(const fs::path& assets, const fs::path& folder) {
  Output output(folder);

  // Only the top level of builtin is read. The paths keep their beginning "builtin/", by which
  // Book knows these texts.
  Files texts = ReadFolder(assets, "builtin", "texts.txt", false);
  for (auto& file : ReadFolder(assets, "texts", ".txt")) texts.push_back(std::move(file));
  const Files tables = ReadFolder(assets, "tables", ".json");
  output.Make("texts", texts, [&] { return PackTexts(texts); });
  output.Make("tables", tables, [&] { return PackTables(assets, tables); });

  // Sorted by name, which gives the index the same order in each run.
  std::map<std::string, Files> packages;
  for (const auto& [path, text] : ReadFolder(assets, "maps", ".txt")) {
    const std::string made = PackMap(fs::path(path).stem(), path, text, output);
    // These are read from the output folder, not from the assets; PackMap has to come first, as it
    // writes them there. Situation pictures go into one package and both campaign pictures into
    // the other.
    for (auto& picture : ReadFolder(folder, made, ".png")) {
      const bool isSituation = fs::path(picture.first).filename().string().starts_with(SITUATION);
      packages[isSituation ? "SituationMap" : "icon_campaign"].push_back(std::move(picture));
    }
  }

  // A missing text can come from a change on either side, so tables and texts together are the
  // sources of this check.
  Files both = tables;
  both.insert(both.end(), texts.begin(), texts.end());
  output.Make("keys", both, [&] { return CheckKeys(tables, texts); });

  for (const char* kind : {"icons", "sounds"}) {
    if (!fs::is_directory(assets / kind)) continue;
    for (const auto& entry : fs::directory_iterator(assets / kind)) {
      if (!entry.is_directory()) continue;
      // Folders of the same name under icons and sounds share one package, and a folder
      // icon_campaign joins the pictures of the maps.
      Files& files = packages[entry.path().filename()];
      for (auto& file : ReadFolder(assets, entry.path().lexically_relative(assets))) files.push_back(std::move(file));
    }
  }
  std::vector<Json> index = {PackPackage("Panels", NameAssets(ReadFolder(assets, "panels", ".xml"), "panels"), output),
                             PackPackage("Map", tables, output, [&] { return PackTerrain(assets); })};
  for (Json& package : PackModels(assets, output)) index.push_back(std::move(package));
  for (auto& [name, files] : packages) {
    // Names are checked outside of the function for Make, so a clash is reported in every run.
    // Scores are played inside of it, only when the sources have changed.
    const Files sources = NameAssets(std::move(files), name);
    index.push_back(PackPackage(name, sources, output, [&] { return RecordScores(sources); }));
  }
  // By now all packages are written, so the new index names nothing that is still to come. Files
  // of earlier runs go only afterwards, in Finish.
  PackIndex(index, output);
  return output.Finish();
}

}  // namespace pack
