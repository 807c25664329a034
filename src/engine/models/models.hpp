#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core.hpp"

namespace engine {

class ModelLibrary;

/// The models of assets/models, as inert object trees to be read and copied. Each is built when it is first asked for,
/// and all its copies share its meshes, materials and clips.
///
///     Object::Copy(world.Service<Models>().Find("sherman_model"), parent);
class Models {
 public:
  explicit Models(World&);
  ~Models();

  /// A model that was downloaded, as the library wrote it out. As long as there is none, models come straight from the
  /// assets' folder, which is how tools and tests get them.
  void Add(std::string name, std::string text);
  /// Forgets the downloaded models. What was copied from them stays.
  void Clear();

  /// None when there is no such model, or when it has a fault, which is logged with file and line.
  Ref<Object> Find(std::string_view name);

  /// What the assets' folder holds. Throws ModelError.
  const ModelLibrary& Library();

 private:
  Ref<Object> Build(std::string_view name);

  std::map<std::string, std::string, std::less<>> _downloaded;
  std::map<std::string, Ref<Object>, std::less<>> _built;
  std::unique_ptr<ModelLibrary> _library;
};

}  // namespace engine
