#pragma once

#include <optional>
#include <pugixml.hpp>
#include <string>

#include "engine/template/templates.hpp"

namespace engine {

/// An XML file of templates, with its lines.
struct TemplateFile {
  TemplateFile(std::string name, std::string text);

  int LineAt(ptrdiff_t offset) const;
  int LineOf(pugi::xml_node node) const { return LineAt(node.offset_debug()); }
  /// Where an attribute stands, which may be some lines below its element.
  int LineOf(pugi::xml_node node, std::string_view attribute) const;

  std::string name, text;
  pugi::xml_document document;
  std::optional<TemplateFault> fault;  // it is no XML
};

}  // namespace engine
