/*
 * Keeps the component classes by name and finds their fields and handlers. Registering stores just
 * a getter; the class is described when that getter is first called. Look-ups by name try the
 * class itself and then its bases, so a derived entry hides an inherited one. The readers at the
 * end turn template text into vectors and colours and throw when it does not fit.
 */
#include "engine/core/type.hpp"

#include <algorithm>

#include "engine/draw/color.hpp"
#include "engine/draw/style.hpp"

namespace engine {
namespace {

// Made on first use, because classes register from static initialisers of other source files,
// whose order is not fixed.
std::map<std::string, Type::Get, std::less<>>& TheTypes() {
  static std::map<std::string, Type::Get, std::less<>> types;
  return types;
}

void ReadNumbers(std::string_view text, std::initializer_list<float*> numbers) {
  std::vector<float> read;
  ValueOf<std::vector<float>>::Read(read, text);
  // Checked before anything is written: two numbers for a Vec3 throw and leave it as it was.
  if (read.size() != numbers.size())
    throw std::invalid_argument("wants " + std::to_string(numbers.size()) + " numbers");
  // The assignment through the pointers is what counts; the output merely overwrites `read` with
  // the same values.
  std::transform(numbers.begin(), numbers.end(), read.begin(), read.begin(),
                 [](float* to, float from) { return *to = from; });
}

}  // namespace

template class FieldOf<Ref<Object>>;
template class FieldOf<std::vector<Ref<Object>>>;
template class FieldOf<std::string>;
template class FieldOf<bool>;
template class FieldOf<int32_t>;
template class FieldOf<float>;

// The first of a name stays; a second one changes nothing and gives false.
bool Type::Register(const char* name, Get get) { return TheTypes().emplace(name, get).second; }

const Type* Type::Find(std::string_view name) {
  const auto type = TheTypes().find(name);
  return type == TheTypes().end() ? nullptr : &type->second();
}

std::vector<const Type*> Type::All() {
  std::vector<const Type*> all;
  for (auto& [name, get] : TheTypes()) all.push_back(&get());
  return all;
}

// The reference stays good while the list grows, since the fields are held by pointer. Callers use
// it to set isOptional.
Field& Type::Add(std::string name, std::unique_ptr<Field> field) {
  field->name = std::move(name);
  _fields.push_back(std::move(field));
  return *_fields.back();
}

void Type::Add(Handler handler) {
  const std::string name = handler.name;
  _handlers[name] = std::move(handler);
}

const std::vector<const Field*>& Type::Fields() const {
  // Base fields come first. The list is kept once it is filled, so a field added after that would
  // not appear in it.
  if (_all.empty()) {
    if (_base) _all = _base->Fields();
    for (auto& field : _fields) _all.push_back(field.get());
  }
  return _all;
}

const Field* Type::FindField(std::string_view name) const {
  for (auto& field : _fields) {
    if (field->name == name) return field.get();
  }
  return _base ? _base->FindField(name) : nullptr;
}

const Handler* Type::FindHandler(std::string_view name) const {
  const auto found = _handlers.find(name);
  if (found != _handlers.end()) return &found->second;
  return _base ? _base->FindHandler(name) : nullptr;
}

void ReadValue(Vec2& value, std::string_view text) { ReadNumbers(text, {&value.x, &value.y}); }
void ReadValue(Vec3& value, std::string_view text) { ReadNumbers(text, {&value.x, &value.y, &value.z}); }

void ReadValue(Color& value, std::string_view text) {
  // A text that parses as a colour wins over a style colour of the same name.
  const auto color = ParseColor(text);
  if (!color && !Style::Has(Style::Kind::Color, text)) {
    throw std::invalid_argument("is no colour: a name of the style, RRGGBB or RRGGBBAA");
  }
  value = color ? *color : Style::GetColor(text);
}

std::string LastNameIn(std::string_view signature) {
  // For "member = &A::B::_x; ..." the end is the first ";" after "member = ", and the last "::"
  // before it leaves "_x". Searching back from the end of the whole text could hit a "::" in what
  // follows.
  const size_t end = signature.find_first_of(";]", signature.find("member = "));
  const size_t begin = signature.rfind("::", end) + 2;
  return std::string(signature.substr(begin, end - begin));
}

}  // namespace engine
