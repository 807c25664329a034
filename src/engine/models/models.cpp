/*
 * Turns a model's name into a built object tree and keeps the result, even an empty one, so that a
 * name is tried again only after Add or Clear forgets it.
 */
#include "engine/models/models.hpp"

#include "engine/models/model_builder.hpp"
#include "engine/models/model_library.hpp"
#include "engine/template/templates.hpp"

namespace engine {

Models::Models(World&) {}
Models::~Models() = default;

void Models::Add(std::string name, std::string text) {
  _built.erase(name);
  _downloaded[std::move(name)] = std::move(text);
}

void Models::Clear() {
  _downloaded.clear();
  // The map is emptied before the first Destroy, so nothing that runs meanwhile can find a tree
  // that is going away.
  for (auto& [name, model] : std::exchange(_built, {})) {
    if (model) model->Destroy();
  }
}

const ModelLibrary& Models::Library() {
  if (!_library) _library = std::make_unique<ModelLibrary>(Templates::Folder() / "models");
  return *_library;
}

Ref<Object> Models::Find(std::string_view name) {
  // The entry is there before the model, so that one which names itself finds none.
  const auto [entry, isNew] = _built.try_emplace(std::string(name));
  if (!isNew) return entry->second;
  try {
    // Build may come back into Find and insert more entries; a std::map leaves its nodes in place,
    // so entry stays valid.
    entry->second = Build(name);
  } catch (const ModelError& error) {
    Log::Error("The model {} can't be built: {}", name, error.what());
  }
  return entry->second;
}

Ref<Object> Models::Build(std::string_view name) {
  const auto build = [this](std::string_view text) {
    return BuildModel(text, World::Current().Shelf(), [this](std::string_view other) { return Find(other); });
  };
  if (const auto found = _downloaded.find(name); found != _downloaded.end()) return build(found->second);
  // One download switches the folder off for all names.
  return _downloaded.empty() && Library().Has(name) ? build(Library().WriteOut(name)) : Ref<Object>();
}

}  // namespace engine
