#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "engine/core.hpp"

namespace engine {

/// Something in a template that makes no sense: told with its place, and left out.
struct TemplateFault {
  std::string file;
  int line = 0;
  std::string text;

  std::string Print() const { return file + ":" + std::to_string(line) + ": " + text; }
};

/// The panels and pieces drawn in assets/panels, as inert object trees to be read and copied. Each file is read once.
class Templates {
 public:
  explicit Templates(World&) {}

  /// Where assets lie; "assets" from the start. The same for every world.
  static void SetFolder(std::filesystem::path assets);
  static const std::filesystem::path& Folder();
  /// Panels and pieces from elsewhere, by file name: "panelTip.xml", "pieces/Window.xml". They take the place of those
  /// in the folder with the same names, from now on.
  static void SetDownloaded(std::map<std::string, std::string, std::less<>> files);

  /// Whether what panels hold as samples is read, too: for previews and checks, never in the game.
  bool withSamples = false;

  /// By file name; a folder before it, an ending behind it and other capitals do no harm. None when there is no such
  /// file, or nothing in it can be used.
  Ref<Object> Find(std::string_view name);
  /// The same, but throws when there is none.
  Ref<Object> Get(std::string_view name);
  /// From the text of a template, for tests and tools. Its literals are no samples.
  Ref<Object> Read(const std::string& xml, const std::string& name, std::vector<TemplateFault>* faults = nullptr);

  /// Every panel file, without the shared pieces.
  static std::vector<std::string> Names();
  /// Reads the panels in a folder of assets/panels, or all with the shared pieces, and gives what is wrong in them:
  /// unknown names of elements, fields, handlers, classes, sprites, styles and texts, and fields that a class expects
  /// bound and the panel lacks; also frames that touches go through, and texts and groups without room on a screen of
  /// 4:3, 16:9 or 19:9. The classes that panels name must be part of the program.
  static std::vector<TemplateFault> Check(std::string_view folder = {});

 private:
  friend class TemplateReader;
  /// The downloaded text of a piece, if there is one.
  static const std::string* FindDownloaded(const std::string& file);

  std::map<std::string, Ref<Object>, std::less<>> _known;
  /// What those are made for: the versions of the downloaded files and of the texts, and the width of the screen.
  std::tuple<int, int, float> _basis;
};

/// A copy of a template below `parent`, named after it.
Ref<Object> Open(std::string_view templateName, Ref<Object> parent = {});

}  // namespace engine
