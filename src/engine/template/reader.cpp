/*
 * Builds a tree of objects from the XML of a template. Build starts at the top node; Element
 * decides for each node whether it is a built-in kind or a piece from a file of its own, and Piece
 * leads back to Element with a new Scope that holds the parameters. Fill adds components, sets
 * attributes and goes on to the children. Links between objects, handlers and marks such as
 * `sample` are only noted on the way, since they need the finished tree; Build then runs
 * DropSamples, Finish and Shield over it. Mistakes are gathered as faults with file and line, so
 * one reading can report many.
 */
#include "engine/template/reader.hpp"

#include <algorithm>

#include "base/text.hpp"
#include "engine/data/files.hpp"
#include "engine/draw/style.hpp"
#include "engine/space/particles.hpp"
#include "engine/ui.hpp"

namespace engine {
namespace {

namespace fs = std::filesystem;
using Types = std::vector<const Type*>;

// Two pieces that hold each other would go on without end. Each Piece adds one to the depth, but
// content handed in through Children counts at the depth of its user.
constexpr int DEEPEST_PIECES = 30;

/// What each element is made of.
const Types* FindKind(std::string_view name) {
  // The transparent `std::less<>` lets a string_view be looked up without making a string. The map
  // never changes, so the pointers given out stay good.
  static const std::map<std::string, Types, std::less<>> kinds = {
      {"Object", {&Widget::StaticType()}},
      {"Label", {&Label::StaticType()}},
      {"Sprite", {&SpriteWidget::StaticType()}},
      {"Texture", {&TextureWidget::StaticType()}},
      {"Particles", {&ParticleWidget::StaticType(), &ParticleSystem::StaticType()}},
      {"Row", {&SpriteWidget::StaticType(), &Row::StaticType()}},
      {"Column", {&SpriteWidget::StaticType(), &Column::StaticType()}},
      {"Grid", {&Widget::StaticType(), &Grid::StaticType()}},
      {"Table", {&Widget::StaticType(), &Table::StaticType()}},
      {"Panel", {&Widget::StaticType(), &Panel::StaticType()}},
      {"Scroll", {&Widget::StaticType(), &Panel::StaticType(), &TouchArea::StaticType(), &ScrollArea::StaticType()}},
      {"Input", {&TextInput::StaticType(), &TouchArea::StaticType()}},
      {"Button", {&SpriteWidget::StaticType(), &Row::StaticType(), &Button::StaticType(), &TouchArea::StaticType()}},
      {"Toggle", {&SpriteWidget::StaticType(), &Row::StaticType(), &Toggle::StaticType(), &TouchArea::StaticType()}},
      {"Progress", {&SpriteWidget::StaticType(), &Slider::StaticType()}},
      {"Slider", {&SpriteWidget::StaticType(), &Slider::StaticType(), &TouchArea::StaticType()}},
      {"ScrollBar", {&SpriteWidget::StaticType(), &ScrollBar::StaticType(), &TouchArea::StaticType()}},
  };
  const auto found = kinds.find(name);
  return found == kinds.end() ? nullptr : &found->second;
}

std::map<std::string, std::unique_ptr<TemplateFile>, std::less<>>& PieceFiles() {
  static auto& files = PerWorld<std::map<std::string, std::unique_ptr<TemplateFile>, std::less<>>>();
  return files;
}

// Anything but an empty value, "false" and "0" counts as true, and each "!" turns the answer
// round. So `if="!{icon}"` with an empty icon arrives as "!", and the element is built.
bool IsFalse(std::string_view value) {
  if (value.starts_with('!')) return !IsFalse(value.substr(1));
  return value.empty() || value == "false" || value == "0";
}

}  // namespace

// Looks among the files already read, then among the downloaded ones, then in the folder, so a
// downloaded piece takes the place of one on disk. A name that isn't found is not remembered and
// is looked for again the next time. The pointer is good until ForgetPieces.
const TemplateFile* TemplateReader::FindPiece(std::string_view name) {
  auto& files = PieceFiles();
  if (const auto found = files.find(name); found != files.end()) return found->second.get();
  const std::string piece = "pieces/" + std::string(name) + ".xml";
  if (const std::string* downloaded = Templates::FindDownloaded(piece)) {
    return (files[std::string(name)] = std::make_unique<TemplateFile>(piece, *downloaded)).get();
  }
  const fs::path path = Templates::Folder() / "panels" / piece;
  if (!fs::exists(path)) return nullptr;
  return (files[std::string(name)] = std::make_unique<TemplateFile>(path.string(), ReadFile(path))).get();
}

// Destroys the files that scopes point to, so it must not run while a template is being built.
void TemplateReader::ForgetPieces() { PieceFiles().clear(); }

Ref<Object> TemplateReader::Build(const std::string& name, const TemplateFile& file, Ref<Object> parent) {
  if (file.fault) {
    _faults.push_back(*file.fault);
    return {};
  }
  Scope scope;
  scope.file = &file;
  const pugi::xml_node top = file.document.document_element();
  // Passed as an attribute from outside, the name replaces the one that the top node may give
  // itself.
  Element(top, scope, *parent, {{"name", name, file.name, file.LineOf(top)}});
  if (parent->ChildCount() == 0) return {};
  const auto root = parent->Child(parent->ChildCount() - 1);
  root->GetOrAdd<Panel>();
  if (_samples != Samples::Shown) DropSamples(*root, _samples == Samples::Hidden);
  Finish(*root);
  // Has to follow Finish, which fits the panel to the screen: Shield compares the sizes of widgets
  // with the screen's.
  Shield(*root);
  return root;
}

// Parameters are filled in here, from the scope of the file in which the node stands. What is
// handed on to a piece is therefore plain text already.
std::vector<TemplateReader::Attribute> TemplateReader::AttributesOf(pugi::xml_node node, const Scope& scope) {
  std::vector<Attribute> attributes;
  for (const pugi::xml_attribute attribute : node.attributes()) {
    Attribute read{attribute.name(), attribute.value(), scope.file->name, 0};
    read.line = scope.file->LineOf(node, read.name);
    if (read.value.find('{') != std::string::npos) read.value = FillIn(read, scope);
    attributes.push_back(std::move(read));
  }
  return attributes;
}

// With count = 5, "{0} of {count}" becomes "{0} of 5": the first brace is copied and reading goes
// on right behind it, the second is replaced. Values put in are not searched for braces again. An
// unknown parameter is a fault and leaves nothing in its place.
std::string TemplateReader::FillIn(const Attribute& attribute, const Scope& scope) {
  const std::string& text = attribute.value;
  std::string result;
  for (size_t at = 0; at < text.size();) {
    const size_t open = std::min(text.find('{', at), text.size()), close = text.find('}', open);
    result.append(text, at, open - at);
    if (open == text.size()) break;
    const std::string name = close == std::string::npos ? "" : text.substr(open + 1, close - open - 1);
    // "{0}" and the like belong to the formats of texts.
    if (name.empty() || !std::isalpha(static_cast<unsigned char>(name[0]))) {
      result += '{';
      at = open + 1;
      continue;
    }
    const auto parameter = scope.parameters.find(name);
    if (parameter == scope.parameters.end()) {
      Fault(attribute, "there is no parameter \"" + name + "\"");
    } else {
      result += parameter->second;
    }
    at = close + 1;
  }
  return result;
}

void TemplateReader::Element(pugi::xml_node node, const Scope& scope, Object& parent,
                             const std::vector<Attribute>& more) {
  std::vector<Attribute> attributes = AttributesOf(node, scope);
  for (const Attribute& attribute : more) {  // who uses a piece has the last word
    std::erase_if(attributes, [&](auto& own) { return own.name == attribute.name; });
    attributes.push_back(attribute);
  }
  // Looked at after the merge, so whoever uses a piece can also decide whether it appears. It is
  // erased because it would otherwise be taken for a field or handed on to a piece.
  const auto condition = std::ranges::find(attributes, "if", &Attribute::name);
  if (condition != attributes.end()) {
    if (IsFalse(condition->value)) return;
    attributes.erase(condition);
  }

  const std::string name = node.name();
  const int line = scope.file->LineOf(node);
  const Types* kinds = FindKind(name);
  const TemplateFile* piece = FindPiece(name);
  if (piece == scope.file) piece = nullptr;  // a piece refines the element of its own name
  if (kinds && !piece) {
    const auto object = Object::Create(name, &parent);
    // Remembered for faults that are found only in the finished tree. For the object that a piece
    // makes, Piece later puts the place of its use here.
    _places[object.Get()] = {scope.file->name, line};
    for (const Type* kind : *kinds) object->Add(*kind);
    if (name == "Scroll") object->Get<Panel>()->clipping = Clipping::Soft;
    Fill(node, scope, *object, attributes);
  } else if (piece) {
    if (piece->fault)
      return Fault(scope.file->name, line, "the piece " + name + " can't be read: " + piece->fault->Print());
    if (scope.depth >= DEEPEST_PIECES) return Fault(scope.file->name, line, "the piece " + name + " holds itself");
    Piece(node, *piece, scope, parent, std::move(attributes));
  } else {
    Fault(scope.file->name, line, "there is no element or piece \"" + name + "\"");
  }
}

// Parameters come in three layers, each over the last: the attributes of the piece's top node,
// those of the chosen Style, and those of the user. With width 100 on top, 200 in the style and
// 150 from the user, it is 150. An attribute that is no parameter goes to the piece's first
// element instead, where it outweighs that element's own.
void TemplateReader::Piece(pugi::xml_node node, const TemplateFile& piece, const Scope& scope, Object& parent,
                           std::vector<Attribute> attributes) {
  const pugi::xml_node top = piece.document.document_element();
  // Keeps pointers to the user's scope and node, which Children needs to build the content given
  // there. Both outlive this call.
  Scope inner{&piece, {}, &scope, node, scope.depth + 1};
  for (const pugi::xml_attribute parameter : top.attributes()) inner.parameters[parameter.name()] = parameter.value();

  // A style of the piece is a set of parameters; what is given by itself still counts more.
  const auto style = std::ranges::find(attributes, "style", &Attribute::name);
  // Without a style from the user, the `style` on the top node is the default.
  const std::string styleName = style == attributes.end() ? inner.parameters["style"] : style->value;
  pugi::xml_node chosen = top.find_child_by_attribute("Style", "name", styleName.c_str());
  // An unknown style is a fault only where the user asked for it; either way the first Style steps
  // in, so that its parameters exist.
  if (!chosen && top.child("Style") && !styleName.empty()) {
    if (style != attributes.end())
      Fault(*style, std::string("a ") + node.name() + " has no style \"" + styleName + "\"");
    chosen = top.child("Style");
  }
  for (const pugi::xml_attribute parameter : chosen.attributes()) {
    if (std::string_view(parameter.name()) != "name") inner.parameters[parameter.name()] = parameter.value();
  }

  std::vector<Attribute> others;
  for (Attribute& attribute : attributes) {
    const auto parameter = inner.parameters.find(attribute.name);
    if (parameter != inner.parameters.end()) {
      parameter->second = attribute.value;
    } else {
      others.push_back(std::move(attribute));
    }
  }
  for (const pugi::xml_node child : top.children()) {
    if (child.type() != pugi::node_element || std::string_view(child.name()) == "Style") continue;
    // Without a name from the user, the object is called after the piece's tag.
    if (std::ranges::find(others, "name", &Attribute::name) == others.end()) {
      others.push_back({"name", node.name(), scope.file->name, scope.file->LineOf(node)});
    }
    // Its condition may keep the element from being built, and then the last child would be
    // another object.
    const size_t before = parent.ChildCount();
    Element(child, inner, parent, others);
    // For its user, it stands where he names it.
    if (parent.ChildCount() > before)
      _places[parent.Child(before).Get()] = {scope.file->name, scope.file->LineOf(node)};
    // Only the first element besides the styles is built; what follows it is passed over.
    return;
  }
  Fault(piece.name, 1, "the piece is empty");
}

// The order matters. Classes and the components for click and touch come first, since Set finds
// only fields of components that are there. Children come next and can bind themselves to the
// classes just added. The object's own `field` comes last, when it is complete with all below it.
void TemplateReader::Fill(pugi::xml_node node, const Scope& scope, Object& object,
                          const std::vector<Attribute>& attributes) {
  const auto each = [&](std::string_view name, const auto& use) {
    for (const Attribute& attribute : attributes) {
      if (attribute.name == name && !attribute.value.empty()) use(attribute);
    }
  };
  each("class", [&](const Attribute& attribute) { AddClasses(object, attribute); });
  each("click", [&](const Attribute&) { object.GetOrAdd<Button>(); });
  for (const char* name : {"press", "drag", "dragEnd", "tap"}) {
    each(name, [&](const Attribute&) { object.GetOrAdd<TouchArea>(); });
  }
  for (const Attribute& attribute : attributes) {
    if (attribute.name != "class" && attribute.name != "field") Set(object, attribute);
  }
  // Asked again after the attributes, because the Button may come from the element's kind or from
  // `class` as well as from `click`.
  if (object.Get<Button>()) object.GetOrAdd<TouchArea>();
  Children(node, scope, object);
  each("field", [&](const Attribute& attribute) { BindField(object, attribute); });
}

void TemplateReader::Children(pugi::xml_node node, const Scope& scope, Object& parent) {
  for (const pugi::xml_node child : node.children()) {
    if (child.type() != pugi::node_element) continue;
    const std::string_view name = child.name();
    if (name == "Children") {
      // The user's content is read with the user's scope, so its parameters are those of the file
      // it is written in, though its objects land inside the piece. In a template that nobody uses
      // as a piece, there is nothing to put here.
      if (scope.user) Children(scope.use, *scope.user, parent);
    } else if (name == "Component") {
      std::vector<Attribute> attributes = AttributesOf(child, scope);
      AddComponent(parent, attributes, scope.file->LineOf(child));
    } else {
      Element(child, scope, parent, {});
    }
  }
}

// Unlike `class`, this sets fields on the new component alone and doesn't enter it in `_classes`.
// So BindField passes it over, and Finish doesn't ask for its unbound fields.
void TemplateReader::AddComponent(Object& object, std::vector<Attribute>& attributes, int line) {
  const auto name = std::ranges::find(attributes, "class", &Attribute::name);
  if (name == attributes.end())
    return Fault(attributes.empty() ? "" : attributes[0].file, line, "a Component has no class");
  // A copy, since the erase below moves other attributes into its place.
  const Attribute named = *name;
  attributes.erase(name);
  const auto component = AddClass(object, named, named.value);
  if (!component) return;
  for (const Attribute& attribute : attributes) {
    const Field* field = component->GetType().FindField(attribute.name);
    if (field) {
      SetField(*component, *field, attribute);
    } else {
      Fault(attribute, named.value + " has no field \"" + attribute.name + "\"");
    }
  }
}

void TemplateReader::AddClasses(Object& object, const Attribute& attribute) {
  for (const std::string& name : SplitFilled(attribute.value, " ,")) {
    // Entered with its attribute, so that `field` below can bind to it and Finish can say where a
    // class with an unbound field was asked for.
    if (const auto component = AddClass(object, attribute, name)) _classes.emplace(component.Get(), attribute);
  }
}

Ref<Component> TemplateReader::AddClass(Object& object, const Attribute& attribute, const std::string& name) {
  const Type* type = Type::Find(name);
  if (!type) {
    Fault(attribute, "there is no class \"" + name + "\"");
    return {};
  }
  return object.Add(*type);
}

/// The attributes that every object has.
bool TemplateReader::SetOwn(Object& object, const Attribute& attribute) {
  const std::string& value = attribute.value;
  const auto number = [&] {
    float read = 0;
    ValueOf<float>::Read(read, value);
    return read;
  };
  const auto flag = [&] {
    bool read = false;
    ValueOf<bool>::Read(read, value);
    return read;
  };
  if (attribute.name == "name") {
    object.name = value;
  } else if (attribute.name == "tag") {
    object.tag = value;
  } else if (attribute.name == "active") {
    object.SetActive(flag());
  } else if (attribute.name == "sample") {
    // These three are only marks; they are acted on once the tree is complete.
    if (flag()) _sample.insert(&object);
  } else if (attribute.name == "fixed") {
    if (flag()) _fixed.insert(&object);
  } else if (attribute.name == "through") {
    if (flag()) _through.insert(&object);
  } else if (attribute.name == "scale") {
    object.SetScale(Vec3{1, 1, 1} * number());
  } else if (attribute.name == "turn") {
    object.SetEulerAngles({0, 0, number()});
  } else if (attribute.name == "disabled") {
    // Finds only components that the object has by now, which is why Fill adds the classes before
    // it sets attributes.
    for (const std::string& name : SplitFilled(value, " ,")) {
      bool isFound = false;
      object.EachComponent([&](Component& component) {
        if (component.GetType().Name() != name) return;
        component.SetEnabled(false);
        isFound = true;
      });
      if (!isFound) throw std::invalid_argument("names no component here");
    }
  } else {
    return false;
  }
  return true;
}

void TemplateReader::Set(Object& object, const Attribute& attribute) {
  bool isKnown = false;
  const bool isSound = Try(attribute, [&] { isKnown = SetOwn(object, attribute); });
  // If SetOwn throws, `isKnown` is still false; without `isSound` the attribute would be reported
  // a second time as an unknown field.
  if (isKnown || !isSound) return;
  if (attribute.name == "size") {  // both sides at once
    // "120,40" gives width 120 and height 40; with "64" alone, front and back are the same piece
    // and both sides get 64.
    const std::vector<std::string> sides = Split(attribute.value, ",");
    Attribute width = attribute, height = attribute;
    width.name = "width";
    width.value = sides.front();
    height.name = "height";
    height.value = sides.back();
    Set(object, width);
    return Set(object, height);
  }
  // Doesn't stop at the first match: each component with a field of this name gets the value.
  for (auto& component : object.Components()) {
    const Field* field = component->GetType().FindField(attribute.name);
    if (!field) continue;
    SetField(*component, *field, attribute);
    isKnown = true;
  }
  if (!isKnown) Fault(attribute, "\"" + object.name + "\" has no field \"" + attribute.name + "\"");
}

void TemplateReader::SetField(Component& component, const Field& field, const Attribute& attribute) {
  if (field.PointsToObject()) {
    // The object may stand further down and not be read yet, so Finish looks for it.
    _links.push_back({&component, &field, attribute});
    return;
  }
  if (attribute.value.empty()) return;  // an optional parameter of a piece that nobody gave
  const bool isSound = Try(attribute, [&] { field.Read(component, attribute.value); });
  if (!isSound) return;
  // Whether a class receives it can be told only when all the classes are there, so Finish checks
  // it.
  if (field.ValueType() == typeid(Signal)) _handlers.push_back({&component, &field, attribute});
  // In other components, a field called `text` or `style` may mean something else, so its value
  // isn't looked up.
  const bool isOurs = dynamic_cast<Widget*>(&component) || dynamic_cast<Button*>(&component);
  if (isOurs) CheckName(attribute);
}

/// Names of the style and of the texts.
void TemplateReader::CheckName(const Attribute& attribute) {
  const std::string &name = attribute.name, &value = attribute.value;
  if (name == "skin") {
    if (!Style::Has(Style::Kind::Skin, value)) Fault(attribute, "there is no skin \"" + value + "\"");
  } else if (name == "sprite" || name.ends_with("Sprite")) {
    if (!Style::FindSprite(value)) Fault(attribute, "there is no sprite or icon \"" + value + "\"");
  } else if (name == "style") {
    if (!Style::Has(Style::Kind::Text, value)) Fault(attribute, "there is no text style \"" + value + "\"");
  } else if (name == "text" || name == "hint") {
    // Without a source of texts there is nothing to compare with.
    if (Texts::HasSource() && !Texts::Has(value)) Fault(attribute, "there is no text \"" + value + "\"");
  }
}

void TemplateReader::BindField(Object& object, const Attribute& attribute) {
  std::string names;
  // Starts at the parent, so an object never binds to its own classes, and the nearest class above
  // that has the field wins. The names of those passed by are gathered for the fault.
  for (auto above = object.Parent(); above; above = above->Parent()) {
    for (auto& component : above->Components()) {
      if (!_classes.contains(component.Get())) continue;
      names += (names.empty() ? "" : ", ") + component->GetType().Name();
      const Field* field = component->GetType().FindField(attribute.value);
      if (!field) continue;
      Try(attribute, [&] { field->Bind(*component, object); });
      return;
    }
  }
  if (!names.empty()) return Fault(attribute, names + " has no field \"" + attribute.value + "\"");
  Fault(attribute, "no class stands above to bind the field \"" + attribute.value + "\"");
}

}  // namespace engine
