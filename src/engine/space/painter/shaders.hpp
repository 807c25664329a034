#pragma once

#include <span>
#include <string_view>

#include "engine/space/material.hpp"

namespace engine {

/// What a shader is made of, and how its surfaces meet what is drawn already.
struct ShaderTraits {
  enum Flags {
    Blends = 1,
    Hides = 2,     ///< writes its depth
    Lies = 4,      ///< wins against a surface in the same place
    HasRim = 8,    ///< is drawn twice, first as an outline
    TwoSided = 16  ///< whatever the material says
  };

  std::string_view name;
  std::string_view file;        ///< in assets/shaders
  std::string_view variant;     ///< the macro that is defined for it
  std::string_view properties;  ///< besides "_Color", each with a space after it
  int queue;
  int flags;
};

/// In the order of `Shader`.
std::span<const ShaderTraits> AllShaders();
inline const ShaderTraits& TraitsOf(Shader shader) { return AllShaders()[static_cast<size_t>(shader)]; }

}  // namespace engine
