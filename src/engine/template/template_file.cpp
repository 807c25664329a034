/*
 * Parses the text of a template with pugixml and turns offsets in that text into line numbers for
 * faults.
 */
#include "engine/template/template_file.hpp"

#include <algorithm>
#include <cctype>

namespace engine {

TemplateFile::TemplateFile(std::string name, std::string text) : name(std::move(name)), text(std::move(text)) {
  // The parameter has been moved from, so the member is read. load_buffer parses a copy, so
  // offsets keep fitting the unchanged text.
  const auto result = document.load_buffer(this->text.data(), this->text.size());
  if (!result) fault = TemplateFault{this->name, LineAt(result.offset), result.description()};
}

int TemplateFile::LineAt(ptrdiff_t offset) const {
  const auto end = text.begin() + std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(text.size()));
  return 1 + static_cast<int>(std::count(text.begin(), end, '\n'));
}

int TemplateFile::LineOf(pugi::xml_node node, std::string_view attribute) const {
  const size_t start = std::max<ptrdiff_t>(0, node.offset_debug()), end = std::min(text.find('>', start), text.size());
  // A match counts only with whitespace before it and an equals sign behind it, so "size" passes
  // over "fontsize".
  for (size_t at = text.find(attribute, start); at < end; at = text.find(attribute, at + 1)) {
    const size_t next = text.find_first_not_of(" \t\r\n", at + attribute.size());
    if (std::isspace(static_cast<unsigned char>(text[at - 1])) && next < end && text[next] == '=')
      return LineAt(static_cast<ptrdiff_t>(at));
  }
  return LineOf(node);
}

}  // namespace engine
