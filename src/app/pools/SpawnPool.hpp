#pragma once

#include <map>
#include <string>
#include <vector>

#include "app/kx.hpp"

namespace kx {

/// Hands out copies of templates, which lie below its object, and takes them back for their next use.
class SpawnPool : public Component {
 public:
  /// A template is asked for by its name.
  void Add(const Ref<Object>& original);

  /// None for a template that it doesn't hold.
  Ref<Object> Spawn(const std::string& name);
  /// Hides what it has spawned. Anything else stays as it is.
  void DeSpawn(const Ref<Object>& object);

 private:
  struct Copies {
    Ref<Object> original;
    std::vector<Ref<Object>> spare, used;
  };
  std::map<std::string, Copies> _copies;
};

}  // namespace kx
