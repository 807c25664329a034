#pragma once

#include <string>
#include <utility>
#include <vector>

#include "app/kx.hpp"

namespace kx {

/// The key facts of an alliance, one below the other. The piece `GangFacts` has all of it.
class GangFacts : public Component {
  COMPONENT_CLASS(GangFacts);

 public:
  /// Each is the key of a caption, and what stands beside it.
  void Show(const std::vector<std::pair<const char*, std::string>>& facts);

 private:
  Ref<Object> _row;
};

}  // namespace kx
