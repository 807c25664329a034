#include "engine/core/type.hpp"

#include <algorithm>

namespace engine {
namespace {

struct Registry {
  std::map<std::string, Type::Get, std::less<>> types;
  std::map<std::string, std::string, std::less<>> aliases;
};

Registry& TheRegistry() {
  static Registry registry;
  return registry;
}

void ReadNumbers(std::string_view text, std::initializer_list<float*> numbers) {
  std::vector<float> read;
  ValueOf<std::vector<float>>::Read(read, text);
  if (read.size() != numbers.size()) throw std::invalid_argument("wants " + std::to_string(numbers.size()) + " numbers");
  std::transform(numbers.begin(), numbers.end(), read.begin(), read.begin(), [](float* to, float from) { return *to = from; });
}

}  // namespace

bool Type::Register(const char* name, Get get) { return TheRegistry().types.emplace(name, get).second; }

void Type::AddAlias(std::string alias, std::string name) {
  TheRegistry().aliases[std::move(alias)] = std::move(name);
}

const Type* Type::Find(std::string_view name) {
  const auto& registry = TheRegistry();
  const auto alias = registry.aliases.find(name);
  const auto type = registry.types.find(alias == registry.aliases.end() ? name : alias->second);
  return type == registry.types.end() ? nullptr : &type->second();
}

std::vector<const Type*> Type::All() {
  std::vector<const Type*> all;
  for (auto& [name, get] : TheRegistry().types) all.push_back(&get());
  return all;
}

std::vector<const Field*> Type::Fields() const {
  std::vector<const engine::Field*> fields = _base ? _base->Fields() : std::vector<const engine::Field*>();
  for (auto& field : _fields) fields.push_back(field.get());
  return fields;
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
  uint32_t bits = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
  if (error != std::errc() || end != text.data() + text.size() || (text.size() != 6 && text.size() != 8)) {
    throw std::invalid_argument("is no colour: RRGGBB or RRGGBBAA");
  }
  if (text.size() == 6) bits = bits << 8 | 0xFF;
  const auto part = [&](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
  value = {part(24), part(16), part(8), part(0)};
}

}  // namespace engine
