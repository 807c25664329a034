/*
 * Finds panels by name, has TemplateReader build them below the world's shelf and keeps the trees
 * for copying. A request goes from the trees already built to the listed files, and only when both
 * fail are the folders gone through again. Downloaded files take precedence over files of the same
 * name on disk. Kept trees hold for one basis of versions and screen width; when it changes, the
 * next Find destroys them. Check takes a separate path that builds each file for several screen
 * sizes and keeps nothing.
 */
#include "engine/template/templates.hpp"

#include <algorithm>
#include <optional>
#include <utility>

#include "base/text.hpp"
#include "engine/data/files.hpp"
#include "engine/template/reader.hpp"
#include "engine/ui/panel.hpp"
#include "engine/ui/screen.hpp"
#include "engine/ui/texts.hpp"

namespace engine {
namespace {

namespace fs = std::filesystem;
using Samples = TemplateReader::Samples;

fs::path& TheFolder() {
  static fs::path folder = "assets";
  return folder;
}

// The version grows with each SetDownloaded, which is how Find notices that its trees and listing
// are out of date.
struct Downloaded {
  std::map<std::string, std::string, std::less<>> files;
  int version = 0;
};
Downloaded& TheDownloaded() {
  static auto& downloaded = PerWorld<Downloaded>();
  return downloaded;
}

/// Where a panel's text is.
struct Source {
  std::string path;
  // Null means that the file at the path is read. Otherwise this points into the downloaded map
  // and dies when that is replaced; Find clears the listing on a new version before it looks
  // there.
  const std::string* downloaded = nullptr;

  TemplateFile Read() const {
    if (downloaded) return TemplateFile(path, *downloaded);
    return TemplateFile(path, ReadFile(path));
  }
};

/// The panels of a folder, with those in folders below it, but for the shared pieces.
std::vector<fs::path> Paths(const fs::path& folder) {
  std::vector<fs::path> paths;
  std::error_code error;
  // With an error code the iterator doesn't throw: a folder that can't be read ends the loop, and
  // what was found so far is still returned.
  for (fs::recursive_directory_iterator at(folder, error), end; !error && at != end; at.increment(error)) {
    // Only folders met on the way are tested, not the starting one, so Check can still list the
    // pieces by starting in their folder.
    if (at->is_directory() && at->path().filename() == "pieces") at.disable_recursion_pending();
    if (at->path().extension() == ".xml") paths.push_back(at->path());
  }
  if (error) Log::Error("The panels can't be listed: {}: {}", folder.string(), error.message());
  // Directory order is unspecified. Sorting decides which of two files with one name comes first,
  // and so which one Files keeps.
  std::ranges::sort(paths);
  return paths;
}

/// The same by name.
std::map<std::string, Source> Files(const fs::path& folder) {
  std::map<std::string, Source> files;
  // emplace leaves an existing entry alone, so the first path in sorted order wins.
  for (const auto& path : Paths(folder)) files.emplace(path.stem().string(), Source{path.string()});
  return files;
}

/// Panels are asked for without their folder and in any case, so of two with one name only one would ever be shown.
std::vector<TemplateFault> NamesTakenTwice(const fs::path& folder) {
  std::vector<TemplateFault> faults;
  std::map<std::string, std::string> takers;
  for (const auto& path : Paths(folder)) {
    // With "a/Shop.xml" and "b/shop.xml" both become "shop"; the second isn't inserted and is
    // reported with the path of the first.
    const auto [taker, isNew] = takers.emplace(ToLower(path.stem().string()), path.string());
    if (!isNew) faults.push_back({path.string(), 1, "has the name of " + taker->second});
  }
  return faults;
}

/// All panels there are.
std::map<std::string, Source> Files() {
  auto files = Files(TheFolder() / "panels");
  for (const auto& [file, text] : TheDownloaded().files) {
    // Assignment replaces the entry from the folder, whereas emplace would keep it.
    if (!file.starts_with("pieces/")) files[fs::path(file).stem()] = {file, &text};
  }
  return files;
}

/// The same as they were when somebody last asked for one that wasn't among them: going through the folders takes time.
std::map<std::string, Source>& ListedFiles() {
  static auto& files = PerWorld<std::map<std::string, Source>>();
  return files;
}

/// A panel is found without its folder and ending, and in any case.
std::optional<std::pair<std::string, Source>> FindListed(std::string_view wanted) {
  const auto& files = ListedFiles();
  // "ui/Shop.xml" gives the name "Shop.xml" and the stem "Shop". Without a slash rfind gives npos,
  // and adding 1 wraps to 0, so the whole text is taken.
  const std::string name(wanted.substr(wanted.rfind('/') + 1)), stem = name.substr(0, name.rfind('.'));
  // The whole name is tried first because a listed name may hold a dot itself: "shop.v2" would
  // otherwise be cut to "shop".
  auto file = files.find(name);
  if (file == files.end()) file = files.find(stem);
  if (file == files.end())
    file = std::ranges::find_if(files, [&](auto& f) { return EqualsIgnoringCase(f.first, stem); });
  if (file == files.end()) return {};
  return *file;
}

}  // namespace

void Templates::SetFolder(fs::path assets) {
  TheFolder() = std::move(assets);
  ListedFiles().clear();
  TemplateReader::ForgetPieces();
}

const fs::path& Templates::Folder() { return TheFolder(); }

void Templates::SetDownloaded(std::map<std::string, std::string, std::less<>> files) {
  TheDownloaded() = {std::move(files), TheDownloaded().version + 1};
  TemplateReader::ForgetPieces();
}

const std::string* Templates::FindDownloaded(const std::string& file) {
  const auto found = TheDownloaded().files.find(file);
  return found == TheDownloaded().files.end() ? nullptr : &found->second;
}

// The tree isn't kept in _known, so each call builds a new one. Faults are logged and also
// appended to the caller's list, whose earlier entries stay.
Ref<Object> Templates::Read(const std::string& xml, const std::string& name, std::vector<TemplateFault>* faults) {
  std::vector<TemplateFault> found;
  const auto root = TemplateReader(found, withSamples ? Samples::Shown : Samples::Hidden)
                        .Build(name, TemplateFile(name, xml), World::Current().Shelf());
  for (auto& fault : found) Log::Warning("Faulty template {}", fault.Print());
  if (faults) faults->insert(faults->end(), found.begin(), found.end());
  return root;
}

Ref<Object> Templates::Find(std::string_view wanted) {
  const std::tuple basis(TheDownloaded().version, Texts::Version(), World::Current().Service<Screen>().Width());
  // The new basis is stored and the old one compared in one step, so the clearing happens once per
  // change.
  if (std::exchange(_basis, basis) != basis) {
    ListedFiles().clear();
    // One root may stand here under several spellings, and names without a panel stand here with
    // null.
    for (const auto& [name, root] : std::exchange(_known, {})) {
      if (root) root->Destroy();
    }
  }
  // A null entry counts as known, too: a name that wasn't found isn't searched for again until the
  // basis changes.
  if (const auto known = _known.find(wanted); known != _known.end()) return known->second;
  auto file = FindListed(wanted);
  if (!file) {
    // The listing may be empty or older than the file, so it is renewed once before the name is
    // given up.
    ListedFiles() = Files();
    file = FindListed(wanted);
  }
  Ref<Object> root;
  if (file) {
    // Under another spelling it may be here already.
    const auto known = _known.find(file->first);
    if (known != _known.end()) {
      root = known->second;
    } else {
      std::vector<TemplateFault> faults;
      const Samples samples = withSamples ? Samples::Shown : Samples::Dropped;
      Guard(file->second.path, [&] {
        root = TemplateReader(faults, samples).Build(file->first, file->second.Read(), World::Current().Shelf());
      });
      for (auto& fault : faults) Log::Warning("Faulty template {}", fault.Print());
      // Null is stored as well, so a file that yields nothing isn't read at each request.
      _known[file->first] = root;
    }
  }
  // The spelling asked for gets its own entry, so "ui/shop.xml" and "Shop" lead to the same root
  // and the next request needs no search.
  return _known[std::string(wanted)] = root;
}

Ref<Object> Templates::Get(std::string_view wanted) {
  if (const auto found = Find(wanted)) return found;
  throw std::invalid_argument("There is no panel \"" + std::string(wanted) + "\"");
}

std::vector<std::string> Templates::Names() {
  std::vector<std::string> names;
  for (auto& [name, source] : Files()) names.push_back(name);
  return names;
}

std::vector<TemplateFault> Templates::Check(std::string_view folder) {
  auto faults = NamesTakenTwice(TheFolder() / "panels" / folder);
  // Pieces are kept once read, so without this the check could judge their earlier content.
  TemplateReader::ForgetPieces();
  Screen& screen = World::Current().Service<Screen>();
  const auto check = [&](const std::string& name, const TemplateFile& file) {
    const std::pair<int, int> sizes[] = {{1280, 720}, {1024, 768}, {1520, 720}};
    for (auto [width, height] : sizes) {
      screen.SetSize(width, height);
      std::vector<TemplateFault> found;
      TemplateReader reader(found, Samples::Shown);
      const auto root = reader.Build(name, file, World::Current().Shelf());
      if (root) reader.CheckTouches(*root);
      // This has to stand between the checks: faults from building and touches are kept from the
      // first size only, while those of CheckRoom, added below, are kept for each size.
      if (width != sizes[0].first) found.clear();  // names are the same on every screen
      if (root) {
        reader.CheckRoom(*root, fmt::format("{} x {}", width, height));
        root->Destroy();
      }
      faults.insert(faults.end(), found.begin(), found.end());
    }
  };
  // This overload lists the folder alone, so downloaded panels aren't checked.
  for (auto& [name, source] : Files(TheFolder() / "panels" / folder)) {
    Guard(source.path, [&] { check(name, source.Read()); });
  }
  if (folder.empty()) {
    std::ranges::copy(NamesTakenTwice(TheFolder() / "panels" / "pieces"), std::back_inserter(faults));
    for (auto& [name, source] : Files(TheFolder() / "panels" / "pieces")) {
      // A piece is checked through a document that does nothing but use it: "Window" becomes
      // "<Window/>".
      check(name, TemplateFile(source.path, "<" + name + "/>"));
    }
  }
  screen.SetSize(1280, 720);
  return faults;
}

Ref<Object> Open(std::string_view templateName, Ref<Object> parent) {
  // The kept tree is only copied, so later calls start from the same state. Get throws for an
  // unknown name, so no null is copied.
  return Object::Copy(World::Current().Service<Templates>().Get(templateName), parent);
}

}  // namespace engine
