/*
 * Gathers colours, pieces and models from XML files and writes a model out as plain XML. Add
 * parses a file, marks its elements with their lines and lets the Shelf take up what stands at the
 * top. The work of expanding waits until WriteOut, where Shelf::Copy goes down the model and
 * resolves conditions, rounds, formulas, colours and pieces against the Surroundings of each
 * element. Pieces and colours are looked up just then, so a model may use some from a file that is
 * added after its own.
 */
#include "engine/models/model_library.hpp"

#include <algorithm>
#include <cmath>
#include <deque>
#include <functional>
#include <pugixml.hpp>
#include <set>
#include <sstream>

#include <fmt/format.h>

#include "base/text.hpp"
#include "engine/data/files.hpp"
#include "engine/models/formula.hpp"

namespace engine {
namespace {

using pugi::xml_attribute;
using pugi::xml_node;

// Stops a piece that holds itself, directly or through others, from expanding without end.
constexpr int DEEPEST_PIECE = 30;
constexpr int LONGEST_RANGE = 1000;

/// What the builder of models knows by itself.
const std::set<std::string_view> BUILT_IN_ELEMENTS = {"Group",   "Part", "Component", "Clip",     "Move", "Turn",
                                                      "Grow",    "Box",  "Ball",      "Cylinder", "Rod",  "Pulled",
                                                      "Profile", "Body", "Turned",    "Disc",     "Plate"};

using Parameters = std::map<std::string, std::string, std::less<>>;

/// Where an element stands: what names mean there, and what belongs in the place of "<Children/>".
struct Surroundings {
  Parameters parameters;
  // Where the piece was used, or null in the model itself. It points into the stack of the calls
  // that are writing the piece, so Surroundings with a user mustn't outlive them.
  const Surroundings* user = nullptr;
  // The element that used the piece; its children take the place of "<Children/>".
  xml_node use;
  int depth = 0;
};

// Reads the mark that MarkPlaces left, so the elements must be marked before anything can be
// refused.
[[noreturn]] void Refuse(xml_node node, std::string_view what) {
  throw ModelError(node.attribute(ModelLibrary::Place).value(), what);
}

// Attributes that are neither lists of an "Each" nor parameters of a piece.
bool IsBookkeeping(xml_attribute attribute) {
  const std::string_view name = attribute.name();
  return name == ModelLibrary::Place || name == "if";
}

/// Notes at each element where it was written.
void MarkPlaces(xml_node root, const std::string& file, std::string_view text) {
  int line = 1;
  ptrdiff_t counted = 0;
  // Visits the nodes in the order of the text, so each count of line breaks goes on from the last
  // and no stretch is counted twice.
  const auto mark = [&](const auto& self, xml_node node) -> void {
    // Pugixml gives -1 when it knows no offset. The lower bound then keeps the line of the node
    // before, and the count never runs backwards.
    const ptrdiff_t offset = std::clamp<ptrdiff_t>(node.offset_debug(), counted, std::ssize(text));
    line += static_cast<int>(std::count(text.begin() + counted, text.begin() + offset, '\n'));
    counted = offset;
    node.append_attribute(ModelLibrary::Place) = fmt::format("{}:{}", file, line).c_str();
    for (const xml_node child : node.children()) self(self, child);
  };
  mark(mark, root);
}

/// A parameter as it stands, or else the result of a formula.
std::string Evaluate(std::string_view formula, const Parameters& parameters) {
  // Comes first so that a parameter can hold text: {c} with c as "red" gives "red", while {c*2}
  // has to be a number and is refused.
  if (const auto found = parameters.find(formula); found != parameters.end()) return found->second;
  const double value = Calculate(formula, [&](std::string_view name) {
    const auto found = parameters.find(name);
    if (found == parameters.end()) throw std::invalid_argument(fmt::format("there is no parameter \"{}\"", name));
    const auto number = base::TryParse<double>(found->second);
    if (!number) throw std::invalid_argument(fmt::format("{} is \"{}\", which is no number", name, found->second));
    return *number;
  });
  // Rounds to three decimals and writes six significant digits, so 1/3 becomes 0.333 and 1234.5678
  // becomes 1234.57.
  return fmt::format("{:g}", std::round(value * 1000) / 1000 + 0.0);  // the sum turns -0 into 0
}

/// The value of an attribute with everything in braces worked out.
std::string FillIn(xml_node node, xml_attribute attribute, const Parameters& parameters) {
  std::string result;
  std::string_view rest = attribute.value();
  try {
    for (size_t open; (open = rest.find('{')) != rest.npos;) {
      const size_t close = rest.find('}', open);
      if (close == rest.npos) throw std::invalid_argument("a brace isn't closed");
      result.append(rest.substr(0, open)).append(Evaluate(rest.substr(open + 1, close - open - 1), parameters));
      rest.remove_prefix(close + 1);
    }
  } catch (const std::invalid_argument& error) {
    Refuse(node, fmt::format("{}=\"{}\": {}", attribute.name(), attribute.value(), error.what()));
  }
  return result.append(rest);
}

// A condition that comes out empty or as 0 drops the element, so if="{level>1}" works, and so does
// a parameter left empty.
bool IsWanted(xml_node node, const Parameters& parameters) {
  const xml_attribute condition = node.attribute("if");
  if (!condition) return true;
  const std::string value = FillIn(node, condition, parameters);
  return !value.empty() && value != "0";
}

/// "a b c", or "1..3".
std::vector<std::string> ListValues(xml_node node, const std::string& text) {
  const size_t dots = text.find("..");
  if (dots == text.npos) return base::SplitFilled(text, " ");
  // The difference is taken in 64 bits, as two ints far apart would overflow. The loop below
  // counts in 64 bits too, so that it can pass the greatest int and end.
  const auto first = base::TryParse<int>(text.substr(0, dots)), last = base::TryParse<int>(text.substr(dots + 2));
  if (!first || !last || int64_t{*last} - *first > LONGEST_RANGE) {
    Refuse(node, fmt::format("\"{}\" is no range of up to {} whole numbers", text, LONGEST_RANGE));
  }
  std::vector<std::string> values;
  // A range that falls, such as "3..1", gives no values.
  for (int64_t value = *first; value <= *last; ++value) values.push_back(std::to_string(value));
  return values;
}

/// Calls `visit` for each round of an "Each", whose lists go side by side.
void ForEachRound(xml_node each, const Surroundings& outer, const std::function<void(const Surroundings&)>& visit) {
  std::map<std::string, std::vector<std::string>> lists;
  for (const xml_attribute list : each.attributes()) {
    if (!IsBookkeeping(list)) lists[list.name()] = ListValues(each, FillIn(each, list, outer.parameters));
  }
  const size_t rounds = lists.empty() ? 0 : lists.begin()->second.size();
  if (std::ranges::any_of(lists, [&](auto& list) { return list.second.size() != rounds; })) {
    Refuse(each, "the lists aren't of one length");
  }
  Surroundings inner = outer;
  for (size_t round = 0; round < rounds; ++round) {
    // One copy serves all rounds, since each round overwrites every list's name.
    for (const auto& [name, values] : lists) inner.parameters[name] = values[round];
    visit(inner);
  }
}

}  // namespace

// Holds what was taken up from the files. Its pieces and models are handles into its documents, so
// these must stay as long as the shelf.
class ModelLibrary::Shelf {
 public:
  struct Model {
    xml_node node;
    // The values of the "Each" around the model. With level="1..3" and name="tower{level}", one
    // node gives three models that differ just in these.
    Parameters parameters;
  };

  // A deque leaves its elements where they are when another is added at the end, so nodes and
  // references into earlier documents stay good.
  std::deque<pugi::xml_document> documents;
  Parameters colors;
  std::map<std::string, xml_node, std::less<>> pieces;
  std::map<std::string, Model, std::less<>> models;

  /// Takes up what stands at the top of a file, and adds the names of its models to `names`.
  void Take(xml_node list, const Surroundings& around, std::vector<std::string>& names) {
    for (const xml_node node : list.children()) {
      if (!IsWanted(node, around.parameters)) continue;
      const std::string_view kind = node.name();
      const std::string name = FillIn(node, node.attribute("name"), around.parameters);
      // Names are compared within a kind, so a colour and a model may share one.
      bool isNew = true;
      if (kind == "Each") {
        ForEachRound(node, around, [&](const Surroundings& inner) { Take(node, inner, names); });
      } else if (name.empty() || (kind != "Color" && kind != "Piece" && kind != "Model")) {
        Refuse(node ? node : list, "a file holds Color, Piece and Model, each with a name");
      } else if (kind == "Color") {
        // The value is stored as written, without filling in braces.
        isNew = colors.emplace(name, node.attribute("value").value()).second;
      } else if (kind == "Piece") {
        // Keeps the node alone: the values of an "Each" around a piece work in its name, but not
        // inside it. A piece can't take the name of a built-in element, which would hide it in
        // WriteChildren.
        isNew = !BUILT_IN_ELEMENTS.contains(name) && pieces.emplace(name, node).second;
      } else {
        isNew = models.emplace(name, Model{node, around.parameters}).second;
        names.push_back(name);
      }
      if (!isNew) Refuse(node, fmt::format("the name \"{}\" is taken", name));
    }
  }

  /// The element itself with everything in it.
  void Copy(xml_node node, const Surroundings& around, xml_node parent) const {
    xml_node copy = parent.append_child(node.name());
    for (const xml_attribute attribute : node.attributes()) Set(copy, node, attribute, around);
    WriteChildren(node, around, copy);
  }

 private:
  void WriteChildren(xml_node list, const Surroundings& around, xml_node parent) const {
    for (const xml_node node : list.children()) {
      if (node.type() != pugi::node_element) Refuse(list, "there is text between the elements");
      if (!IsWanted(node, around.parameters)) continue;
      const std::string_view kind = node.name();
      if (kind == "Each") {
        // The rounds write straight into the same parent, so no trace of the "Each" remains.
        ForEachRound(node, around, [&](const Surroundings& inner) { WriteChildren(node, inner, parent); });
      } else if (kind == "Children") {
        // Goes back to the surroundings of the user, so names in these children mean what they
        // meant where they were written, not what they mean in the piece. In a model itself there
        // is no user, and nothing is written.
        if (around.user) WriteChildren(around.use, *around.user, parent);
      } else if (BUILT_IN_ELEMENTS.contains(kind)) {
        Copy(node, around, parent);
      } else if (const auto piece = pieces.find(kind); piece != pieces.end()) {
        WritePiece(node, piece->second, around, parent);
      } else {
        Refuse(node, fmt::format("there is no shape or piece \"{}\"", kind));
      }
    }
  }

  /// A piece becomes a group, which gets the attributes that are no parameters of the piece.
  void WritePiece(xml_node use, xml_node piece, const Surroundings& around, xml_node parent) const {
    if (around.depth >= DEEPEST_PIECE) Refuse(use, fmt::format("the piece {} holds itself", use.name()));
    // Starts without parameters: a piece sees nothing of its user's but what is given to it.
    Surroundings inner{{}, &around, use, around.depth + 1};
    for (const xml_attribute parameter : piece.attributes()) {
      if (IsBookkeeping(parameter) || std::string_view(parameter.name()) == "name") continue;
      const xml_attribute given = use.attribute(parameter.name());
      // A given value is worked out with the user's parameters, a default with those of the piece
      // so far. For a piece with w="2" and h="{w/2}", used with w="6", h becomes 3. A default can
      // therefore refer to parameters written before it, not after.
      std::string value = given ? FillIn(use, given, around.parameters) : FillIn(piece, parameter, inner.parameters);
      inner.parameters[parameter.name()] = std::move(value);
    }
    const xml_node group = parent.append_child("Group");
    // The mark of the place isn't a parameter, so the group carries the place of the use, not that
    // of the piece.
    for (const xml_attribute attribute : use.attributes()) {
      if (!inner.parameters.contains(attribute.name())) Set(group, use, attribute, around);
    }
    WriteChildren(piece, inner, group);
  }

  /// An attribute of which nothing remains is left out, so that a piece can pass on a parameter that nobody gave.
  void Set(xml_node copy, xml_node node, xml_attribute attribute, const Surroundings& around) const {
    const std::string_view name = attribute.name();
    if (name == "if") return;
    std::string value = FillIn(node, attribute, around.parameters);
    // Looks at the value after filling in, so that a parameter can bring the name of a colour.
    // Other attributes keep such a word as it is.
    if (const auto color = colors.find(value); color != colors.end() && (name == "color" || name == "tint")) {
      value = color->second;
    }
    // With c empty, color="{c}" is left out, while color="" is written, because it was empty from
    // the start.
    if (!value.empty() || !*attribute.value()) copy.append_attribute(attribute.name()) = value.c_str();
  }
};

ModelLibrary::ModelLibrary() : _shelf(std::make_unique<Shelf>()) {}
// Stands here because unique_ptr needs the whole Shelf to destroy it, and the header just declares
// it.
ModelLibrary::~ModelLibrary() = default;

ModelLibrary::ModelLibrary(const std::filesystem::path& folder) : ModelLibrary() {
  // The set sorts the paths, so the order of the entries doesn't depend on how the system lists
  // the folder.
  std::set<std::filesystem::path> files;
  std::error_code missing;  // no folder, no models
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing)) {
    if (entry.path().extension() == ".xml") files.insert(entry.path());
  }
  // Names keep the folder itself in front: a.xml in assets/models becomes "models/a.xml".
  for (const auto& file : files) Add(file.lexically_relative(folder.parent_path()), ReadFile(file));
}

// Marking must come before Take, whose errors read the marks. The entries are added last, so a
// file that is refused adds none.
void ModelLibrary::Add(const std::string& file, std::string_view text) {
  pugi::xml_document& document = _shelf->documents.emplace_back();
  if (const auto result = document.load_buffer(text.data(), text.size()); !result) {
    const std::string_view before = text.substr(0, result.offset);
    // The line is one more than the number of line breaks before the spot where parsing stopped.
    throw ModelError(fmt::format("{}:{}", file, 1 + std::ranges::count(before, '\n')), result.description());
  }
  MarkPlaces(document.document_element(), file, text);
  std::vector<std::string> names;
  _shelf->Take(document.document_element(), {}, names);
  for (std::string& name : names) _entries.push_back({std::move(name), file});
}

bool ModelLibrary::Has(std::string_view name) const { return _shelf->models.contains(name); }

std::string ModelLibrary::WriteOut(std::string_view name) const {
  const auto model = _shelf->models.find(name);
  if (model == _shelf->models.end()) throw ModelError("models", fmt::format("there is no model \"{}\"", name));
  pugi::xml_document document;
  // The model's own parameters are the outermost surroundings, with no user and a depth of 0.
  _shelf->Copy(model->second.node, {model->second.parameters}, document);
  std::ostringstream text;
  document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
  return std::move(text).str();
}

}  // namespace engine
